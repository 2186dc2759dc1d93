import { Component, Input, inject } from '@angular/core';
import { UserService } from '../../core/user.service';
import type { ListReply } from '../../services/resource';
import { PictureComponent } from '../files/picture.component';
import { UI } from '../ui';
import { PageQuery, PagedList } from './paged-list';

/** A kind of record, as its list page shows it. */
export interface TileKind<Row = any> {
  title: string;
  /** The page of a record; its code follows. */
  page: string;
  /** Where a new one is written, and the user right that this takes. */
  form: string;
  right: number;
  heading: (row: Row) => string;
  note?: (row: Row) => string | undefined;
  time?: (row: Row) => string | undefined;
  /** Documents are filtered by these, each with its label. */
  statuses?: Record<number, string>;
  browse: (query: PageQuery, status: string) => Promise<ListReply<Row>>;
}

/** A whole list page: search, filter by status, a button for new records, and rows that open theirs. */
@Component({
  selector: 'app-record-tiles',
  imports: [UI, PictureComponent],
  styles: `
    :host {
      display: contents;
    }
  `,
  template: `
    <app-header [title]="kind.title" />
    <app-list [list]="list">
      @if (canWrite) {
        <ion-buttons slot="end">
          <ion-button [attr.aria-label]="'ADD' | translate" [routerLink]="kind.form">
            <ion-icon slot="icon-only" name="add" />
          </ion-button>
        </ion-buttons>
      }
      @if (kind.statuses; as labels) {
        <ion-segment [scrollable]="true" [(ngModel)]="status" (ionChange)="list.initializeList()">
          @for (value of Object.keys(labels); track value) {
            <ion-segment-button [value]="value">{{ labels[+value] | translate }}</ion-segment-button>
          }
          <ion-segment-button value="">{{ 'ALL' | translate }}</ion-segment-button>
        </ion-segment>
      }
      <ng-template [rowOf]="list" let-row>
        <ion-item [routerLink]="[kind.page, row.code]">
          @if (row.has_pic === 1) {
            <app-picture slot="end" [path]="row.path" />
          }
          <ion-label class="ion-text-wrap">
            <h2>{{ kind.heading(row) }}</h2>
            @let note = kind.note?.(row);
            @if (note) {
              <p>{{ note }}</p>
            }
            @if (kind.statuses) {
              <div class="orb-badges">
                @if (kind.time) {
                  <span class="orb-note">{{ kind.time(row) | convertDatetime: 'date_time_s' }}</span>
                }
                <app-badge-status type="stock" [status]="row.status" />
              </div>
            }
          </ion-label>
        </ion-item>
      </ng-template>
    </app-list>
  `,
})
export class RecordTilesComponent {
  private userService = inject(UserService);
  @Input({ required: true }) kind!: TileKind;
  readonly Object = Object;
  status = '';
  list = new PagedList((query) => this.kind.browse(query, this.status));

  get canWrite(): boolean {
    return this.userService.getUserRight(this.kind.right) === 2;
  }
}
