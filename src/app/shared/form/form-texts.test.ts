import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { provideTexts } from '../../core/translation.service';
import { UserService } from '../../core/user.service';
import type { Field } from './field';
import { FormTexts } from './form-texts';

const rows = [
  { key: 'remarks', label: 'Remarks' },
  { key: 'priority', label: 'Priority', kind: 'select', options: [{ id: 2, label: 'High' }] },
  { key: 'asset', id: 'asset_id', label: 'Asset' },
  { key: 'supplier_name', id: 'supplier_id', label: 'Supplier' },
  { key: 'text', label: 'Text', kind: 'rich-text' },
].map((row) => ({ ...row, named: true }) as Field<any>);

it.each<[what: string, values: object, told: string[] | undefined, isNews: boolean, texts: string[]]>([
  ['a choice by its text', { priority: '2' }, undefined, false, ['Priority: High']],
  ['a picked record by its name, once', { asset_id: 7, asset: 'P1 Pump' }, undefined, false, ['Asset: P1 Pump']],
  ['… which stands beside the id', { asset_id: 7, asset_label: 'P1 Pump' }, ['asset_id'], true, ['Asset: P1 Pump']],
  ['… or in two parts', { supplier_id: 3, supplier_code: 'S3', supplier_name: 'Sealco' }, undefined, false, ['Supplier: S3 Sealco']],
  ['markup as it reads', { text: '<p>Leaks</p><p>Hot, <b>too</b></p>' }, undefined, false, ['Text: Leaks Hot, too']],
  ['nothing that is empty', { remarks: '', asset_id: null, asset: '' }, undefined, false, []],
  ['that a colleague has emptied it', { remarks: '', asset: 'P1' }, ['remarks'], true, ['Remarks: –']],
  ['typed text without a row, no bare ids', { note: 'Hot', stock_id: 12 }, undefined, false, ['Hot']],
])('tells %s', (_, values, told, isNews, texts) => {
  TestBed.configureTestingModule({
    providers: [provideHttpClient(), provideTexts(), { provide: UserService, useValue: { display: String } }],
  });
  expect(TestBed.inject(FormTexts).of(rows, values, told, isNews)).toEqual(texts);
});
