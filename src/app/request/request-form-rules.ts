/*
 * Works out from configuration items and master data which groups and details a request form
 * shows, requires and fills in beforehand. The settings are read while the instance is built, and
 * the offered types and priorities must be ready before `groups`, whose initialisers use them.
 * `preset` then runs on a new request and writes through `choose`, which fills the same id that
 * `chosen` reads back.
 */
import { inject } from '@angular/core';
import { BasicService, ByClass, Coded } from '../core/basic.service';
import { Field } from '../shared/form.component';
import { MaintenanceRequest } from './request';

/** One of several codes, chosen on the form itself. */
export interface ChoiceGroup {
  /** The record has `mr_<kind>_id`, `<kind>_code` and `<kind>_name`. */
  kind: 'type' | 'priority' | 'speciality';
  label: string;
  options: Coded[];
  shown: boolean;
  required: boolean;
}

type Detail = 'impact' | 'failureMode' | 'errorMessage' | 'description';

/**
 * Flattens the classes in the order corr, prev, imp; an entry whose `in_mr` is missing or not 1
 * drops out.
 */
export const offered = <T extends { in_mr?: number }>({ corr, prev, imp }: ByClass<T>): T[] =>
  [...corr, ...prev, ...imp].filter((entry) => entry.in_mr === 1);

/** What the customer's settings show, require and preset on the form of a request. */
export class RequestFormRules {
  private basic = inject(BasicService);
  private types = offered(this.basic.basic_data.types);
  private priorities = offered(this.basic.basic_data.priorities);
  private specialities = this.basic.basic_data.specialities;

  /**
   * `preset` takes these apart by position, so type, priority and speciality must keep this order.
   */
  groups: ChoiceGroup[] = [
    { kind: 'type', label: 'TYPE', options: this.types, shown: this.types.length > 1, required: true },
    this.priorityGroup(),
    {
      kind: 'speciality',
      label: 'SPECIALITY',
      options: this.specialities,
      shown: this.is(10) !== 0 && this.specialities.length > 0,
      required: this.is(10) === 2,
    },
  ];
  details: Record<Detail, Pick<Field, 'required' | 'hidden'>> = {
    impact: this.detail(0, ([hides]) => this.is(33) === 1 && hides !== 1),
    failureMode: this.detail(1),
    errorMessage: this.detail(2),
    description: { required: this.is(77) === 2 },
  };
  fileRequired = this.is(118) === 1;
  opensCamera = this.basic.getConfig(93) !== '0';

  private is(item: number) {
    return this.basic.getConfigInt(item);
  }
  private priorityGroup(): ChoiceGroup {
    // A hidden priority group is never required: with a single priority `shown` is false, and
    // `required` follows it.
    const shown = this.is(138) !== 1 && this.priorities.length > 1;
    return { kind: 'priority', label: 'PRIORITY', options: this.priorities, shown, required: shown && this.is(34) !== 1 };
  }
  /**
   * By default entry 1 hides a detail and entry 2 requires it. A `required` callback replaces the
   * second half, so for impact an entry of 2 requires nothing unless item 33 is 1.
   */
  private detail(place: number, required?: (entry: number[]) => boolean): Pick<Field, 'required' | 'hidden'> {
    const entry = this.basic.getConfigIntArray(52)[place];
    return { hidden: () => entry === 1, required: required ? required([entry]) : entry === 2 };
  }

  /** What a new request starts with; a later entry replaces an earlier one. */
  preset(item: MaintenanceRequest) {
    const [types, priorities, specialities] = this.groups;
    const single = ({ options }: ChoiceGroup) => (options.length === 1 ? options : []);
    const byId = ({ options }: ChoiceGroup, config: number) => options.filter(({ id }) => id === this.is(config));
    // An id that isn't offered matches nothing and leaves the type unset. With exactly one type
    // offered, that one is chosen whatever item 125 says.
    for (const type of [...byId(types, 125), ...single(types)]) choose(item, types, type);
    const usual = this.priorities.filter(({ is_default }) => is_default === 1);
    // With two defaults, 3 and then 4, both are written in turn and 4 remains.
    for (const priority of [...usual, ...single(priorities)]) choose(item, priorities, priority);
    for (const speciality of byId(specialities, 90)) choose(item, specialities, speciality);
  }
}

/**
 * Writes id, code and name together so they can't drift apart; kind 'type' sets `mr_type_id`,
 * `type_code` and `type_name`.
 */
export function choose(item: MaintenanceRequest, { kind }: ChoiceGroup, { id, code, name }: Coded) {
  Object.assign(item, { [`mr_${kind}_id`]: id, [`${kind}_code`]: code, [`${kind}_name`]: name });
}
export const chosen = (item: MaintenanceRequest, { kind }: ChoiceGroup) => item[`mr_${kind}_id`];
