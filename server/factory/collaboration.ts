/*
 * Builds the chat threads and the notifications of the factory out of records that other areas
 * have made. The default export first changes some of the people in place and then returns two
 * lists: threads with their messages inside, and what one person has been told. Both take ids,
 * codes and names from the lists handed in, so those have to be filled beforehand.
 */
import { label, now, Row } from '../rows';
import type { Person } from './people';
import { picture } from './pictures';

/**
 * The lists that are read here. They have to be in the factory before this area is added; `add` in
 * the index holds the type against what has been made so far, so a wrong order doesn't compile.
 */
type Before = { people: Person[] } & Record<
  | 'assets'
  | 'articles'
  | 'calibrations'
  | 'customizedReports'
  | 'issues'
  | 'orders'
  | 'parameters'
  | 'permitTypes'
  | 'receipts'
  | 'requests'
  | 'requisitions'
  | 'returns'
  | 'spareParts'
  | 'workOrders',
  Row[]
>;

/** A head and shoulders in a colour of their own. */
const portrait = (hue: number) => {
  const drawing =
    '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 40 40">' +
    `<path fill="hsl(${hue} 40% 80%)" d="M0 0h40v40H0z"/><path fill="hsl(${hue} 45% 35%)" d="M4 40a16 15 0 0 1 32 0M12 14a8 8 0 0 1 16 0 8 9 0 0 1-16 0"/></svg>`;
  // Base64 spares escaping the quotes, blanks, percent signs and angle brackets of the drawing,
  // which a data address can't carry as they are.
  return `data:image/svg+xml;base64,${Buffer.from(drawing).toString('base64')}`;
};

/** Some have no picture, one has no telephone, and one has never used the chat. */
function completePeople(people: Person[]) {
  // The slice starts at the second person, so `i` is one behind the place in the list: 2, 6 and 10
  // are left out, which are `people[3]`, `people[7]` and `people[11]`. The hue may pass 360, as in
  // 9 * 47 = 423, which CSS reads as 63.
  people.slice(1, 12).forEach((person, i) => i % 4 !== 2 && (person.base64 = portrait(i * 47)));
  // Places 7 and 8 are `anna` and `ben` in makeThreads, each a member of a group, so the gaps turn
  // up among the members of a chat too.
  Object.assign(people[7], { employee_phone: null });
  Object.assign(people[8], { employee_push_id: null });
}

/** Who, what, how many days ago and when; `more` makes it another kind of message than a text. */
type Said = [author: Person, text: string, day: number, time: string, more?: Row];

const small = [
  'Line 2 runs again.',
  'Who has the torque wrench?',
  'It hangs in the workshop, left of the door.',
  'The compressor shows 6.8 bar.',
  'That is enough for today.',
  'Shift handed over, nothing open.',
];

/**
 * A thread gets its id from its place in the list, a message from one counter that runs on through
 * the threads: the first thread has 54 messages, so the second begins with message 55. A message
 * put in between shifts the ids of those after it.
 */
