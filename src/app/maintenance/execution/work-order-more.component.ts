/*
 * Joins the loss fields and the customer's free fields into one form and lists his free tables
 * below it. The definitions come from BasicService, while the loss fields come from
 * WorkOrderRules, which also decides which of them are hidden or required. A tap on a table opens
 * it in a dialog that shares this component's store.
 */
import { Component, inject } from '@angular/core';
import { BasicService } from '../../core/basic.service';
import { DialogService } from '../../core/dialog.service';
import { WorkOrder } from '../../services/records/work-order';
import { freeFieldRows } from '../../shared/form/free-fields';
import { UI } from '../../shared/ui';
import { WorkOrderSettings } from '../work-order-settings';
import { SavedFieldsComponent } from './saved-fields.component';
import { WorkOrderFreetablesPage } from './work-order-freetables.page';
import { WorkOrderRules } from './work-order-rules';
import { WorkOrderStore } from './work-order-store';

/** What the failure cost, and what else the customer wants to know: fields and tables of his own. */
@Component({
  selector: 'app-work-order-more',
  imports: [UI, SavedFieldsComponent],
  template: `
    @if (freeFields.length || settings.losses.downtime || settings.losses.quantity) {
      <ion-item-divider>{{ 'MORE' | translate }}</ion-item-divider>
      <div class="orb-card">
        <app-saved-fields [fields]="fields" />
        @for (table of freeTables; track table.freetable_name) {
          <ion-item button [detail]="true" (click)="openFreeTable(table)">{{ table.freetable_description }}</ion-item>
        }
      </div>
    }
  `,
})
export class WorkOrderMoreComponent {
  private basic = inject(BasicService);
  private dialogCtrl = inject(DialogService);
  private rules = inject(WorkOrderRules);
  private store = inject(WorkOrderStore);
  settings = inject(WorkOrderSettings);
  /**
   * Fields and tables are asked for once, when the component is created.
   */
  freeFields = this.basic.getFreefields('wo');
  freeTables = this.basic.getFreeTables('wo');

  /**
   * An arrow function, because the template passes it on as a value and it must keep its this.
   * Losses come first, then the free fields for the type of the given work order.
   */
  fields = (wo: WorkOrder) => {
    const own = freeFieldRows(this.freeFields, this.basic, { type_code: wo.type_code });
    return [...this.rules.lossFields(wo), ...own];
  };
  openFreeTable({ freetable_name: freetable, freetable_description: title }: { freetable_name: string; freetable_description: string }) {
    const { store } = this;
    // With the store the table's page can tell whether the work is closed and can reload it after
    // a change.
    return this.dialogCtrl.open(WorkOrderFreetablesPage, { work: store, data: { freetable, code: store.wo_id, title } });
  }
}
