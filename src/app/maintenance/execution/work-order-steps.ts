import { Injectable, inject } from '@angular/core';
import { ConflictEntry, DialogService } from '../../core/dialog.service';
import { HttpErrorInfo } from '../../core/failure';
import { TimeService } from '../../core/time.service';
import { UserService } from '../../core/user.service';
import { Api } from '../../services/api';
import { BarcodeScannerService } from '../../services/device/scanner';
import { Change, StillSending, SyncWorkorderService } from '../../services/offline/sync-workorder.service';
import { MpService } from '../../services/records/maintenance-plan.service';
import { WorkOrder, WorkOrderEmployee, WorkOrderStatus } from '../../services/records/work-order';
import { WorkOrderService } from '../../services/records/work-order.service';
import { ServerClock } from '../../services/server-clock';
import { Naming } from '../../shared/form/naming';
import { Unanswered } from '../../shared/lines/unanswered';
import type { Action } from '../../shared/page/record-page';
import { Step } from '../../shared/page/steps.component';
import { isEmpty } from '../../shared/values';
import { WorkOrderConfirmEvaluationComponent } from '../../shared/work-order/work-order-confirm-evaluation.component';
import { WorkOrderEvaluationPage } from '../../shared/work-order/work-order-evaluation.page';
import { rights } from '../rights';
import { WorkOrderSettings } from '../work-order-settings';
import { WorkOrderActions } from './work-order-actions';
import { WorkOrderAssetSopPage } from './work-order-asset-sop.page';
import { besidesStart, company, isClosed, isStart, results, sideBySide } from './work-order-data';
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

const isRunning = ({ wo_worked_time, wo_worked_hour }: WorkOrderEmployee) => !isEmpty(wo_worked_time) && isEmpty(wo_worked_hour);

/** Then what comes next waits as well. */
const unlessItWaits = (e: Error) => {
  if (!(e instanceof StillSending || (e as HttpErrorInfo).noAnswer)) throw e;
};

/** What moves the open work order on. Start, pause and finish wait on the phone when there is no network, the rest doesn't. */
@Injectable()
export class WorkOrderSteps {
  private actions = inject(WorkOrderActions);
  private api = inject(Api);
  private clock = inject(ServerClock);
  private dialogCtrl = inject(DialogService);
  private mpService = inject(MpService);
  private naming = inject(Naming);
  private rules = inject(WorkOrderRules);
  private scanner = inject(BarcodeScannerService);
  private settings = inject(WorkOrderSettings);
  private store = inject(WorkOrderStore);
  private sync = inject(SyncWorkorderService);
  private time = inject(TimeService);
  private unanswered = inject(Unanswered);
  private userService = inject(UserService);
  private woService = inject(WorkOrderService);

  private get item(): WorkOrder {
    return this.store.data.item;
  }

  // ---------- start, pause, finish ----------

  /** `askedByOtherAction`: the user wanted something for which the work has to be started. */
  async start(askedByOtherAction = false) {
    const { type_type, asset_code } = this.item;
    const scans = this.settings.scansToStart.includes(type_type);
    const photographs = !scans && this.actions.photographs(this.store, 5);
    const question = askedByOtherAction ? NOT_STARTED : 'WO_P.DIALOG.SURE_START_WO';
    const isMeant = async () => {
      if (photographs && (await this.actions.needsPhoto(this.store, 5))) return this.actions.photograph(this.store, 5);
      return scans ? this.scanner.scanLabel(asset_code) : this.dialogCtrl.stdConfirm('ALERT', question, 'OK', 'CANCEL');
    };
    await this.setStatus({
      ask: async () => {
        if (!(await isMeant())) return undefined;
        this.api.isSilent = false; // a permit may bar it by now: that is worth one reading, however short a while ago nothing answered
        return 5;
      },
      asksMuch: scans || photographs,
      besides: besidesStart,
      blocked: () => {
        if (this.item.wo_status === 5) return false; // a colleague was faster: his own clock starts all the same
        return this.rules.startRefusal(this.store.data) ?? this.sync.copies.mayBeBarred(this.store.wo_id);
      },
    });
  }

