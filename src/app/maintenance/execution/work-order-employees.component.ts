/*
 * Lists the people on a work order and lets the user add, open, clock or remove them. The rows
 * come from the shared store, and changes go through its page or, for clocks, through the store
 * itself. The inputs decide which buttons are offered; the rules decide for each row whether it
 * opens and whether its clock can be used. Starting a clock may first ask the parent to start the
 * work, by way of the startWorkOrder output.
 */
import { Component, EventEmitter, Input, Output, inject } from '@angular/core';
import { DialogService } from '../../core/dialog.service';
import { UserService } from '../../core/user.service';
import { Entry, is } from '../../services/offline/changes';
import { SyncWorkorderService } from '../../services/offline/sync-workorder.service';
import { WorkOrderEmployee } from '../../services/records/work-order';
import { WorkOrderService } from '../../services/records/work-order.service';
import { holds } from '../../shared/sending';
import { UI } from '../../shared/ui';
import { isEmpty } from '../../shared/values';
import { AddEmployeesComponent } from './add-employees.component';
import { WorkOrderEmployeeComponent } from './work-order-employee.component';
import { WorkOrderRules } from './work-order-rules';
import { WorkOrderStore } from './work-order-store';

/** Who works on the open work order, and for how long: everybody has a clock. */
@Component({
  selector: 'app-wo-employees',
  imports: [UI],
  template: `
    @if (itemEditable) {
      <div class="orb-actions">
        <ion-button fill="outline" (click)="addMyself()">{{ 'WO_P.ADD_MYSELF' | translate }}</ion-button>
        @if (canAllocateEmploy) {
          <ion-button fill="outline" (click)="addOthers()">
            <ion-icon slot="start" name="add" />
            {{ 'ADD' | translate }}
          </ion-button>
        }
      </div>
    }
    @if (rows.length) {
      <div class="orb-card">
        @for (row of rows; track row.wo_employee_id) {
          @let opens = itemEditable && rules.mayEdit(row);
          @let acts = opens || (itemEditable && rules.isOwn(row));
          <div class="orb-row">
            <ion-item [button]="opens" [detail]="opens" (click)="opens && openEmpModal(row)">
              <ion-label class="ion-text-wrap">
                {{ row.employee }}
                @if (row.wo_worked_time) {
                  <p>{{ row.wo_worked_hour || (row.wo_worked_time | convertDatetime) }}</p>
                }
              </ion-label>
            </ion-item>
            @if (acts && isEmpty(row.wo_worked_hour)) {
              @if (isEmpty(row.wo_worked_time)) {
                <ion-button color="success" (click)="calculateWorkedHour(row, 'start')">{{ 'START' | translate }}</ion-button>
              } @else {
                <ion-button color="danger" (click)="calculateWorkedHour(row, 'stop')">{{ 'STOP' | translate }}</ion-button>
              }
            }
            @if (acts && canDelete) {
              <ion-button fill="clear" [attr.aria-label]="'DELETE' | translate" (click)="deleteEmployee(row)">
                <ion-icon slot="icon-only" name="trash-outline" />
              </ion-button>
            }
          </div>
        }
      </div>
    }
  `,
})
export class WorkOrderEmployeesComponent {
  private dialogCtrl = inject(DialogService);
  private store = inject(WorkOrderStore);
  private sync = inject(SyncWorkorderService);
  private userService = inject(UserService);
  private woService = inject(WorkOrderService);
  /**
   * The template asks two things of a row: mayEdit opens it in the dialog, while isOwn alone gives
   * its clock and, with canDelete, its delete button. Neither counts without itemEditable.
   */
  rules = inject(WorkOrderRules);
  /**
   * Chooses the clock button: with neither wo_worked_time nor wo_worked_hour it is START, with the
   * time alone it is STOP, and once the hours are filled there is none.
   */
  isEmpty = isEmpty;
  @Input() itemEditable = false;
  /** Others are added several at a time. */
  @Input() canMultiSelect = false;
  /** Others than the user himself may be added. */
  @Input() canAllocateEmploy = false;
  /** People may be taken away. */
  @Input() canDelete = false;
  /** The page id of the kind of work order. */
  @Input() page_id = 2;
  /** A clock was used before the work was started. */
  @Output() startWorkOrder = new EventEmitter<void>();

  /**
   * Read from the store each time, because a reload replaces its data; a list kept here would go
   * on showing the old rows.
   */
  get rows(): WorkOrderEmployee[] {
    return this.store.data.employees;
  }

  addMyself() {
    const employee_id = this.userService.getUserId();
    // The check runs when the action does, so it sees the rows of that moment. Whoever is on the
    // list already is not sent a second time, and the action still counts as done.
    const add = async () => holds(this.rows, 'employee_id', employee_id) || this.woService.addEmployee(this.store.wo_id, { employee_id });
    return this.store.page.act(add, { blocked: () => !this.itemEditable, toast: 'DIALOG.SUCCESSFULLY_SAVED' });
  }
  addOthers() {
    const { canMultiSelect, page_id, store } = this;
    return store.page.actIn(AddEmployeesComponent, { store, canMultiSelect, page_id }, { blocked: () => !this.itemEditable });
  }
  /**
   * Passes on the id and not the row: the dialog looks its row up in the store, also after a
   * reload.
   */
  async openEmpModal({ wo_employee_id }: WorkOrderEmployee) {
    const { page_id, store } = this;
    await this.dialogCtrl.open(WorkOrderEmployeeComponent, { store, wo_employee_id, page_id });
    await store.page.reloadIfStale();
  }

  /** A clock that runs can always be stopped, also while the work waits for something. */
  async calculateWorkedHour({ wo_employee_id }: WorkOrderEmployee, mode: 'start' | 'stop') {
    const { store } = this;
    // Stopping skips this and the next check. For a start, ensureStarted gets the event as its way
    // to ask for the work to begin; if it yields nothing truthy, the clock stays untouched.
    if (mode === 'start' && !(await store.ensureStarted(() => this.startWorkOrder.emit()))) return;
    // Looks the row up again by its id, since the one from the click may be older than the start
    // of the work. Without this a clock that already runs would be started a second time.
    if (mode === 'start' && !isEmpty(store.employee(wo_employee_id!).wo_worked_time)) return; // it was started with the work
    await this.dialogCtrl.run(() => store.keepClock(wo_employee_id!, mode));
  }
  /** What waits on the phone for this row goes with it. */
  deleteEmployee({ employee, wo_employee_id }: WorkOrderEmployee) {
    const { queue } = this.sync;
    const remove = async () => {
      // The server goes first: if it fails, the error skips the lines below and the waiting
      // changes stay in the queue.
      await this.woService.deleteEmployee(this.store.wo_id, wo_employee_id!);
      // Compared as text, so that 12 and '12' count as the same id.
      const isHis = ({ employee }: Entry<'employee'>) => String(employee.wo_employee_id) === String(wo_employee_id);
      await queue.remove(queue.entries.filter(is('employee')).filter(isHis));
    };
    // The check is a function, so it reads itemEditable when it is called and not when the button
    // was pressed.
    return this.store.page.act(remove, { blocked: () => !this.itemEditable, deletes: employee });
  }
}
