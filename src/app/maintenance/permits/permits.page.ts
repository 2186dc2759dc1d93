/*
 * Shows one permit with its levels, and lets validators sign, decline or return the level whose
 * turn it is. `load` evens out the answers and sorts the levels; `renew` then works out `due`, the
 * level that this user can decide now, and `decisionSteps` shows its steps for that level alone.
 * Remarks and drawn signatures wait in `drafts`, by level, until `decide` has sent them. Steps and
 * `act` receive their conditions, questions and calls as data, so most of the methods here
 * describe an action rather than run it.
 */
import { Component, Input, QueryList, ViewChildren, inject } from '@angular/core';
import { IonFooter } from '@ionic/angular/ion-footer';
import { BasicService, Coded } from '../../core/basic.service';
import { Refusal } from '../../core/failure';
import { codeAndName, words } from '../../core/labels';
import { TranslationService } from '../../core/translation.service';
import { Field } from '../../shared/form/field';
import { SignaturePadModalComponent } from '../../shared/inputs/signature-pad-modal.component';
import { Action, RecordPage } from '../../shared/page/record-page';
import { Step } from '../../shared/page/steps.component';
import { Pickers } from '../../shared/pickers/pickers';
import { UI } from '../../shared/ui';
import { isBlank } from '../../shared/values';
import { rights } from '../rights';
import { WorkOrderSettings } from '../work-order-settings';
import { Decision, Permit, PermitLevel, PermitSections, PermitSignature, PermitStatus, PermitValidator } from './permit';
import { PermitLinesComponent } from './permit-lines.component';
import { permitFreeFields } from './permit-fields';
import { answered, hasAccepted, isDue, isMissing, isValidator } from './permit-rules';
import { PermitsService } from './permits.service';

/**
 * Keyed by the number in `signature_result`: 6 gives the check mark. The `Record` type makes the
 * compiler demand an entry for a newly added decision, and the template relies on that, since it
 * reads `decision.icon` without a check.
 */
const decisions: Record<Decision, { label: string; icon: string; color: string }> = {
  [Decision.accepted]: { label: 'PERMIT_P.ACCEPTED', icon: 'checkmark-circle', color: 'success' },
  [Decision.declined]: { label: 'DECLINE', icon: 'close-circle', color: 'danger' },
  [Decision.returned]: { label: 'RETURNED', icon: 'arrow-undo-outline', color: 'warning' },
};

/** A permit to work: who signs each level, after which checks, and what they have decided. */
@Component({
  selector: 'app-permits',
  imports: [UI, IonFooter, PermitLinesComponent],
  template: `
    <app-header heading="MENU.PERMITS">
      @if (item && canWrite && item.permit_status < PermitStatus.onGoing) {
        <ion-button [attr.aria-label]="'EDIT' | translate" [routerLink]="['/maintenance/permits-create', id]">
          <ion-icon slot="icon-only" name="create-outline" />
        </ion-button>
      }
    </app-header>
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item) {
        <h2 class="orb-heading">{{ item.permit_id }} {{ item.wp_name }}</h2>
        <div class="orb-card">
          <app-form [fields]="summary" [item]="item" [readonly]="true" />
        </div>
        <app-attachments
          kind="permit"
          [item_id]="item.permit_id"
          [attachments]="sections.attachments"
          [showGetPictureBtn]="settings.album"
          [addsOnly]="!canWrite || sections.details.some(hasAccepted)"
          [page]="this"
        />

        @for (level of sections.details; track level.level) {
          @let mine = isValidator(level, userService.getUserId());
          <h2 class="orb-heading">{{ 'PERMIT_P.LEVEL' | translate }} {{ level.level }}</h2>
          <div class="orb-card">
            <app-form [fields]="levelFields(level)" [item]="item" [readonly]="true" />
            <app-form [fields]="signers" [item]="level" [readonly]="true" />
          </div>
          <app-lines
            heading="PERMIT_P.EMPLOYEES_ASSIGNED"
            [rows]="level.validators"
            [canEdit]="canWrite"
            [section]="level.validators.length ? (openLevel === level.level ? 'PERMIT_P.EMPLOYEES_ASSIGNED' : '') : undefined"
            (sectionChange)="openLevel = $event ? level.level : undefined"
            (add)="addValidator(level.level)"
            (remove)="deleteValidator($event)"
          >
            <ng-template [rowOf]="level.validators" let-row>
              <ion-label class="ion-text-wrap">{{ row.employee_name }}</ion-label>
            </ng-template>
          </app-lines>
          @if (level.lines.length) {
            <app-permit-lines [permit]="item" [lines]="level.lines" [canFill]="mine" />
          }
          @for (signature of level.signatures; track signature.signature_id) {
            @let decision = decisions[signature.signature_result];
            <div class="orb-card">
              <ion-item>
                <ion-icon slot="start" [name]="decision.icon" [color]="decision.color" />
                <ion-label class="ion-text-wrap">
                  <p>{{ 'PERMIT_P.DECISION' | translate }}</p>
                  <h3>{{ decision.label | translate }}</h3>
                </ion-label>
              </ion-item>
              <app-form [fields]="signatureFields" [item]="signature" [readonly]="true" />
            </div>
          }
          @if (level.level === due || draftOf(level).remarks) {
            <div class="orb-card">
              <app-form [fields]="[{ key: 'remarks', label: 'REMARKS', kind: 'area', placeholder: 'REMARKS' }]" [item]="draftOf(level)" />
              <div class="orb-actions"><app-steps [page]="this" [steps]="decisionSteps(level)" /></div>
            </div>
          }
        }
      }
    </ion-content>
    @if (item) {
      <ion-footer class="orb-actions"><app-steps [page]="this" [steps]="steps" /></ion-footer>
    }
  `,
})
export default class PermitsPage extends RecordPage<Permit, PermitSections> {
  private basic = inject(BasicService);
  private permitsService = inject(PermitsService);
  private pickers = inject(Pickers);
  private translate = inject(TranslationService);
  settings = inject(WorkOrderSettings);
  protected override right = rights.permits;
  @Input() id = '';
  @ViewChildren(PermitLinesComponent) private lines!: QueryList<PermitLinesComponent>;

