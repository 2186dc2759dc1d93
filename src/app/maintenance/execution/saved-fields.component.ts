import { Component, DoCheck, Input, inject } from '@angular/core';
import { WorkOrder } from '../../services/records/work-order';
import { WorkOrderService } from '../../services/records/work-order.service';
import { hhmmToSecond } from '../../services/util.service';
import { FieldChange, Fields, tableOf } from '../../shared/form/field';
import { FormComponent } from '../../shared/form/form.component';
import { RecordForm } from '../../shared/page/record-form';
import { isEmpty } from '../../shared/values';
import { WorkOrderData } from './work-order-data';
import { WorkOrderStore } from './work-order-store';

type Values = Record<string, any>;
/** Fields of the work order itself; all others are free fields. */
const own = Object.keys(new WorkOrder());
/** The server lets only these be emptied: in others the stored value comes back. */
const clearable = ['wo_downtime', 'wo_prod_losses'];
/** Durations travel in seconds; losses in a unit of their own have no colon. */
export const storedValue = (field: string, value: unknown): unknown =>
  clearable.includes(field) && String(value).includes(':') ? hhmmToSecond(value) : value;

/** Rows of the open work order, free fields among them, that are saved one by one as they are edited. */
@Component({
  selector: 'app-saved-fields',
  imports: [FormComponent],
  template: `<app-form [fields]="fields" [item]="item!" [readonly]="!store.canWrite" (changed)="send($event)" />`,
})
export class SavedFieldsComponent extends RecordForm<Values> implements DoCheck {
  store = inject(WorkOrderStore);
  private woService = inject(WorkOrderService);
  @Input({ required: true }) fields!: Fields<any>;
  private shown?: WorkOrderData;

  constructor() {
    super();
    this.store.join(() => this);
  }
  get canWrite(): boolean {
    return this.store.canWrite;
  }
  private get stored(): Values {
    const { item, wo_freefields } = this.store.data;
    return { ...item, ...wo_freefields };
  }
  /** The work order was read again, or changed elsewhere: what is typed and not stored yet stays. */
  ngDoCheck() {
    if (this.shown === this.store.data) return;
    this.shown = this.store.data;
    this.receive(this.stored);
  }

  async send(change: FieldChange) {
    const { fieldName: field, fieldValue, fields } = change;
    if (isEmpty(fieldValue) && !clearable.includes(field)) return void (this.item![field] = this.stored[field]);
    const { woService } = this;
    const { wo_id } = this.store;
    const shown = Object.fromEntries(fields.map((name) => [name, this.item![name]]));
    const value = storedValue(field, fieldValue);
    const isOwn = own.includes(field);
    const call = () => (isOwn ? woService.patch(wo_id, field, value) : woService.patchFreefield(wo_id, field, value));
    const says = this.texts.of(tableOf(this.fields, this.item!), this.item!, [field]).join();
    const entry = { kind: isOwn ? 'field' : 'freefield', wo_id, field, value, shown, says } as const;
    const isKept = await this.patch(change, () => this.store.send([entry], 'DIALOG.SUCCESSFULLY_SAVED', call));
    if (!isKept) await this.store.page.reloadIfStale(); // the work order may be closed by now
  }
  /** The phone stores each change at once, and sends them in their order. */
  protected override queue(send: () => Promise<boolean>): Promise<boolean> {
    const sending = send();
    this.saving = Promise.all([this.saving, sending]).then(() => sending);
    return sending;
  }
}
