/*
 * Holds the form for a new request and for changes to an existing one; whether `id` is set decides
 * between them. load() supplies the item, the form and the groups of choices edit it in place, and
 * saveItem() sends it by update() or add(). One group is open at a time, and after each choice the
 * next one that needs an answer opens. A new request gets its number first, and only then can its
 * files be sent.
 */
import { Component, Input, inject } from '@angular/core';
import { Router } from '@angular/router';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonRadio } from '@ionic/angular/ion-radio';
import { IonRadioGroup } from '@ionic/angular/ion-radio-group';
import { BasicService } from '../core/basic.service';
import { Id } from '../core/id';
import { words } from '../core/labels';
import { TimeService } from '../core/time.service';
import { Field, isComplete } from '../shared/form/field';
import { FormGroupComponent } from '../shared/form/form-group.component';
import { freeFields } from '../shared/form/free-fields';
import { AssetFinderComponent, FoundAsset } from '../shared/inputs/asset-finder.component';
import { RecordPage } from '../shared/page/record-page';
import { FailureAnalysisPickers } from '../shared/pickers/failure-analysis';
import { Pickers } from '../shared/pickers/pickers';
import { UI } from '../shared/ui';
import { once } from '../shared/values';
import { MaintenanceRequest, RequestSections } from './request';
import { RequestChoice, choose, chosen, requestChoices } from './request-choices';
import { RequestLogicService } from './request-logic.service';
import { RequestSettings } from './request-settings';
import { RqService } from './request.service';

/** Reports a failure, or changes a request that is still open. */
@Component({
  selector: 'app-request-create',
  imports: [UI, IonFooter, IonRadio, IonRadioGroup, AssetFinderComponent, FormGroupComponent],
  template: `
    <app-header [heading]="id ? 'MR_P.UPDATE' : 'MR_P.CREATE'">
      @if (canWrite) {
        <app-asset-finder (scanned)="setAsset()" (found)="setAsset($event)" />
      }
    </app-header>
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item) {
        <div class="orb-card"><app-form [fields]="head" [item]="item" [readonly]="!canWrite" /></div>
        @for (choice of choices; track choice.kind) {
          @if (choice.shown) {
            <app-form-group
              [heading]="choice.label"
              [value]="chosen(item, choice).label"
              [missing]="isMissing(item, choice)"
              [open]="shownGroup === choice"
              (tapped)="toggle(choice)"
            >
              <ion-radio-group
                [attr.aria-label]="choice.label | translate"
                [value]="chosen(item, choice).id"
                (ionChange)="select(choice, $event.detail.value)"
              >
                @for (option of choice.options; track option.id) {
                  <ion-item>
                    <ion-radio justify="space-between" [value]="option.id" [disabled]="!canWrite">
                      <span class="orb-wrap">{{ option.code }} {{ option.name }}</span>
                    </ion-radio>
                  </ion-item>
                }
              </ion-radio-group>
            </app-form-group>
          }
        }
        <app-form-group
          heading="WORKFLOW_P.OTHER"
          [missing]="!hasDetails(item)"
          [open]="shownGroup === 'details'"
          (tapped)="toggle('details')"
        >
          <app-form [fields]="details" [item]="item" [readonly]="!canWrite" />
        </app-form-group>
        <app-attachments
          kind="request"
          [item_id]="item.mr_id"
          [attachments]="id ? sections.attachments : newFiles"
          [opensCamera]="!id && settings.opensCamera"
          [readonly]="!canWrite"
          [page]="this"
        />
      }
    </ion-content>
    @if (canWrite) {
      <ion-footer class="orb-actions">
        <ion-button expand="block" [disabled]="!canSave" (click)="saveItem()">{{ 'SAVE' | translate }}</ion-button>
      </ion-footer>
    }
  `,
})
export default class RequestCreatePage extends RecordPage<MaintenanceRequest, RequestSections> {
  /**
   * The services stand before the other fields because initialisers run from top to bottom, and
   * those of `since` and `details` already use them.
   */
  private basic = inject(BasicService);
  private failures = inject(FailureAnalysisPickers);
  private logic = inject(RequestLogicService);
  private pickers = inject(Pickers);
  private router = inject(Router);
  private rqService = inject(RqService);
  private time = inject(TimeService);
  settings = inject(RequestSettings);

  /** The request to change; without one a new request is written. */
  @Input() id?: string;
  /** What the page that asks for a new request knows already. */
  @Input() mr_previous_wo_id?: string;
  /**
   * The asset details serve only to fill a new request in blank(); an existing one brings its own.
   */
  @Input() asset_id?: string;
  @Input() asset?: string;
  @Input() asset_code?: string;
  @Input() asset_name?: string;

