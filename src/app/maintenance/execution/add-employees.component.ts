/*
 * Collects people and one set of times in a dialog and sends them together. `ngOnInit` proposes
 * the times from the open work order, and entering the view opens the picker at once, which fills
 * `people`. `save` passes `add` to `send`, and `add` chooses the request: with a `store` the
 * people go to that work order, without one to those in `wo_ids`.
 */
import { Component, Input, OnInit, inject } from '@angular/core';
import { IonModalToken } from '@ionic/angular/common';
import { DialogService } from '../../core/dialog.service';
import { Refusal } from '../../core/failure';
import { Id } from '../../core/id';
import { TimeService } from '../../core/time.service';
import { WorkOrderEmployee } from '../../services/records/work-order';
import { WorkOrderService } from '../../services/records/work-order.service';
import type { Send } from '../../shared/page/record-page';
import type { PickedItem } from '../../shared/pickers/picker.component';
import { Pickers } from '../../shared/pickers/pickers';
import { Creation, holds } from '../../shared/sending';
import { UI } from '../../shared/ui';
import { rights } from '../rights';
import { EmployeeFields } from './employee-fields';
import type { WorkOrderStore } from './work-order-store';

/** Puts people on the open work order, or on all that were chosen in a list. Each of them gets the same times. */
@Component({
  selector: 'app-add-employees',
  imports: [UI],
  template: `
    <app-header heading="EMPLOYEES" />
    <ion-content>
      <app-lines heading="SELECT_AN_EMPLOYEE" [rows]="people" [canEdit]="true" (add)="choose()" (remove)="leaveOut($event)">
        <ng-template [rowOf]="people" let-person>
          <ion-label class="ion-text-wrap">{{ person.label }}</ion-label>
          <ion-badge slot="end" color="warning">{{ 'NEW' | translate }}</ion-badge>
        </ng-template>
      </app-lines>
      <div class="orb-card"><app-form #form [fields]="fields" [item]="times" /></div>
      <div class="orb-actions">
        <ion-button expand="block" [disabled]="!people.length || !form.valid" (click)="save()">{{ 'SAVE' | translate }}</ion-button>
      </div>
    </ion-content>
  `,
})
export class AddEmployeesComponent implements OnInit {
  /**
   * Kept for the life of the dialog and not made anew in `add`, so a second try at saving goes
   * through the same object.
   */
  private creation = new Creation();
  private dialog = inject(IonModalToken);
  private dialogCtrl = inject(DialogService);
  private employeeFields = inject(EmployeeFields);
  private pickers = inject(Pickers);
  private time = inject(TimeService);
  private woService = inject(WorkOrderService);
  /** The open work order. */
  @Input() store?: WorkOrderStore;
  /** Those that were chosen in a list. */
  @Input() wo_ids: Id[] = [];
  /** Older servers take one person at a time. */
  @Input() canMultiSelect = true;
  @Input() page_id = rights.workOrders;
  /**
   * Whoever opens the dialog can pass another way of sending. Its result has to be truthy on
   * success, because `save` closes the dialog on that alone.
   */
  @Input() send: Send = (call, options) => this.dialogCtrl.run(call, options);

  people: PickedItem[] = [];
  times = new WorkOrderEmployee();
  /**
   * An arrow function, so `page_id` and `store` are read when it is called. While the class is
   * being constructed the inputs have not been set yet.
   */
  fields = (times: WorkOrderEmployee) => this.employeeFields.of(times, this.page_id, this.store?.data.item);

  constructor() {
    // One listed person makes the condition true. Changed times alone do not.
    this.dialogCtrl.guard(() => this.people.length > 0);
  }
  /** What is planned for the open work order is proposed for its people. */
  ngOnInit() {
    if (!this.store) return;
    const { wo_schedule_time, wo_target_time, wo_speciality_id, speciality } = this.store.data.item;
    const now = this.time.now();
    // A planned start that has passed is replaced by the present: planned for 08:00 and opened at
    // 09:30 gives 09:30, while a plan for 11:00 stays. Without a planned start it is null, and no
    // hours are proposed either.
    const begin = wo_schedule_time && this.time.isAfter(now, wo_schedule_time) ? now : wo_schedule_time || null;
    // Hours are proposed while the target lies after the begin. With a begin of 09:30, a target of
    // 11:00 leaves time to propose, but a target of 09:00 gives null instead of a negative
    // duration.
    const isLeft = begin && wo_target_time && this.time.isAfter(wo_target_time, begin);
    Object.assign(this.times, {
      speciality,
      wo_employee_speciality_id: wo_speciality_id,
      wo_allocated_time: begin,
      wo_allocated_hour: isLeft ? this.time.timeDifference(begin, wo_target_time) : null,
    });
  }
  ionViewWillEnter() {
    return this.choose();
  }

  /** Nobody twice, however often the list is opened. */
  async choose() {
    const scope = { wo_id: this.store?.wo_id, in_wo: true, page_id: this.page_id };
    if (!this.canMultiSelect) {
      const person = await this.pickers.employee(scope);
      // The new person replaces the earlier one, since the single request for an open work order
      // takes just `employees[0]`. Closing the picker without a choice keeps who was there.
      if (person) this.people = [person];
      return;
    }
    // No choice counts as an empty one, so the list stays as it is. With ids 4 and 7 listed,
    // picking 7 and 9 adds just 9 at the end.
    const picked: PickedItem[] = (await this.pickers.employees(scope)) ?? [];
    this.people = [...this.people, ...picked.filter(({ id }) => !holds(this.people, 'id', id))];
  }
  leaveOut(person: PickedItem) {
    this.people = this.people.filter((other) => other !== person);
  }

  async save() {
    if (await this.send(() => this.add(), { toast: 'DIALOG.SUCCESSFULLY_SAVED' })) await this.dialog.dismiss(true);
  }
  private async add() {
    const { canMultiSelect, people, store, times, wo_ids, woService } = this;
    const employees = people.map(({ id, label }) => ({ ...times, employee_id: id, employee: label }));
    // Two people and three work orders travel in one request, not in six.
    if (!store) return this.creation.send(() => woService.addWOEmpBatch({ employees, wo_ids }));
    const isThere = ({ id }: PickedItem) => holds(store.data.employees, 'employee_id', id);
    if (people.some(isThere)) {
      // Whoever is on the work order already leaves the list before the refusal is thrown. Nothing
      // has been sent by then, so the next save can go ahead with those who remain.
      this.people = people.filter((person) => !isThere(person));
      throw new Refusal('DIALOG.ON_LIST_ALREADY');
    }
    return canMultiSelect ? woService.addEmployeeBatch(store.wo_id, employees) : woService.addEmployee(store.wo_id, employees[0]);
  }
}
