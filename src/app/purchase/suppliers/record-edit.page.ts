/*
 * Shows the cards of a supplier or contract as a form and saves what was entered. The base class
 * loads the record, or a blank one, and builds the cards; this page checks that they are complete
 * and then updates or adds. Where the user goes afterwards depends on the kind: to the record
 * itself or back to the list.
 */
import { Component, ViewChild, inject } from '@angular/core';
import { Router } from '@angular/router';
import { IonFooter } from '@ionic/angular';
import { isComplete } from '../../shared/form/form.component';
import { FreefieldsComponent } from '../../shared/form/freefields.component';
import { UI } from '../../shared/ui';
import { RecordKindPage } from './record-kind-page';

/** Enters a supplier or a contract, or changes one. */
@Component({
  selector: 'app-purchase-record-edit',
  imports: [UI, IonFooter],
  template: `
    <app-header [title]="kind.title" />
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item) {
        @for (card of cards; track $index) {
          <div class="orb-card"><app-form [fields]="card" [item]="item" [readonly]="!canWrite" /></div>
        }
        @if (freeFields.length) {
          <ion-item-divider>{{ 'MENU.FREEFIELD/FREE_TABLE' | translate }}</ion-item-divider>
          <div class="orb-card"><app-freefields [freeFields]="freeFields" [item]="item" [readonly]="!canWrite" /></div>
        }
      }
    </ion-content>
    @if (item && canWrite) {
      <ion-footer class="orb-actions">
        <ion-button expand="block" [disabled]="!complete" (click)="saveItem()">{{ 'SAVE' | translate }}</ion-button>
      </ion-footer>
    }
  `,
})
export default class PurchaseRecordEditPage extends RecordKindPage {
  private router = inject(Router);
  protected readonly isForm = true;
  /**
   * Undefined as long as the template draws no free fields, which is also the case for a kind that
   * has none.
   */
  @ViewChild(FreefieldsComponent) private ownFields?: FreefieldsComponent;

  get complete(): boolean {
    // Comparing with false lets a missing free-fields component count as valid; a plain truth test
    // would keep the save button disabled for such records.
    return this.cards.every((fields) => isComplete(fields, this.item)) && this.ownFields?.isAllFieldsValid !== false;
  }

  saveItem() {
    return this.id ? this.update(this.id) : this.add();
  }
  private async update(code: string) {
    const update = (item: object) => this.service.update(code, item);
    // Leaves the form only if the save succeeded, so that entries are not lost after a failure.
    if (await this.save(update, 'DIALOG.SUCCESSFULLY_UPDATED')) await this.leave([`/purchase/${this.kind.path}`, code]);
  }
  private async add() {
    const { path, opensNew } = this.kind;
    // Filled by the callback below from the server's reply, since the code of a new record is
    // known only after it has been added.
    let code = '';
    const add = async (item: object) => {
      code = (await this.service.add(item)).data.new_code;
    };
    if (!(await this.create(add, opensNew ? 'DIALOG.SUCCESSFULLY_UPDATED' : ''))) return;
    // Replaces the form in the history, so that going back does not lead to the form for a record
    // that now exists.
    if (opensNew) return void (await this.router.navigate([`/purchase/${path}`, code], { replaceUrl: true }));
    this.dialogCtrl.stdAlert('DIALOG.SUCCESSFUL', 'DIALOG.SUCCESSFULLY_SAVED', 'OK');
    await this.leave(`/purchase/${path}-list`);
  }
}
