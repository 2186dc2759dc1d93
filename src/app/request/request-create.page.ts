import { Component, Input, inject } from '@angular/core';
import { Router } from '@angular/router';
import { IonFooter, IonRadio, IonRadioGroup } from '@ionic/angular';
import { BasicService, Coded } from '../core/basic.service';
import { TimeService } from '../core/time.service';
import { Attachment } from '../services/attachment';
import { NativeAttachmentsService } from '../services/device/attachments';
import { AssetFinderComponent, FoundAsset } from '../shared/asset-finder.component';
import { FailureAnalysisPickers } from '../shared/failure-analysis';
import { Field, isComplete } from '../shared/form.component';
import { Pickers } from '../shared/pickers';
import { RecordPage } from '../shared/record-page';
import { UI } from '../shared/ui';
import { MaintenanceRequest } from './request';
import { ChoiceGroup, RequestFormRules, choose, chosen } from './request-form-rules';
import { RqService } from './request.service';

/** Reports a failure, or changes a request that is still open. */
@Component({
  selector: 'app-request-create',
  imports: [UI, IonFooter, IonRadio, IonRadioGroup, AssetFinderComponent],
  template: `
    <app-header [title]="id ? 'MR_P.UPDATE' : 'MR_P.CREATE'"><app-asset-finder (found)="setAsset($event)" /></app-header>
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item) {
        <div class="orb-card"><app-form [fields]="head" [item]="item" /></div>
        @for (group of rules.groups; track group.kind) {
          @if (group.shown) {
            <div class="orb-card">
              <ion-item button [detail]="false" [attr.aria-expanded]="shownGroup === group" (click)="toggle(group)">
                <ion-label class="ion-text-wrap">
                  <p [class.orb-text-error]="!isValid(group)">
                    {{ group.label | translate }}
                    @if (!isValid(group)) {
                      · {{ 'REQUIRED' | translate }}
                    }
                  </p>
                  {{ item[group.kind + '_code'] }} {{ item[group.kind + '_name'] }}
                </ion-label>
                <ion-icon slot="end" [name]="shownGroup === group ? 'chevron-up-outline' : 'chevron-down-outline'" aria-hidden="true" />
              </ion-item>
              @if (shownGroup === group) {
                <ion-radio-group [value]="item['mr_' + group.kind + '_id']">
                  @for (option of group.options; track option.id) {
                    <ion-item (click)="select(group, option)">
                      <ion-radio justify="space-between" [value]="option.id">
                        <span class="orb-wrap">{{ option.code }} {{ option.name }}</span>
                      </ion-radio>
                    </ion-item>
                  }
                </ion-radio-group>
              }
            </div>
          }
        }
        <div class="orb-card">
          <ion-item button [detail]="false" [attr.aria-expanded]="shownGroup === 'details'" (click)="toggle('details')">
            <ion-label [class.orb-text-error]="!detailsValid">
              {{ 'WORKFLOW_P.OTHER' | translate }}
              @if (!detailsValid) {
                · {{ 'REQUIRED' | translate }}
              }
            </ion-label>
            <ion-icon slot="end" [name]="shownGroup === 'details' ? 'chevron-up-outline' : 'chevron-down-outline'" aria-hidden="true" />
          </ion-item>
          @if (shownGroup === 'details') {
            <app-form [fields]="details" [item]="item" />
            <app-freefields type="mr" [freeFields]="freeFields" [item]="item" />
            <app-form [fields]="description" [item]="item" />
          }
        </div>
        <app-attachments page="request" [item_id]="item.mr_id" [attachments]="attachments" [opensCamera]="!id && rules.opensCamera" />
      }
    </ion-content>
    <ion-footer class="orb-actions">
      <ion-button expand="block" [disabled]="!canSave" (click)="saveItem()">{{ 'SAVE' | translate }}</ion-button>
    </ion-footer>
  `,
})
export default class RequestCreatePage extends RecordPage<MaintenanceRequest> {
  private failures = inject(FailureAnalysisPickers);
  private native = inject(NativeAttachmentsService);
  private pickers = inject(Pickers);
  private router = inject(Router);
  private rqService = inject(RqService);
  private time = inject(TimeService);
  private basic = inject(BasicService);
  rules = new RequestFormRules();

  /** The request to change; without one a new request is written. */
  @Input() id?: string;
  /** What the page that asks for a new request knows already. */
  @Input() mr_previous_wo_id?: string;
  @Input() asset_id?: string;
  @Input() asset?: string;
  @Input() asset_code?: string;
  @Input() asset_name?: string;

  attachments: Attachment[] = [];
  /** The one group that is open. */
  shownGroup?: ChoiceGroup | 'details';
  freeFields = this.basic.getFreefields('mr_list');

