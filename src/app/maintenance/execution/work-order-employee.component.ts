import { Component, Input, inject } from '@angular/core';
import { Refusal } from '../../core/failure';
import { Id } from '../../core/id';
import { TimeService } from '../../core/time.service';
import { WorkOrder, WorkOrderEmployee } from '../../services/records/work-order';
import { WorkOrderService } from '../../services/records/work-order.service';
import { Field, isComplete } from '../../shared/form/field';
import { RecordPage } from '../../shared/page/record-page';
import { Pickers } from '../../shared/pickers/pickers';
import { holds } from '../../shared/sending';
import { UI } from '../../shared/ui';
import { WorkOrderSettings } from '../work-order-settings';
import { isClosed } from './work-order-data';
import type { WorkOrderStore } from './work-order-store';
import { allocated } from './work-order-times';

const INCIDENTS = 250;

/** Puts people on work orders, or changes one person's times. */
@Component({
  selector: 'app-work-order-employee',
  imports: [UI],
  template: `
    <app-header title="EMPLOYEES" [modal]="true" />
    <ion-content>
      @if (multi_select && action === 'add') {
        <app-lines
          title="SELECT_AN_EMPLOYEE"
          [rows]="selection"
          [canEdit]="true"
          (add)="openEmployeesBatchModal()"
          (remove)="deleteEmployee($event)"
        >
          <ng-template [rowOf]="selection" let-row>
            <ion-label class="ion-text-wrap">{{ row.employee }}</ion-label>
            <ion-badge slot="end" color="warning">{{ 'NEW' | translate }}</ion-badge>
          </ng-template>
        </app-lines>
      }
      @if (item) {
        <div class="orb-card"><app-form [fields]="fields" [item]="item" /></div>
        <div class="orb-actions">
          <ion-button expand="block" [disabled]="!canSave" (click)="submit()">{{ 'SAVE' | translate }}</ion-button>
        </div>
      }
    </ion-content>
  `,
})
export class WorkOrderEmployeeComponent extends RecordPage<WorkOrderEmployee> {
  private settings = inject(WorkOrderSettings);
  private pickers = inject(Pickers);
  private time = inject(TimeService);
  private woService = inject(WorkOrderService);

  @Input() action: 'add' | 'update' = 'add';
  @Input() wo_id: Id = '';
  /** Several at once. */
  @Input() wo_ids?: Id[];
  @Input() multi_select = false;
  @Input() page_id = 2;
  /** The open work order, which proposes the times, and the row that is changed. */
  @Input() store?: WorkOrderStore;
  @Input() employee?: WorkOrderEmployee;

  selection: WorkOrderEmployee[] = [];

  override isFormDirty(): boolean {
    return super.isFormDirty() || this.selection.length > 0;
  }
  override async ionViewWillEnter() {
    await super.ionViewWillEnter();
    if (this.action === 'add') await (this.multi_select ? this.openEmployeesBatchModal() : this.openEmpModal());
  }
  /** A row opens with what the page shows, without a network too. Before anything is sent it is read. */
  protected async load() {
    if (this.action === 'add') return { item: this.proposed() };
    if (this.item) await this.store!.page.readAgain(true);
    return { item: { ...this.store!.employee(this.employee!.wo_employee_id!) } };
  }
  protected override isLocked(): boolean {
    return !!this.store && isClosed(this.store.data.item);
  }