  async hold() {
    const isMeant = () => this.dialogCtrl.stdConfirm('ALERT', 'WO_P.DIALOG.SURE_ON_HOLD_WO', 'OK', 'CANCEL');
    await this.setStatus({
      ask: async () => (this.pauseHasReason ? this.actions.pauseReason() : (await isMeant()) ? 4 : undefined),
      besides: sideBySide,
      blocked: () => this.item.wo_status === 4 || this.item.wo_status! > 5,
    });
  }
  /** Not for proposals and incidents: they have no such statuses, and a proposal would count as submitted again. */
  private get pauseHasReason(): boolean {
    const { wo_improvement, wo_issue } = this.userService.pages;
    return this.settings.pauseHasReason && ![wo_improvement, wo_issue].includes(Number(this.store.data.item.ur));
  }

  async finish() {
    if (!(await this.isStarted())) return;
    // However short a while ago nothing answered: what waits has to go first, and a copy can't tell whether the requester signs.
    this.api.isSilent = false;
    const { actions, store } = this;
    const isMeant = async () => ((await actions.needsPhoto(store, 6)) ? actions.photograph(store, 6) : this.dialogCtrl.confirm());
    const reply = await this.setStatus({
      ask: async () => ((await this.goesOn()) && (await isMeant()) ? 6 : undefined),
      asksMuch: actions.photographs(store, 6),
      besides: company,
      blocked: () => this.isSigned || this.item.wo_status! > 5 || this.finishRefusal,
    });
    if (!reply) return;
    await this.tellConflicts(reply);
    await this.store.page.leave();
  }
  /** The requester's signature finishes the work. On a copy nobody can sign. */
  get isSigned(): boolean {
    return !this.store.data.isCopy && this.rules.mustBeAccepted(this.item);
  }
  isStarted(): Promise<boolean> {
    return this.store.isStarted(() => this.start(true));
  }
  /** Why the work can't end yet, … */
  private get finishRefusal(): string | undefined {
    const obstacle = this.rules.finishObstacles(this.store.data).find(({ asks }) => !asks);
    return obstacle && this.naming.pointTo(obstacle.field, obstacle.message);
  }
  /** … and what the user may pass over. */
  private async goesOn(): Promise<boolean> {
    const doubts = this.rules.finishObstacles(this.store.data).filter(({ asks }) => asks);
    for (const { message } of doubts) if (!(await this.dialogCtrl.stdConfirm('ALERT', message, 'OK', 'CANCEL'))) return false;
    return true;
  }

