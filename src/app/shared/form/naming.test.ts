/*
 * Checks how changes in a record are put into words as the user reads them on the page. A small
 * page joins `Naming` with a form, a list drawn by a template and one form for each check. Each
 * case changes a second copy of the data, has the differences found as places, and compares the
 * texts, and whether they tell everything, with what is expected.
 */
import { provideHttpClient } from '@angular/common/http';
import { Component, inject } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTexts } from '../../core/translation.service';
import { UserService } from '../../core/user.service';
import { RowDirective } from '../list/row.directive';
import { changesOf } from '../page/places';
import { recognize } from '../rows';
import type { Field } from './field';
import { Naming, Told } from './naming';

const fields: Field<any>[] = [
  { key: 'gas', label: 'Gas measured', unit: 'ppm' },
  { key: 'asset', id: 'asset_id', label: 'Asset' },
  { key: 'location', label: 'Location' },
  { key: 'text', label: 'Text', kind: 'rich-text' },
];
/**
 * Builds new objects on every call, so that changing one copy leaves the one on the page as it
 * was. `color` and `hint` are shown nowhere.
 */
const page = () => ({
  item: { gas: 4, asset: 'P1 Pump', asset_id: 1, asset_code: 'P1', location: 'Hall 1', text: '', color: 'red' },
  lines: [
    { id: 1, part: 'Seal', price: 5, cost: 4, hint: '' },
    { id: 2, part: 'Belt', price: 7, cost: 6, hint: '' },
  ],
  checks: [
    { id: 1, asks: 'Locked', answer: 'Yes' },
    { id: 2, asks: 'Cold', answer: '' },
  ],
});
type Shown = ReturnType<typeof page>;

@Component({
  imports: [RowDirective],
  template: `
    <ng-template title="Parts" [rowOf]="shown.lines" let-line>
      <h2>{{ line.part }}</h2>
      <p>
        <span>Price:</span> <span>{{ line.price }} €</span>
      </p>
    </ng-template>
  `,
})
class PageComponent {
  shown = page();
  /**
   * The forms below join with this same element, and an element contains itself, so they count as
   * blocks of this page.
   */
  place = inject(Naming).joinPage();

  constructor() {
    const naming = inject(Naming);
    naming.join({ fields, item: this.shown.item });
    // The label comes from the record, so the form of one check can also word a new one that has
    // no form yet.
    for (const item of this.shown.checks) naming.join({ fields: ({ asks }) => [{ key: 'answer', label: asks, named: true }], item });
  }
}

/** Where the user has read a line before. */
@Component({ template: '' })
class LinePageComponent {
  constructor() {
    // The item may be empty but must be there: a block without one leaves no rows behind when it
    // closes.
    inject(Naming).join({ fields: [{ key: 'cost', label: 'Unit Price', unit: '€' }], item: {} });
  }
}

// With a new asset, its id and code lead to the same row and merge into one text, and the location
// that moved along is not told; alone, it is. For a new price, the row is read with and without
// it: "Belt" stays the same and names the row, "Price: 98765 €" is the news.
it.each<[what: string, change: (now: Shown) => unknown, texts: string[], isWhole: boolean]>([
  ['a value with name and unit', ({ item }) => (item.gas = 900), ['Gas measured: 900 ppm'], true],
  ['markup as it reads', ({ item }) => (item.text = '<p>Leaks</p>'), ['Text: Leaks'], true],
  [
    'an asset in one line',
    ({ item }) => Object.assign(item, { asset: 'P2 Fan', asset_id: 2, asset_code: 'P2', location: 'Hall 2' }),
    ['Asset: P2 Fan'],
    true,
  ],
  ['a place alone', ({ item }) => (item.location = 'Hall 2'), ['Location: Hall 2'], true],
  ['nothing that has no name', ({ item }) => Object.assign(item, { gas: 5, color: 'green' }), ['Gas measured: 5 ppm'], false],
  ['what has changed in a row', ({ lines }) => (lines[1]!.price = 98765), ['Parts: Belt, Price: 98765 €'], true],
  ['where something has that it does not show', ({ lines }) => (lines[0]!.hint = 'Old'), ['Parts: Seal'], false],
  ['what stands only on the page of the line', ({ lines }) => (lines[0]!.cost = 9), ['Parts: Seal, Unit Price: 9 €'], true],
  ['all of a new row', ({ lines }) => lines.push({ id: 3, part: 'Oil', price: 9, cost: 8, hint: '' }), ['Parts: Oil, Price: 9 €'], true],
  ['a new row as a form shows it', ({ checks }) => checks.push({ id: 3, asks: 'Gas', answer: '0 ppm' }), ['Gas: 0 ppm'], true],
  ['that a row is gone', ({ lines }) => lines.shift(), ['Parts: Seal, DELETED'], true],
])('tells %s', (_, change, texts, isWhole) => {
  TestBed.configureTestingModule({
    providers: [provideHttpClient(), provideTexts(), { provide: UserService, useValue: { display: String } }],
  });
  // Has to be destroyed before the changes are told: only then are its rows kept, and `cost` is
  // found as "Unit Price".
  TestBed.createComponent(LinePageComponent).destroy();
  // The rest holds own properties only, not the methods of the fixture's class, hence
  // `changeDetectorRef` below.
  const { componentInstance: component, ...fixture } = TestBed.createComponent(PageComponent);
  fixture.changeDetectorRef.detectChanges();
  const now = page();
  change(now);
  recognize(now, component.shown);
  const news = changesOf(component.shown, now);
  // With no other rows or titles given, names come only from what has joined: a new check gets no
  // title before "Gas: 0 ppm".
  const told = TestBed.inject(Naming).changes(component.place, news, { rows: [], titles: {} });
  expect(told).toEqual({ texts, isWhole } satisfies Told);
});
