import { Injectable, Type, inject } from '@angular/core';
import { ConflictEntry, DialogService } from '../../core/dialog.service';
import { HttpErrorInfo } from '../../core/failure';
import { TimeService } from '../../core/time.service';
import { UserService } from '../../core/user.service';
import { BarcodeScannerService } from '../../services/device/scanner';
import { Change, SyncWorkorderService } from '../../services/offline/sync-workorder.service';
import { MpService } from '../../services/records/maintenance-plan.service';
import { WorkOrder, WorkOrderStatus } from '../../services/records/work-order';
import { WorkOrderService } from '../../services/records/work-order.service';
import { Step } from '../../shared/page/steps.component';
import { isEmpty } from '../../shared/values';
import { WorkOrderConfirmEvaluationComponent } from '../../shared/work-order/work-order-confirm-evaluation.component';
import { WorkOrderEvaluationPage } from '../../shared/work-order/work-order-evaluation.page';
import { WorkOrderSettings } from '../work-order-settings';
import { WorkOrderActions } from './work-order-actions';
import { WorkOrderAssetSopPage } from './work-order-asset-sop.page';
import { WorkOrderEditComponent } from './work-order-edit.component';
import { WorkOrderReassignmentPage } from './work-order-reassignment.page';
import { NOT_STARTED, WorkOrderRules } from './work-order-rules';
import { WorkOrderStore } from './work-order-store';
import { elapsed } from './work-order-times';

interface StatusReply {
  data: { conflicts?: ConflictEntry[] };
}
interface SignatureReply extends StatusReply {
  data: StatusReply['data'] & { sops?: unknown[] };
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
  private sync = inject(SyncWorkorderService);
  private time = inject(TimeService);
  private userService = inject(UserService);
  private woService = inject(WorkOrderService);

  private get item(): WorkOrder {
    return this.store.data.item;
  }

  /** Reads what was written since the last reading, before it is decided on. Without a network what was read will do, unless told. */
  private isNewest(isVital = false): Promise<boolean> | true {
    const { page } = this.store;
    const read = () =>
      page.reload().catch((e: HttpErrorInfo) => {
        if (isVital || !e.noAnswer) throw e;
      });
    return (!isVital && !page.isStale) || this.dialogCtrl.run(read);
  }

  // ---------- start, pause, finish ----------

  /** `askedByOtherAction`: the user wanted something for which the work has to be started. */
  async start(askedByOtherAction = false) {
    if (!(await this.isNewest(this.sync.mayBeBarred(this.store.wo_id)))) return;
    const { type_type, type_code } = this.item;
    const refusal = this.rules.startRefusal(this.store.data);
    if (refusal) return void this.dialogCtrl.alert(refusal);
    const question = askedByOtherAction ? NOT_STARTED : 'WO_P.DIALOG.SURE_START_WO';
    const goesOn = this.settings.scansToStart.includes(type_type)
      ? await this.scanner.scanLabel(this.item.asset_code)
      : this.settings.photoTypes.start.includes(type_code)
        ? await this.photograph()
        : await this.dialogCtrl.stdConfirm('ALERT', question, 'OK', 'CANCEL');
    if (goesOn) await this.setStatus(5);
  }
  private photograph(): Promise<boolean> {
    return this.actions.photograph(this.store);
  }

  async hold() {
    if (this.pauseHasReason) {
      const status = await this.actions.pauseReason();
      if (status) await this.setStatus(status);
    } else if (await this.dialogCtrl.stdConfirm('ALERT', 'WO_P.DIALOG.SURE_ON_HOLD_WO', 'OK', 'CANCEL')) await this.setStatus(4);
  }

  /** Not for proposals and incidents: they have no such statuses, and a proposal would count as submitted again. */
  private get pauseHasReason(): boolean {
    const { wo_improvement, wo_issue } = this.userService.pages;
    return this.settings.pauseHasReason && ![wo_improvement, wo_issue].includes(Number(this.store.data.item.ur));
  }

  async finish() {
    if (!(await this.mayFinish())) return;
    if (await (this.endsWithPhoto ? this.photograph() : this.dialogCtrl.confirm())) await this.setStatus(6);
  }
  private get endsWithPhoto(): boolean {
    return this.settings.photoTypes.finish.includes(this.item.type_code);
  }
  private async mayFinish(): Promise<boolean> {
    await this.dialogCtrl.settled(); // the last field may still be on its way
    if (!(await this.isNewest())) return false;
    for (const { message, asks } of this.rules.finishObstacles(this.store.data)) {
      if (message === NOT_STARTED) await this.start(true);
      else if (!asks) await this.dialogCtrl.alert(message, 'OK');
      else if (await this.dialogCtrl.stdConfirm('ALERT', message, 'OK', 'CANCEL')) continue;
      return false;
    }
    return true;
  }

