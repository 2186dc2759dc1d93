/*
 * Shows any of the lists described in `recordLists`. The word in the route is turned into a
 * description, `type`, and the title, rows, segments, scanning and add button all follow from it.
 * The paged list calls back for its rows, and the callback joins search and page with the
 * parameters of the chosen segment. Choosing another segment starts the list anew.
 */
import { Component, Injector, Input, inject } from '@angular/core';
import { Router } from '@angular/router';
import { codeAndName } from '../../core/labels';
import { UserService } from '../../core/user.service';
import { PictureComponent } from '../../shared/files/picture.component';
import { PagedList } from '../../shared/list/paged-list';
import { UI } from '../../shared/ui';
import { RecordList, Tile, recordLists } from './record-lists';

/** All records of a kind: see `recordLists`. */
@Component({
  selector: 'app-record-list',
  imports: [UI, PictureComponent],
  template: `
    <app-header [title]="type.title" />
    <app-list [list]="list" [scan]="type.scan ?? ''" (scanned)="open($event)">
      @if (canAdd) {
        <ion-buttons slot="end">
          <ion-button [attr.aria-label]="'ADD' | translate" [routerLink]="type.add!.page">
            <ion-icon slot="icon-only" name="add" />
          </ion-button>
        </ion-buttons>
      }
      @if (type.segments) {
        <ion-segment [scrollable]="true" [(ngModel)]="status" (ionChange)="list.initializeList()">
          @for (segment of type.segments; track segment.value) {
            <ion-segment-button [value]="segment.value">
              <ion-label>{{ segment.label | translate }}</ion-label>
            </ion-segment-button>
          }
        </ion-segment>
      }
      <ng-template [rowOf]="list" let-row>
        <ion-item [routerLink]="[type.page, row[type.key ?? 'code']]">
          @if (row.has_pic === 1) {
            <app-picture slot="end" [path]="row.path ?? row.base64" />
          }
          <ion-label class="ion-text-wrap">
            <h2>{{ headingOf(row) }}</h2>
            @if (type.note) {
              <p>{{ noteOf(row) }}</p>
            }
            @if (type.badge) {
              <div class="orb-badges"><app-badge-status [type]="type.badge" [status]="row.status" /></div>
            }
          </ion-label>
        </ion-item>
      </ng-template>
    </app-list>
  `,
})
export default class RecordListPage {
  /**
   * Kept because the service to ask for is known only once `type` is set, too late for `inject` in
   * a field.
   */
  private injector = inject(Injector);
  private router = inject(Router);
  private userService = inject(UserService);
  /**
   * The transform replaces the word by its description, so "moulds" becomes the entry of that name
   * and the rest of the class never sees the word.
   */
  @Input({ required: true, transform: (word: keyof typeof recordLists): RecordList => recordLists[word] }) type!: RecordList;
  /** Of the chosen segment; none for all. */
  status = '';
  /**
   * `type` and `status` are read when rows are requested, not when the list is built, so the
   * callback must not run before the input is set. Parameters of the kind come last and win over
   * equal names in `query`.
   */
  list = new PagedList<Tile>((query) => this.injector.get(this.type.service).browse({ ...query, ...this.type.query?.(this.status) }));

  /**
   * A right of 1 isn't enough to add; it takes 2 or more. Lists without `add` never show the
   * button.
   */
  get canAdd(): boolean {
    const { add } = this.type;
    return !!add && this.userService.getUserRight(add.right) > 1;
  }
  headingOf(row: Tile): string {
    return (this.type.heading ?? codeAndName)(row);
  }
  /** Some end with a date. */
  noteOf(row: Tile): string {
    // Each word goes through `display` by itself, so that a date within the note can be formatted,
    // and the spaces are put back afterwards. The template calls this only if the kind has a
    // `note`.
    const words = this.type.note!(row).split(' ');
    return words.map((word) => this.userService.display(word)).join(' ');
  }
  /**
   * The scanned text is used as it is for the last part of the address.
   */
  open(code: string) {
    return this.router.navigate([this.type.page, code]);
  }
}
