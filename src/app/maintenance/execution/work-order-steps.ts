import { Injectable, inject } from '@angular/core';
import { ConflictEntry, DialogService } from '../../core/dialog.service';
import { UserService } from '../../core/user.service';
import { BarcodeScannerService } from '../../services/device/scanner';
import type { Change } from '../../services/offline/sync-workorder.service';
import { MpService } from '../../services/records/maintenance-plan.service';
import { WorkOrder, WorkOrderStatus } from '../../services/records/work-order';
import { WorkOrderService } from '../../services/records/work-order.service';
import { FormTexts } from '../../shared/form/form-texts';
import type { Action } from '../../shared/page/record-page';
import { Step } from '../../shared/page/steps.component';
import { Creation } from '../../shared/sending';
import { WorkOrderConfirmEvaluationComponent } from '../../shared/work-order/work-order-confirm-evaluation.component';
import { WorkOrderEvaluationPage } from '../../shared/work-order/work-order-evaluation.page';
import { rights } from '../rights';
import { WorkOrderSettings } from '../work-order-settings';
import { clocksAfter } from './clock';
import { WorkOrderActions } from './work-order-actions';
import { WorkOrderAssetSopPage } from './work-order-asset-sop.page';
import { hasStarted, isClosed, isFinished } from './work-order-data';
import { WorkOrderEditComponent } from './work-order-edit.component';
import { WorkOrderReassignmentPage } from './work-order-reassignment.page';
import { NOT_STARTED, WorkOrderRules } from './work-order-rules';
import { WorkOrderStore } from './work-order-store';

interface StatusReply {
  data: { conflicts?: ConflictEntry[] };
}
interface SignatureReply extends StatusReply {
  data: StatusReply['data'] & { employee: string; updated: string; sops?: unknown[] };
}

/** What moves the open work order on. Start, pause and finish wait on the phone when there is no network, the rest doesn't. */
@Injectable()
export class WorkOrderSteps {
  private actions = inject(WorkOrderActions);
  private dialogCtrl = inject(DialogService);
  private mpService = inject(MpService);
  private rules = inject(WorkOrderRules);
  private scanner = inject(BarcodeScannerService);
  private settings = inject(WorkOrderSettings);
  private store = inject(WorkOrderStore);
  private texts = inject(FormTexts);
  private userService = inject(UserService);
  private woService = inject(WorkOrderService);
  private creation = new Creation();

  private get item(): WorkOrder {
    return this.store.data.item;
  }

  // ---------- start, pause, finish ----------

  async start(question = 'WO_P.DIALOG.SURE_START_WO') {
    await this.setStatus({
      ask: async () => ((await this.wantsToStart(question)) ? WorkOrderStatus.onGoing : undefined),
      // Where a colleague was faster it is sent all the same: the server starts everybody's own clock.
      blocked: () => this.item.wo_status !== WorkOrderStatus.onGoing && this.rules.startRefusal(this.store.data),
    });
  }
  /** The user wanted something for which the work has to be started. */
  offerStart(): Promise<void> {
    return this.start(NOT_STARTED);
  }
  /** A scan or a photo says as much as an answer. */
  private async wantsToStart(question: string): Promise<boolean> {
    const { actions, item, store } = this;
    if (this.settings.scansToStart.includes(item.type_type)) return !!(await this.scanner.scanLabel(item.asset_code));
    if (actions.needsPhoto(store, WorkOrderStatus.onGoing)) return actions.takePhoto(store, WorkOrderStatus.onGoing);
    return this.dialogCtrl.ask(question);
  }

  async hold() {
    await this.setStatus({ ask: () => this.pause(), blocked: () => isFinished(this.item) });
  }
  /** Why the work pauses is its new status. */
  private async pause(): Promise<WorkOrderStatus | undefined> {
    if (this.pauseHasReason) return this.actions.pauseReason();
    return (await this.dialogCtrl.ask('WO_P.DIALOG.SURE_ON_HOLD_WO')) ? WorkOrderStatus.onHold : undefined;
  }
  /** Not for proposals and incidents: they have no such statuses, and a proposal would count as submitted again. */
  private get pauseHasReason(): boolean {
    const { wo_improvement, wo_issue } = this.userService.pages;
    return this.settings.pauseHasReason && ![wo_improvement, wo_issue].includes(Number(this.store.data.item.ur));
  }

