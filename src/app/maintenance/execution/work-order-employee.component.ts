import { Component, Input, OnInit, ViewChild, inject } from '@angular/core';
import { DialogService } from '../../core/dialog.service';
import { Id } from '../../core/id';
import { TimeService } from '../../core/time.service';
import { UserService } from '../../core/user.service';
import { WorkOrder, WorkOrderEmployee } from '../../services/records/work-order';
import { WorkOrderService } from '../../services/records/work-order.service';
import { Field, FormComponent } from '../../shared/form/form.component';
import { Pickers } from '../../shared/pickers/pickers';
import { UI } from '../../shared/ui';
import { WorkOrderSettings } from '../work-order-settings';
import type { WorkOrderStore } from './work-order-store';
import { allocated, worked } from './work-order-times';

export type EmployeeResult =
  { result: 'added' | 'updated'; item: WorkOrderEmployee } | { result: 'batch_added'; item: WorkOrderEmployee[] };
const INCIDENTS = 250;

const changesOf = <Row extends object>(item: Row, before: Row): Partial<Row> =>
  Object.fromEntries(Object.entries(item).filter(([field, value]) => value !== before[field as keyof Row])) as Partial<Row>;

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
      <div class="orb-card"><app-form [fields]="fields" [item]="item" /></div>
      <div class="orb-actions">
        <ion-button expand="block" [disabled]="!canSave" (click)="save()">{{ 'SAVE' | translate }}</ion-button>
      </div>
    </ion-content>
  `,
})
export class WorkOrderEmployeeComponent implements OnInit {
  private settings = inject(WorkOrderSettings);
  private dialogCtrl = inject(DialogService);
  private pickers = inject(Pickers);
  private time = inject(TimeService);
  private userService = inject(UserService);
  private woService = inject(WorkOrderService);
  @ViewChild(FormComponent) private form?: FormComponent<WorkOrderEmployee>;

  @Input() action: 'add' | 'update' = 'add';
  @Input() wo_id: Id = '';
  /** Several work orders at once; it fails when one of them is closed by now. */
  @Input() chosen?: () => Promise<Id[]>;
  @Input() multi_select = false;
  @Input() page_id = 2;
  /** The open work order, which proposes the times, and the row that is changed. */
  @Input() store?: WorkOrderStore;
  @Input() employee?: WorkOrderEmployee;

  item = new WorkOrderEmployee();
  selection: WorkOrderEmployee[] = [];
  private before = '';

  constructor() {
    this.dialogCtrl.guard(() => this.selection.length > 0 || JSON.stringify(this.item) !== this.before);
  }
  async ngOnInit() {
    this.item = this.action === 'update' ? { ...this.employee! } : this.proposed();
    this.before = JSON.stringify(this.item);
    if (this.action === 'add') await (this.multi_select ? this.openEmployeesBatchModal() : this.openEmpModal());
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
        between: worked(item),
      },
    ];
    return [person, ...(this.page_id === INCIDENTS ? incident : planning), ...work];
  };

  get canSave(): boolean {
    return !!this.form?.valid && (this.action === 'update' || !this.multi_select || this.selection.length > 0);
  }
  private get scope() {
    return { wo_id: this.wo_id || undefined, in_wo: true, page_id: this.page_id };
  }
  private pickEmployee() {
    return this.pickers.employee(this.scope);
  }
  private async openEmpModal() {
    const picked = await this.pickEmployee();
    if (picked) Object.assign(this.item, { employee_id: picked.id, employee: picked.label });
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

  async save() {
    let result: EmployeeResult | undefined;
    const saved = await this.dialogCtrl.run(async () => (result = await this.send()), {
      toast: this.action === 'add' ? 'DIALOG.SUCCESSFULLY_SAVED' : undefined,
    });
    if (saved) await this.dialogCtrl.close(result);
  }
  private async send(): Promise<EmployeeResult> {
    const { item, wo_id, store } = this;
    if (this.action === 'update') {
      await store!.changeEmployee(item.wo_employee_id!, () => changesOf(item, this.employee!));
      return { result: 'updated', item };
    }
    await store?.mustBeOpen();
    if (!this.multi_select) {
      const { data } = await this.woService.addEmployee(wo_id, item);
      return { result: 'added', item: { ...item, wo_employee_id: data.id } };
    }
    const employees = this.selection.map(({ employee_id, employee }) => ({ ...item, employee_id, employee }));
    const { data } = await (this.chosen
      ? this.woService.addWOEmpBatch({ employees, wo_ids: await this.chosen() })
      : this.woService.addEmployeeBatch(wo_id, employees));
    return { result: 'batch_added', item: data.employees };
  }
}
