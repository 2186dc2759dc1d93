import type { Factory, Person } from './factory';
import { roles, specialities } from './factory/people';
import { now, Row } from './rows';

/** What a test may set otherwise. */
export interface BasicDataChange {
  /** Configuration items by number. */
  config?: Record<number, string | number>;
  /** Other members of the basic data, each as a whole. */
  basicData?: Row;
}

/** The configuration items. "Types" are lists of work-order type codes, "roles" lists of role ids. */
const config: Record<number, string> = {
  // Work orders
  1: 'INSP', // types whose finishing needs the requester's signature; "1": all preventive ones
  6: '0', // 1: corrective ones need feedback to finish
  7: '0,0', // hides downtime (1), losses (2) or both (3); the same numbers require them
  8: '', // unit of production losses entered as a number; empty: entered as a time
  11: '1,1,1,1', // failure mode, mechanism, cause, activity: 0 hides
  16: '1', // 0: failure modes come with the basic data instead of the asset
  17: '0', // 0: a reading's task needs the parameter's code scanned
  21: 'BR', // types that need the failure analysis to finish; "0" none, "1" all
  22: '1', // 1: preventive ones need all task results to finish
  24: '0', // 1: failure mechanisms depend on the mode
  26: '3', // downtime and losses asked for when confirming
  27: '1,1,1,1', // comments on the failure analysis: 0 hides, 2 requires
  28: '6,6,6', // lowest status for archiving: corrective, preventive, improvement
  32: '0,0', // 1: permits shown even when there are none
  35: '0', // types whose worked time is tested before finishing
  36: '0', // 0: a reading on the limit still raises the alarm
  37: '0', // 1: failure causes depend on the mechanism
  38: '0', // 1: activities depend on the cause
  43: '1', // 1: Bluetooth meters offered
  45: '0', // asset scanned to start: 1 corrective, 2 all, 3 preventive
  47: '0', // tasks done in order: 1 over all assets, 2 within one
  48: '3', // 1 failure impact, 2 error message, 3 both shown
  50: '0',
  51: '0,0,0,0', // required for an employee: allocated time and hours, worked time and hours
  53: '1', // 0 hides the creator
  56: '0', // 1: a new one needs a responsible
  58: '1', // 1: the start time may be edited
  59: '0', // 1: the status may be edited
  62: '1', // 1: a pause asks for its reason
  68: '0', // 1: permits are signed
  86: '1', // 0 hides printing
  88: 'PM,INSP', // types whose task rows carry result buttons
  89: '0', // 1: corrective ones need the requester's signature to finish
  96: '0',
  97: '', // types that need an attachment to finish
  108: '2,3', // roles that may edit other people's working time
  109: '2,3', // roles that may edit their own working time
  110: '', // roles that may add spare parts; empty: all
  114: '1', // 1: tasks can be collected for the next maintenance
  117: '0', // 1: who finished it may not confirm it
  123: '2,2', // schedule and target time of a new one: 3 marks as required
  135: '1', // 0 hides the rating of employees, 2 demands it before confirming
  136: 'CM,BR', // types that can be handed to another responsible
  146: '0', // 1: confirming includes rating the employees
  148: '0', // 1: the asset is scanned to confirm
  149: '', // types that need a photo to start
  150: '', // types that need a photo to finish
  154: '2,3', // roles that may change worked times
  // Requests
  10: '1', // speciality: 0 hides, 2 requires
  33: '0', // 1: the impact is required
  34: '0', // 1: the priority is optional
  49: '1', // the requester may confirm the result: "0", "1" or types
  52: '0,0,0', // impact, failure mode, error message: 1 hides, 2 requires
  69: '1,0,0', // first 1: disposal shown on assets
  77: '1', // 2: the description is required
  90: '1', // speciality of a new request
  91: '1', // 1: who schedules is allocated as well
  92: '1', // 1: technicians can be allocated right after scheduling
  93: '0', // "0": a new request doesn't open the camera at once
  105: '0', // 1: requests are pre-validated first
  116: '1,1,1', // defaults when scheduling: responsible, schedule time, target time
  118: '0', // 1: a new request needs a file
  125: '1', // type of a new request
  138: '0', // 1: the validator gives the priority, not the requester
  // Devices and account
  18: '8', // shortest new password
  29: '0', // 1: notifications are also asked for each minute
  31: '0', // 1: no pictures from the phone's album
  112: '3', // kinds of characters in a new password
  131: '1', // 1: NFC tags
  // Assets
  85: '1', // 1: the code is typed and checked; 0: given by the server
  139: '0', // roles that may exchange assets; "0": all
  // Stock and purchase
  12: '€', // currency
  39: '1', // 1: a new issue starts with the user and his stock; 2: and keeps them
  40: '0', // who takes or brings a tool: 1 starts with the user, 2 keeps him
  66: '0', // issues: 1 or more for two stages of approval
  70: '1', // 1: the cost centre is shown
  71: '1', // 0: one stock for each spare part
  80: '1', // 1: requisitions from work orders
  84: '0', // 1: tools are lent for a work order only
  95: '0', // 1: issues and returns are signed
  120: '0', // requisitions: 1 for two stages
  122: '1,1,1,1,1,1', // destinations of an issue
  132: '0', // receipts: 1 for two stages
  142: '0', // 1: spare parts are scanned to validate an issue
};