  /**
   * Templates see members of the class but not of the module, hence these copies.
   */
  decisions = decisions;
  readonly PermitStatus = PermitStatus;
  hasAccepted = hasAccepted;
  isValidator = isValidator;
  /** The level whose validators show. */
  openLevel?: number;
  /** The level that the user is asked to sign. */
  due?: number;
  /** What is typed and drawn for each level, until the server has it. */
  private drafts: Partial<Record<number, { remarks: string; picture: string }>> = {};

  summary = (permit: Permit): Field<Permit>[] => [
    { key: 'wo_name', label: 'WORK_ORDER', text: words(permit.wo_id, permit.wo_name) },
    { key: 'asset', label: 'ASSET' },
    { key: 'location', label: 'LOCATION' },
    { key: 'wp_level', label: 'PERMIT_P.LEVELS' },
    { key: 'permit_wp_next_sequence', label: 'PERMIT_P.NEXT_SEQUENCE' },
    ...(permitFreeFields(permit, this.basic) as Field<Permit>[]),
    { key: 'permit_creation_time', label: 'CREATION_TIME', kind: 'date-time' },
    { key: 'permit_creator', label: 'CREATOR' },
    { key: 'permit_status', label: 'STATUS', badge: 'wo_permit' },
  ];
  signatureFields = (signature: PermitSignature): Field<PermitSignature>[] => [
    { key: 'signature_remarks', label: 'REMARKS', kind: 'area' },
    { key: 'signature_done_by', label: 'PERMIT_P.SIGNED_BY' },
    {
      key: 'signature_time',
      label: 'PERMIT_P.DATE_TIME',
      text: `${signature.signature_done_by} ${this.userService.convertDateTime(signature.signature_time)}`,
    },
  ];
  /**
   * The texts of a level are stored on the permit under numbered keys: level 2 reads
   * `permit_wp_label_2` and `permit_wp_description_2`. That is why the template gives this form
   * the permit as its item, and not the level.
   */
  levelFields({ level }: PermitLevel): Field<Permit>[] {
    return [
      { key: `permit_wp_label_${level}`, label: 'DESCRIPTION' },
      { key: `permit_wp_description_${level}`, label: 'DETAILS', kind: 'area' },
    ];
  }
  /**
   * `valids` holds role ids, which serve as keys into the roles of `BasicService` to get the text
   * to show.
   */
  signers = ({ valids }: Partial<PermitLevel>): Field<PermitLevel>[] => {
    const roles = valids?.map((role) => this.basic.getRoles()[role]);
    return [{ key: 'valids', label: 'PERMIT_P.ROLES_CAN_SIGN', text: roles?.join(', ') }];
  };

