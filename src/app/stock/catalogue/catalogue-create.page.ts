/*
 * Writes a catalogue record through a form, for whichever kind the type input describes. The base
 * class loads the item: the stored one when there is an id, otherwise a blank one. Saving follows
 * the same split, and afterwards the user goes to the record's page or back to the list. Where
 * that leads after creating depends on type.opensNew.
 */
import { Component, inject } from '@angular/core';
import { Router } from '@angular/router';
import { IonFooter } from '@ionic/angular';
import { isComplete } from '../../shared/form/form.component';
import { freeFieldRows } from '../../shared/form/freefields.component';
import { UI } from '../../shared/ui';
import { CatalogueRecordPage } from './catalogue-record-page';

/** Enters an article or a profile, or changes one. */
@Component({
  selector: 'app-article-create',
  imports: [UI, IonFooter],
  template: `
    <app-header [title]="type.formTitle" />
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item) {
        <div class="orb-card">
          <app-form [fields]="fields" [item]="item" [readonly]="!canWrite" />
          @if (freeFields.length) {
            <app-freefields [freeFields]="freeFields" [item]="item" [readonly]="!canWrite" />
          }
        </div>
      }
    </ion-content>
    <ion-footer class="orb-actions">
      @if (id && changed && !type.opensNew) {
        <ion-button fill="outline" (click)="cancelChange()">{{ 'CANCEL' | translate }}</ion-button>
      }
      <ion-button [disabled]="!canSave" (click)="saveItem()">{{ 'SAVE' | translate }}</ion-button>
    </ion-footer>
  `,
})
export default class CatalogueCreatePage extends CatalogueRecordPage {
  private router = inject(Router);

  /**
   * Free fields are drawn by a component of their own, so their rows are built here again to check
   * them for completeness along with the ordinary fields. Without a change or the right to write,
   * the button stays disabled.
   */
  get canSave(): boolean {
    const rows = freeFieldRows(this.freeFields, { type: '', wo_type_code: '', readonly: false }, this.basic);
    return this.canWrite && this.changed && isComplete(this.fields, this.item) && isComplete(rows, this.item);
  }

  async saveItem() {
    const { service, type } = this;
    const updated = 'DIALOG.SUCCESSFULLY_UPDATED';
    if (this.id) {
      // The record is addressed by the code in the item, while the way back uses the id from the
      // address. If save gives something falsy, the form stays open.
      if (await this.save((item) => service.update(item[type.code], item), updated)) await this.leave([`/stock/${type.path}`, this.id]);
      return;
    }
    if (!(await this.create((item) => service.add(item), type.opensNew ? updated : ''))) return;
    const code = this.item[type.code];
    // Not awaited: the page is left while the message is still showing. Kinds with opensNew passed
    // their message to create above instead.
    if (!type.opensNew) this.dialogCtrl.stdAlert('DIALOG.SUCCESS', 'DIALOG.SUCCESSFULLY_SAVED', 'OK');
    // The new record takes the form's place in the history, so going back doesn't return to the
    // form. Without a code there is no page to open, and the list is used.
    if (type.opensNew && code) await this.router.navigate([`/stock/${type.path}`, code], { replaceUrl: true });
    else await this.leave(`/stock/${type.path}-list`); // it shows the code that the server gave
  }
  async cancelChange() {
    if (await this.cancel()) this.dialogCtrl.presentToast('DIALOG.CANCEL_EDIT');
  }
}
