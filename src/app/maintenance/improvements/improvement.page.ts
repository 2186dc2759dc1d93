/*
 * Shows, edits and creates an improvement or an incident; `kind` supplies the labels, the route
 * and the status from which work on it is shown. load() gives a blank record or the server's,
 * passed through the offline sync, and renew() puts it both into the page and into the page's own
 * WorkOrderStore. Submitting, approving and changing the status first flush what waits on the
 * phone for this work order. The buttons follow from the item's status and the user's rights,
 * which are worked out anew on each read, while `editable` is settled once.
 */
import { Component, Input, ViewChild, ViewEncapsulation, inject } from '@angular/core';
import { Router } from '@angular/router';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Id } from '../../core/id';
import { TimeService } from '../../core/time.service';
import { givenOption } from '../../core/translation.service';
import type { CallOptions } from '../../services/api';
import { Arrivals } from '../../services/offline/arrivals';
import { SyncWorkorderService, WorkOrderDetails } from '../../services/offline/sync-workorder.service';
import { WorkOrderStatus } from '../../services/records/work-order';
import { WorkOrderService } from '../../services/records/work-order.service';
import { Field, isComplete } from '../../shared/form/field';
import { Reading, RecordPage } from '../../shared/page/record-page';
import { Step, StepsComponent } from '../../shared/page/steps.component';
import { Pickers } from '../../shared/pickers/pickers';
import { UI } from '../../shared/ui';
import { isBlank, once } from '../../shared/values';
import { WorkOrderActions } from '../execution/work-order-actions';
import { WorkOrderData, hasStarted, isClosed, isFinished } from '../execution/work-order-data';
import { WorkOrderEmployeesComponent } from '../execution/work-order-employees.component';
import { WorkOrderFeedbackComponent } from '../execution/work-order-feedback.component';
import { WorkOrderOutcomeComponent } from '../execution/work-order-outcome.component';
import { NOT_STARTED, WorkOrderRules } from '../execution/work-order-rules';
import { WorkOrderSparePartsComponent } from '../execution/work-order-spare-parts.component';
import { WorkOrderStore } from '../execution/work-order-store';
import { WorkOrderSettings } from '../work-order-settings';
import { CooperationsComponent } from './cooperations.component';
import { Approval, Improvement, ImprovementKind, ImprovementSections, isEditable, offered, production } from './improvement';
import { EntriesComponent } from './entries.component';
import { ImprovementService } from './improvement.service';

/**
 * One object serves as the option offered and as the value compared with, so both sides use the
 * same id.
 */
const yes = givenOption('是 · YES');
const no = givenOption('不 · NO');