  /** The clocks of the user's own rows start and stop with the work. */
  private async setStatus(status: WorkOrderStatus) {
    const { wo_id, data } = this.store;
    const own = data.employees.filter((row) => this.rules.isOwn(row));
    const clocks: Partial<Record<WorkOrderStatus, () => typeof own>> = {
      5: () => own.filter((row) => isEmpty(row.wo_worked_time)).map((row) => ({ ...row, wo_worked_time: this.time.now() })),
      4: () =>
        own
          .filter((row) => !isEmpty(row.wo_worked_time) && row.wo_worked_hour === null)
          .map((row) => ({ ...row, wo_worked_hour: elapsed(row.wo_worked_time!) })),
    };
    const rows = (clocks[status]?.() ?? []).map((employee): Change => ({ kind: 'employee', wo_id, employee }));
    let reply: StatusReply | undefined;
    await this.dialogCtrl.run(async () => {
      const call = (): Promise<StatusReply> => this.woService.setStatus(wo_id, status);
      reply = await this.store.send(call, [{ kind: 'status', wo_id, status }, ...rows], 'DIALOG.SUCCESSFULLY_UPDATED');
      if (reply && status !== 6) await this.store.page.reload().catch((e) => this.dialogCtrl.handle_error(e));
    });
    if (!reply || status !== 6) return;
    await this.tellConflicts(reply);
    await this.store.page.leave();
  }
  private async tellConflicts({ data: { conflicts = [] } }: StatusReply) {
    if (conflicts.length)
      await this.dialogCtrl.stdAlertConflicts('DIALOG.CONFLICT', 'WO_P.DIALOG.WORK_ORDER_CANNOT_BE_ARCHIVED', conflicts, 'DIALOG.CLOSE');
  }

  // ---------- signatures ----------

  /** Somebody allows the work to start. */
  async authorise(data_URI: string) {
    if (!(await this.sign(1, data_URI))) this.store.show({ authorization: { ...this.store.data.authorization } });
  }
  /** The requester signs that the work is done: that finishes it. */
  async accept(data_URI: string) {
    const goesOn = (await this.mayFinish()) && (!this.endsWithPhoto || (await this.photograph()));
    const reply = goesOn && (await this.sign(2, data_URI));
    if (!reply) return this.store.show({ acceptance: { ...this.store.data.acceptance } }); // the pad can be saved again
    const { wo_id } = this.store;
    const message = { message: 'WO_P.DIALOG.WO_IS_ALREADY_FINISHED', option: { wo_id } };
    await (await this.dialogCtrl.stdAlertParam('ALERT', message, 'DIALOG.CLOSE')).onDidDismiss();
    await this.tellConflicts(reply);
    const follows = reply.data.sops?.length && (await this.dialogCtrl.stdConfirm('CONFIRM', 'MP_P.DO_YOU_WANT_CREATE_SOP', 'OK', 'CANCEL'));
    if (follows) await this.newSop(1);
    await this.store.page.leave();
  }
  private async sign(type: 1 | 2, data_URI: string): Promise<SignatureReply | undefined> {
    const { wo_id } = this.store;
    let reply: SignatureReply | undefined;
    await this.store.page.act(async () => {
      await this.actions.bringStatus(wo_id);
      reply = await this.woService.addSignature(wo_id, { data_URI, type, asset_id: this.item.wo_asset_id });
    });
    return reply;
  }

  // ---------- the end ----------

  async confirm() {
    if (!(await this.isNewest())) return;
    const { wo_id, data } = this.store;
    const { asset, asset_code, nature, type_type, wo_confirmation } = this.item;
    const refusal = this.rules.confirmRefusal(data);
    if (refusal) return void this.dialogCtrl.alert(refusal, 'OK');
    if (!(await this.isUpToDate())) return;
    const scans = this.settings.scansToConfirm && type_type === 'CORR' && nature !== 5;
    if (scans && !(await this.scanner.scanExpectedAssetCode(asset_code, asset))) return;
    if (this.settings.confirmsWithRating) {
      return this.change(WorkOrderConfirmEvaluationComponent, { wo_id, wo_confirmation, type_type });
    }
    await this.actions.confirm(this.store);
  }
  get mayRate(): boolean {
    return !this.store.data.isCopy && this.userService.getWorkflow(this.settings.workflows.rate) !== 0;
  }
  evaluate() {
    const { wo_id, is_evaluated } = this.item;
    return this.change(WorkOrderEvaluationPage, { wo_id, is_evaluated });
  }
  /** What takes it away from here. */
  get dismissals(): Step[] {
    const { wo_id, wo_status, type_type } = this.item;
    const { archivedFrom, steps } = this.settings;
    return this.actions.dismissals(
      wo_id!,
      {
        shown: this.isGranted(steps.archive) && wo_status! >= archivedFrom[type_type]!,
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

  private isUpToDate(): Promise<boolean> {
    return this.dialogCtrl.run(() => this.actions.bringStatus(this.store.wo_id));
  }
  async edit() {
    if (await this.isUpToDate()) await this.change(WorkOrderEditComponent, { wo_id: this.store.wo_id });
  }
  async reassign() {
    if (await this.isUpToDate()) await this.change(WorkOrderReassignmentPage, { wo_id: this.store.wo_id });
  }
  /** By a dialog that saves itself; nothing else can be tapped before the page shows it. */
  private async change(dialog: Type<unknown>, inputs: object) {
    if (await this.dialogCtrl.open(dialog, inputs)) await this.dialogCtrl.run(() => this.store.page.reload());
  }
  /** A standard procedure becomes a work order of its own, before (0) or after (1) this one. */
  async newSop(after_sop: 0 | 1) {
    const { asset_code, wo_id: wo_previous_wo_id } = this.item;
    const plan = await this.dialogCtrl.open<{ mp_code: string }>(WorkOrderAssetSopPage, { asset_code, after_sop });
    if (!plan) return;
    const release = () => this.mpService.releaseWorkOrder(plan.mp_code, { immediate_release: 1, wo_previous_wo_id: wo_previous_wo_id! });
    await this.sync.doubt(wo_previous_wo_id!);
    if (await this.store.page.act(release)) await (await this.dialogCtrl.alert('MP_P.SOP_IS_RELEASED', 'OK')).onDidDismiss();
  }
}
