/*
 * Checks the offered steps against a table of stages, statuses and grants, including a grant of 2,
 * which must count as none.
 */
import { RequisitionLogicService } from './requisition-logic.service';

const OTHER = 2; // a grant that is no plain yes

it.each([
  // stages, status, validates, pre-validates, offered
  [0, 0, 0, 1, 'submit'],
  [0, 0, 1, 0, 'decline submit valid'],
  [0, 5, 1, 0, 'decline valid'],
  [0, 5, OTHER, 1, ''],
  [0, 6, 1, 1, ''],
  [0, 9, 1, 1, ''],
  [1, 0, 1, 0, 'preSubmit'],
  [1, 0, 1, 1, 'decline preSubmit preValid'],
  [1, 1, 0, OTHER, 'preSubmit'],
  [1, 1, 0, 1, 'decline preSubmit preValid'],
  [1, 2, 0, 1, 'submit'],
  [1, 2, 1, 1, 'decline submit valid'],
  [1, 5, 0, 1, ''],
  [1, 5, 1, 0, 'decline valid'],
  [1, 6, 1, 1, ''],
  [2, 0, 1, 1, ''],
  [2, 5, 1, 1, ''],
])('stages %s, status %s, validates %s, pre-validates %s: %s', (stages, status, validates, preValidates, expected) => {
  // The table starts with the stages, but `offered` takes the status first. Joining with spaces
  // also checks the order of the steps, and an empty list becomes ''.
  expect(new RequisitionLogicService().offered(status, stages, validates, preValidates).join(' ')).toBe(expected);
});