/** An improvement or an incident, from the first idea until it is archived. */
@Component({
  selector: 'app-improvement',
  imports: [
    UI,
    CooperationsComponent,
    IonFooter,
    WorkOrderEmployeesComponent,
    WorkOrderFeedbackComponent,
    WorkOrderOutcomeComponent,
    WorkOrderSparePartsComponent,
  ],
  providers: [WorkOrderStore],
  encapsulation: ViewEncapsulation.None, // the steps draw the buttons
  styles: `
    app-improvement {
      .orb-actions ion-button {
        flex: auto;
      }
      ion-segment {
        width: auto;
        margin: 0 var(--orb-4) var(--orb-2);
      }
    }
  `,
  template: `
    <app-header [heading]="(kind.title | translate) + ' ' + wo_id" />
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item) {
        <div class="orb-card"><app-form [fields]="fields" [item]="item" [readonly]="!canWrite" /></div>
      }
      @if (item && wo_id) {
        <div class="orb-card"><app-form [fields]="makers" [item]="item" [readonly]="true" /></div>
        @if (draft) {
          <div class="orb-card"><app-form [fields]="description" [item]="draft" /></div>
          <div class="orb-actions">
            <ion-button fill="outline" (click)="saveDescription(draft.wo_description)">{{ 'DIALOG.SAVE' | translate }}</ion-button>
          </div>
        } @else {
          <ion-item-divider>
            {{ kind.labels.description | translate }}
            @if (!isClosed(item)) {
              <ion-button slot="end" fill="clear" [attr.aria-label]="'EDIT' | translate" (click)="editDescription()">
                <ion-icon slot="icon-only" name="create-outline" />
              </ion-button>
            }
          </ion-item-divider>
          <app-text class="orb-card orb-page" [text]="item.wo_description || '–'" />
        }
        <app-attachments kind="wo" [item_id]="wo_id" [attachments]="store.data.attachments" [readonly]="!canWrite" [page]="this" />

        @if (item.wo_status >= kind.startsFrom) {
          <app-wo-feedback [heading]="kind.labels.feedback" [saveText]="'保存反馈\\nSAVE'" [canWrite]="canWrite" />
          <ion-segment [(ngModel)]="tab">
            <ion-segment-button value="sp">
              <ion-label
                >{{ 'SPARE_PARTS' | translate }} <span class="orb-count">{{ store.data.sp.length }}</span></ion-label
              >
            </ion-segment-button>
            <ion-segment-button value="employees">
              <ion-label
                >{{ 'EMPLOYEES' | translate }} <span class="orb-count">{{ store.data.employees.length }}</span></ion-label
              >
            </ion-segment-button>
          </ion-segment>
          <app-wo-spare-parts [hidden]="tab !== 'sp'" [itemEditable]="level === 2 && !isClosed(item)" />
          <app-wo-employees
            [hidden]="tab !== 'employees'"
            [itemEditable]="level === 2 && !isClosed(item)"
            [canMultiSelect]="true"
            [canAllocateEmploy]="isGranted(settings.steps.plan)"
            [canDelete]="true"
            [page_id]="kind.page_id"
            (startWorkOrder)="startWork()"
          />
          @if (!kind.isProposed) {
            <app-cooperations [page]="this" [wo_id]="wo_id" />
          }
          <app-wo-outcome />
        }
        <div class="orb-actions"><app-steps [page]="this" [steps]="dismissals" /></div>
      }
    </ion-content>
    @if (item) {
      <ion-footer class="orb-actions">
        @if (wo_id) {
          <app-steps #work [page]="this" [steps]="steps" />
        }
        @if (changed || !wo_id) {
          @if (wo_id) {
            <ion-button fill="outline" (click)="cancel()">{{ '取消修改 · CANCEL' | translate }}</ion-button>
          }
          <ion-button [disabled]="!isComplete(fields, item)" (click)="saveItem()">{{ 'SAVE' | translate }}</ion-button>
        }
      </ion-footer>
    }
  `,
})
export default class ImprovementPage extends RecordPage<Improvement, ImprovementSections> {
  private actions = inject(WorkOrderActions);
  private arrivals = inject(Arrivals);
  private pickers = inject(Pickers);
  private router = inject(Router);
  private service = inject(ImprovementService);
  private sync = inject(SyncWorkorderService);
  private time = inject(TimeService);
  private rules = inject(WorkOrderRules);
  private woService = inject(WorkOrderService);
  settings = inject(WorkOrderSettings);
  /**
   * Provided by this component, so each open page has its own store, and the components inside it
   * that inject one get this instance.
   */
  store = inject(WorkOrderStore);
  isClosed = isClosed;
  isComplete = isComplete;
  @Input({ required: true }) kind!: ImprovementKind;
  /** Its number; none, or "create", for a new one. */
  @Input() code?: string;
  /**
   * Exists only while the footer draws the steps, which takes both an item and a number.
   * startWork() relies on it; its button sits under the same two conditions.
   */
  @ViewChild('work') private work!: StepsComponent;

  tab: 'sp' | 'employees' = 'sp';
  /** The description while it is written anew. */
  draft?: { wo_description: string };
  /** A new one can't have arrived before. */
  private opened = Date.now();
  /**
   * Kept as soon as the server has returned it. A later attempt to save can then find the record
   * that was already added instead of looking for it.
   */
  private newId?: Id;
  /** Settled when the page opens: what is finished here can still be archived. */
  private editable?: boolean;

  constructor() {
    super();
    // Has to happen before the first renew(), so that whoever uses the store can reach the page.
    this.store.page = this;
  }
  /**
   * Empty for a new record: undefined and "create" both give "", while "57" gives "57". The rest
   * of the class uses this to tell a new record from a stored one.
   */
  get wo_id(): string {
    return this.code && this.code !== 'create' ? this.code : '';
  }
  /** The level of the user's right on this kind. */
  get level(): number {
    // The template lets spare parts and employees be edited at level 2 only, and not once the item
    // is closed.
    return this.userService.getUserRight(this.kind.page_id);
  }
  /** Whoever may only read can still write a new one. */
  override get hasRight(): boolean {
    // False until the first renew() has settled `editable`.
    return !!this.editable;
  }
  protected override isLocked(item: Improvement): boolean {
    return isClosed(item);
  }
  isGranted(step: number): boolean {
    return this.userService.getJsWorkflow(step, this.kind.page_id) === 1;
  }

