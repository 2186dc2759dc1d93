import { DestroyRef, Injectable, Type, inject } from '@angular/core';
import dayjs from 'dayjs';
import { DialogService } from '../../core/dialog.service';
import { Notice } from '../../core/failure';
import { Id } from '../../core/id';
import { Change, SyncWorkorderService } from '../../services/offline/sync-workorder.service';
import { WorkOrderEmployee, WorkOrderTask } from '../../services/records/work-order';
import { WorkOrderService } from '../../services/records/work-order.service';
import type { RecordForm } from '../../shared/page/record-form';
import type { Action, RecordPage } from '../../shared/page/record-page';
import { isRunning, isUnused, startOf, stopOf } from './clock';
import { WorkOrderData, hasStarted, isClosed } from './work-order-data';

/**
 * The open work order. Its page provides it, so that each section injects it; dialogs get it as an input.
 *
 * `data` is only read: what changes goes through `send`. A reading puts other objects in its place, so a section remembers ids
 * (`wo_task_id`), not rows, and keeps what is being typed in fields of its own.
 */
@Injectable()
export class WorkOrderStore {
  private dialogCtrl = inject(DialogService);
  private sync = inject(SyncWorkorderService);
  private woService = inject(WorkOrderService);

  data!: WorkOrderData;
  /** It reads `data`, and runs the steps. */
  page!: RecordPage<object>;
  private joined = new Set<() => RecordForm<any> | undefined>();

  get wo_id(): Id {
    return this.data.item.wo_id!;
  }
  /** Whoever can't write sees everything, and is offered nothing that changes it. */
  get canWrite(): boolean {
    return this.page.canWrite;
  }
  /** Whether the work has begun, by a colleague perhaps. If not, the user is asked to `start` it, and taps again for what he wanted. */
  async ensureStarted(start: () => unknown): Promise<boolean> {
    const isOn = () => hasStarted(this.data.item);
    if (!isOn() && !(await this.dialogCtrl.run(() => this.page.mustBeOpen({ ifAnswered: true })))) return false;
    if (isOn()) return true;
    await start();
    return false;
  }

  /** Runs a step that can't wait on the phone; what waits there for this work order goes first. */
  act<Answer>(call: (answer: Answer) => Promise<unknown>, action: Action<Answer>): Promise<boolean> {
    return this.page.act(call, { ...action, first: this.flush });
  }
  /** Opens a dialog that sends such a step. */
  actIn<R>(dialog: Type<unknown>, inputs: object, action: Action): Promise<R | undefined> {
    return this.page.actIn<R>(dialog, inputs, { ...action, first: this.flush });
  }
  private flush = () => this.sync.flushWorkOrder(this.wo_id);

  /**
   * Shows changes, and keeps them on the phone: nobody waits until the server has them. `reply` is what it answers, or nothing while
   * they wait. `call` sends them at first:
   *
   *     await this.store.keep([{ kind: 'task', … }], 'DIALOG.SUCCESSFULLY_SAVED', () => this.woService.feedbackTask(…));
   */
  async keep<T>(changes: Change[], toast: string, call?: () => Promise<T>): Promise<{ reply: Promise<T | undefined> }> {
    const { reply } = await this.sync.keep(changes, call);
    this.lay(changes);
    const arrives = async () => {
      const answer = await reply;
      if (toast && answer !== undefined) this.dialogCtrl.presentToast(toast);
      return answer;
    };
    return { reply: arrives() };
  }
  /**
   * Sends a step, which waits for the answer. It answers nothing while the changes wait on the phone; what the server
   * refuses changes nothing here, and reaches the caller.
   */
  async send<T>(changes: Change[], toast: string, call: () => Promise<T>): Promise<T | undefined> {
    const reply = await this.sync.sendOrQueue(call, ...changes);
    this.lay(changes);
    if (toast && reply !== undefined) this.dialogCtrl.presentToast(toast);
    return reply;
  }
  private lay(changes: Change[]) {
    this.show(this.sync.withChanges({ data: { ...this.data } }, changes).data);
  }

  /** Somebody's row, as it was read last. */
  employee(id: Id): WorkOrderEmployee {
    const row = this.data.employees.find(isRow(id));
    if (!row) throw new Notice('DIALOG.LOOK_AGAIN');
    return row;
  }
  /** The row as the server has it by now, without what waits on the phone. */
  private async readEmployee(id: Id): Promise<WorkOrderEmployee> {
    const { item, employees } = (await this.woService.read(this.wo_id)).data as unknown as WorkOrderData;
    const row = employees.find(isRow(id));
    if (row && !isClosed(item)) return row;
    await this.page.mustBeOpen({ ifAnswered: true }); // the page shows what has become of it
    throw new Notice('DIALOG.LOOK_AGAIN');
  }
  /** Starts or stops somebody's clock: nobody waits for the server. If a colleague has done so meanwhile, his time counts. */
  keepClock(id: Id, clock: 'start' | 'stop') {
    const { wo_id } = this;
    const tap = dayjs();
    const [isDue, changeOf] = clock === 'start' ? [isUnused, startOf] : [isRunning, stopOf];
    const call = async () => {
      const row = await this.readEmployee(id);
      const employee = isDue(row) ? changeOf(row, tap) : row;
      this.lay([{ kind: 'employee', wo_id, employee }]);
      if (isDue(row)) return this.woService.updateEmployee(wo_id, id, { ...row, ...employee }, clock);
      void this.dialogCtrl.handle_error(new Notice('DIALOG.LOOK_AGAIN', [row.employee]));
      return undefined;
    };
    const shown = changeOf(this.employee(id), tap);
    return this.keep([{ kind: 'employee', wo_id, employee: shown }], 'DIALOG.SUCCESSFULLY_SAVED', call);
  }
  sendFeedback(text: string) {
    const { wo_id } = this;
    return this.keep([{ kind: 'feedback', wo_id, text }], 'DIALOG.SUCCESSFULLY_UPDATED', () => this.woService.saveFeedBack(wo_id, text));
  }

  /** Shows what has changed, or what the server has told in a reply. */
  show(blocks: Partial<WorkOrderData>) {
    this.data = { ...this.data, ...blocks };
  }
  /** Shows what a call that can't wait has changed in a task, whichever is open by now. */
  setTask(wo_task_id: Id, values: object) {
    const edited = (task: WorkOrderTask) => (String(task.wo_task_id) === String(wo_task_id) ? { ...task, ...values } : task);
    this.show({ tasks: this.data.tasks.map((group) => ({ ...group, rows: group.rows.map(edited) })) });
  }

  /** A section whose fields are saved one by one joins while it is built: a step waits for them. */
  join(form: () => RecordForm<any> | undefined) {
    this.joined.add(form);
    inject(DestroyRef).onDestroy(() => this.joined.delete(form));
  }
  get forms(): RecordForm<any>[] {
    return [...this.joined].flatMap((form) => form() ?? []);
  }
}

const isRow =
  (id: Id) =>
  ({ wo_employee_id }: WorkOrderEmployee): boolean =>
    String(wo_employee_id) === String(id);
