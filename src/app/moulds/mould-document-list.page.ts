/*
 * Lists the mould documents of the type that the route supplies, and opens one by a tap or by a
 * scanned code. The type provides the heading, the service to browse, the base of the addresses
 * and the name of the time column, so one component serves them all.
 */
import { Component, Injector, Input, inject } from '@angular/core';
import { Router } from '@angular/router';
import { UserService } from '../core/user.service';
import { PagedList } from '../shared/list/paged-list';
import { UI } from '../shared/ui';
import type { MouldDocumentType } from './mould-document-type';

/** All issues, receipts or scraps of moulds. */
@Component({
  selector: 'app-mould-document-list',
  imports: [UI],
  template: `
    <app-header [title]="type.listTitle" />
    <app-list [list]="list" scan="DIALOG.SCAN_QR_CODE_ASSET" (scanned)="open($event)">
      @if (canWrite) {
        <ion-buttons slot="end">
          <ion-button [attr.aria-label]="'ADD' | translate" [routerLink]="type.path">
            <ion-icon slot="icon-only" name="add" />
          </ion-button>
        </ion-buttons>
      }
      <ng-template [rowOf]="list" let-row>
        <ion-item [routerLink]="[type.path, row.code]">
          <ion-label class="ion-text-wrap">
            <h2>{{ row.code }}</h2>
            <div class="orb-badges">
              <span class="orb-note">{{ row[type.time] | convertDatetime: 'date_time_s' }}</span>
              <app-badge-status [status]="row.status" />
            </div>
          </ion-label>
        </ion-item>
      </ng-template>
    </app-list>
  `,
})
export default class MouldDocumentListPage {
  private injector = inject(Injector);
  private router = inject(Router);
  private userService = inject(UserService);
  /** The kind, from the route. */
  @Input({ required: true }) type!: MouldDocumentType;
  /**
   * The type isn't set yet when this field is initialised. The service is therefore looked up
   * inside the callback, which runs when the list queries.
   */
  list = new PagedList((query) => this.injector.get(this.type.service).browse(query));

  get canWrite(): boolean {
    // Just the value 2 of the user right brings up the button for a new document.
    return this.userService.getUserRight(this.type.right) === 2;
  }
  open(code: string) {
    return this.router.navigate([this.type.path, code]);
  }
}
