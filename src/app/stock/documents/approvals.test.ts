/*
 * Checks `StockApprovals.offered` against a table of cases, one test for each row. A row's
 * configuration goes into `BasicService` and its rights and workflows into `UserService`, so the
 * real settings and approvals code works out the answer. Both have to be filled before
 * `StockApprovals` is injected and asked. The steps are compared as one text, which checks their
 * order too.
 */
import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { BasicService } from '../../core/basic.service';
import { DialogService } from '../../core/dialog.service';
import { TranslationService } from '../../core/translation.service';
import { UserService } from '../../core/user.service';
import { StockDocumentKind, StockApprovals } from './approvals';

/**
 * The `p` of the single right that a case grants, picked by the document's kind.
 */
const pages = { receipt: 16, issue: 17, return: 18, adjustment: 19 };

// The two records map an id to its value: workflows to what the user holds, configuration to what
// is set. In the row "two stages, pre-submitted" status 1 rules out `preSubmit`, the missing
// pre-validation rules out `submit` and `valid`, and workflow 24 leaves `preValid` beside
// `decline`.
it.each<[StockDocumentKind, string, number, number, Record<number, number>, Record<number, number>, string]>([
  // kind, case, status, right, workflows, configuration, offered
  ['issue', 'a writer', 0, 2, {}, {}, 'decline submit'],
  ['issue', 'a reader who holds all workflows', 0, 1, { 12: 1, 24: 1 }, {}, ''],
  ['issue', 'submitted, a validator', 5, 2, { 12: 1, 24: 1 }, {}, 'decline submit valid'],
  ['issue', 'validated', 6, 2, { 12: 1 }, {}, ''],
  ['issue', 'cancelled', 9, 2, { 12: 1 }, {}, ''],
  ['issue', 'two stages, new', 0, 2, { 12: 1, 24: 1 }, { 66: 1 }, 'decline preSubmit preValid'],
  ['issue', 'two stages, pre-submitted', 1, 2, { 12: 1, 24: 1 }, { 66: 2 }, 'decline preValid'],
  ['issue', 'two stages, pre-validated', 2, 2, { 24: 1 }, { 66: 2 }, 'decline submit'],
  ['issue', 'two stages, submitted', 5, 2, { 12: 1 }, { 66: 1 }, 'decline submit valid'],
  ['receipt', 'a writer', 0, 2, { 40: 1 }, {}, 'submit'],
  ['receipt', 'a validator', 5, 2, { 11: 1 }, {}, 'submit valid'],
  ['receipt', 'a validator who may only read', 5, 1, { 11: 1 }, {}, ''],
  ['receipt', 'two stages, new', 0, 2, { 11: 1 }, { 132: 1 }, 'preSubmit'],
  ['receipt', 'two stages, new, for a pre-validator', 0, 2, { 40: 1 }, { 132: 1 }, 'preValid'],
  ['receipt', 'two stages, new, for any other value', 0, 2, { 40: 2 }, { 132: 1 }, ''],
  ['receipt', 'two stages, pre-submitted', 1, 2, {}, { 132: 1 }, ''],
  ['receipt', 'two stages, pre-validated', 2, 2, { 11: 1, 40: 1 }, { 132: 1 }, 'submit valid'],
  ['receipt', 'more stages, pre-validated', 2, 2, { 11: 1 }, { 132: 2 }, 'valid'],
  ['return', 'a writer', 0, 2, {}, {}, 'submit'],
  ['return', 'a validator who may only read', 0, 1, { 13: 1 }, {}, 'decline valid'],
  ['return', 'validated', 6, 2, { 13: 1 }, {}, ''],
  ['adjustment', 'a writer who validates', 5, 2, { 14: 1 }, {}, 'submit valid'],
  ['adjustment', 'a validator who may only read', 0, 0, { 14: 1 }, {}, 'valid'],
])('steps of an %s: %s', (kind, _, status, u, workflows, config, expected) => {
  // These two are replaced by empty objects, so a case that called one of their methods would
  // fail.
  const unused = [DialogService, TranslationService].map((provide) => ({ provide, useValue: {} }));
  TestBed.configureTestingModule({ providers: [provideHttpClient(), unused] });
  // Values are written as texts and ids turned back into numbers, since `Object.entries` makes
  // every key a string.
  TestBed.inject(BasicService).basic_data.config = Object.entries(config).map(([id, value]) => ({ id: Number(id), value: String(value) }));
  const grants = Object.entries(workflows).map(([i, v]) => ({ i: Number(i), v }));
  TestBed.inject(UserService).setUser({ id: 7, workflows: grants, user_rights: [{ p: pages[kind], m: 4, u }] } as any);
  // No step at all gives an empty text, which is what the rows with '' expect.
  expect(TestBed.inject(StockApprovals).offered(kind, status).join(' ')).toBe(expected);
});
