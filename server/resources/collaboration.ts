/*
 * Runs the chat: listing threads, reading and sending messages, managing members and delivering
 * files. Routes that name a thread go through one membership check before they do anything else. A
 * stored message is never sent as it is; it is first shaped for the person who will read it,
 * because the thread's name and the direction of the message depend on the reader. Sending and
 * reading change the shared threads and push news to the people concerned.
 */
import type { Factory } from '../factory';
import { label, matches, nextId, now, Row } from '../rows';
import { Area, Bytes, Call, done, find, page, Refused, Upload } from '../store';
import { pdf } from './files';

/** A quarter of an hour of silence, and the next message says when it was sent. */
const SILENCE = 15 * 60_000;

/** A tone that fades. */
const sound = (seconds: number) => {
  const rate = 8000;
  // One byte per sample plus a header of 44 bytes: two seconds take 16044 bytes.
  const wave = Buffer.alloc(44 + rate * seconds);
  wave.write('RIFF');
  // The RIFF size leaves out the first eight bytes, so a file of 16044 bytes states 16036.
  wave.writeUInt32LE(wave.length - 8, 4);
  wave.write('WAVEfmt ', 8);
  wave.writeUInt32LE(16, 16);
  wave.writeUInt16LE(1, 20);
  wave.writeUInt16LE(1, 22);
  wave.writeUInt32LE(rate, 24);
  // Bytes per second equal the sample rate because there is one channel of one byte. Wider samples
  // or a second channel would change this field, the two after it and the buffer's size.
  wave.writeUInt32LE(rate, 28);
  wave.writeUInt16LE(1, 32);
  wave.writeUInt16LE(8, 34);
  wave.write('data', 36);
  wave.writeUInt32LE(rate * seconds, 40);
  // Samples of eight bits are unsigned with silence at 128. The swing starts near 60 and shrinks
  // towards 0, so values stay between 68 and 188 and fit a byte. At 8000 samples a second the sine
  // gives about 424 Hz.
  for (let i = 44; i < wave.length; i++) wave[i] = 128 + 60 * (1 - i / wave.length) * Math.sin(i / 3);
  return new Bytes(wave, 'audio/wav');
};
/** The file of a message that was there from the start. */
const sample = ({ type, text, duration }: Row) => {
  // The duration of a voice message is taken as seconds. For other messages the ending of the
  // text, which serves as the file's name, decides between a PDF and plain bytes.
  if (type === 'voice') return sound(duration);
  return text.endsWith('.pdf') ? pdf(text) : new Bytes(Buffer.from('speed=40\npressure=6.2\n'), 'application/octet-stream');
};

