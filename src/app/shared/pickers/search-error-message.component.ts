/*
 * Lists error messages and closes the modal with `{ id, label }`, taken either from the tapped row
 * or from a message created on the spot. Both ways meet in `list.myInput`: while it holds text,
 * the template offers that text as a new entry, and `create` stores it. An empty search box
 * therefore offers nothing to create.
 */
import { Component, inject } from '@angular/core';
import { IonModalToken } from '@ionic/angular/common';
import { DialogService } from '../../core/dialog.service';
import { IONIC } from '../../core/ionic';
import { ErrMessageService } from '../../services/records/error-message.service';
import { ListComponent } from '../list/list.component';
import { PagedList } from '../list/paged-list';
import { RowDirective } from '../list/row.directive';
import { HeaderComponent } from '../page/header.component';
import { Creation } from '../sending';

/** Chooses an error message, or makes a new one of the search text. */
@Component({
  selector: 'app-search-error-message-modal',
  imports: [IONIC, HeaderComponent, ListComponent, RowDirective],
  template: `
    <app-header heading="ERROR_MESSAGE" />
    <app-list [list]="list">
      @if (list.myInput) {
        <ion-item button [detail]="false" lines="none" (click)="create()">
          <ion-label class="ion-text-wrap">{{ list.myInput }}</ion-label>
          <ion-badge slot="end" color="warning">{{ 'NEW' | translate }}</ion-badge>
        </ion-item>
      }
      <ng-template [rowOf]="list" let-row>
        <ion-item button [detail]="false" (click)="dialog.dismiss({ id: row.id, label: row.label })">
          <ion-label class="ion-text-wrap">{{ row.label }}</ion-label>
        </ion-item>
      </ng-template>
    </app-list>
  `,
})
export class SearchErrorMessageModalComponent {
  dialog = inject(IonModalToken);
  dialogCtrl = inject(DialogService);
  private errMessageService = inject(ErrMessageService);
  private creation = new Creation();
  list = new PagedList((query) => this.errMessageService.browse({ ...query, data_type: 'select' }));

  /**
   * The text is read once, before the question is put, so what is stored and what is handed back
   * are the same. `run` reports just success or failure, which is why `add` leaves the new id in
   * the outer variable. Without success the modal stays open.
   */
  async create() {
    const label = this.list.myInput;
    let id: unknown;
    const add = async () => (id = (await this.errMessageService.add({ error_message: label })).data.id);
    if (await this.dialogCtrl.run(() => this.creation.send(add), { confirm: 'DIALOG.ARE_YOU_SURE' })) this.dialog.dismiss({ id, label });
  }
}