function makeThreads({ people, workOrders, assets, spareParts }: Before): Row[] {
  // Goes by position: the gaps skip places 5 and 6, and `others` begins at place 9. Another order
  // of the people changes who talks to whom.
  const [rosa, martin, tina, sven, tom, , , anna, ben, ...others] = people;
  let id = 0;
  const threads: Row[] = [];
  const thread = (name: string, members: Person[], said: Said[]) => {
    const thread_id = threads.length + 1;
    // `more` is spread last, so that it can replace the defaults of a plain text, the status
    // included.
    const messages = said.map(([author, text, day, time, more]) => ({
      id: ++id,
      thread_id,
      sentAt: now(day, time),
      status: 'read',
      author: label(author, 'employee_'),
      author_id: author.employee_id,
      author_push_id: author.employee_push_id,
      text,
      type: 'text',
      customObject: null,
      duration: 0,
      base64: '',
      ...more,
    }));
    // An empty name is what marks a chat between two; a group has to be given one.
    const type = name ? 'group' : 'single';
    // The first member becomes the owner, so the order of `members` matters.
    threads.push({ id: thread_id, name, type, owner: members[0].employee_id, members: members.map((p) => p.employee_id), messages });
  };
  // `key` names the field that identifies the record, because it differs by kind: `wo_id` for a
  // work order, but `asset_code` and `sp_code` for the others. The result is meant to be passed as
  // `more`.
  const shares = (type: string, record: Row, key: string, content: string) => ({
    type: 'custom',
    customObject: { type, id: record[key], content },
  });
  const unread = { status: 'received' };

  // Begins with 44 short texts, two a day: `i` = 0 and 1 fall on day -30, 42 and 43 on day -30 +
  // 21 = -9. Even ones are written at 14:06 and odd ones at 14:10, which keeps them in order of
  // time. The ten after them bring in the other kinds of message, among them a file whose name has
  // no extension and shared records with and without a text.
  thread(
    '',
    [martin, tina],
    [
      ...Array.from({ length: 44 }, (_, i): Said => [
        i % 2 ? tina : martin,
        small[i % 6],
        -30 + Math.floor(i / 2),
        i % 2 ? '14:10:00' : '14:06:00',
      ]),
      [tina, '', -2, '09:12:00', { type: 'image', base64: picture('pump').address }],
      [tina, '', -2, '09:13:00', { type: 'voice', duration: 2 }],
      [martin, 'Pump manual.pdf', -2, '09:30:00', { type: 'file' }],
      [martin, 'settings', -2, '09:31:00', { type: 'file' }],
      [martin, '', -2, '09:32:00', shares('wo', workOrders[0], 'wo_id', workOrders[0].wo_name)],
      [tina, 'This one?', -2, '10:05:00', shares('asset', assets[10], 'asset_code', label(assets[10], 'asset_'))],
      [martin, '', -2, '10:06:00', shares('sp', spareParts[0], 'sp_code', label(spareParts[0], 'sp_'))],
      [martin, 'Can you look at the capper on line 1 first?', -1, '08:02:00'],
      [tina, 'On my way.', -1, '08:04:00'],
      [martin, 'Thanks. The spare head lies in the line store.', 0, '07:10:00', unread],
    ],
  );
  thread(
    'Line 3 overhaul',
    [martin, tina, tom, sven, rosa, anna],
    [
      [martin, 'Line 3 stands still on Friday from 14:00.', -2, '10:00:00'],
      [sven, 'Bearings and seals are set aside.', -2, '10:20:00'],
      [tom, 'I bring the lifting gear.', -1, '15:30:00'],
    ],
  );
  // The one thread that `martin` isn't a member of.
  thread('', [tina, sven], [[sven, 'Your O-rings have arrived.', -3, '11:45:00']]);
  // A group in which nobody has written yet, so there is no last message to show.
  thread('Night shift', [martin, tina, ben], []);
  thread('', [martin, tom], [[tom, 'The crane is booked for Thursday.', 0, '06:50:00', unread]]);
  // Up to 25 chats with a single message, each a day older than the one before, from day -4 to day
  // -28. Fewer people simply make fewer chats.
  others.slice(0, 25).forEach((person, i) => thread('', [martin, person], [[i % 2 ? person : martin, small[i % 6], -4 - i, '12:00:00']]));
  return threads;
}

/** What the manager has been told: one of each kind, and one of a kind that this app doesn't know. */
function makeNotifications(factory: Before): Row[] {
  // Needs at least six requests and two requisitions, and one record in each of the other lists
  // that are read by index; a shorter list ends in an error here.
  const { people, workOrders, requests, parameters, articles, permitTypes, issues, requisitions, orders, calibrations } = factory;
  const told: [type: string, content: string, id?: unknown][] = [
    ['wo', `${workOrders[0].wo_name} is yours`, workOrders[0].wo_id],
    ['list_wo_resp', '3 work orders wait for you as responsible'],
    ['list_wo_exec', '5 work orders are to be executed'],
    ['new_mr', `New request: ${requests[0].mr_name}`, requests[0].mr_id],
    ['mr', `Request validated: ${requests[5].mr_name}`, requests[5].mr_id],
    ['list_mr', '4 requests wait for validation'],
    ['mr_cancelled', 'A request was declined', 401],
    ['parameter', `${parameters[0].parameter_name} is beyond its limit`, parameters[0].parameter_code],
    ['sp', `${articles[0].article_name} is below its minimum`, articles[0].article_code],
    ['permit', `Permit type changed: ${permitTypes[0].wp_name}`, permitTypes[0].wp_code],
    ['issue', `Issue ${issues[0].issue_code} waits for approval`, issues[0].issue_code],
    ['requisition', `Requisition ${requisitions[0].requisition_code} was submitted`, requisitions[0].requisition_code],
    ['order', `Purchase order ${orders[0].order_code} was ordered`, requisitions[1].requisition_code],
    ['calibrations', `${calibrations[0].calibration_name} is due`, calibrations[0].calibration_id],
    ['receipt', `Receipt ${factory.receipts[0].receipt_code} was validated`, factory.receipts[0].receipt_code],
    ['return', `Return ${factory.returns[0].return_code} was validated`, factory.returns[0].return_code],
    ['customized_report', `${factory.customizedReports[0].name} is ready`, factory.customizedReports[0].id],
    ['asset_movement', 'Labeller L2 has moved to the workshop', 7],
    ['weather', 'Frost tonight: drain the outdoor pipes'],
  ];
  // Entries without an id get an empty string. The minutes count from 14:10 to 14:28 for the
  // nineteen entries; more than fifty would run past 14:59.
  return told.map(([extra_type, content, extra_id = ''], i) => ({
    identifier: `told-${i + 1}`,
    user_id: people[1].employee_id,
    time: now(-1, `14:${10 + i}:00`),
    content,
    extra_type,
    extra_id,
  }));
}

export default (factory: Before) => {
  // Has to come first: messages copy `employee_push_id` at the moment they are made.
  completePeople(factory.people);
  return { threads: makeThreads(factory), notifications: makeNotifications(factory) };
};
