/*
 * Builds three rule tables from a factory's records: which records an id field points to, which
 * records uploaded files belong to, and which status may follow which. The tables only describe;
 * nothing here looks up a record, checks a change or alters data. The first two share one shape, a
 * key field followed by the lists in which a record with that key may stand. Most lists are the
 * factory's own arrays, but some are derived during the call, so a table kept for long can miss
 * records added later.
 */
import type { Factory } from './factory';
import { tasksOf } from './factory/work-orders';
import type { Row } from './rows';

// What the records of all areas refer to, and the lives they may lead.

/** Records, and the field by which others name them. */
type Table = [key: string, ...rows: Row[][]];

/** What an id stands for, by how the name of its field ends; the first that fits counts. */
export const references = (factory: Factory): [RegExp, ...Table][] => {
  const { assets, assetGroups, codes, people, suppliers, workOrders, archive, stocks, locations } = factory;
  // Narrow patterns must stand before wide ones: to_stock_id also ends in stock_id, and would
  // point to stocks instead of locations if the two entries changed places. The lookahead (?!wo_)
  // keeps wo_employee_id and wo_sp_id out, so these match no entry at all. A location_id may also
  // name a stock, which is why each stock is offered again with its id as location_id.
  return [
    [/(^|_)(wo|sop)_id$/, 'wo_id', workOrders, archive],
    [/(asset|repairable|fl)_id$/, 'asset_id', assets, assetGroups],
    [/^(source|target)_id$/, 'asset_id', assets],
    [
      /^(?!wo_).*employee_id$|(responsible|requester|creator|promoter|manager|receiver|technician)_id$|submit_to$|transfer_to$/,
      'employee_id',
      people,
    ],
    [/(supplier|manufacturer|contractor)_id$/, 'supplier_id', suppliers],
    [/contract_id$/, 'contract_id', factory.contracts],
    [/^(?!wo_).*sp_id$/, 'sp_id', factory.spareParts],
    [/^(to|from)_stock_id$/, 'location_id', locations], // moulds are kept in places
    [/stock_id$/, 'id', stocks],
    [/location_id$/, 'location_id', locations, stocks.map(({ id }) => ({ location_id: id }))],
    [/speciality_id$/, 'id', factory.specialities],
    [/priority_id$/, 'id', codes.priorities],
    [/^(wo|mr|mp)_type_id$/, 'id', ...Object.values(codes.types)],
    [/cost_center_id$/, 'id', codes.costCenters],
    [/failure_mode_id$/, 'id', codes.failureModes],
    [/^criticality_id$/, 'id', codes.criticality],
    [/error_message_id$/, 'error_message_id', factory.errorMessages],
    [/(^|_)mp_id$/, 'mp_id', factory.plans],
    [/^(permit_)?wp_id$/, 'wp_id', factory.permitTypes],
    [/^profile_id$/, 'profile_id', factory.profiles],
    [/^training_id$/, 'training_id', factory.trainings],
    [/^mr_id$/, 'mr_id', factory.requests, factory.declined],
  ];
};

/** Whose files are uploaded, by the name that goes with them. */
export const owners = (factory: Factory): Record<string, Table> => {
  const { lifeCycle, operation, workOrders, archive, adjustments } = factory;
  // Tasks and adjustment details lie inside their parents, so each parent adds a list of its own:
  // three work orders give wo_task three lists after the key. Tasks of archived orders are not
  // among them, though wo itself covers the archive.
  return {
    wo: ['wo_id', workOrders, archive],
    wo_task: ['wo_task_id', ...workOrders.map(tasksOf)],
    request: ['mr_id', factory.requests],
    asset: ['asset_id', factory.assets],
    permit: ['permit_id', factory.permits],
    calibration: ['calibration_id', factory.calibrations],
    'indicator-group': ['id', factory.indicatorGroups],
    projects: ['project_code', factory.engineeringProjects],
    certificates: ['certificate_id', factory.certificates],
    tests: ['test_id', factory.tests],
    trainings: ['training_id', factory.trainings],
    spare_parts: ['sp_code', factory.spareParts],
    issue: ['issue_id', factory.issues],
    receipt: ['receipt_id', factory.receipts],
    return: ['return_id', factory.returns],
    adjustment_details: ['adjustment_details_id', ...adjustments.map(({ details }) => details)],
    requisitions: ['requisition_id', factory.requisitions],
    lf_project: ['id', lifeCycle.projects.rows],
    lf_purchase: ['id', lifeCycle.purchases.rows],
    lf_arrival: ['id', lifeCycle.arrivals.rows],
    lf_installation: ['id', lifeCycle.installations.rows],
    lf_acceptance: ['id', lifeCycle.acceptances.rows],
    op_changes: ['id', operation.changes.rows],
    op_scrap: ['id', operation.scraps.rows],
  };
};

/** Which statuses may follow one another; those that aren't named are the last. */
export const lives = (factory: Factory): { field: string; next: Record<number, string>; rows: Row[]; except?: RegExp }[] => {
  // Each character is one status, so this notation only works for single digits. From 0 a document
  // may go to 1, 2, 5, 6 or 9, from 5 only to 6 or 9; 2 cannot go back to 1.
  const document = { 0: '12569', 1: '2569', 2: '569', 5: '69' };
  // Statuses 0 to 5 may change into one another in both directions, but 6 is reached from 5 alone.
  // After 6 only 7, 8 and 9 are left, and 8 and 9 end the life.
  const work = { 0: '123459', 1: '023459', 2: '013459', 3: '012459', 4: '012359', 5: '0123469', 6: '789', 7: '89' };
  // The comparison is strict: a ur that is missing or held as the text '248' counts as not
  // proposed. Such orders may also go from 3 or 4 straight to 6.
  const isProposed = ({ ur }: Row) => ur === 248; // an improvement may end without having begun
  const returns = /\/return$/; // a validator sends finished work back
  // Field names repeat, so a field alone doesn't identify a rule; the list that holds the record
  // does. The two filters are opposites, which puts each work order under exactly one wo_status
  // rule, as its ur was at the time of the call.
  return [
    { field: 'wo_status', next: work, rows: factory.workOrders.filter((wo) => !isProposed(wo)), except: returns },
    { field: 'wo_status', next: { ...work, 3: '0124569', 4: '0123569' }, rows: factory.workOrders.filter(isProposed), except: returns },
    { field: 'mr_status', next: { 0: '16', 1: '6' }, rows: factory.requests },
    { field: 'permit_status', next: { 0: '59', 2: '59', 5: '269' }, rows: factory.permits },
    { field: 'project_status', next: { 0: '1569', 1: '569', 5: '169' }, rows: factory.engineeringProjects },
    { field: 'asset_disposal_status', next: { 0: '5', 5: '69' }, rows: factory.assets },
    { field: 'calibration_status', next: { 0: '129', 1: '29', 2: '89' }, rows: factory.calibrations },
    { field: 'movement_status', next: { 0: '6' }, rows: factory.repairableMovements },
    { field: 'status', next: { 0: '69' }, rows: factory.exchanges },
    { field: 'status', next: { 0: '5', 5: '6', 6: '7' }, rows: factory.stockTakings },
    { field: 'status', next: { 0: '6' }, rows: factory.indicatorGroups },
    ...(['issue', 'receipt', 'return', 'adjustment', 'requisition', 'order'] as const).map((type) => ({
      ...{ field: `${type}_status`, next: document, rows: factory[`${type}s`] },
    })),
    ...[factory.mouldIssues, factory.mouldReceipts, factory.mouldScraps].map((rows) => ({ field: 'status', next: document, rows })),
  ];
};
