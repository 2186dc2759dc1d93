/*
 * Checks which steps are offered for both kinds of work order, with the right and the status at
 * opening kept apart from the status now.
 */
import { WorkOrderStatus } from '../../services/records/work-order';
import { improvements, incidents, isEditable, offered } from './improvement';

const kinds = { improvement: improvements, incident: incidents };

// Opened at 5 and now at 6, an improvement can still be archived; opened at 6 it offers nothing,
// because isEditable is already false.
it.each<[kind: keyof typeof kinds, right: number, atOpening: WorkOrderStatus, now: WorkOrderStatus, steps: string]>([
  ['improvement', 2, 0, 0, 'submit cancel'],
  ['improvement', 2, 0, 1, 'approve cancel'],
  ['improvement', 2, 1, 3, 'start finish cancel'],
  ['improvement', 2, 4, 4, 'start finish cancel'],
  ['improvement', 2, 3, 5, 'start finish cancel'],
  ['improvement', 2, 5, 6, 'archive cancel'],
  ['improvement', 2, 5, 8, ''],
  ['improvement', 2, 6, 6, ''],
  ['improvement', 2, 7, 7, ''],
  ['improvement', 1, 0, 0, ''],
  ['improvement', 1, 1, 1, ''],
  ['incident', 2, 0, 0, 'start cancel'],
  ['incident', 2, 0, 4, 'start cancel'],
  ['incident', 2, 0, 5, 'start finish cancel'],
  ['incident', 2, 5, 7, 'archive cancel'],
  ['incident', 2, 5, 9, ''],
  ['incident', 2, 6, 6, ''],
  ['incident', 1, 5, 5, ''],
])('an %s, opened with right %i at status %i, offers at status %i: %s', (kind, right, atOpening, now, steps) => {
  const found = Object.entries(offered(kinds[kind], now, isEditable(right, atOpening)));
  // The names come in the key order of offered, so reordering its keys breaks these expectations.
  expect(found.flatMap(([step, isOffered]) => (isOffered ? step : [])).join(' ')).toBe(steps);
});