const freeField = (module: string, name: string, description: string, type: string, more: Row = {}): Row => ({
  name,
  description,
  module,
  type,
  readonly: 0,
  required: '0',
  status: '1',
  length: 50,
  tab: 0,
  unit: '',
  ...more,
});

const freefields: Row[] = [
  freeField('wo', 'wo_ff_1', 'Shift', 'select'),
  freeField('wo', 'wo_ff_2', 'Oil used', 'number', { unit: 'l', status: 'PM,CM' }),
  freeField('wo', 'wo_ff_3', 'Tested by', 'string', { required: 'PM' }),
  freeField('wo', 'wo_ff_4', 'Next visit', 'date'),
  freeField('wo_task', 'wo_task_ff_1', 'Tool used', 'string'),
  freeField('wo_task', 'wo_task_ff_2', 'Torque', 'number', { unit: 'Nm' }),
  freeField('eng_mp_task', 'mp_task_ff_1', 'Normal', 'string', { readonly: 1 }),
  freeField('eng_mp_task', 'mp_task_ff_2', 'Worn', 'string', { readonly: 1 }),
  freeField('eng_mp_task', 'mp_task_ff_3', 'Tool needed', 'string'),
  freeField('eng_mp_task', 'mp_task_ff_4', 'Proof', 'string', { required: '1' }),
  freeField('wo_permit', 'permit_ff_1', 'Gas measured', 'number', { unit: 'ppm' }),
  freeField('wo_permit', 'permit_ff_2', 'Gas in use', 'string', { status: 'HOT,CON', required: 'CON' }),
  freeField('wo_permit', 'permit_ff_3', 'Former number', 'string', { status: '0' }),
  freeField('mr_list', 'mr_ff_1', 'Shift', 'select'),
  freeField('mr_list', 'mr_ff_2', 'Bottles lost', 'number', { unit: 'pc' }),
  freeField('asset_register', 'asset_ff_1', 'Fire zone', 'string'),
  freeField('asset_register', 'asset_ff_2', 'Next inspection', 'date'),
  freeField('asset_disposal', 'disposal_ff_1', 'Reason', 'text', { required: '1' }),
  freeField('asset_disposal', 'disposal_ff_2', 'Scrap value', 'number', { unit: '€' }),
  freeField('asset_disposal', 'disposal_ff_3', 'Goes to', 'select'),
  freeField('asset_parameter', 'parameter_ff_1', 'Measuring point', 'string'),
  freeField('parameters', 'parameter_ff_1', 'Measuring point', 'string'),
  freeField('asset_calibration', 'calibration_ff_1', 'Laboratory', 'string'),
  freeField('instruments', 'instrument_ff_1', 'Accuracy class', 'string'),
  freeField('instruments', 'instrument_ff_2', 'Checked by', 'select'),
  freeField('instruments', 'instrument_ff_3', 'Former number', 'string', { status: '0' }),
  freeField('moulds', 'asset_ff_2', 'Cavities', 'number'),
  freeField('sp_list', 'sp_ff_1', 'Drawing', 'string'),
  freeField('sp_tool', 'tool_ff_1', 'Next test', 'date'),
  freeField('sp_tool', 'tool_ff_2', 'Case', 'string'),
  freeField('sp_article', 'article_ff_1', 'Drawing', 'string'),
  freeField('sp_issue', 'issue_ff_1', 'Shift', 'select'),
  freeField('sp_issue_details', 'issue_details_ff_1', 'Serial number', 'string'),
  freeField('sp_receipt', 'receipt_ff_1', 'Packaging', 'string'),
  freeField('sp_adjustment', 'adjustment_ff_1', 'Counted with', 'string'),
  freeField('sp_return', 'return_ff_1', 'Reason', 'text'),
  freeField('sp_return_details', 'return_details_ff_1', 'Condition', 'select'),
  freeField('pur_supplier', 'supplier_ff_1', 'Rating', 'select'),
  freeField('pur_contract', 'contract_ff_1', 'Notice period', 'string'),
  freeField('pur_order', 'order_ff_1', 'Delivery terms', 'string'),
  freeField('pur_order_details', 'order_details_ff_1', 'Drawing', 'string'),
  freeField('pur_requisition', 'requisition_ff_1', 'Budget', 'string'),
  freeField('pur_requisition_deta', 'requisition_details_ff_1', 'Drawing', 'string'),
  freeField('pur_requisition_deta', 'requisition_details_ff_2', 'Used in', 'string', { required: '1' }),
  freeField('eng_project', 'project_ff_1', 'Sponsor', 'string'),
  freeField('risk_training', 'training_ff_1', 'Room', 'string'),
  freeField('certificate_renewal', 'certificate_renewal_ff_1', 'Examiner', 'string', { required: 1 }),
  freeField('certificate_renewal', 'certificate_renewal_ff_2', 'Costs', 'string', { unit: '€' }),
  freeField('certificate_renewal', 'certificate_renewal_ff_3', 'Former number', 'string', { status: '0' }),
];
const options = (field: string, values: string) => values.split(',').map((value) => ({ field, value, label: value }));
const selects = [
  ...['wo_ff_1', 'mr_ff_1', 'issue_ff_1'].flatMap((field) => options(field, 'Early,Late,Night')),
  ...options('disposal_ff_3', 'Scrap dealer,Buyer,Museum'),
  ...options('return_details_ff_1', 'New,Used,Broken'),
  ...options('supplier_ff_1', 'A,B,C'),
  ...options('preliminary_acc_ff_4', 'A,B,C,D'),
  ...options('instrument_ff_2', 'Workshop,Laboratory'),
  ...options('oee_01', 'Line 1,Line 2,Line 3'),
  ...options('wo_ft1_field_3', 'Good,Worn,Replaced'),
];
const freetables = [
  { freetable_module: 'wo', freetable_name: 'wo_ft1', freetable_description: 'Measurements' },
  { freetable_module: 'wo', freetable_name: 'wo_ft2', freetable_description: 'Lubricants' },
];

