import { DestroyRef, Injectable, Type, inject } from '@angular/core';
import dayjs from 'dayjs';
import { DialogService } from '../../core/dialog.service';
import { Notice } from '../../core/failure';
import { Id } from '../../core/id';
import { TimeService } from '../../core/time.service';
import { Change, SyncWorkorderService } from '../../services/offline/sync-workorder.service';
import { WorkOrderEmployee, WorkOrderTask } from '../../services/records/work-order';
import { WorkOrderService } from '../../services/records/work-order.service';
import { ServerClock } from '../../services/server-clock';
import type { RecordForm } from '../../shared/page/record-form';
import type { Action, RecordPage } from '../../shared/page/record-page';
import { recognize } from '../../shared/rows';
import { WorkOrderData, isClosed } from './work-order-data';

/** So many milliseconds pass at most while somebody reads what has changed: he pauses or ends his work when he goes on. */
const READS = 600_000;

/** What outlasts the page: the tasks' filter, and which code was scanned last for which work order. */
@Injectable({ providedIn: 'root' })
export class WoExeService {
  filterTask: 'all' | 'notDone' | 'taskQRcode' = 'all';
  last_qr_code = '';
  last_scan_in_wo_id: Id = '';
}

/**
 * The open work order. Its page provides it, so that each section injects it; dialogs get it as an input.
 *
 * `data` is only read: what changes goes through `send`. A reading puts other objects in its place, so a section remembers ids
 * (`wo_task_id`), not rows, and keeps what is being typed in fields of its own.
 */
@Injectable()
export class WorkOrderStore {
  private clock = inject(ServerClock);
  private dialogCtrl = inject(DialogService);
  private sync = inject(SyncWorkorderService);
  private time = inject(TimeService);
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
  /** Whether the work has begun, by a colleague perhaps. Else the user is asked to `start` it, and does the rest afterwards. */
  async isStarted(start: () => unknown): Promise<boolean> {
    const isOn = () => this.data.item.wo_status! >= 5;
    if (!isOn() && !(await this.dialogCtrl.run(() => this.mustBeOpen()))) return false;
    if (isOn()) return true;
    await start();
    return false;
  }
  /**
   * Stands before what is saved on its own: so that is laid over what colleagues have written, and not on work that is closed by
   * now. Where nothing answers, what was read before has to do.
   */
  async mustBeOpen(): Promise<void> {
    const { losses } = this.dialogCtrl;
    await this.page.readAgain(true);
    if (isClosed(this.data.item)) throw this.page.tooLate(losses);
  }

  /** Runs a step that can't wait on the phone; what waits there for this work order goes first. */
  act<Answer>(call: (answer: Answer) => Promise<unknown>, action: Action<Answer>): Promise<boolean> {
    return this.page.act(call, { ...action, first: this.bring });
  }
  /** The same in a dialog. */
  actIn<R>(dialog: Type<unknown>, inputs: object, action: Action, part?: unknown): Promise<R | undefined> {
    return this.page.actIn<R>(dialog, inputs, { ...action, first: this.bring }, part);
  }
  /** Files can follow: the work order still takes them. */
  private bring = () => this.sync.bring(this.wo_id, { files: false });