/** Chat threads, their messages and members. */
export default (factory: Factory): Area => {
  const { people, threads } = factory;
  const thread = ({ args, user }: Call): Row => {
    const found = find({ rows: threads, key: 'id', id: 'id' }, args[0]);
    // Someone who is not a member gets a 404, as for a thread that does not exist. The routes with
    // :id rely on this line and do not test membership themselves.
    if (!found.members.includes(user.employee_id)) throw new Refused(404);
    return found;
  };
  // The result follows the order of people, not that of the thread's member list, and leaves out
  // ids that belong to no one.
  const members = (found: Row) => people.filter((p) => found.members.includes(p.employee_id));
  /** Two people see each other's name. */
  const nameFor = (found: Row, id: number) => found.name || members(found).find((p) => p.employee_id !== id)?.employee_name;
  // In a thread of two the picture is that of the other person; a group gets empty text.
  const portraitFor = (found: Row, id: number) => (found.type === 'single' ? members(found).find((p) => p.employee_id !== id)?.base64 : '');
  const showsTime = ({ messages }: Row, { id, sentAt }: Row) => {
    // The first message has no predecessor and so shows its time. After that the gap must exceed
    // the limit: sent at 10:00:00 and 10:15:00, the second shows none; at 10:15:01 it does. The
    // message must already be in the thread for its predecessor to be found.
    const before = messages[messages.findIndex((m: Row) => m.id === id) - 1];
    return !before || Date.parse(sentAt) - Date.parse(before.sentAt) > SILENCE;
  };
  // The id is the reader's, not the author's. The file is taken out so that its content does not
  // travel with the message; the files route delivers it.
  const shown = ({ file: _file, ...message }: Row, found: Row, id: number): Row => ({
    ...message,
    showTime: showsTime(found, message),
    thread_name: nameFor(found, id),
    thread_type: found.type,
    incoming: message.author_id !== id,
  });
  // A message has one status for the whole thread, not one per reader, and a person's own messages
  // never count as unread.
  const unread = (found: Row, id: number) => found.messages.filter((m: Row) => m.author_id !== id && m.status !== 'read');
  const tile = (found: Row, id: number) => {
    // An empty thread has no last message, so its time falls back to its creation and then to a
    // computed date. The result is divided by 1000 to give seconds, and the discussion list is
    // sorted by it.
    const last = found.messages.at(-1);
    return {
      id: found.id,
      name: nameFor(found, id),
      type: found.type,
      base64: portraitFor(found, id),
      timestamp: Date.parse(last?.sentAt ?? found.created ?? now(-30)) / 1000,
      lastMessage: last ? shown(last, found, id) : null,
      unReadMsgCount: unread(found, id).length,
    };
  };
  const member = (id: number) => {
    // The id must belong to a known person: destructuring a missing one would throw.
    const { employee_code, employee_name, employee_phone, base64 } = people.find((p) => p.employee_id === id)!;
    return { employee_code, employee_name, employee_phone, base64 };
  };

  return {
    special: {
      'GET collaboration/discussions'({ user, query }) {
        const mine = threads.filter((t) => t.members.includes(user.employee_id));
        const items = mine.map((t) => tile(t, user.employee_id)).sort((a, b) => b.timestamp - a.timestamp);
        // Counted over all of the user's threads before the search is applied, so the unread total
        // does not shrink when a search hides some of them.
        const not_read_messages = mine.flatMap((t) => unread(t, user.employee_id).map((m: Row) => shown(m, t, user.employee_id)));
        const found = items.filter((t) => matches({ name: t.name }, query.q));
        return {
          data: { ...page(found, query, 25), not_read_messages, my_base64: user.base64, totalUnreadCount: not_read_messages.length },
        };
      },
      'GET collaboration/discussions/:id'(call) {
        const found = thread(call);
        const { employee_id } = call.user;
        // The unread messages are gathered into a new list before the loop, so changing their
        // status does not disturb it. This happens before the answer is built, which therefore
        // already shows them as read.
        for (const message of unread(found, employee_id)) {
          message.status = 'read';
          const author = people.find((p) => p.employee_id === message.author_id)!;
          call.push(author, 'orb_message_read', {
            thread_id: found.id,
            message_id: message.id,
            status: 'read',
            author_push_id: message.author_push_id,
          });
        }
        // Pages count from the newest message, but a page reads from old to new, hence the two
        // reversals. With 45 messages and pages of 20, the first page holds numbers 26 to 45. The
        // copy keeps the stored order intact.
        const { items, pageIndex } = page([...found.messages].reverse(), call.query, 20);
        const persons = members(found).map((p) => member(p.employee_id));
        return { data: { items: items.reverse().map((m) => shown(m, found, employee_id)), pageIndex, persons } };
      },
      'POST collaboration/discussions'(call) {
        const { users_id, discussion_group_name: name = '' } = call.body;
        const ids = [call.user.employee_id, ...users_id.map(Number)];
        // Two people without a group name make a single thread, and an existing one between them
        // is reused. A pair with a name becomes a group and is created anew.
        const single = ids.length === 2 && !name;
        const known = single && threads.find((t) => t.type === 'single' && ids.every((id) => t.members.includes(id)));
        const found = known || {
          id: nextId(threads, 'id'),
          name,
          type: single ? 'single' : 'group',
          owner: call.user.employee_id,
          created: now(),
          members: ids,
          messages: [],
        };
        if (!known) threads.push(found);
        const { employee_id } = call.user;
        const shownAs = { id: found.id, name: nameFor(found, employee_id), base64: portraitFor(found, employee_id) };
        return { data: { result: known ? 'existing' : 'inserted', ...shownAs } };
      },
      'PATCH collaboration/discussions/:id'(call) {
        thread(call).name = call.body.value;
        return { data: done(call) };
      },
      'DELETE collaboration/discussions/:id'(call) {
        threads.splice(threads.indexOf(thread(call)), 1);
        return { data: done(call) };
      },
      'PUT collaboration/discussions/:id/members'(call) {
        const found = thread(call);
        // Ids are made numbers before the set removes repeats, so adding '7' to a thread that has
        // 7 changes nothing.
        found.members = [...new Set([...found.members, ...call.body.users_id.map(Number)])];
        return { data: done(call) };
      },
      'GET collaboration/discussions/:id/groups'(call) {
        const found = thread(call);
        // The discussion_group_id sent here is the employee's id, which the route for removing a
        // member compares with its last path part.
        const items = found.members.map((id: number) => ({ ...member(id), discussion_group_id: id, isOwner: id === found.owner }));
        return { data: { items, am_owner: found.owner === call.user.employee_id, discussion_group_name: found.name } };
      },
      'DELETE collaboration/discussions/:id/groups/:member'(call) {
        const found = thread(call);
        found.members = found.members.filter((id: number) => String(id) !== call.args[1]);
        return { data: done(call) };
      },
      /** A text or a shared record comes as JSON; a picture, a voice or a file as a form. */
      'POST collaboration/discussions/:id/messages'(call) {
        const found = thread(call);
        const { body, user } = call;
        const file = body.file instanceof Upload ? body.file : undefined;
        const type = body.message_type ?? body.type ?? 'text';
        const message: Row = {
          id: nextId(
            threads.flatMap((t) => t.messages),
            'id',
          ),
          thread_id: found.id,
          sentAt: now(),
          status: 'received',
          author: label(user, 'employee_'),
          author_id: user.employee_id,
          author_push_id: user.employee_push_id,
          text: body.message_text ?? body.text ?? '',
          type,
          customObject: body.message_object ?? null,
          duration: Number(body.duration ?? 0),
          base64: file && type === 'image' ? `data:${file.type};base64,${file.content.toString('base64')}` : '',
          file,
        };
        // Must come before the pushes: shown looks the message up in the thread to find the one
        // before it.
        found.messages.push(message);
        // The sender is among the members and is pushed to as well, with incoming set to false.
        for (const person of members(found)) {
          call.push(person, 'orb_push', {
            identifier: `message-${message.id}`,
            type: 'chat',
            object: shown(message, found, person.employee_id),
          });
        }
        return { data: { id: message.id, not_sent: 0 } };
      },
      'GET collaboration/discussions/:id/files/:message'(call) {
        const message = find({ rows: thread(call).messages, key: 'id', id: 'id' }, call.args[1]);
        const file = message.file ?? sample(message);
        return new Bytes(file.content, file.type);
      },
      'GET collaboration/accounts_v2'({ user, query }) {
        // Leaves the user out by object identity, so call.user must be the very object held in
        // people.
        const others = people
          .filter((p) => p !== user)
          .map((p) => ({ id: p.employee_id, push_id: p.employee_push_id, code: p.employee_code, name: p.employee_name, base64: p.base64 }));
        return {
          data: page(
            others.filter((p) => matches(p, query.q)),
            query,
            15,
          ),
        };
      },
      'POST collaboration/reports': (call) => ({ data: done(call) }),
    },
  };
};