  /**
   * Called with the current item, so the list follows its status and the answer about the defect.
   * The first three entries also serve as the facts in the approval dialog, so their order matters
   * there too.
   */
  fields = ({ wo_status, wo_ff_10 }: Improvement): Field<Improvement>[] => {
    const { isProposed, labels, badge } = this.kind;
    // Covers the schedule, target and finish times and the person responsible.
    const hidden = isProposed && wo_status === WorkOrderStatus.created; // an approval settles it
    const asset: Field<Improvement> = {
      key: 'asset',
      id: 'wo_asset_id',
      label: 'WO_P.ASSET',
      required: 'marked',
      pick: () => this.pickers.asset(),
    };
    const name: Field<Improvement> = { key: 'wo_name', label: labels.name, required: true };
    const head: Field<Improvement>[] = isProposed
      ? [asset, name, { key: 'wo_failure_time', label: '改善提案时间 · IMPROVEMENT_P.PROPOSED_ON', kind: 'date-time', required: 'marked' }]
      : [
          name,
          asset,
          {
            key: 'wo_ff_10',
            label: '是否关联缺陷？\nIMPROVEMENT_P.CAUSED_BY_DEFECT',
            kind: 'choice',
            options: [yes, no],
            // Any answer but yes empties both the defect's id and its label on the item itself.
            // Otherwise a defect picked earlier would stay in the item although its field is
            // hidden.
            after: (item) => item.wo_ff_10 === yes.id || Object.assign(item, { defect_id: null, defect: '' }),
          },
          { key: 'defect', id: 'defect_id', label: 'MENU.DEFECT', hidden: wo_ff_10 !== yes.id, pick: () => this.pickDefect() },
        ];
    return [
      ...head,
      { key: 'wo_schedule_time', label: 'WO_P.SCHEDULE_TIME', kind: 'date-time', required: 'marked', hidden },
      { key: 'wo_target_time', label: 'WO_P.TARGET_TIME', kind: 'date-time', required: 'marked', hidden },
      { key: 'wo_finish_time', label: 'WO_P.FINISH_TIME', kind: 'date-time', readonly: !isProposed, hidden },
      {
        key: 'responsible',
        id: 'wo_responsible_id',
        label: '指定负责人 · RESPONSIBLE',
        required: 'marked',
        hidden,
        pick: () => this.pickers.employee({ wo_id: this.item!.wo_id }),
      },
      { key: 'wo_status', label: 'ASSET_P.STATUS', badge, readonly: true },
    ];
  };
  makers = (item: Improvement): Field<Improvement>[] => [
    { key: 'wo_creator', label: '创建人 · CREATOR' },
    { key: 'wo_creation_time', label: '创建时间 · CREATION_TIME', kind: 'date-time' },
    { key: 'wo_finisher', label: '结单人员 · WO_P.FINISHED_BY', hidden: !isFinished(item) },
  ];
  private pickDefect() {
    return this.pickers.pick<{ id: Id; label: string }>({ title: 'MENU.DEFECT', browse: (query) => this.service.browseDefects(query) });
  }

  /**
   * Wrapped in a function because `kind` is not set while the fields are initialized; it is read
   * when load() asks for the blank record.
   */
  private blank = once(() => this.kind.create(this.time.now()));
  protected async load(options?: CallOptions) {
    // A new record needs no call to read it. The empty lists stand in for the server's, so the
    // counters and the components fed from the store have something to work on.
    if (!this.wo_id) return { item: await this.blank(), attachments: [], wo_feedback: [], employees: [], sp: [], cooperations: [] };
    const read = (await this.service.read(this.wo_id, undefined, options)) as unknown as WorkOrderDetails;
    // The answer goes through withWaiting() before the page sees it. The casts change only the
    // types; nothing is checked or converted.
    return (await this.sync.withWaiting(read)).data as unknown as { item: Improvement } & ImprovementSections;
  }
  /**
   * The defaults are evaluated at the call, so the edits are collected before the page takes over
   * the new item.
   */
  protected override renew(item: Improvement, sections = this.sections, typed = this.edits()) {
    // `??=` assigns only while there is no value, so a false stays as well. If an editable item is
    // finished here, the later renew() leaves the right as it was. This comes before
    // super.renew(), so that hasRight already answers correctly there.
    this.editable ??= !this.wo_id || isEditable(this.level, item.wo_status);
    // The store gets the very same item object as the page, in a new wrapper each time. Whoever
    // keeps an old `store.data` would miss the next reading.
    this.store.data = { ...sections, item } as unknown as WorkOrderData;
    super.renew(item, sections, typed);
  }
  override isFormDirty(): boolean {
    // A description being written counts only if it differs from the stored one. Null is treated
    // as empty, just as editDescription() does, so opening the editor on a missing description
    // doesn't make the page dirty.
    return super.isFormDirty() || (!!this.draft && this.draft.wo_description !== (this.item!.wo_description ?? ''));
  }

