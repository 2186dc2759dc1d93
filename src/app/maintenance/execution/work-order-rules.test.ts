import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { BasicService } from '../../core/basic.service';
import { WorkOrder } from '../../services/records/work-order';
import { WorkOrderRules } from './work-order-rules';

function rules(config: Record<number, string>) {
  TestBed.resetTestingModule().configureTestingModule({ providers: [provideHttpClient()] });
  TestBed.inject(BasicService).basic_data.config = Object.entries(config).map(([id, value]) => ({ id: Number(id), value }));
  return TestBed.inject(WorkOrderRules);
}
const analysed = {
  wo_failure_mode_id: 1,
  wo_failure_mechanism_subdivision_id: 2,
  wo_failure_cause_subdivision_id: 3,
  wo_maintenance_activity_id: 4,
};
const started = { wo_status: 5, type_type: 'CORR', type_code: 'BR' } as const;

describe('what stops a finish', () => {
  it.each([
    ['not started', {}, { ...started, wo_status: 3 }, 1, 'NOT_STARTED'],
    ['analysed, with feedback', { 6: '1' }, { ...started, ...analysed }, 1, ''],
    ['feedback missing', { 6: '1' }, { ...started, ...analysed }, 0, 'FEEDBACK'],
    ['feedback not asked for', { 6: '0' }, { ...started, ...analysed }, 0, ''],
    ['one step open', {}, { ...started, ...analysed, wo_maintenance_activity_id: 0 }, 1, 'ANALYSIS'],
    ['the open step is hidden', { 11: '1,1,1,0' }, { ...started, ...analysed, wo_maintenance_activity_id: 0 }, 1, ''],
    ['not analysed, type not listed', { 21: 'CM,PM' }, started, 1, ''],
    ['not analysed, type listed', { 21: 'CM,BR' }, started, 1, 'ANALYSIS'],
    ['preventive', { 6: '1', 21: '1' }, { ...started, type_type: 'PREV' }, 0, ''],
  ])('%s', (_, config, record, feedback, reason) => {
    const refusal = rules(config as Record<number, string>).finishRefusal(new WorkOrder(record as Partial<WorkOrder>), feedback) ?? '';
    expect(refusal).toContain(reason);
    expect(!refusal).toBe(!reason);
  });
});

it.each([
  [{}, 'CORR', 'CM', true],
  [{ 89: '0' }, 'CORR', 'BR', false],
  [{ 89: '0', 1: 'BR' }, 'CORR', 'BR', true],
  [{ 1: '1' }, 'PREV', 'PM', true],
  [{ 1: 'INSP' }, 'PREV', 'PM', false],
])('%j: the requester signs for a %s work order of type %s: %s', (config, type_type, type_code, signs) => {
  expect(rules(config as Record<number, string>).mustBeAccepted({ type_type, type_code })).toBe(signs);
});

it.each([
  ['0,0', 'wo_downtime wo_prod_losses'],
  ['1,0', 'wo_prod_losses'],
  ['2,0', 'wo_downtime'],
  ['3,0', ''],
])('losses with "%s": %s', (setting, shown) => {
  const fields = rules({ 7: setting }).lossFields(new WorkOrder());
  expect(
    fields
      .filter(({ hidden }) => !hidden)
      .map(({ key }) => key)
      .join(' '),
  ).toBe(shown);
});