  /** The number of a new request. */
  private newId?: Id;
  /** It can't stand in the list for longer. The server's clock may be some minutes behind. */
  private since = this.time.getCalculatedTime('sub', 5, 'minute');

  /**
   * Built once: the open group is recognised by comparing these very objects.
   */
  choices = requestChoices();
  /**
   * Lets the template call the imported function, as it reaches only members of the class.
   */
  chosen = chosen;
  /** The one group that is open. */
  shownGroup?: RequestChoice | 'details';

  head: Field<MaintenanceRequest>[] = [
    {
      key: 'asset',
      id: 'mr_asset_id',
      label: 'ASSET',
      placeholder: 'ASSET_P.SELECT_AN_ASSET',
      required: true,
      // Hands on the code of the asset together with its id and label, so that asset_code follows
      // the choice. An empty result from the picker is passed on unchanged.
      pick: async () => {
        const asset = await this.pickers.asset({ action: 'create_mr' });
        return asset && { ...asset, brings: { asset_code: asset.code } };
      },
    },
    { key: 'mr_name', label: 'MR_P.NAME', required: true },
    { key: 'mr_failure_time', label: 'MR_P.FAILURE_TIME', kind: 'date-time' },
  ];
  /**
   * Has to stand before `details`, which takes these fields in.
   */
  private freeFields = freeFields('mr_list', { required: 'now' });
  /**
   * The settings are spread last into a field, so whatever they contain replaces the keys above
   * them.
   */
  details: Field<any>[] = [
    {
      key: 'mr_impact_function',
      label: 'MR_P.FAILURE_IMPACT_ON_EQUIPMENT_FUNCTION',
      kind: 'select',
      options: this.basic.basic_data.f_impacts.map(({ id, name }) => ({ id, label: `${id}. ${name}` })),
      // Keeps the name in step with the chosen id. It relies on the id being one of f_impacts, the
      // same list that the options come from.
      after: (item) => (item.impact_name = this.basic.basic_data.f_impacts.find(({ id }) => id === item.mr_impact_function)!.name),
      ...this.settings.impact,
    },
    {
      key: 'failure_mode',
      id: 'mr_failure_mode_id',
      label: 'WO_P.FAILURE_MODE',
      // Reads the asset at the moment of the tap, so the modes asked for belong to the asset
      // chosen by then. The label shown includes the id, while mr_failure_mode_label gets the bare
      // text.
      pick: async () => {
        const mode = await this.failures.failureMode(this.item!.mr_asset_id);
        return mode && { id: mode.id, label: words(mode.id, mode.label), brings: { mr_failure_mode_label: mode.label } };
      },
      ...this.settings.failureMode,
    },
    {
      key: 'error_message',
      id: 'mr_error_message_id',
      label: 'WO_P.ERROR_MESSAGE',
      pick: this.pickers.errorMessage,
      // The text shown is also kept under the name that the request has for it.
      after: (item) => (item.mr_error_message_label = item.error_message),
      ...this.settings.errorMessage,
    },
    ...this.freeFields,
    { key: 'mr_description', label: 'DESCRIPTION', kind: 'area', required: this.settings.descriptionRequired },
  ];

  /**
   * Both ways give the same shape, an item with its attachments; for a new request that list is
   * empty.
   */
  protected async load() {
    return this.id ? (await this.rqService.read(this.id)).data : { item: await this.blank(), attachments: [] };
  }
  /**
   * A new request is not locked here. For an existing one the rule that shows its edit button
   * decides.
   */
  protected override isLocked(item: MaintenanceRequest, sections: RequestSections): boolean {
    return !!this.id && !this.logic.showEditButton({ item, ...sections });
  }
  /**
   * The group is chosen from the `item` passed in, so this doesn't depend on this.item being set
   * already.
   */
  protected override renew(item: MaintenanceRequest, sections = this.sections, typed = this.edits()) {
    this.openNextGroup(item);
    super.renew(item, sections, typed);
  }
  private blank = once(() => {
    const item = new MaintenanceRequest({ mr_failure_time: this.time.now(), wo_id: this.mr_previous_wo_id ?? null });
    // The asset is taken over only with its id; a name alone is ignored. Without a ready label,
    // code and name are joined.
    if (this.asset_id) {
      item.mr_asset_id = this.asset_id;
      item.asset = this.asset || words(this.asset_code, this.asset_name);
    }
    // Hidden choices get their preset too: if the server offers a single type, nobody is asked,
    // yet the request carries it.
    for (const choice of this.choices) if (choice.preset) choose(item, choice, choice.preset);
    return item;
  });