  // ---------- what is written ----------

  async saveItem() {
    const { kind, wo_id, service } = this;
    if (wo_id) return this.saveHere((item) => service.update(wo_id, item, kind));
    // Notes the id as a side effect, because the navigation below and find() both need it.
    const add = async (item: Improvement) => (this.newId = (await service.add(item, kind)).data.id);
    // The third argument looks for a record that may already have been stored. Without success the
    // user stays on the form.
    if (!(await this.create(add, undefined, (sent, changes) => this.find(sent, changes)))) return;
    // Replaces the entry in the browser's history, so going back doesn't lead to the blank form
    // again.
    await this.router.navigate(['/maintenance', kind.path, 'main', this.newId], { replaceUrl: true });
  }
  private async find(sent: Improvement, changes: Partial<Improvement>): Promise<Id | undefined> {
    const { kind, service } = this;
    // The arrivals are asked only if no id is known yet, and an id found there is kept. The time
    // of opening narrows the search.
    const id = (this.newId ??= await this.arrivals.workOrder(sent, this.opened, kind.jsPage));
    // update() takes a whole item, so the current one is read first and the changes are laid over
    // it. With changes of { wo_name: 'B' }, only the name differs from what the server holds.
    // Without changes there is nothing to send, and an undefined id is returned as it is.
    if (id && Object.keys(changes).length) await service.update(id, { ...(await service.read(id)).data.item, ...changes }, kind);
    return id;
  }
  /** What waits on the phone is sent before the record is read and saved. */
  override async mustBeOpen(reading?: Reading): Promise<void> {
    // Comes before the check in the base class, so that the check follows what this phone has
    // already recorded. A reading with `ifAnswered` set skips the flush.
    if (!reading?.ifAnswered) await this.sync.flushWorkOrder(this.wo_id);
    await super.mustBeOpen(reading);
  }

  description = (): Field<{ wo_description: string }>[] => [
    { key: 'wo_description', label: this.kind.labels.description, kind: 'rich-text' },
  ];
  editDescription() {
    // Works on a copy of the text, so the item stays untouched until the server has taken the new
    // one. Setting the draft is also what makes the template show the editor.
    this.draft = { wo_description: this.item!.wo_description ?? '' };
  }
  async saveDescription(text: string) {
    // Returns before anything is sent and leaves the draft in place, so the user can go on
    // writing.
    if (isBlank(text)) return void this.dialogCtrl.presentToast('DIALOG.MANDATORY_FIELD_EMPTY');
    const patch = () => this.woService.patch(this.wo_id, 'wo_description', text);
    // The draft is dropped only after success; a failed or blocked save keeps the text on the
    // screen. `blocked` looks at the item when it is called, which may have been closed in the
    // meantime.
    if (await this.act(patch, { blocked: () => isClosed(this.item!), toast: 'DIALOG.SUCCESSFULLY_SAVED' })) this.draft = undefined;
  }

  // ---------- what moves it on ----------

