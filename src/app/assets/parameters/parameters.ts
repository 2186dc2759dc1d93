import { inject } from '@angular/core';
import { codeAndName } from '../../core/labels';
import { TranslationService } from '../../core/translation.service';
import { Parameter, ParameterService } from '../../services/records/parameter.service';
import { Pickers } from '../../shared/pickers/pickers';
import { freeFields } from '../../shared/form/free-fields';
import type { RecordKind } from '../../shared/records/record-kind';
import { rights } from '../rights';

const types = ['PARAMETER_P.MEASURE', 'PARAMETER_P.CUMULATIVE', 'PARAMETER_P.NON_CUMULATIVE'];

/** Meters, and what else is measured on assets. */
export const parameters: RecordKind<Parameter> = {
  title: 'PARAMETER',
  page: '/assets/parameter',
  right: rights.parameters,
  service: ParameterService,
  blank: () => new Parameter(),
  cards: (isForm) => {
    if (!isForm) {
      return [
        ({ asset, asset_code }) => [
          { key: 'parameter_code', label: 'CODE' },
          { key: 'parameter_name', label: 'NAME' },
          { key: 'asset', label: 'ASSET', link: asset ? ['/assets/register', asset_code || asset.split(' ')[0]] : undefined },
          { key: 'location', label: 'LOCATION' },
        ],
      ];
    }
    const pickers = inject(Pickers);
    const translate = inject(TranslationService);
    const own = freeFields('parameters', { required: 'marked' });
    const pickPlan = async () => {
      const plan = await pickers.maintenancePlan();
      return plan?.code && plan.name ? { id: plan.id, label: codeAndName(plan) } : undefined;
    };
    return [
      ({ parameter_id }) => [
        { key: 'parameter_code', label: 'CODE', placeholder: 'OPTIONAL', unique: 'parameter_code', readonly: parameter_id !== null },
        { key: 'parameter_name', label: 'NAME', required: true },
        {
          key: 'parameter_type',
          label: 'TYPE',
          kind: 'select',
          options: types.map((type, id) => ({ id, label: `${id}.${translate.instant(type)}` })),
        },
        { key: 'asset', id: 'asset_id', label: 'ASSETS', required: true, pick: () => pickers.asset() },
        { key: 'parameter_alarm_low', label: 'PARAMETER_P.ALARM_LOW', kind: 'number', signed: true },
        { key: 'parameter_warning_low', label: 'PARAMETER_P.WARNING_LOW', kind: 'number', signed: true },
        { key: 'parameter_alarm_high', label: 'PARAMETER_P.ALARM_HIGH', kind: 'number', signed: true },
        { key: 'parameter_warning_high', label: 'PARAMETER_P.WARNING_HIGH', kind: 'number', signed: true },
        { key: 'mp', id: 'mp_id', label: 'PARAMETER_P.ASSOCIATED_MP', pick: pickPlan },
        { key: 'parameter_unit', label: 'UNIT' },
        {
          key: 'parameter_is_template',
          label: 'PARAMETER_P.IS_TEMPLATE',
          kind: 'select',
          // No slip: the server stores "yes" as 0.
          options: ['0.是 · YES', '1.不是 · NO'].map((label, id) => ({ id, label })),
        },
        { key: 'parameter_template', label: 'TEMPLATE' },
      ],
      (parameter) => (parameter.parameter_id === null ? [] : own),
    ];
  },
  added: ['DIALOG.SUCCESS', 'DIALOG.SUCCESSFULLY_SAVED'],
};
