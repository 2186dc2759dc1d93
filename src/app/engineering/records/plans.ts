/*
 * Describes maintenance plans to the shared list and record pages. One set of fields serves both
 * the reading view and the form, with isForm deciding what is hidden and how dates are shown. The
 * labels of the choices are translated while the fields are built, from the tables that come with
 * the plan service.
 */
import { inject } from '@angular/core';
import { TranslationService } from '../../core/translation.service';
import { MaintenancePlan, MpService, behaviours, periods, statuses } from '../../services/records/maintenance-plan.service';
import { namedField } from '../../shared/form/named-field';
import { Pickers } from '../../shared/pickers/pickers';
import type { RecordKind } from '../../shared/records/record-kind';
import { rights } from '../rights';

/** Nobody makes a plan here: plans are made on the server, and changed here. */
export const plans: RecordKind<MaintenancePlan> = {
  title: 'MAINTENANCE_PLAN',
  titleWithCode: true,
  formTitle: 'MAINTENANCE_PLAN',
  page: '/engineering/maintenance-plans',
  form: '/engineering/maintenance-plans-edit',
  right: rights.plans,
  service: MpService,
  // Reading and editing differ in a few places: the form has a field for the period's unit, which
  // the reading view puts into the period's text, and it edits the next date as a date without a
  // time. Creation, change and last operation are for reading only.
  cards: (isForm) => {
    // Both inject calls stand outside the returned function, because that one runs later with a
    // plan and may be outside an injection context.
    const pickers = inject(Pickers);
    const translation = inject(TranslationService);
    const translate = (key: string) => translation.instant(key);
    // Puts the code before its translated name, so status 1 reads "1. " and then the name. The
    // default also catches a unit that periods doesn't know, where the lookup gives undefined.
    const label = (code: unknown, key = '') => `${code}. ${translate(key)}`;
    // Object.entries makes the ids strings, which suits periods and behaviours. The statuses are
    // an array, so their options are built separately with the position as a numeric id;
    // reordering that array would change what a stored status means.
    const options = (labels: Record<string, string>) => Object.entries(labels).map(([id, key]) => ({ id, label: label(id, key) }));
    return [
      (plan) => [
        { key: 'mp_code', label: 'CODE', readonly: true },
        { key: 'mp_name', label: 'NAME', required: 'marked' },
        namedField(plan, 'asset', { id: 'mp_asset_id', label: 'ASSET', required: 'marked', pick: () => pickers.asset() }),
        namedField(plan, 'type', { id: 'mp_type_id', label: 'TYPE', pick: () => pickers.type() }),
        namedField(plan, 'priority', { id: 'mp_priority_id', label: 'PRIORITY', pick: pickers.priority }),
        namedField(plan, 'speciality', { id: 'mp_speciality_id', label: 'SPECIALITY', pick: pickers.speciality }),
        { key: 'mp_status', label: 'STATUS', kind: 'select', options: statuses.map((key, id) => ({ id, label: label(id, key) })) },
        { key: 'mp_duration', label: 'MP_P.DURATION', kind: 'duration' },
        {
          key: 'mp_period',
          label: 'MP_P.PERIOD',
          kind: 'number',
          whole: true,
          required: 'marked',
          text: label(plan.mp_period ?? '', periods[plan.mp_period_unit]),
        },
        { key: 'mp_period_unit', label: 'UNIT', kind: 'select', options: options(periods), hidden: !isForm },
        { key: 'mp_behavior', label: 'MP_P.BEHAVIOR', kind: 'select', options: options(behaviours) },
        { key: 'mp_last_finish_time', label: 'MP_P.LAST_OPERATION_TIME', kind: 'date-time', hidden: isForm },
        { key: 'mp_next_date', label: 'MP_P.NEXT_DATE', kind: isForm ? 'date' : 'date-time' },
        {
          key: 'mp_preparation',
          label: 'MP_P.PREPARATION',
          kind: 'number',
          whole: true,
          required: 'marked',
          unit: translate('MP_P.DAY_S'),
        },
        { key: 'employee_name', id: 'mp_responsible_id', label: 'RESPONSIBLE', pick: () => pickers.employee() },
        { key: 'cost_center', id: 'mp_cost_center_id', label: 'COST_CENTER', pick: pickers.costCentre },
        { key: 'mp_creation_time', label: 'CREATION_TIME', kind: 'date-time', hidden: isForm },
        { key: 'mp_creator', label: 'CREATOR', hidden: isForm },
        { key: 'mp_last_update_time', label: 'LAST_UPDATE_TIME', kind: 'date-time', hidden: isForm },
        { key: 'mp_updater', label: 'UPDATER', hidden: isForm },
      ],
    ];
  },
  canCancel: true,
  opens: 'form', // it is often changed step by step
};