  /** Nothing while it is looked up: the report must not stay with the asset chosen before. */
  setAsset(found?: FoundAsset) {
    // Runs twice for a scan that succeeds: without an argument when something is scanned, then
    // with the asset found. The id, code and label change together, so that none is left over from
    // another asset.
    Object.assign(this.item!, { mr_asset_id: found?.id ?? null, asset_code: found?.code ?? null, asset: found?.label ?? '' });
  }

  isMissing(item: MaintenanceRequest, choice: RequestChoice): boolean {
    return choice.required && !chosen(item, choice).id;
  }
  hasDetails(item: MaintenanceRequest): boolean {
    return isComplete(this.details, item);
  }
  /**
   * Needs a complete head, an id for each required choice and complete details. The groups mark
   * what is missing by the same checks, so the button agrees with them.
   */
  get canSave(): boolean {
    const { item } = this;
    return !!item && isComplete(this.head, item) && !this.choices.some((choice) => this.isMissing(item, choice)) && this.hasDetails(item);
  }

  /**
   * A tap on the open group closes it, and a tap on another one changes over, since there is a
   * single field for both.
   */
  toggle(group: RequestChoice | 'details') {
    this.shownGroup = this.shownGroup === group ? undefined : group;
  }
  /**
   * The id comes from a radio button made from choice.options, which is why the search may count
   * on a hit.
   */
  select(choice: RequestChoice, chosenId: unknown) {
    choose(
      this.item!,
      choice,
      choice.options.find(({ id }) => id === chosenId)!,
    );
    this.openNextGroup(this.item!);
  }
  /** What is required comes first, then what is still open. */
  private openNextGroup(item: MaintenanceRequest) {
    // undefined lets the chain go on to its next step. With all required choices made and the
    // details complete, an optional speciality without an id can open; when that is chosen too,
    // the result is undefined and all groups are closed.
    this.shownGroup =
      this.choices.find((choice) => this.isMissing(item, choice)) ??
      (this.hasDetails(item) ? undefined : 'details') ??
      this.choices.find((choice) => !chosen(item, choice).id);
  }

  async saveItem() {
    // For an existing request the attachments already stored and the files still waiting count
    // together, so a waiting photo satisfies the rule that a file is required.
    const files = this.id ? [...this.sections.attachments, ...(await this.native.getWaiting('request', this.id))] : this.newFiles;
    if (this.settings.fileRequired && !files.length) {
      // Ends here, before anything is sent.
      return void this.dialogCtrl.stdAlert('ALERT', '请上传附件以描述现场情况，谢谢！\nMR_P.FILE_REQUIRED', 'OK');
    }
    await (this.id ? this.update(this.id) : this.add());
  }
  private async update(id: string) {
    // The page is left only if save() reports success; otherwise it stays open with what was
    // typed.
    if (await this.save((item) => this.rqService.update(id, item), '')) await this.dialogCtrl.pop(`/request/request-view/${id}`);
  }
  /** Its files leave when it has its number. */
  private async add() {
    // Notes the number as soon as the reply is there, because both find() and the sending of files
    // read it from newId.
    const add = async (item: MaintenanceRequest) => (this.newId = (await this.rqService.add(item)).data.id);
    // Hands find() over as the way to learn whether a request sent before has been stored. Without
    // success the form stays, and neither files nor message follow.
    if (!(await this.create(add, '', (sent, changes) => this.find(sent, changes)))) return;
    // Neither the sending nor the message is awaited, so the list opens without waiting for them.
    if (this.newFiles.length) this.sendFiles('request', this.newId!, this.rqService.at(this.newId!));
    else this.dialogCtrl.stdAlert('DIALOG.SUCCESSFUL', 'MR_P.SUCCESSFULLY_CREATED', 'OK');
    // Replaces the form in the history, so going back doesn't lead to a request that is already
    // stored.
    await this.router.navigate(['/request/request-list/my'], { replaceUrl: true });
  }
  /**
   * Resolves to the number of a request that was sent, or to undefined if it isn't found.
   * `changes` holds what differs from what was sent.
   */
  private async find(sent: MaintenanceRequest, changes: Partial<MaintenanceRequest>): Promise<Id | undefined> {
    // A number known from add() or an earlier search is used again; otherwise the server's list is
    // searched from `since` on.
    const id = (this.newId ??= await this.rqService.find(sent, this.since));
    if (id && Object.keys(changes).length) {
      // The stored request is read first and the changes are laid over it: if only the name was
      // changed, all other fields keep the server's values.
      const { item } = (await this.rqService.read(id)).data;
      await this.rqService.update(id, { ...item, ...changes });
    }
    return id;
  }
}