  async finish() {
    if (!(await this.ensureStarted())) return;
    const ask = async () => ((await this.wantsToFinish()) ? WorkOrderStatus.finished : undefined);
    const blocked = () => this.mustBeSigned || this.item.wo_status !== WorkOrderStatus.onGoing || this.finishRefusal;
    // Only the server tells what is still open, and to a copy also whether the requester has to sign.
    const reply = await this.setStatus({ ask, blocked, needsFields: true, evenIfSilent: true });
    if (!reply) return;
    await this.tellConflicts(reply);
    await this.store.page.leave();
  }
  private async wantsToFinish(): Promise<boolean> {
    const { actions, store } = this;
    if (!(await this.passesDoubts())) return false;
    return actions.needsPhoto(store, WorkOrderStatus.finished)
      ? actions.takePhoto(store, WorkOrderStatus.finished)
      : this.dialogCtrl.confirm();
  }
  /** The requester has to sign: that finishes the work. On a copy nobody can sign. */
  get mustBeSigned(): boolean {
    return !this.store.data.isCopy && this.rules.mustBeAccepted(this.item);
  }
  ensureStarted(): Promise<boolean> {
    return this.store.ensureStarted(() => this.offerStart());
  }
  /** Why the work can't end yet. */
  private get finishRefusal(): string | undefined {
    const obstacle = this.rules.finishObstacles(this.store.data).find(({ asks }) => !asks);
    return obstacle && this.texts.pointTo(obstacle.field, obstacle.message);
  }
  /** Asks about what the user may pass over. */
  private async passesDoubts(): Promise<boolean> {
    const doubts = this.rules.finishObstacles(this.store.data).filter(({ asks }) => asks);
    for (const { message } of doubts) if (!(await this.dialogCtrl.ask(message))) return false;
    return true;
  }

  /** Where nothing answers the new status waits on the phone; then there is no reply. */
  private async setStatus(action: Action<WorkOrderStatus>): Promise<StatusReply | undefined> {
    let reply: StatusReply | undefined;
    const call = async (status: WorkOrderStatus) => (reply = await this.sendStatus(status));
    return (await this.store.page.act(call, { ...action, waits: true })) ? reply : undefined;
  }
  private async sendStatus(status: WorkOrderStatus): Promise<StatusReply | undefined> {
    const { store } = this;
    const { wo_id } = store;
    // The server starts and stops the user's own clocks with the work. Until it answers, the phone does.
    const own = store.data.employees.filter((row) => this.rules.isOwn(row));
    const clocks = clocksAfter(status, own).map((employee): Change => ({ kind: 'employee', wo_id, employee }));
    const call = () => this.woService.setStatus(wo_id, status);
    return store.send([{ kind: 'status', wo_id, status }, ...clocks], 'DIALOG.SUCCESSFULLY_UPDATED', call);
  }
  private async tellConflicts({ data: { conflicts } }: StatusReply) {
    if (!conflicts || !Object.keys(conflicts).length) return;
    const message = 'WO_P.DIALOG.WORK_ORDER_CANNOT_BE_ARCHIVED';
    await (await this.dialogCtrl.stdAlertConflicts('DIALOG.CONFLICT', message, conflicts, 'DIALOG.CLOSE')).onDidDismiss();
  }

  // ---------- signatures ----------

  get mayAuthorise(): boolean {
    return !this.store.data.authorization.uploader && this.store.canWrite;
  }
  /** Somebody allows the work to start. */
  async authorise(data_URI: string) {
    await this.sign(1, data_URI, { blocked: () => !this.mayAuthorise });
  }
  /** The requester can also sign work that has ended without him. On a copy nobody can. */
  get mayAccept(): boolean {
    const { acceptance, item } = this.store.data;
    return !(acceptance.found && isFinished(item)) && this.store.canWrite && this.userService.getUserRight(rights.execution) === 2;
  }
  /** The requester signs that the work is done: that finishes it. */
  async accept(data_URI: string) {
    if (!(await this.ensureStarted())) return;
    const { actions, store } = this;
    const ask = async () => ((await this.passesDoubts()) && (await actions.takePhoto(store, WorkOrderStatus.finished))) || undefined;
    const blocked = () => !this.mayAccept || !hasStarted(this.item) || this.finishRefusal;
    const reply = await this.sign(2, data_URI, { ask, blocked, needsFields: true });
    if (!reply) return;
    const { wo_id } = store;
    const message = { message: 'WO_P.DIALOG.WO_IS_ALREADY_FINISHED', option: { wo_id } };
    await (await this.dialogCtrl.stdAlertParam('ALERT', message, 'DIALOG.CLOSE')).onDidDismiss();
    await this.tellConflicts(reply);
    const follows = reply.data.sops?.length && (await this.dialogCtrl.ask('MP_P.DO_YOU_WANT_CREATE_SOP', { header: 'CONFIRM' }));
    if (follows) await this.newSop(1);
    await this.store.page.leave();
  }
  private async sign(type: 1 | 2, data_URI: string, action: Action): Promise<SignatureReply | undefined> {
    const { wo_id } = this.store;
    let reply: SignatureReply | undefined;
    const sign = async () => (reply = await this.woService.addSignature(wo_id, { data_URI, type, asset_id: this.item.wo_asset_id }));
    if (!(await this.store.act(sign, action))) return undefined;
    const { employee: uploader, updated: time } = reply!.data;
    this.store.show({ [type === 1 ? 'authorization' : 'acceptance']: { base64: data_URI, found: true, uploader, time } });
    return reply;
  }

