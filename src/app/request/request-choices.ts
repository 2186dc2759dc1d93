/*
 * Prepares the codes that a request form offers for type, priority and speciality, and reads or
 * writes the chosen one on the request. The settings and the basic data decide what is offered,
 * shown, required and preset. Reading and writing build the names of the record's fields from
 * `kind`, so the three choices share their code.
 */
import { inject } from '@angular/core';
import { BasicService, ByClass, Coded } from '../core/basic.service';
import { MaintenanceRequest } from './request';
import { RequestSettings } from './request-settings';

/** One of several codes, chosen on the form itself. */
export interface RequestChoice {
  /** The record has `mr_<kind>_id`, `<kind>_code` and `<kind>_name`. */
  kind: 'type' | 'priority' | 'speciality';
  label: string;
  options: Coded[];
  shown: boolean;
  required: boolean;
  /** What a new request starts with. */
  preset?: Coded;
}

/** The types or priorities that the server offers for requests. */
export const offered = <T extends { in_mr?: number }>({ corr, prev, imp }: ByClass<T>): T[] =>
  [...corr, ...prev, ...imp].filter((entry) => entry.in_mr === 1);
/**
 * Gives nothing for an empty list as well as for several options.
 */
const only = <T>(options: T[]) => (options.length === 1 ? options[0] : undefined);

/**
 * Calls inject(), so it must run where that is allowed, as in the initialiser of a field.
 */
export function requestChoices(): RequestChoice[] {
  const settings = inject(RequestSettings);
  const { basic_data } = inject(BasicService);
  const types = offered(basic_data.types);
  const priorities = offered(basic_data.priorities);
  const { specialities } = basic_data;
  // A single priority is not asked for but still becomes the preset.
  const asksPriority = !settings.validatorGivesPriority && priorities.length > 1;
  return [
    {
      kind: 'type',
      label: 'TYPE',
      options: types,
      shown: types.length > 1,
      required: true,
      preset: only(types) ?? types.find(({ id }) => id === settings.usualType),
    },
    {
      kind: 'priority',
      label: 'MR_P.PRIORITY',
      options: priorities,
      shown: asksPriority,
      required: asksPriority && settings.priorityRequired,
      preset: only(priorities) ?? priorities.filter(({ is_default }) => is_default === 1).at(-1),
    },
    {
      kind: 'speciality',
      label: 'MR_P.SPECIALITY',
      options: specialities,
      shown: settings.speciality.shown && specialities.length > 0,
      required: settings.speciality.required,
      preset: specialities.find(({ id }) => id === settings.usualSpeciality),
    },
  ];
}

/**
 * For 'type' it reads mr_type_id, type_code and type_name. Without an id the label is empty, even
 * if code or name are filled.
 */
export const chosen = (item: MaintenanceRequest, { kind }: RequestChoice) => ({
  id: item[`mr_${kind}_id`],
  label: item[`mr_${kind}_id`] ? `${item[`${kind}_code`]} ${item[`${kind}_name`]}` : '',
});
/**
 * Writes the three fields together, so that code and name fit the id.
 */
export function choose(item: MaintenanceRequest, { kind }: RequestChoice, { id, code, name }: Coded) {
  Object.assign(item, { [`mr_${kind}_id`]: id, [`${kind}_code`]: code, [`${kind}_name`]: name });
}