  protected async load() {
    const { item, attachments, details } = (await this.permitsService.read(this.id)).data;
    // An empty checklist becomes null right here, so the page treats it like any other line
    // without an answer. The mapping builds a new array, and the sort below therefore leaves the
    // reply as it came. Later code relies on the ascending order, such as `lacksValidators`, which
    // names the first level it finds.
    const levels = details.map((level) => ({
      ...level,
      lines: level.lines.map((line) => ({ ...line, line_result: answered(line.line_result) })),
    }));
    return { item: item as Permit, attachments, details: levels.sort((a, b) => a.level - b.level) };
  }
  protected override isLocked({ permit_status }: Permit): boolean {
    // Stays open during signing (5), unlike the form page, because validators can still be
    // assigned and levels decided then. Cancelled is 9 and so falls under the same comparison as
    // finished, 6.
    return permit_status >= PermitStatus.finished;
  }
  protected override renew(item: Permit, sections = this.sections, typed = this.edits()) {
    // Comes first, so that `canWrite` is read after the base class has taken over the new record.
    super.renew(item, sections, typed);
    const user = this.userService.getUserId();
    // `isDue` accepts one level number at most. With status 5 and the turn at 2 of 3, level 2 is
    // due if the user is among its validators. Otherwise `due` is undefined, which equals no
    // level, and the decision steps stay hidden.
    this.due = sections.details.find((level) => this.canWrite && isDue(level, item) && isValidator(level, user))?.level;
  }
  /**
   * Levels with lines have a component each, and that has a list of rows, so two layers are
   * flattened into one array. A getter reads the queries afresh, as their content follows the
   * view.
   */
  override get savingForms() {
    return this.lines.map(({ rows }) => rows.toArray()).flat();
  }
  /**
   * Answers to lines don't count, since they are saved one by one. A draft that `draftOf` has
   * merely created is empty and doesn't count either. The entry itself can be undefined after
   * `decide`, hence the optional access.
   */
  override isFormDirty(): boolean {
    return Object.values(this.drafts).some((draft) => draft?.remarks || draft?.picture);
  }
  /**
   * Returns the same object on later calls, which the form needs: it edits the object it is given,
   * and a fresh one for each call would lose the typed remarks. After `decide` has reset an entry,
   * `??=` starts an empty one.
   */
  draftOf({ level }: PermitLevel) {
    return (this.drafts[level] ??= { remarks: '', picture: '' });
  }

  addValidator(level: number) {
    // Looks the level up by number at each call, so it judges by the present sections. It serves
    // twice: it hides people in the picker, and it lets `assign` check again after the questions
    // to the user, when the list may have been renewed.
    const isThere = ({ id }: Coded) => this.sections.details.some((now) => now.level === level && isValidator(now, id));
    const ask = () =>
      this.pickers.pick<Coded, Coded>({
        title: 'PERMIT_P.EMPLOYEES_ASSIGNED',
        browse: (query) => this.permitsService.browseValidators(this.id, { ...query, sequence: level }),
        text: codeAndName,
        hide: isThere,
        result: (row) => row,
      });
    const assign = async (person: Coded) => {
      // Thrown inside an async function, this reaches `act` as a rejected promise, just as a
      // failed request would.
      if (isThere(person)) throw new Refusal('DIALOG.ON_LIST_ALREADY');
      return this.permitsService.addValidator(this.id, level, person.id);
    };
    return this.changeValidators(assign, { ask, toast: 'DIALOG.SUCCESSFULLY_SAVED' });
  }
  deleteValidator({ employee_name: deletes, validator_id }: PermitValidator) {
    return this.changeValidators(() => this.permitsService.deleteValidator(this.id, validator_id), { deletes });
  }
  private changeValidators<Answer>(call: (answer: Answer) => Promise<unknown>, action: Pick<Action<Answer>, 'ask' | 'deletes' | 'toast'>) {
    // `blocked` is a function, so the right is judged when the action asks for it and not when it
    // is put together. The keys after the spread hold for adding and removing alike.
    return this.act(call, { ...action, blocked: () => !this.canWrite, confirm: 'DIALOG.ARE_YOU_SURE' });
  }