  // ---------- the end ----------

  confirm() {
    const { asset, asset_code, nature, type_type, wo_confirmation } = this.item;
    const scans = this.settings.scansToConfirm && type_type === 'CORR' && nature !== 5;
    const isThere = async () => !scans || this.scanner.scanExpectedAssetCode(asset_code, asset);
    const blocked = () => this.rules.confirmRefusal(this.store.data);
    if (!this.settings.confirmsWithRating) return this.actions.confirm(this.store, blocked, isThere);
    const inputs = { wo_id: this.store.wo_id, wo_confirmation: Number(wo_confirmation), type_type };
    return this.store.actIn(WorkOrderConfirmEvaluationComponent, inputs, { ask: isThere, blocked });
  }
  get mayRate(): boolean {
    return !this.store.data.isCopy && this.userService.getWorkflow(this.settings.workflows.rate) !== 0;
  }
  evaluate() {
    const { wo_id, is_evaluated } = this.item;
    const blocked = () => !this.mayRate || !this.rules.mayConfirm(this.store.data);
    return this.store.actIn(WorkOrderEvaluationPage, { wo_id, is_evaluated }, { blocked });
  }
  /** Archiving and cancelling: they take the work order away from here. */
  get dismissals(): Step[] {
    const { wo_id, wo_status, type_type } = this.item;
    const { archivedFrom, steps } = this.settings;
    return this.actions.dismissals(
      wo_id!,
      {
        shown: this.isGranted(steps.archive) && wo_status! >= archivedFrom[type_type]! && !isClosed(this.item),
        blocked: () => !this.rules.isValidated(this.store.data) && 'WO_P.VALID.NOT_FULLY_VALIDATED',
      },
      { shown: this.isGranted(steps.cancel) },
    );
  }
  /** A step of the workflow of its kind; none on a copy. */
  isGranted(step: number): boolean {
    const { item, isCopy } = this.store.data;
    return !isCopy && this.userService.getJsWorkflow(step, item.ur ?? rights.workOrders) === 1;
  }

  // ---------- others, and work that follows ----------

  async edit() {
    await this.dialogCtrl.open(WorkOrderEditComponent, { store: this.store });
    await this.store.page.reloadIfStale();
  }
  get mayReassign(): boolean {
    const { item, settings, store } = this;
    return store.canWrite && settings.reassignedTypes.includes(item.type_code) && !!Number(item.wo_responsible_id) && !isFinished(item);
  }
  reassign() {
    const { store } = this;
    const blocked = () => !this.mayReassign;
    return store.actIn(WorkOrderReassignmentPage, { wo_id: store.wo_id }, { blocked });
  }
  /** A standard procedure becomes a work order of its own, before (0) or after (1) this one. */
  async newSop(after_sop: 0 | 1) {
    const { asset_code, wo_id: wo_previous_wo_id } = this.item;
    const plan = await this.dialogCtrl.open<{ mp_code: string }>(WorkOrderAssetSopPage, { asset_code, after_sop });
    if (!plan) return;
    const add = () => this.mpService.releaseWorkOrder(plan.mp_code, { immediate_release: 1, wo_previous_wo_id: wo_previous_wo_id! });
    const blocked = () => !after_sop && !this.store.canWrite; // what comes afterwards may find it archived
    if (await this.store.page.act(() => this.creation.send(add), { blocked }))
      await (await this.dialogCtrl.alert('MP_P.SOP_IS_RELEASED', 'OK')).onDidDismiss();
  }
}