  /** Where nothing answers it waits on the phone; then there is no reply. */
  private async setStatus(action: Action<WorkOrderStatus>): Promise<StatusReply | undefined> {
    const { page, wo_id } = this.store;
    let reply: StatusReply | undefined;
    let time: string;
    const ask = async () => {
      const status = await action.ask!();
      time = this.time.now(); // the phone may sleep before it is sent
      return status;
    };
    const call = async (status: WorkOrderStatus) => (reply = await this.sendStatus(status, time));
    if (!(await page.act(call, { ...action, ask, waits: !this.sync.copies.mayBeBarred(wo_id) }))) return undefined;
    await this.actions.forgetPhoto(this.store);
    return reply;
  }
  private async sendStatus(status: WorkOrderStatus, time: string): Promise<StatusReply | undefined> {
    const { wo_id } = this.store;
    if (status === 6 && !this.api.isSilent) await this.sync.bring(wo_id).catch(unlessItWaits);
    if (status === 5 && this.item.wo_status === 5 && (await this.hasJoined(time))) return undefined;
    const call = () => this.woService.setStatus(wo_id, status);
    return this.store.send(call, this.changes(status, time), 'DIALOG.SUCCESSFULLY_UPDATED');
  }
  /**
   * Others have started it meanwhile: only his own clock may stand still. What that has counted stays. Where he has none the server
   * books him as at any start.
   */
  private async hasJoined(time: string): Promise<boolean> {
    const { own, store } = this;
    store.page.screen.tell(store.page.newsFor().filter(isStart)); // that is what he wanted
    const idle = own.filter(({ wo_worked_time, wo_worked_hour }) => isEmpty(wo_worked_time) && isEmpty(wo_worked_hour));
    for (const { wo_employee_id } of idle) await store.keepClock(wo_employee_id!, 'start', time);
    return own.length > 0;
  }
  private get own(): WorkOrderEmployee[] {
    return this.store.data.employees.filter((row) => this.rules.isOwn(row));
  }
  /**
   * The user's own clocks start with the work, and stop with a pause: what he has worked counts, whatever becomes of the step. At the end
   * the server stops them, but between two zones it may count wrong.
   */
  private changes(status: WorkOrderStatus, time: string): Change[] {
    const { own } = this;
    const { wo_id } = this.store;
    const clocks = own
      .filter(({ wo_worked_time }) => isEmpty(wo_worked_time))
      .map(({ wo_employee_id }) => ({ wo_employee_id, wo_worked_time: time }));
    if (status === 5) return [{ kind: 'status', wo_id, status, time, clocks }];
    const running = status === 4 || (status === 6 && !this.clock.isAlike) ? own.filter(isRunning) : [];
    return [{ kind: 'status', wo_id, status, time }, ...running.map((row): Change => ({ ...this.store.stopOf(row, time), fills: true }))];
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
  /** Also afterwards, if the work has ended without it: on a copy nobody can sign. */
  get mayAccept(): boolean {
    const { acceptance, item } = this.store.data;
    return !(acceptance.found && item.wo_status! > 5) && this.store.canWrite && this.userService.getUserRight(rights.execution) === 2;
  }
  /** The requester signs that the work is done: that finishes it. */
  async accept(data_URI: string) {
    const { actions, store } = this;
    const isPhotographed = async () => !(await actions.needsPhoto(store, 6)) || actions.photograph(store, 6);
    const ask = async () => ((await this.goesOn()) && (await isPhotographed())) || undefined;
    if (!(await this.isStarted())) return;
    const reply = await this.sign(2, data_URI, { ask, besides: results, blocked: () => !this.mayAccept || this.finishRefusal });
    if (!reply) return;
    await actions.forgetPhoto(store);
    const { wo_id } = store;
    const message = { message: 'WO_P.DIALOG.WO_IS_ALREADY_FINISHED', option: { wo_id } };
    await (await this.dialogCtrl.stdAlertParam('ALERT', message, 'DIALOG.CLOSE')).onDidDismiss();
    await this.tellConflicts(reply);
    const follows = reply.data.sops?.length && (await this.dialogCtrl.stdConfirm('CONFIRM', 'MP_P.DO_YOU_WANT_CREATE_SOP', 'OK', 'CANCEL'));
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
    return this.store.actIn(WorkOrderEvaluationPage, { wo_id, is_evaluated }, { blocked, besides: sideBySide });
  }
  /** What takes it away from here. */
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
    return !isCopy && this.userService.getJsWorkflow(step, item.ur ?? 2) === 1;
  }

  // ---------- others, and work that follows ----------

  async edit() {
    const { dialogCtrl, store, sync } = this;
    if (!(await dialogCtrl.run(() => sync.bring(store.wo_id, { files: false })))) return;
    if (await dialogCtrl.open(WorkOrderEditComponent, { store })) await dialogCtrl.run(() => store.page.showStored());
  }
  get mayReassign(): boolean {
    const { type_code, wo_responsible_id, wo_status } = this.item;
    return this.store.canWrite && this.settings.reassignedTypes.includes(type_code) && !!Number(wo_responsible_id) && wo_status! < 6;
  }
  reassign() {
    const { store } = this;
    const blocked = () => !this.mayReassign;
    return store.actIn(WorkOrderReassignmentPage, { wo_id: store.wo_id }, { blocked, besides: sideBySide });
  }
  /** A standard procedure becomes a work order of its own, before (0) or after (1) this one. */
  async newSop(after_sop: 0 | 1) {
    const { asset_code, wo_id: wo_previous_wo_id } = this.item;
    const plan = await this.dialogCtrl.open<{ mp_code: string }>(WorkOrderAssetSopPage, { asset_code, after_sop });
    if (!plan) return;
    const add = () => this.mpService.releaseWorkOrder(plan.mp_code, { immediate_release: 1, wo_previous_wo_id: wo_previous_wo_id! });
    const release = () => this.unanswered.sendOnce(`procedure ${plan.mp_code} for ${wo_previous_wo_id}`, add);
    await this.sync.copies.doubt(wo_previous_wo_id!);
    const blocked = () => !after_sop && !this.store.canWrite; // what comes afterwards may find it archived
    if (await this.store.page.act(release, { besides: /^/, blocked, waits: true }))
      await (await this.dialogCtrl.alert('MP_P.SOP_IS_RELEASED', 'OK')).onDidDismiss();
  }
}