  private get work_order(): WorkOrder | undefined {
    return this.store?.data.item;
  }
  private proposed(): WorkOrderEmployee {
    const { wo_schedule_time = '', wo_target_time = '', wo_speciality_id = null, speciality = null } = this.work_order ?? {};
    const now = this.time.now();
    const wo_allocated_time = wo_schedule_time && this.time.isAfter(now, wo_schedule_time) ? now : wo_schedule_time || null;
    const later = wo_allocated_time && wo_target_time && this.time.isAfter(wo_target_time, wo_allocated_time);
    return Object.assign(new WorkOrderEmployee(), {
      wo_allocated_time,
      wo_allocated_hour: later ? this.time.timeDifference(wo_allocated_time, wo_target_time) : null,
      wo_employee_speciality_id: wo_speciality_id,
      speciality,
    });
  }
  fields = (item: WorkOrderEmployee): Field<WorkOrderEmployee>[] => {
    const { requiredTimes: required, mayChangeWorkedTimes } = this.settings;
    const readonly = !mayChangeWorkedTimes(this.userService.getEmployeeRole());
    const person: Field<WorkOrderEmployee> = {
      key: 'employee',
      id: 'employee_id',
      label: 'SELECT_AN_EMPLOYEE',
      required: true,
      hidden: this.multi_select && this.action === 'add',
      pick: () => this.pickEmployee(),
    };
    const planning: Field<WorkOrderEmployee>[] = [
      { key: 'speciality', id: 'wo_employee_speciality_id', label: 'SPECIALITY', pick: this.pickers.speciality },
      { key: 'wo_allocated_time', label: 'WO_P.ALLOCATED_TIME', kind: 'date-time', required: required[0] },
      {
        key: 'wo_allocated_hour',
        label: 'WO_P.ALLOCATED_HOURS',
        kind: 'duration',
        required: required[1],
        between: allocated(item, this.work_order),
      },
    ];
    const incident: Field<WorkOrderEmployee>[] = [
      { key: 'employee_ff_4', label: '部门' },
      { key: 'helpers', label: '配合人员' },
      { key: 'tasks', label: '任务详情' },
    ];
    const work: Field<WorkOrderEmployee>[] = [
      { key: 'wo_worked_time', label: 'WO_P.WORKED_TIME', kind: 'date-time', required: required[2] && 'marked', readonly },
      {
        key: 'wo_worked_hour',
        label: 'WO_P.WORKED_HOURS',
        kind: 'duration',
        required: required[3],
        readonly,
        between: [item.wo_worked_time],
      },
    ];
    return [person, ...(this.page_id === INCIDENTS ? incident : planning), ...work];
  };

  get canSave(): boolean {
    return isComplete(this.fields, this.item!) && (this.action === 'update' || !this.multi_select || this.selection.length > 0);
  }
  private get scope() {
    return { wo_id: this.wo_id || undefined, in_wo: true, page_id: this.page_id };
  }
  private pickEmployee() {
    return this.pickers.employee(this.scope);
  }
  private async openEmpModal() {
    const picked = await this.pickEmployee();
    if (picked) Object.assign(this.item!, { employee_id: picked.id, employee: picked.label });
  }
  /** Nobody twice, however often the list is opened. */
  async openEmployeesBatchModal() {
    const picked = (await this.pickers.employees(this.scope)) ?? [];
    const added = picked.filter(({ id }) => !this.selection.some((row) => row.employee_id === id));
    this.selection = [...this.selection, ...added.map(({ id, label }) => new WorkOrderEmployee({ employee_id: id, employee: label }))];
  }
  deleteEmployee(row: WorkOrderEmployee) {
    this.selection = this.selection.filter((other) => other !== row);
  }

  async submit() {
    if (this.action === 'update') {
      const { wo_employee_id } = this.item!;
      const says = () => this.texts.of(this.fields(this.item!), this.edits()).join('\n');
      if (!(await this.save(() => this.store!.changeEmployee(wo_employee_id!, this.edits(), says()), ''))) return;
      return this.dialogCtrl.close(true);
    }
    if (await this.dialogCtrl.run(() => this.add(), { toast: 'DIALOG.SUCCESSFULLY_SAVED' })) await this.dialogCtrl.close(true);
  }
  private async add() {
    const { multi_select, store, wo_id, wo_ids, woService } = this;
    const item = this.item!;
    const people = multi_select ? this.selection.map(({ employee_id, employee }) => ({ ...item, employee_id, employee })) : [item];
    if (wo_ids) return this.creation.send(() => woService.addWOEmpBatch({ employees: people, wo_ids }));
    await store?.page.mustBeOpen();
    const isThere = ({ employee_id }: WorkOrderEmployee) => holds(store?.data.employees ?? [], 'employee_id', employee_id);
    if (people.some(isThere)) {
      this.selection = this.selection.filter((row) => !isThere(row));
      throw new Refusal('DIALOG.ON_LIST_ALREADY');
    }
    return multi_select ? woService.addEmployeeBatch(wo_id, people) : woService.addEmployee(wo_id, item);
  }
}
