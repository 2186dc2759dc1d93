import { DestroyRef, Injectable, Type, inject } from '@angular/core';
import { DialogService } from '../../core/dialog.service';
import { Notice } from '../../core/failure';
import { Id } from '../../core/id';
import { Change, SyncWorkorderService } from '../../services/offline/sync-workorder.service';
import { WorkOrderEmployee, WorkOrderTask } from '../../services/records/work-order';
import { WorkOrderService } from '../../services/records/work-order.service';
import type { Action, RecordPage } from '../../shared/page/record-page';
import { WorkOrderData, isClosed, withTask } from './work-order-data';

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
  private dialogCtrl = inject(DialogService);
  private sync = inject(SyncWorkorderService);
  private woService = inject(WorkOrderService);

  data!: WorkOrderData;
  /** It reads `data`, and runs the steps. */
  page!: RecordPage<object>;
  private typed = new Set<() => boolean>();

  get wo_id(): Id {
    return this.data.item.wo_id!;
  }
  /** Whoever can't write sees everything, and is offered nothing that changes it. */
  get canWrite(): boolean {
    return this.page.canWrite;
  }
  /**
   * Stands before what is saved on its own: so that is laid over what colleagues have written, and not on work that is closed by
   * now. Where nothing answers, what was read before has to do.
   */
  async mustBeOpen(isLocked = () => isClosed(this.data.item)): Promise<void> {
    const { losses } = this.dialogCtrl;
    await this.page.readAgain(true);
    if (isLocked()) throw this.page.tooLate(losses);
  }

  /** Runs a step that can't wait on the phone; what waits there for this work order goes first. */
  act<Answer>(call: (answer: Answer) => Promise<unknown>, action?: Action<Answer>): Promise<boolean> {
    const inTurn = async (answer: Answer) => {
      await this.sync.bring(this.wo_id);
      return call(answer);
    };
    return this.page.act(inTurn, action);
  }
  /** Opens a dialog that sends what was entered as a step of the page below it. It answers what the dialog hands back. */
  async open<R>(dialog: Type<unknown>, inputs: object, blocked: Action['blocked'], isMeant = async () => true): Promise<R | undefined> {
    let result: R | undefined;
    const send: DialogService['run'] = (call, options) => this.act(call, { ...options, blocked });
    const ask = async () => void ((await isMeant()) && (result = await this.dialogCtrl.open<R>(dialog, { ...inputs, send })));
    await this.page.act(async () => {}, { ask, blocked });
    return result;
  }

  /**
   * Sends a change, or several that one call makes, or keeps them on the phone; then they show. It answers nothing while they
   * wait, and says `toast` only when the server has them. What the server refuses changes nothing here and reaches the caller:
   *
   *     const call = () => this.woService.feedbackTask(wo_id, wo_task_id, result);
   *     const done = await this.dialogCtrl.run(() => this.store.send(call, [{ kind: 'task', … }], 'DIALOG.SUCCESSFULLY_SAVED'));
   */
  async send<T>(call: () => Promise<T>, changes: Change[], toast?: string): Promise<T | undefined> {
    const sending = this.sync.sendOrQueue(call, ...changes).then((reply) => {
      this.data = this.sync.withChanges({ data: { ...this.data } }, changes).data;
      return reply;
    });
    this.page.write(
      sending.then(
        () => true,
        () => false,
      ),
    );
    const reply = await sending;
    if (toast && reply !== undefined) this.dialogCtrl.presentToast(toast);
    return reply;
  }

  /** Changes somebody's row as it is now: what colleagues have written in it stays. */
  async changeEmployee(id: Id, change: (row: WorkOrderEmployee) => Partial<WorkOrderEmployee>, clock?: 'start' | 'stop') {
    await this.mustBeOpen();
    const { wo_id } = this;
    const row = this.data.employees.find(({ wo_employee_id }) => wo_employee_id === id);
    if (!row) throw new Notice('DIALOG.LOOK_AGAIN');
    const changed = change(row);
    const call = () => this.woService.updateEmployee(wo_id, id, { ...row, ...changed }, clock);
    const employee = { ...changed, wo_employee_id: id };
    const reply = await this.send(call, [{ kind: 'employee', wo_id, employee }], clock && 'DIALOG.SUCCESSFULLY_SAVED');
    if (reply?.data.employees) this.show({ employees: reply.data.employees });
  }
  sendFeedback(text: string) {
    const { wo_id } = this;
    const call = () => this.woService.saveFeedBack(wo_id, text);
    return this.send(call, [{ kind: 'feedback', wo_id, text }], 'DIALOG.SUCCESSFULLY_UPDATED');
  }

  /** Shows what the server has told in a reply. */
  show(blocks: Partial<WorkOrderData>) {
    this.data = { ...this.data, ...blocks };
  }
  /** Shows what a call that can't wait has changed in a task, whichever is open by now. */
  setTask(wo_task_id: Id, values: Partial<WorkOrderTask>) {
    this.data = withTask(this.data, wo_task_id, values);
  }

  /** A section that holds typed text says so while it is built: the page asks before the text is lost. */
  guard(holdsText: () => boolean) {
    this.typed.add(holdsText);
    inject(DestroyRef).onDestroy(() => this.typed.delete(holdsText));
  }
  get holdsText(): boolean {
    return [...this.typed].some((holdsText) => holdsText());
  }
}
