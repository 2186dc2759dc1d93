/*
 * Describes an employee's account for the pages that read and edit it: the record with its blank
 * defaults, the three lists beside it, and the form's fields. `scopes` is a table that lets one
 * piece of page code handle specialities, places and stocks alike. `employeeFields` is called once
 * per page with the services, and the function it returns builds the field list from an employee,
 * so texts and locks follow that record.
 */
import { Id } from '../core/id';
import { TranslationService } from '../core/translation.service';
import type { AccountsService } from '../services/records/accounts.service';
import type { Field } from '../shared/form/field';
import { languages as names } from '../shared/inputs/language.component';
import type { PickedItem } from '../shared/pickers/picker.component';
import type { Pickers } from '../shared/pickers/pickers';
import { isEmpty } from '../shared/values';

/** An employee's account. */
export class Employee {
  /**
   * Null marks an account that is not stored yet; `employeeFields` leaves code and email editable
   * only then.
   */
  employee_id: Id | null = null;
  employee_code = '';
  employee_name = '';
  employee_phone = '';
  employee_email = '';
  employee_creation_time = '';
  employee_hire_date = '';
  employee_hourly_rate = '';
  /**
   * Has to be one of the keys of `languages` below, or the field would show an empty text.
   */
  employee_language = 'cn';
  employee_location_id: Id | null = null;
  employee_location = '';
  employee_role: number | null = null;
  employee_role_name = '';
  employee_scope_locked: number | null = null;
  employee_sp_location_id: Id | null = null;
  employee_sp_location = '';
  employee_speciality_id: Id | null = null;
  speciality = '';
  employee_status = 1;
  /** The picture, as an image's source. */
  base64 = '';
}

type Scope = Record<string, any>;
/** Beside the speciality, the place and the stock of his account an employee may have others. */
export interface EmployeeSections {
  specialities: Scope[];
  locations: Scope[];
  sp_locations: Scope[];
}
/**
 * What a page must know to show and change one kind of line. `rows` names the list in
 * `EmployeeSections`, `key` the field of a row that holds the id to send, and `text` the field to
 * display. The functions take the services as arguments because the table is built when the module
 * loads, before a page has injected any.
 */
export interface ScopeKind {
  rows: keyof EmployeeSections;
  label: string;
  key: string;
  text: string;
  pick: (pickers: Pickers) => Promise<PickedItem | undefined>;
  add: (accounts: AccountsService, code: string, id: Id) => Promise<unknown>;
  remove: (accounts: AccountsService, code: string, id: Id) => Promise<unknown>;
}
/**
 * Places and stocks both show their `location` field but carry their ids under different keys, so
 * `key` and `text` must be set separately for each kind.
 */
export const scopes: ScopeKind[] = [
  {
    rows: 'specialities',
    label: 'SPECIALITY',
    key: 'employee_speciality_id',
    text: 'speciality',
    pick: (pickers) => pickers.speciality(),
    add: (accounts, code, id) => accounts.addSpeciality(code, id),
    remove: (accounts, code, id) => accounts.deleteSpeciality(code, id),
  },
  {
    rows: 'locations',
    label: 'ENTITY',
    key: 'employee_location_id',
    text: 'location',
    pick: (pickers) => pickers.entityLocation(),
    add: (accounts, code, id) => accounts.addLocation(code, id),
    remove: (accounts, code, id) => accounts.deleteLocation(code, id),
  },
  {
    rows: 'sp_locations',
    label: 'STOCK',
    key: 'employee_sp_location_id',
    text: 'location',
    pick: (pickers) => pickers.stock(),
    add: (accounts, code, id) => accounts.addStock(code, id),
    remove: (accounts, code, id) => accounts.deleteStock(code, id),
  },
];

/**
 * Picks from the shared names just those an account may use; their order here is also the order of
 * the options.
 */
const { cn, hk, th, kr, ja, en, fr } = names;
/** The languages that an account may have. */
const languages: Record<string, string> = { cn, hk, th, kr, ja, en, fr };

/** The fields of an account, to read or, in the form, to edit. */
export const employeeFields = (isForm: boolean, pickers: Pickers, translate: TranslationService) => {
  // The position in the array is the stored status: index 0 gives "0." before the translated
  // INACTIVE, index 1 gives "1." before ACTIVE. Reordering the labels would change what gets
  // saved.
  const statuses = ['INACTIVE', 'ACTIVE'].map((label, id) => ({ id, label: `${id}. ${translate.instant(label)}` }));
  return (employee: Employee): Field<Employee>[] => {
    const { employee_id, employee_role, employee_role_name, employee_language, employee_phone } = employee;
    // A stored account keeps its code and email, so both fields turn read-only.
    const exists = employee_id !== null;
    // With `isForm` the dates, the role text and the visible fields differ. Role 3 named "Planner"
    // reads "3 Planner" in the form and "3. Planner" on the card. `employee_scope_locked` appears
    // on the card alone, where 0 gives "0. No", 1 gives "1. Yes" and null an empty text, since the
    // array has no such index.
    return [
      { key: 'employee_code', label: 'CODE', placeholder: 'OPTIONAL', unique: 'employee_code', readonly: exists },
      { key: 'employee_name', label: 'NAME', required: true },
      {
        key: 'employee_role_name',
        id: 'employee_role',
        label: 'ROLE',
        text: isEmpty(employee_role) ? '' : `${employee_role}${isForm ? '' : '.'} ${employee_role_name}`,
        required: 'marked',
        pick: pickers.role,
      },
      {
        key: 'employee_language',
        label: 'EMPLOYEE_P.LANGUAGE',
        kind: 'select',
        text: languages[employee_language] ?? '',
        options: Object.entries(languages).map(([id, label]) => ({ id, label })),
      },
      { key: 'employee_email', label: 'EMAIL', required: true, inputmode: 'email', readonly: exists },
      { key: 'employee_phone', label: 'PHONE', inputmode: 'tel', phone: employee_phone },
      { key: 'employee_hire_date', label: 'EMPLOYEE_P.HIRE_DATE', kind: isForm ? 'date' : 'text' },
      { key: 'employee_location', id: 'employee_location_id', label: 'ENTITY', required: 'marked', pick: pickers.entityLocation },
      {
        key: 'employee_scope_locked',
        label: 'EMPLOYEE_P.LOCATION_LOCKED',
        text: ['0. No', '1. Yes'][employee.employee_scope_locked!] ?? '',
        hidden: isForm,
      },
      { key: 'employee_sp_location', id: 'employee_sp_location_id', label: 'EMPLOYEE_P.SCOPE_OF_SPARE_PARTS', pick: pickers.stock },
      { key: 'speciality', id: 'employee_speciality_id', label: 'SPECIALITY', pick: pickers.speciality },
      { key: 'employee_status', label: 'STATUS', kind: 'choice', options: statuses },
      { key: 'employee_creation_time', label: 'CREATION_TIME', kind: isForm ? 'text' : 'date-time', readonly: true },
    ];
  };
};
