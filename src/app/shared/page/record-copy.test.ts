import { recognize } from '../rows';
import { Known } from './known';
import { RecordCopy, choose as chosen } from './record-copy';

const noAnswer = () => Promise.reject(Object.assign(new Error(), { noAnswer: true }));
const refused = () => Promise.reject(new Error());

type Fields = Record<string, unknown>;
const type = (values: Fields) => (copy: RecordCopy<Fields>) => void Object.assign(copy.item!, values);
const choose = (values: Fields) => (copy: RecordCopy<Fields>) => {
  type(values)(copy);
  const [id, ...brought] = Object.keys(values);
  chosen(copy.item!, id, {}, brought);
};
/** Another part, as our list calls it. */
const pick = (part: number, name: string) => (copy: RecordCopy<Fields>) => {
  type({ part, name })(copy);
  chosen(copy.item!, 'part', { name }, []);
};
const read = (item: Fields) => (copy: RecordCopy<Fields>) => {
  const entries = copy.entries();
  copy.read({ ...item });
  copy.lay(entries);
};
const send = (call: () => Promise<unknown>) => (copy: RecordCopy<Fields>) => copy.send(call).catch(() => {});

it.each<[string, ((copy: RecordCopy<Fields>) => unknown)[], edits: Fields, theirs: string[]]>([
  ['nothing is entered', [], {}, []],
  ['the former value is back', [type({ qty: 3 }), type({ qty: 2 })], {}, []],
  ['… but something else was sent, and may have arrived', [type({ qty: 3 }), send(noAnswer), type({ qty: 2 })], { qty: 2 }, []],
  ['… and has', [type({ qty: 3 }), send(noAnswer), type({ qty: 2 }), read({ part: 1, qty: '3.00' })], { qty: 2 }, []],
  ['it has arrived, as the server writes it', [type({ qty: 3 }), send(noAnswer), read({ part: '1', qty: '3.00' })], {}, []],
  ['the server has refused it', [type({ qty: 3 }), send(refused), type({ qty: 2 })], {}, []],
  ['a colleague has changed something else', [type({ qty: 3 }), read({ part: 7, qty: 2 })], { qty: 3 }, []],
  ['a colleague has changed the same', [type({ qty: 3 }), read({ part: 1, qty: 5 })], { qty: 3 }, ['qty']],
  ['… and it was read again since', [type({ qty: 3 }), read({ part: 1, qty: 5 }), read({ part: 1, qty: 5 })], { qty: 3 }, ['qty']],
  ['… to the same value', [type({ qty: 3 }), read({ part: 1, qty: 3 })], {}, []],
  ['… after it was told', [type({ qty: 3 }), read({ part: 1, qty: 5 }), (copy) => copy.tell(['qty'])], { qty: 3 }, []],
  ['a choice has arrived, which the server writes otherwise', [choose({ part: 3, name: '' }), send(noAnswer), read({ part: 3, qty: 2, name: 'Pump' })], {}, []], // prettier-ignore
  ['… and another one is made', [choose({ part: 3, name: '' }), send(noAnswer), choose({ part: 1, name: '' }), read({ part: 3, qty: 2, name: 'Pump' })], { part: 1, name: '' }, []], // prettier-ignore
  ['… and something else was typed in its place since', [choose({ part: 3, name: '' }), send(noAnswer), type({ name: 'Mine' }), read({ part: 3, qty: 2, name: 'Pump' })], { part: 3, name: 'Mine' }, []], // prettier-ignore
  ['… which got no answer either', [choose({ part: 3, name: '' }), send(noAnswer), type({ name: 'Mine' }), send(noAnswer), read({ part: 3, qty: 2, name: '' })], { part: 3, name: 'Mine' }, []], // prettier-ignore
  ['a part is picked, which the server calls otherwise: it has arrived', [pick(3, 'P3 Pump'), send(noAnswer), read({ part: 3, qty: 2, name: 'Pump' })], {}, []], // prettier-ignore
  ['… a colleague has picked it, too', [pick(3, 'P3 Pump'), read({ part: 3, qty: 2, name: 'Pump' })], {}, []], // prettier-ignore
  ['… it is called otherwise by now, and corrected', [read({ part: 1, qty: 2, name: 'Hose' }), pick(3, 'P3 Pump'), read({ part: 1, qty: 2, name: 'Long hose' })], { part: 3, name: 'P3 Pump' }, []], // prettier-ignore
  ['… the former one is picked again', [pick(3, 'P3 Pump'), pick(1, 'P1 Hose')], {}, []],
  ['… and sent twice without an answer', [pick(3, 'P3 Pump'), send(noAnswer), pick(4, 'P4 Seal'), send(noAnswer), read({ part: 4, qty: 2, name: 'Seal' })], {}, []], // prettier-ignore
  ['a text isn’t the number that looks like it', [type({ part: '01' })], { part: '01' }, []],
])('%s', async (_, story, edits, theirs) => {
  const copy = new RecordCopy<Fields>();
  copy.read({ part: 1, qty: 2 });
  for (const event of story) await event(copy);
  expect([copy.edits(), copy.theirs()]).toEqual([edits, theirs]);
});

