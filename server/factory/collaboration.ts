import { now, Row } from '../rows';
import type { Person } from './people';

function makeThreads([rosa, martin, tina, sven, tom]: Person[]): Row[] {
  let id = 0;
  const message = (thread_id: number, author: Person, text: string, day: number, time: string, status = 'read'): Row => ({
    id: ++id,
    thread_id,
    sentAt: now(day, time),
    status,
    author: `${author.employee_code} ${author.employee_name}`,
    author_id: author.employee_id,
    author_push_id: author.employee_push_id,
    text,
    type: 'text',
    customObject: null,
    duration: 0,
    base64: '',
  });
  const thread = (name: string, people: Person[], texts: [Person, string, number, string, string?][]): Row => {
    const thread_id = ++threadId;
    return {
      id: thread_id,
      name,
      type: name ? 'group' : 'single',
      owner: people[0].employee_id,
      members: people.map((p) => p.employee_id),
      messages: texts.map(([author, text, day, time, status]) => message(thread_id, author, text, day, time, status)),
    };
  };
  let threadId = 0;
  return [
    thread(
      '',
      [martin, tina],
      [
        [martin, 'Can you look at the capper on line 1 first?', -1, '08:02:00'],
        [tina, 'On my way.', -1, '08:04:00'],
        [martin, 'Thanks. The spare head lies in the line store.', 0, '07:10:00', 'received'],
      ],
    ),
    thread(
      'Line 3 overhaul',
      [martin, tina, tom, sven, rosa],
      [
        [martin, 'Line 3 stands still on Friday from 14:00.', -2, '10:00:00'],
        [sven, 'Bearings and seals are set aside.', -2, '10:20:00'],
        [tom, 'I bring the lifting gear.', -1, '15:30:00'],
      ],
    ),
    thread('', [tina, sven], [[sven, 'Your O-rings have arrived.', -3, '11:45:00']]),
  ];
}

export default ({ people }: { people: Person[] }) => {
  const notifications: Row[] = [];
  return { threads: makeThreads(people), notifications };
};
