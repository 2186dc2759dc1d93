/*
 * Plays short stories on a record copy and compares what it shows and what it still counts as
 * edited. Each story starts from part 1 and quantity 2 as read from the server, and its events run
 * one after the other, each awaited before the next.
 */
import { HttpErrorInfo } from '../../core/failure';
import { RecordCopy } from './record-copy';

type Fields = Record<string, unknown>;
type Event = (copy: RecordCopy<Fields>) => unknown;
const type =
  (values: Fields): Event =>
  (copy) =>
    Object.assign(copy.item!, values);
/**
 * The edits are taken before the new item replaces the old one, so they can be laid over it.
 */
const read =
  (item: Fields): Event =>
  (copy) =>
    copy.read(item, copy.edits());
/**
 * `send` throws the failure on; it is swallowed here so that the story can continue.
 */
const send =
  (call: () => Promise<unknown>): Event =>
  (copy) =>
    copy.send(call).catch(() => {});

const unanswered = () => Promise.reject(new HttpErrorInfo('TimeoutError'));

// After a call without an answer the stored text of `qty` is undefined, so even the former 2
// differs from it and stays an edit. `place` was never read: it counts as null, goes back to null,
// and is no edit.
it.each<[string, Event[], item: Fields, edits: Fields]>([
  ['nothing is entered', [], { part: 1, qty: 2 }, {}],
  ['the former value is back', [type({ qty: 3 }), type({ qty: 2 })], { part: 1, qty: 2 }, {}],
  ['the server has taken it', [type({ qty: 3 }), send(async () => {})], { part: 1, qty: 3 }, {}],
  ['the server has refused it', [type({ qty: 3 }), send(() => Promise.reject(new Error()))], { part: 1, qty: 3 }, { qty: 3 }],
  [
    'the former value is back, but another may be stored',
    [type({ qty: 3 }), send(unanswered), type({ qty: 2 })],
    { part: 1, qty: 2 },
    { qty: 2 },
  ],
  ['a colleague has changed something else', [type({ qty: 3 }), read({ part: 7, qty: 2 })], { part: 7, qty: 3 }, { qty: 3 }],
  ['a colleague has changed the same', [type({ qty: 3 }), read({ part: 1, qty: 5 })], { part: 1, qty: 3 }, { qty: 3 }],
  ['it goes back', [type({ part: 7, qty: 3 }), (copy) => copy.restore(['qty'])], { part: 7, qty: 2 }, { part: 7 }],
  ['it goes back to nothing', [type({ place: 7 }), (copy) => copy.restore(['place'])], { part: 1, qty: 2, place: null }, {}],
])('%s', async (_, story, item, edits) => {
  const copy = new RecordCopy<Fields>();
  copy.read({ part: 1, qty: 2 });
  for (const event of story) await event(copy);
  expect([copy.item, copy.edits()]).toEqual([item, edits]);
});
