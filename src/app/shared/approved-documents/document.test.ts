/*
 * Checks the rules for what a user may do with a document and the way a PageConfiguration turns
 * the customer's lists into tabs and fields. The first table joins the allowed actions into one
 * text, so an action too many fails as surely as a missing one. The layout tests share one
 * configuration and build new ones from its buttons and tabs where a case brings its own fields.
 */
import { LifeCycleDocument, permissions } from './document';
import { PageConfiguration } from './page-configuration';

// After the title come the right, id, status and added_by_id; the user is 7 throughout. One row
// has the creator as the text '7', which must still match the number.
it.each([
  ['a new one', 2, null, 0, null, 'edit'],
  ['a new one, by a reader', 1, null, 0, null, ''],
  ['his own', 2, 1, 0, 7, 'edit submit'],
  ['his own, declined', 2, 1, 1, '7', 'edit submit'],
  ['his own, in approval', 2, 1, 5, 7, 'withdraw'],
  ['his own, without the right', 1, 1, 2, 7, ''],
  ['his own in approval, without the right', 0, 1, 5, 7, 'withdraw'],
  ['his own, on hold', 2, 1, 4, 7, ''],
  ['somebody else’s', 2, 1, 0, 8, ''],
])('what may be done with %s', (_, right, id, status, added_by_id, expected) => {
  const may = permissions(Object.assign(new LifeCycleDocument(), { id, status, added_by_id }), right, 7);
  // The actions appear in the order in which permissions returns its keys, so the expected texts
  // must keep it.
  expect(
    Object.entries(may)
      .filter(([, allowed]) => allowed)
      .map(([action]) => action)
      .join(' '),
  ).toBe(expected);
});

describe('how a page is laid out', () => {
  // By default the field stands in the head, is shown, optional and open to editing; each case
  // overrides what it tests.
  const field = (name: string, more: object) =>
    ({ name, tab_id: null, translation_key: `The ${name}`, type: 'date', status: 1, required: 0, readonly: 0, ...more }) as any;
  const configuration = new PageConfiguration({
    buttons: [
      { name: 'off', status: '0' },
      { name: 'on', status: 2 },
    ],
    fields: [],
    tabs: [{ id: '22', name: 'detail', description: 'Machines', status: '1' }],
  });
  it('a tab', () => {
    expect(configuration.tabDisplayed('detail')).toBe(true);
    expect(configuration.getTabTranslation('detail')).toBe('Machines');
    expect(configuration.getTabTranslation('unknown')).toBe('unknown');
    // An unknown tab has no status, and Number(undefined) is NaN, so it does not count as switched
    // on.
    expect([configuration.isTabOn('detail'), configuration.isTabOn('unknown')]).toEqual([true, false]);
  });

  it.each<[string, object, object, object]>([
    ['one that the customer has not named', {}, {}, { label: 'x', hidden: false, required: false, readonly: false }],
    ['a required one', {}, { required: '1' }, { label: 'The x', required: true }],
    ['a required one that holds nothing back', { required: 'marked' }, { required: 1 }, { required: 'marked' }],
    ['an optional one', { required: 'marked' }, { required: '0' }, { required: false }],
    ['a hidden one', {}, { status: '0' }, { hidden: true }],
    ['a locked one', {}, { readonly: 1 }, { readonly: true }],
    ['one of the same name among the lines', {}, { tab_id: 22, required: 1 }, { label: 'x', required: false }],
    [
      'a picked one, whose button decides',
      { key: 'name', id: 'x', pick: () => {} },
      { status: 0, readonly: 1 },
      { hidden: false, readonly: false },
    ],
    ['a picked one without its button', { key: 'name', id: 'off', pick: () => {} }, {}, { hidden: true }],
  ])('%s', (_, own, configured, expected) => {
    // An empty object stands for a field that the customer has not named, so no entry is made for
    // it. Only the properties listed as expected are compared.
    const fields = Object.keys(configured).length ? [field('x', configured)] : [];
    const { buttons, tabs } = configuration;
    expect(new PageConfiguration({ buttons, tabs, fields }).layOut([{ key: 'x', ...own } as any])).toMatchObject([expected]);
  });
  it('the customer’s own fields, on whatever tab', () => {
    // ff_2 drops out for its status '0', x for its name; ff_3 stays, as a status of 2 is not 0.
    const fields = [field('ff_1', {}), field('ff_2', { status: '0' }), field('ff_3', { status: 2, tab_id: 22 }), field('x', {})];
    const own = new PageConfiguration({ buttons: [], tabs: [], fields }).freeFields('ff_');
    expect(own.map(({ name, description }) => `${name} ${description}`)).toEqual(['ff_1 The ff_1', 'ff_3 The ff_3']);
  });
});
