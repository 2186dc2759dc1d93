/*
 * Edits the head of a work order in a dialog whose form is built from a list of fields. Loading
 * refreshes the page below through the store and sends what waits, then takes a copy of the
 * store's item to type in. Submitting passes the update to the save of the base class and closes
 * the dialog with the edited item.
 */
import { Component, Input, inject } from '@angular/core';
import { TranslationService } from '../../core/translation.service';
import { SyncWorkorderService } from '../../services/offline/sync-workorder.service';
import { StatusCatalog } from '../../services/records/status';
import { WorkOrder, WorkOrderStatus } from '../../services/records/work-order';
import { WorkOrderService } from '../../services/records/work-order.service';
import { Field, isComplete } from '../../shared/form/field';
import { LineFormComponent } from '../../shared/lines/line-form.component';
import { RecordPage } from '../../shared/page/record-page';
import { Pickers } from '../../shared/pickers/pickers';
import { WorkOrderSettings } from '../work-order-settings';
import { isClosed } from './work-order-data';
import type { WorkOrderStore } from './work-order-store';

/** The head of a work order: what, when, by whom and at whose cost. */
@Component({
  selector: 'app-work-order-edit',
  imports: [LineFormComponent],
  template: `<app-line-form heading="WO_P.UPDATE" [page]="this" />`,
})
export class WorkOrderEditComponent extends RecordPage<WorkOrder> {
  private pickers = inject(Pickers);
  private settings = inject(WorkOrderSettings);
  private sync = inject(SyncWorkorderService);
  private translate = inject(TranslationService);
  private woService = inject(WorkOrderService);
  @Input({ required: true }) store!: WorkOrderStore;

  /**
   * Object.entries gives the keys as text, so they become numbers both for the comparison and for
   * the id of the option. Statuses above confirmed are left out: this form can't archive or
   * cancel.
   */
  private statuses = Object.entries(StatusCatalog['wo'])
    .filter(([status]) => Number(status) <= WorkOrderStatus.confirmed)
    .map(([status, { name }]) => ({ id: Number(status), label: this.translate.instant(name) }));
  /**
   * Must stay below the services and statuses: the initialiser reads them at once. The two hidden
   * flags are therefore fixed when the dialog is created, while the pick functions run later.
   */
  fields: Field<WorkOrder>[] = [
    { key: 'wo_name', label: 'WO_P.NAME', required: true },
    { key: 'wo_failure_time', label: 'WO_P.FAILURE_TIME', kind: 'date-time' },
    { key: 'wo_schedule_time', label: 'WO_P.SCHEDULE_TIME', kind: 'date-time' },
    { key: 'wo_target_time', label: 'WO_P.TARGET_TIME', kind: 'date-time' },
    { key: 'wo_start_time', label: 'WO_P.START_TIME', kind: 'date-time', hidden: !this.settings.editsStart },
    { key: 'wo_responsible', id: 'wo_responsible_id', label: 'RESPONSIBLE', pick: () => this.pickers.employee({ resp: true }) },
    { key: 'type', id: 'wo_type_id', label: 'TYPE', pick: () => this.pickers.type() },
    { key: 'priority', id: 'wo_priority_id', label: 'PRIORITY', pick: this.pickers.priority },
    { key: 'speciality', id: 'wo_speciality_id', label: 'SPECIALITY', pick: this.pickers.speciality },
    { key: 'wo_status', label: 'WO_P.STATUS', kind: 'select', options: this.statuses, hidden: !this.settings.editsStatus },
    { key: 'cost_center', id: 'wo_cost_center_id', label: 'COST_CENTER', pick: this.pickers.costCentre },
    { key: 'wo_external_cost', label: 'WO_P.EXTERNAL_COSTS', kind: 'number' },
    { key: 'wo_description', label: 'WO_P.DESCRIPTION', kind: 'rich-text' },
  ];

  /**
   * False until load has delivered an item, and again whenever the required name is missing.
   */
  get ready(): boolean {
    return !!this.item && isComplete(this.fields, this.item);
  }
  /** The page below shows what is read here. What waits on the phone goes ahead: then it is read once more. */
  protected async load() {
    await this.store.page.reload(); // where nothing answers nobody waits for the rest
    await this.sync.flushWorkOrder(this.store.wo_id);
    // A shallow copy: what is typed replaces values here and leaves the item that the page below
    // shows as it was, also when the user gives up.
    return { item: { ...this.store.data.item } as WorkOrder };
  }
  protected override isLocked(item: WorkOrder): boolean {
    return isClosed(item);
  }
  async submit() {
    const save = (item: WorkOrder) => this.woService.update(this.store.wo_id, item);
    // A save without success leaves the dialog open with what was typed. Otherwise the opener
    // receives the item.
    if (await this.save(save, 'DIALOG.SUCCESSFULLY_UPDATED')) await this.dialog!.dismiss(this.item);
  }
}
