/*
 * Checks how `FormTexts.of` turns values into labelled lines. Every case runs against the same
 * rows, and the names of its values decide which of them are told.
 */
import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { provideTexts } from '../../core/translation.service';
import { UserService } from '../../core/user.service';
import type { Field } from './field';
import { FormTexts } from './form-texts';

/**
 * `named` makes the service take these labels as they stand, without a translation key.
 */
const rows = [
  { key: 'remarks', label: 'Remarks' },
  { key: 'priority', label: 'Priority', kind: 'select', options: [{ id: 2, label: 'High' }] },
  { key: 'asset', id: 'asset_id', label: 'Asset' },
  { key: 'text', label: 'Text', kind: 'rich-text' },
].map((row) => ({ ...row, named: true }) as Field<any>);

// The string '2' must find the option with id 2, and `asset_id` and `asset` together must give one
// line, since both belong to the same row.
it.each<[what: string, values: object, texts: string[]]>([
  ['a choice by its text', { priority: '2' }, ['Priority: High']],
  ['a picked record by its name, once', { asset_id: 7, asset: 'P1 Pump' }, ['Asset: P1 Pump']],
  ['markup as it reads', { text: '<p>Leaks</p><p>Hot, <b>too</b></p>' }, ['Text: Leaks Hot, too']],
  ['what was emptied', { remarks: '' }, ['Remarks: –']],
  ['typed text without a row, no bare ids', { note: 'Hot', stock_id: 12 }, ['Hot']],
])('tells %s', (_, values, texts) => {
  TestBed.configureTestingModule({
    providers: [provideHttpClient(), provideTexts(), { provide: UserService, useValue: { display: String } }],
  });
  expect(TestBed.inject(FormTexts).of(rows, values)).toEqual(texts);
});
