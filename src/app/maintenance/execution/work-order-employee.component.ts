import { Component, Input, inject } from '@angular/core';
import { Id } from '../../core/id';
import { WorkOrderEmployee } from '../../services/records/work-order';
import { WorkOrderService } from '../../services/records/work-order.service';
import { Field, isComplete } from '../../shared/form/field';
import { LineFormComponent } from '../../shared/lines/line-form.component';
import { RecordPage } from '../../shared/page/record-page';
import { Pickers } from '../../shared/pickers/pickers';
import { rights } from '../rights';
import { EmployeeFields } from './employee-fields';
import { isClosed } from './work-order-data';
import type { WorkOrderStore } from './work-order-store';

/** Changes the times of somebody who works on the open work order, with or without a network. */
@Component({
  selector: 'app-work-order-employee',
  imports: [LineFormComponent],
  template: `<app-line-form heading="EMPLOYEES" [page]="this" />`,
})
export class WorkOrderEmployeeComponent extends RecordPage<WorkOrderEmployee> {
  private employeeFields = inject(EmployeeFields);
  private pickers = inject(Pickers);
  private woService = inject(WorkOrderService);
  @Input({ required: true }) store!: WorkOrderStore;
  @Input({ required: true }) wo_employee_id!: Id;
  @Input() page_id = rights.workOrders;

  fields = (row: WorkOrderEmployee): Field<WorkOrderEmployee>[] => [
    { key: 'employee', id: 'employee_id', label: 'SELECT_AN_EMPLOYEE', required: true, pick: () => this.pickEmployee() },
    ...this.employeeFields.of(row, this.page_id, this.store.data.item),
  ];
  private pickEmployee() {
    return this.pickers.employee({ wo_id: this.store.wo_id, in_wo: true, page_id: this.page_id });
  }
  get ready(): boolean {
    return !!this.item && isComplete(this.fields, this.item);
  }

  /** It opens with what the page shows. Before anything is sent that is read again. */
  protected async load() {
    if (this.item) await this.store.page.reload({ ifAnswered: true });
    return { item: { ...this.store.employee(this.wo_employee_id) } };
  }
  protected override isLocked(): boolean {
    return isClosed(this.store.data.item);
  }
  async submit() {
    if (await this.save((row) => this.send(row), '')) await this.dialog!.dismiss(true);
  }
  /** Only what was changed waits on the phone: the rest of the row may be a colleague's by then. */
  private send(row: WorkOrderEmployee) {
    const { store, wo_employee_id, woService } = this;
    const { wo_id } = store;
    const changed = this.edits();
    const says = this.texts.of(this.fields(row), changed).join('\n');
    const call = () => woService.updateEmployee(wo_id, wo_employee_id, row);
    return store.send([{ kind: 'employee', wo_id, employee: { ...changed, wo_employee_id }, says }], '', call);
  }
}