  /**
   * Shows changes, and keeps them on the phone: nobody waits until the server has them. What can't be stored there any more is
   * taken back, and told. `reply` is what the server answers, or nothing if they wait. `call` sends them at first:
   *
   *     await this.store.keep([{ kind: 'task', … }], 'DIALOG.SUCCESSFULLY_SAVED', () => this.woService.feedbackTask(…));
   */
  async keep<T>(changes: Change[], toast: string, call?: () => Promise<T>): Promise<{ reply: Promise<T | undefined> }> {
    const { reply } = await this.sync.keep(this.asSeen(changes), call);
    this.lay(changes);
    const arrives = async () => {
      const answer = await reply;
      this.page.write(Promise.resolve()); // a reading that crossed it may not know it
      if (toast && answer !== undefined && !this.sync.isSending) this.dialogCtrl.presentToast(toast);
      return answer;
    };
    return { reply: arrives() };
  }
  /**
   * The same for a step, which waits for the answer. It answers nothing while the changes wait on the phone; what the server
   * refuses changes nothing here, and reaches the caller. The call tells no time: what the server can't time goes ahead, with its own.
   */
  async send<T>(call: () => Promise<T>, changes: Change[], toast = ''): Promise<T | undefined> {
    const others = changes.filter((change) => this.isTimed(change));
    const late = changes.filter((change) => !others.includes(change));
    const kept = late.length ? await (await this.keep<T>(late, others.length ? '' : toast)).reply : undefined;
    if (!others.length) return kept;
    const sending = this.sync.sendOrQueue(call, ...this.asSeen(others)).then((reply) => {
      this.lay(others);
      return reply;
    });
    const reply = await this.page.write(sending);
    if (toast && reply !== undefined) this.dialogCtrl.presentToast(toast);
    return reply;
  }

  /** The server knows by itself when it was. */
  private isTimed(change: Change): boolean {
    const [then, since] = change.kind === 'status' ? [change.time] : change.kind === 'employee' ? [change.until, change.since] : [];
    return !then || (dayjs().diff(then) < READS && this.clock.canTime(undefined, since));
  }

  private asSeen(changes: Change[]): Change[] {
    return changes.map((change) => ({ ...change, on: this.data }));
  }
  private lay(changes: Change[]) {
    this.show(this.sync.withChanges({ data: { ...this.data } }, changes).data);
  }

  /** Somebody's row, as it was read last. */
  employee(id: Id): WorkOrderEmployee {
    const row = this.data.employees.find(({ wo_employee_id }) => String(wo_employee_id) === String(id));
    if (!row) throw new Notice('DIALOG.LOOK_AGAIN');
    return row;
  }
  /** Changes it, after a new reading: what colleagues have written in it stays. */
  async changeEmployee(id: Id, changed: Partial<WorkOrderEmployee>, says: string) {
    const { wo_id } = this;
    const call = () => this.woService.updateEmployee(wo_id, id, { ...this.employee(id), ...changed });
    const employee = { ...changed, wo_employee_id: id };
    const reply = await this.send(call, [{ kind: 'employee', wo_id, employee, says }]);
    if (reply?.data.employees) this.show({ employees: reply.data.employees });
  }
  /** Starts or stops somebody's clock: nobody waits for the server. */
  keepClock(id: Id, clock: 'start' | 'stop', time = this.time.now()) {
    const started = { wo_employee_id: id, wo_worked_time: time };
    const change: Change = clock === 'start' ? { kind: 'employee', wo_id: this.wo_id, employee: started } : this.stopOf(this.employee(id));
    return this.keep([change], 'DIALOG.SUCCESSFULLY_SAVED');
  }
  /** Somebody's clock stops. */
  stopOf({ wo_employee_id, wo_worked_time }: WorkOrderEmployee, until = this.time.now()): Extract<Change, { kind: 'employee' }> {
    const since = wo_worked_time!;
    const employee = { wo_employee_id, wo_worked_hour: this.clock.between(since, until) ?? '00:00' };
    return { kind: 'employee', wo_id: this.wo_id, employee, since, until };
  }
  sendFeedback(text: string) {
    const { wo_id } = this;
    return this.keep([{ kind: 'feedback', wo_id, text }], 'DIALOG.SUCCESSFULLY_UPDATED', () => this.woService.saveFeedBack(wo_id, text));
  }

  /** Shows what has changed, or what the server has told in a reply: new lists and rows are recognized as those that stood there. */
  show(blocks: Partial<WorkOrderData>) {
    const data = { ...this.data, ...blocks };
    recognize(data, this.data);
    this.data = data;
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