  get offered() {
    return offered(this.kind, this.item!.wo_status, this.canWrite);
  }
  /**
   * Built anew on each read, so the buttons follow the item. Values after a spread win over those
   * of the shared step. Starting and holding are shown together: START is disabled once work has
   * started, HOLD while the item is already on hold.
   */
  get steps(): Step[] {
    const { kind, offered, wo_id } = this;
    const { finished, onHold } = WorkOrderStatus;
    const hold = () => this.dialogCtrl.ask('WO_P.DIALOG.SURE_ON_HOLD_WO');
    return [
      {
        label: 'SUBMIT',
        shown: offered.submit,
        person: { type: 'submit', page_id: kind.page_id, valid_id: 103, wo_id },
        // Gets the person chosen for the step and sends it along once the flush is through.
        call: (person) => this.inTurn(() => this.service.submit(wo_id, person)),
        toast: 'DIALOG.SUCCESSFULLY_SAVED',
      },
      { ...this.start('WO_P.DIALOG.SURE_START_WO'), shown: offered.start, disabled: hasStarted(this.item!) },
      { ...this.setStatus(onHold, 'HOLD', hold), color: 'danger', shown: offered.start, disabled: this.item!.wo_status === onHold },
      { ...this.setStatus(finished, 'WO_P.FINISH', () => this.dialogCtrl.confirm()), shown: offered.finish },
      { label: '核准 · WORKFLOW_P.AGREE', color: 'success', shown: offered.approve, opens: true, call: () => this.approve() },
      {
        label: 'WO_P.CONFIRM_WORK_ORDER',
        color: 'success',
        shown: this.rules.mayConfirm(this.store.data),
        opens: true,
        // The rule is passed negated and as a function: it says when confirming is blocked, judged
        // on the store's data at that moment.
        call: () => this.actions.confirm(this.store, () => !this.rules.mayConfirm(this.store.data)),
      },
    ];
  }
  private start(question: string): Step {
    // The question differs between the button and the clock; everything else about starting stays
    // in one place.
    return { ...this.setStatus(WorkOrderStatus.onGoing, 'START', () => this.dialogCtrl.ask(question)), color: 'success' };
  }
  /** A clock was used before the work was started. */
  startWork() {
    // Runs through the same component as the footer's buttons, so starting by the clock asks and
    // sends just as the button does.
    return this.work.take(this.start(NOT_STARTED));
  }
  private setStatus(status: WorkOrderStatus, label: string, isMeant: () => Promise<boolean>): Step {
    return {
      label,
      // A refusal gives false and skips the photo. Any falsy outcome, from the question or from
      // the photo, becomes undefined, and a truthy one is handed on as the step's answer.
      ask: async () => ((await isMeant()) && (await this.actions.takePhoto(this.store, status))) || undefined,
      call: () => this.inTurn(() => this.woService.setStatus(this.wo_id, status)),
      toast: 'DIALOG.SUCCESSFULLY_UPDATED',
    };
  }
  /** Sends a step after what waits on the phone for this work order. */
  private async inTurn(call: () => Promise<unknown>): Promise<unknown> {
    // The order matters: a status sent ahead of older entries could reach the server before the
    // work it refers to. If the flush fails with an error, the call isn't made.
    await this.sync.flushWorkOrder(this.wo_id);
    return call();
  }

  private approve() {
    // For a proposed kind the three facts are the asset, the name and the failure time; for the
    // other they are the name, the asset and the question about a defect. The description is added
    // as a fourth.
    const facts = [...this.fields(this.item!).slice(0, 3), { key: 'wo_description', label: this.kind.labels.description, kind: 'html' }];
    // A function of the approval, so the speciality's text follows the entries. While the id is
    // the one of `production`, the text is its name as `texts` gives it; after another choice it
    // is undefined.
    const fields = (approval: Approval): Field<Approval>[] => [
      {
        key: 'responsible',
        id: 'wo_responsible_id',
        label: '指定负责人 · RESPONSIBLE',
        required: true,
        pick: () => this.pickers.employee(),
      },
      {
        key: 'wo_speciality',
        id: 'wo_speciality_id',
        label: 'SPECIALITY',
        required: true,
        text: approval.wo_speciality === production.id ? this.texts.name(production) : undefined,
        pick: this.pickers.speciality,
      },
      { key: 'wo_schedule_time', label: 'WO_P.SCHEDULE_TIME', kind: 'date-time', required: true },
      { key: 'wo_target_time', label: 'WO_P.TARGET_TIME', kind: 'date-time', required: true },
    ];
    const call = (approval: Approval) => this.inTurn(() => this.service.approve(this.wo_id, approval));
    const inputs = { title: '安排工单 · WO_P.SCHEDULE', page: this, facts, fields, entries: new Approval(), call };
    // Asks again whether approval is still offered, since the item's status may have changed while
    // the dialog was open.
    return this.actIn(EntriesComponent, inputs, { blocked: () => !this.offered.approve });
  }
  /**
   * Both conditions have to hold: the item's status must offer the step and the workflow must
   * grant it. An item that could be archived shows no such button to a user without that right.
   */
  get dismissals(): Step[] {
    const { offered, settings, service } = this;
    return this.actions.dismissals(
      this.wo_id,
      { shown: offered.archive && this.isGranted(settings.steps.archive) },
      { shown: offered.cancel && this.isGranted(settings.steps.cancel) },
      service,
    );
  }
}