  get steps(): Step[] {
    const { permit_status, permit_creator_id } = this.item!;
    // Gives back a function for `call` to run later. Calling the service directly would patch the
    // status whenever the getter is read.
    const setStatus = (status: PermitStatus) => () => this.permitsService.patch(this.id, 'permit_status', status);
    return [
      {
        label: 'CANCEL_RECORD',
        color: 'danger',
        shown: permit_status < PermitStatus.finished && String(permit_creator_id) === String(this.userService.getUserId()),
        confirm: 'DIALOG.ARE_YOU_SURE',
        call: setStatus(PermitStatus.cancelled),
      },
      {
        label: 'CONFIRM',
        shown: permit_status < PermitStatus.onGoing && this.canWrite,
        blocked: () => this.lacksValidators(),
        confirm: 'DIALOG.ARE_YOU_SURE',
        call: setStatus(PermitStatus.onGoing),
      },
    ];
  }
  /** Why nobody can be asked to sign yet. */
  private lacksValidators(): string | false {
    // A level without validators could not be signed once its turn comes, so confirming waits
    // until each has one. With levels 2 and 3 empty the message names 2.
    const empty = this.sections.details.find(({ validators }) => !validators.length);
    return !!empty && this.translate.instant('PERMIT_P.NO_AUTHORIZER_LEVEL', { level: empty.level });
  }

  decisionSteps(ofLevel: PermitLevel): Step[] {
    const { level } = ofLevel;
    const draft = this.draftOf(ofLevel);
    // A level that is no longer due keeps its card as long as it has remarks. The steps are then
    // hidden and just the text remains for the user.
    const shown = level === this.due;
    // Yields the message key while the remarks are blank and false otherwise. Declining and
    // returning need this reason; signing needs the required answers instead.
    const lacksReason = () => isBlank(draft.remarks) && 'DIALOG.SORRY_NO_REASON';
    const lacksAnswer = () => {
      // Finds the level again by number, since `ofLevel` may date from before the sections were
      // renewed.
      const missing = this.sections.details.find((now) => now.level === level)?.lines.find(isMissing);
      return !!missing && this.texts.pointTo({ key: 'line_result', label: missing.line_name, named: true });
    };
    return [
      {
        label: 'PERMIT_P.DECLINE',
        color: 'danger',
        shown,
        blocked: lacksReason,
        confirm: 'DIALOG.ARE_YOU_SURE',
        call: () => this.decide(ofLevel, Decision.declined),
      },
      { label: 'PERMIT_P.RETURN', color: 'warning', shown, blocked: lacksReason, call: () => this.decide(ofLevel, Decision.returned) },
      {
        label: 'PERMIT_P.SIGN',
        color: 'success',
        shown,
        blocked: lacksAnswer,
        needsFields: true,
        // The outcome of `ask` arrives in `call` as `picture`. Drawing a signature takes the place
        // of the confirmation, so `confirm` is set just where `permitsSigned` is off.
        ask: () => this.signature(draft),
        signs: () => this.signedBy(level),
        confirm: this.settings.permitsSigned ? undefined : 'DIALOG.ARE_YOU_SURE',
        call: (picture) => this.decide(ofLevel, Decision.accepted, picture),
      },
    ];
  }
  /** What a validator of this level puts his name to: the gas values, and all that was checked up to here. */
  private signedBy(level: number) {
    // For level 2 of 3 this gathers the lines of levels 1 and 2. Answers given early to level 3
    // are left out. The order follows the sorted levels, so the same answers come out in the same
    // sequence.
    const checked = this.sections.details.filter((other) => other.level <= level).flatMap(({ lines }) => lines);
    const values = permitFreeFields(this.item!, this.basic).map(({ key }) => this.item![key as keyof Permit]);
    return [...values, ...checked.map(({ line_name, line_result }) => [line_name, line_result])];
  }
  /** The signature drawn for an acceptance: '' where the customer asks for none, nothing when the user backs out. */
  private async signature(draft: { picture: string }): Promise<string | undefined> {
    if (!this.settings.permitsSigned) return '';
    const drawn = await this.dialogCtrl.open<{ imgData: string }>(SignaturePadModalComponent, { imgData: draft.picture });
    // Keeps the drawing in the draft, so the pad opens with it again if sending fails. Backing out
    // leaves an earlier drawing as it was.
    if (drawn) draft.picture = drawn.imgData;
    return drawn?.imgData;
  }
  private async decide(level: PermitLevel, signature_result: Decision, data_URI = '') {
    const reply = await this.permitsService.sign(this.id, {
      signature_sequence: level.level,
      signature_remarks: this.draftOf(level).remarks,
      signature_result,
      data_URI,
    });
    // With a `rowCount` of 0 the remarks and the picture stay for another try. They also stay when
    // `sign` rejects, because this line isn't reached then.
    if (reply.data.rowCount !== 0) this.drafts[level.level] = undefined;
    return reply;
  }
}