  head: Field<MaintenanceRequest>[] = [
    {
      key: 'asset',
      id: 'mr_asset_id',
      label: 'ASSET_P.SELECT_AN_ASSET',
      required: true,
      pick: async () => {
        const asset = await this.pickers.asset({ action: 'create_mr' });
        if (asset) this.setAsset({ id: asset.id, code: asset.code, label: `${asset.code} ${asset.name}` });
        return undefined;
      },
    },
    { key: 'mr_name', label: 'MR_P.NAME', required: true },
    { key: 'mr_failure_time', label: 'MR_P.FAILURE_TIME', kind: 'date-time' },
  ];
  details: Field<MaintenanceRequest>[] = [
    {
      key: 'mr_impact_function',
      label: 'MR_P.FAILURE_IMPACT_ON_EQUIPMENT_FUNCTION',
      kind: 'select',
      options: this.basic.basic_data.f_impacts.map(({ id, name }) => ({ id, label: `${id}. ${name}` })),
      after: (item) =>
        (item.impact_name = this.basic.basic_data.f_impacts.find(({ id }) => id === item.mr_impact_function)?.name ?? item.impact_name),
      ...this.rules.details.impact,
    },
    {
      key: 'failure_mode',
      id: 'mr_failure_mode_id',
      label: 'WO_P.FAILURE_MODE',
      pick: async () => {
        const mode = await this.failures.failureMode(this.item!.mr_asset_id);
        if (mode) this.item!.mr_failure_mode_label = mode.label;
        return mode && { id: mode.id, label: `${mode.id} ${mode.label}` };
      },
      ...this.rules.details.failureMode,
    },
    {
      key: 'error_message',
      id: 'mr_error_message_id',
      label: 'WO_P.ERROR_MESSAGE',
      pick: this.pickers.errorMessage,
      after: (item) => (item.mr_error_message_label = item.error_message),
      ...this.rules.details.errorMessage,
    },
  ];
  description: Field<MaintenanceRequest>[] = [
    { key: 'mr_description', label: 'DESCRIPTION', kind: 'area', ...this.rules.details.description },
  ];

  protected async load(): Promise<MaintenanceRequest> {
    if (!this.id) return this.newRequest();
    const { item, attachments } = (await this.rqService.read(this.id)).data;
    this.attachments = attachments;
    return item;
  }
  private newRequest(): MaintenanceRequest {
    const item = new MaintenanceRequest({ mr_failure_time: this.time.now() });
    if (this.mr_previous_wo_id) item.wo_id = this.mr_previous_wo_id;
    if (this.asset_id) {
      item.mr_asset_id = this.asset_id;
      item.asset = this.asset || `${this.asset_code} ${this.asset_name}`;
    }
    this.rules.preset(item);
    return item;
  }

  override async ionViewWillEnter() {
    if (this.item) return;
    await this.reload();
    if (this.item) this.openNextGroup();
  }
  override isFormDirty(): boolean {
    return super.isFormDirty() || (!this.id && this.attachments.length > 0);
  }

  setAsset({ id, code, label }: FoundAsset) {
    Object.assign(this.item!, { mr_asset_id: id, asset_code: code, asset: label });
  }

  isValid(group: ChoiceGroup): boolean {
    return !group.required || chosen(this.item!, group) !== null;
  }
  get detailsValid(): boolean {
    const item = this.item!;
    const missing = this.freeFields.some(({ required, name }) => Number(required) === 1 && !item[name]);
    return !missing && isComplete([...this.details, ...this.description], item);
  }
  get canSave(): boolean {
    return !!this.item && isComplete(this.head, this.item) && this.rules.groups.every((group) => this.isValid(group)) && this.detailsValid;
  }

  toggle(group: ChoiceGroup | 'details') {
    this.shownGroup = this.shownGroup === group ? undefined : group;
  }
  select(group: ChoiceGroup, option: Coded) {
    choose(this.item!, group, option);
    this.openNextGroup();
  }
  /** What is required comes first, then what is still open. */
  private openNextGroup() {
    const { groups } = this.rules;
    this.shownGroup =
      groups.find((group) => !this.isValid(group)) ??
      (this.detailsValid ? undefined : 'details') ??
      groups.find((group) => chosen(this.item!, group) === null);
  }

  async saveItem() {
    if (this.rules.fileRequired && !this.attachments.length) {
      return void this.dialogCtrl.stdAlert('ALERT', '请上传附件以描述现场情况，谢谢！', 'OK');
    }
    if (this.id) {
      const { id } = this;
      if (await this.save((item) => this.rqService.update(id, item), '')) await this.dialogCtrl.pop();
      return;
    }
    let id = 0;
    if (!(await this.save(async (item) => (id = (await this.rqService.add(item)).data.id), ''))) return;
    const files = this.attachments;
    this.attachments = [];
    if (files.length) this.native.uploadAllAttachments(files, 'request', id);
    else this.dialogCtrl.stdAlert('DIALOG.SUCCESSFUL', 'MR_P.SUCCESSFULLY_CREATED', 'OK');
    await this.router.navigate(['/request/request-list/my'], { replaceUrl: true });
  }
}