/** A page that shows some of it is opened. */
function opened(record: object, shown: () => unknown): Known {
  const known = new Known();
  known.drawn.mark(record);
  known.drawn.asks(shown);
  known.read({}, record);
  return known;
}
it.each<[string, now: Fields, news: string[]]>([
  ['a number written another way', { qty: '2.00', rows: [{ id: '1', gas: '12' }] }, []],
  ['what the page doesn’t show', { qty: 2, age: 77, rows: [{ id: 1, gas: 12, age: 77 }] }, []],
  ['a value', { qty: 3, rows: [{ id: 1, gas: 12 }] }, ['qty']],
  ['a value in a row', { qty: 2, rows: [{ id: 1, gas: 900 }] }, ['rows.gas']],
  ['a row more', { qty: 2, rows: [{ id: 2, gas: 0 }, { id: 1, gas: 12 }] }, ['rows', 'rows.id', 'rows.gas']], // prettier-ignore
])('others have changed %s', (_, now, news) => {
  const before = { qty: 2, age: 1, rows: [{ id: 1, gas: 12, age: 1 }] };
  const known = opened(before, () => [before.qty, before.rows.map(({ id, gas }) => [id, gas])]);
  recognize(now, before);
  known.read(before, now);
  const called = () => known.news().map((place) => place.called);
  expect(called()).toEqual(news);
  known.read(now, now); // however often it is read
  expect(called()).toEqual(news);
  known.tell(known.news());
  expect(called()).toEqual([]);
});

it('whoever asks whether something is changed has seen nothing', () => {
  const [known, copy, item] = [new Known(), new RecordCopy<Fields>(), { qty: 1 }];
  known.drawn.mark(item);
  copy.read(item);
  known.drawn.asks(() => copy.edits());
  expect(known.drawn.has('qty')).toBe(false);
});

it('what he has heard, has typed, or looks at is no news; the former value is, once he knows another one', () => {
  const before = { gas: 0, name: 'Tank' };
  const known = opened(before, () => [before.gas, before.name]);
  const news = () => known.news().map(({ text }) => text);
  known.read(before, { gas: 4, name: 'Tank' });
  known.tell(known.news());
  known.read({ gas: 4, name: 'Tank' }, { gas: 0, name: 'Tank' });
  expect(news()).toEqual(['0']);
  known.read({ gas: 0, name: 'Mixer' }, { gas: 0, name: 'Mixer' }); // typed
  expect(news()).toEqual(['0']);
  known.read({ gas: 0, name: 'Mixer' }, { gas: 9, name: 'Pump' }, true); // by a step of his own, which doesn't mind the gas
  expect(news()).toEqual(['9']);
  known.see();
  known.read({ gas: 9, name: 'Pump' }, { gas: 12, name: 'Pump' }, true);
  expect(news()).toEqual([]);
});

