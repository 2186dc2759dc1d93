import { Component, Input, inject } from '@angular/core';
import { IonFooter } from '@ionic/angular';
import { BasicService } from '../../core/basic.service';
import { codeAndName } from '../../core/labels';
import { TranslationService } from '../../core/translation.service';
import { Parameter, ParameterService } from '../../services/records/parameter.service';
import { UtilService } from '../../services/util.service';
import { Field, isComplete } from '../../shared/form/form.component';
import { RecordPage } from '../../shared/page/record-page';
import { Pickers } from '../../shared/pickers/pickers';
import { UI } from '../../shared/ui';
import { rights } from '../rights';

const types = ['PARAMETER_P.MEASURE', 'PARAMETER_P.CUMULATIVE', 'PARAMETER_P.NON_CUMULATIVE'];

/** Puts a meter on an asset, or changes one. */
@Component({
  selector: 'app-parameter-create',
  imports: [UI, IonFooter],
  template: `
    <app-header title="PARAMETER" />
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item) {
        <div class="orb-card"><app-form [fields]="fields" [item]="item" [readonly]="!canWrite" /></div>
        @if (id && freeFields.length) {
          <div class="orb-card"><app-freefields [freeFields]="freeFields" [item]="item" [readonly]="!canWrite" /></div>
        }
      }
    </ion-content>
    @if (item && canWrite) {
      <ion-footer class="orb-actions">
        <ion-button expand="block" [disabled]="!complete" (click)="saveItem()">{{ 'SAVE' | translate }}</ion-button>
      </ion-footer>
    }
  `,
})
export default class ParameterCreatePage extends RecordPage<Parameter> {
  private parameters = inject(ParameterService);
  private pickers = inject(Pickers);
  private translate = inject(TranslationService);
  protected override right = rights.parameters;
  /** The code of the meter to change; without one a new meter is written. */
  @Input() id?: string;
  freeFields = inject(BasicService).getFreefields('parameters');

  fields = ({ parameter_id }: Parameter): Field<Parameter>[] => [
    { key: 'parameter_code', label: 'CODE', placeholder: 'OPTIONAL', unique: 'parameter_code', readonly: parameter_id !== null },
    { key: 'parameter_name', label: 'NAME', required: true },
    {
      key: 'parameter_type',
      label: 'TYPE',
      kind: 'select',
      options: types.map((type, id) => ({ id, label: `${id}.${this.translate.instant(type)}` })),
    },
    { key: 'asset', id: 'asset_id', label: 'ASSETS', required: true, pick: () => this.pickers.asset() },
    { key: 'parameter_alarm_low', label: 'PARAMETER_P.ALARM_LOW', kind: 'number', signed: true },
    { key: 'parameter_warning_low', label: 'PARAMETER_P.WARNING_LOW', kind: 'number', signed: true },
    { key: 'parameter_alarm_high', label: 'PARAMETER_P.ALARM_HIGH', kind: 'number', signed: true },
    { key: 'parameter_warning_high', label: 'PARAMETER_P.WARNING_HIGH', kind: 'number', signed: true },
    { key: 'mp', id: 'mp_id', label: 'PARAMETER_P.ASSOCIATED_MP', pick: () => this.pickPlan() },
    { key: 'parameter_unit', label: 'UNIT' },
    {
      key: 'parameter_is_template',
      label: 'PARAMETER_P.IS_TEMPLATE',
      kind: 'select',
      options: ['0.是 · YES', '1.不是 · NO'].map((label, id) => ({ id, label })),
    },
    { key: 'parameter_template', label: 'TEMPLATE' },
  ];
  private async pickPlan() {
    const plan = await this.pickers.maintenancePlan();
    return plan?.code && plan.name ? { id: plan.id, label: codeAndName(plan) } : undefined;
  }

  constructor() {
    super();
    inject(UtilService).codeValid = 0; // what was said of another code
  }
  get complete(): boolean {
    return isComplete(this.fields, this.item!);
  }
  protected async load() {
    return { item: this.id ? (await this.parameters.read(this.id)).data.item : new Parameter() };
  }

  async saveItem() {
    if (this.id) {
      const update = (parameter: Parameter) => this.parameters.update(this.id!, parameter);
      if (await this.save(update, 'DIALOG.SUCCESSFULLY_UPDATED')) await this.leave(['/assets/parameter', this.id]);
    } else if (await this.create((parameter) => this.parameters.add(parameter), '')) {
      this.dialogCtrl.stdAlert('DIALOG.SUCCESS', 'DIALOG.SUCCESSFULLY_SAVED', 'OK');
      await this.leave('/assets/parameter-list');
    }
  }
}