/** Failure codes as the app shows them: under what they belong to. */
export const failureGroups = ({ codes }: Factory) => ({
  failure_modes: codes.categories
    .map((category) => ({
      category: { asset_category_code: category.code, asset_category_name: category.name },
      fm: codes.failureModes.filter((mode) => mode.category_id === category.id),
    }))
    .filter(({ fm }) => fm.length),
  failure_mechanisms: [
    {
      failure_mechanism: { failure_mechanism_id: 1, failure_mechanism_code: 'ALL', failure_mechanism_name: 'All mechanisms' },
      sub: codes.failureMechanisms,
    },
  ],
  failure_causes: [
    { failure_cause: { failure_cause_id: 1, failure_cause_code: 'ALL', failure_cause_name: 'All causes' }, sub: codes.failureCauses },
  ],
  maintenance_activities: codes.activities,
});

export function makeBasicData(factory: Factory) {
  const { codes } = factory;
  const items = { ...config };
  let last_update = now();
  let changes = 0;
  const data: Row = {
    types: codes.types,
    priorities: { corr: codes.priorities.map((priority) => ({ ...priority, in_mr: 1 })), prev: [], imp: [] },
    specialities,
    roles_name: ['', ...roles.map((role) => role.name)],
    message_board: {
      message_board_id: 1,
      message_board_status: 1,
      message_board_style: '',
      message_board_content: 'Line 3 stands still on Friday from 14:00 for its yearly overhaul.',
    },
    freefields,
    freetables,
    selects,
    f_impacts: codes.impacts,
    ...failureGroups(factory),
    confirm_types: ['CM', 'BR', 'PM', 'INSP', 'IMP', 'MOD'],
    valid_names: [{ level: 1, type_id: 2, name: 'Shift leader' }],
    cust_translation: '',
    signatures: [{ id: 10 }], // purchases of equipment
    asset_status: codes.assetStatus,
  };
  return {
    lastUpdate: () => last_update,
    item: (id: number) => items[id] ?? '',
    change({ config, basicData }: BasicDataChange) {
      if (!config && !basicData) return;
      for (const [id, value] of Object.entries(config ?? {})) items[Number(id)] = String(value);
      Object.assign(data, basicData);
      last_update = now(++changes); // later than any copy on a device
    },
    read: (user: Person): Row => ({
      ...data,
      config: Object.entries(items).map(([id, value]) => ({ id: Number(id), value })),
      last_update,
      user: user.session,
    }),
  };
}
