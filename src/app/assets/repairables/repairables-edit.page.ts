/*
 * Lets a user with the write right change one repairable and then returns to its page. The id
 * input drives both ends: load reads the record with it, and saveItem writes back to the same id.
 * In between, the form edits the item held by the base class, whose changed flag decides whether
 * the cancel button shows and, with the required fields, whether saving is possible.
 */
import { Component, Input, inject } from '@angular/core';
import { IonFooter } from '@ionic/angular';
import { TranslationService } from '../../core/translation.service';
import { RepairablesService } from '../../services/records/repairables.service';
import { Field, isComplete } from '../../shared/form/form.component';
import { RecordPage } from '../../shared/page/record-page';
import { UI } from '../../shared/ui';
import { rights } from '../rights';
import { Repairable, lifeDates, repairableStatuses } from './repairable';

/** Changes what is known of a repairable. */
@Component({
  selector: 'app-repairables-edit',
  imports: [UI, IonFooter],
  template: `
    <app-header title="MENU.REPAIRABLE" />
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item) {
        <div class="orb-card"><app-form [fields]="fields" [item]="item" [readonly]="!canWrite" /></div>
      }
    </ion-content>
    @if (item && canWrite) {
      <ion-footer class="orb-actions">
        @if (changed) {
          <ion-button fill="outline" (click)="cancel('DIALOG.CANCEL_EDIT')">{{ 'CANCEL' | translate }}</ion-button>
        }
        <ion-button [disabled]="!canSave" (click)="saveItem()">{{ 'SAVE' | translate }}</ion-button>
      </ion-footer>
    }
  `,
})
export default class RepairablesEditPage extends RecordPage<Repairable> {
  private repairables = inject(RepairablesService);
  protected override right = rights.repairables;
  @Input() id = '';
  fields: Field<Repairable>[] = [
    { key: 'asset_name', label: 'NAME', required: true },
    { key: 'asset_status', label: 'STATUS', kind: 'select', options: repairableStatuses(inject(TranslationService)) },
    { key: 'asset_serial_number', label: 'ASSET_P.SERIAL_NUMBER' },
    { key: 'asset_acquisition_price', label: 'ASSET_P.ACQUISITION_PRICE' },
    ...lifeDates.map((date) => ({ ...date, kind: 'date' as const })),
  ];

  /**
   * The item is asserted to exist because the template reads this getter just inside its check for
   * an item; a caller outside that check would need its own.
   */
  get canSave(): boolean {
    return this.changed && isComplete(this.fields, this.item!);
  }
  protected async load() {
    return { item: (await this.repairables.read(this.id)).data.item as Repairable };
  }
  async saveItem() {
    // The call is handed to save as a function, so that save decides when it runs and with which
    // record. The page is left only if save reports success; otherwise the user stays in the form.
    const update = (repairable: Repairable) => this.repairables.update(this.id, repairable);
    if (await this.save(update, 'DIALOG.SUCCESSFULLY_UPDATED')) await this.leave(['/assets/repairables', this.id]);
  }
}