/** The same numbers for the same seed. */
const dice = (seed: number) => (sides: number) => {
  seed = (seed * 1_103_515_245 + 12_345) % 2_147_483_648;
  return Math.floor((seed / 2_147_483_648) * sides);
};

/**
 * A user and a colleague on one permit, and a server that loses, delays and refuses, stamps what it stores, and never answers twice
 * in the same words.
 */
it.each(Array.from({ length: 200 }, (_, seed) => seed))('story %i', async (seed) => {
  const roll = dice(seed * 7919 + 1);
  const server: Fields = { gas: 12, name: 'Tank', saved_by: 'Ann' };
  const late: Fields[] = [];
  const rows = [1, 2].map((id) => ({ id, check: 0 }));
  const reply = () => ({
    item: { ...server, gas: roll(2) ? server['gas'] : Number(server['gas']).toFixed(2), age_in_ticks: roll(1e9) },
    rows: (roll(2) ? rows : [...rows].reverse()).map((row) => ({ ...row, id: roll(2) ? row.id : String(row.id), age_in_ticks: roll(1e9) })),
  });

  const copy = new RecordCopy<Fields>();
  const known = new Known();
  let lines: ReturnType<typeof reply>['rows'] = [];
  const screen = () => (copy.item ? { item: copy.item, rows: lines } : {});
  const see = () => [copy.item!['gas'], copy.item!['name'], lines.map(({ id, check }) => [id, check])];
  const load = (isSeen = false) => {
    if (late.length && roll(2)) Object.assign(server, late.shift());
    const before = screen();
    const { item, rows } = reply();
    recognize(rows, lines);
    known.drawn.mark(item, 'item');
    known.drawn.mark({ item, rows });
    const entries = copy.entries();
    copy.read(item);
    copy.lay(entries);
    lines = rows;
    known.drawn.asks(see);
    known.read(before, screen(), isSeen);
  };
  /** What he has read with his own eyes, or typed. */
  let heard: Fields = {};
  const look = () => (heard = { ...copy.item, ...Object.fromEntries(lines.map(({ id, check }) => [id, check])) });
  const numbers = (values: Fields) => [Number(values['gas']), values['name'], Number(values['1']), Number(values['2'])];

  load();
  look();
  for (let i = 0; i < 40; i++) {
    const event = roll(6);
    if (event === 0) Object.assign(server, roll(2) ? { gas: roll(4) } : { name: 'ABCD'[roll(4)] }, { saved_by: 'Bob' });
    if (event === 1) rows[roll(2)].check = roll(3);
    if (event === 2) load(); // nobody has asked
    if (event === 3) {
      const typed = roll(2) ? { gas: roll(4) } : { name: 'ABCD'[roll(4)] };
      Object.assign(copy.item!, typed);
      Object.assign(heard, typed);
    }
    if (event === 4 && Object.keys(copy.edits()).length) {
      load();
      const theirs = copy.theirs();
      copy.tell(theirs);
      if (theirs.length) continue; // he is told, and thinks again
      const { gas, name } = copy.item!;
      const outcome = ['stored', 'lost', 'late', 'refused'][roll(4)];
      const store = async () => {
        if (outcome === 'refused') return refused();
        if (outcome === 'late') late.push({ gas, name });
        else Object.assign(server, { gas, name, saved_by: 'Me' });
        return outcome === 'stored' || noAnswer();
      };
      if (!(await copy.send(store).catch(() => false))) continue;
      late.length = 0; // requests arrive in their order
      expect([Number(server['gas']), server['name']], 'saved: the server has what the screen shows').toEqual([Number(gas), name]);
      load(true); // what others have changed besides stays news
      expect(copy.edits()).toEqual({});
    }
    if (event === 5 && !Object.keys(copy.edits()).length) {
      load();
      const news = known.news();
      known.tell(news);
      if (!news.length) {
        const stored = { ...server, 1: rows[0].check, 2: rows[1].check };
        expect(numbers(stored), 'signed: he knows what he signs').toEqual(numbers(heard));
        load(true);
      }
      look();
    }
  }
});
