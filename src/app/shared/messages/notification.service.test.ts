/*
 * Runs the notification and chat services together, on a fake HTTP backend and without a socket: a
 * push is a direct call of `receive`. A test puts what the server would answer into `replies`, and
 * the backend notes each request in `sent`. Both are emptied and the services made anew before
 * each test. Most of the cases ask the same thing: that news which comes twice, late or out of
 * order is held once and counted rightly.
 */
import { HttpBackend, HttpErrorResponse, HttpRequest, HttpResponse, provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { Subject, of, throwError } from 'rxjs';
import { DialogService } from '../../core/dialog.service';
import { provideTexts } from '../../core/translation.service';
import { UserService } from '../../core/user.service';
import { LocalNotificationService } from '../../services/device/notices';
import { pushProvider } from '../../services/device/push';
import { ChatMessage, ChatThread } from './chat';
import { ChatsService } from './chats.service';
import { NotificationService } from './notification.service';

/**
 * The text follows from the id, so two messages made with the same id say the same. `more` comes
 * last and can override any field.
 */
const message = (id: number, author_push_id: string, more: Partial<ChatMessage> = {}) =>
  new ChatMessage({ id, thread_id: 1, thread_name: 'Line 3', thread_type: 'group', author_push_id, text: `text ${id}`, ...more });

let chats: ChatsService;
let notifications: NotificationService;
/**
 * Keyed by the path after "api/v1/", with its query.
 */
let replies: Record<string, unknown>;
let sent: HttpRequest<any>[];

beforeEach(() => {
  [replies, sent] = [{}, []];
  const handle = (request: HttpRequest<any>) => {
    sent.push(request);
    const path = request.url.split('api/v1/')[1];
    // A Subject is handed over as it is, so the test decides when the answer comes and whether it
    // is a failure.
    if (replies[path] instanceof Subject) return replies[path];
    // Status 0 is how Angular reports a request that got no response; the services see it as
    // `noAnswer`.
    if (replies[path] === 'none') return throwError(() => new HttpErrorResponse({ status: 0 }));
    // Cloned, so that a service which changes its data can't change the next reply. A path without
    // a reply gets an empty object, not an error.
    return of(new HttpResponse({ body: { data: structuredClone(replies[path] ?? {}) } }));
  };
  const stubs = [
    { provide: HttpBackend, useValue: { handle } },
    { provide: DialogService, useValue: {} },
  ];
  // The stubs stand after provideHttpClient(), as the last provider of a token wins.
  TestBed.configureTestingModule({ providers: [provideHttpClient(), provideTexts(), stubs] });
  // The code E7 becomes part of the path under which notifications are asked for.
  TestBed.inject(UserService).setUser({ code: 'E7', user_rights: [{ p: 53, m: 0, u: 2 }] });
  chats = TestBed.inject(ChatsService);
  // In the app connectLocalNode sets this. Here it makes the messages of author "me" the user's
  // own.
  chats.my_push_id = 'me';
  notifications = TestBed.inject(NotificationService);
});

describe('a chat message comes by several ways', () => {
  const own = message(11, 'me');
  const ways: Record<string, () => void> = {
    // The text has no id until the reply brings 11. Its words must equal those of `own`, or it
    // would be another message.
    reply: () => chats.sendText_update(message(null!, 'me', { text: 'text 11' }), { data: { id: 11, not_sent: 0 } }),
    push: () => notifications.receive({ type: 'chat', identifier: 'm11', object: { ...own } } as any),
    // The page says "received", so after "read" it brings older news than what is known.
    page: () => chats.loadMessage(1, { data: { items: [message(10, 'you'), { ...own, status: 'received' }], persons: [] } }),
    read: () => chats.updateMessageExist({ thread_id: 1, message_id: 11, status: 'read' }),
  };

  // The order in which the ways are tried, then the status that must remain. In "push read reply"
  // and "reply read page" the last to come must not set "read" back.
  it.each([
    ['reply push', 'received'],
    ['push reply', 'received'],
    ['push read reply', 'read'],
    ['reply read page', 'read'],
    ['page push reply push', 'received'],
  ])('%s: once, and %s', (order, status) => {
    chats.list.items = [{ id: 1, name: '', type: 'group', base64: '', unReadMsgCount: 0 }];
    chats.currentThread = chats.list.items[0];
    for (const way of order.split(' ')) ways[way]();
    const held = chats.discussions[1].filter(({ id }) => id === 11);
    expect(held.map((m) => m.status)).toEqual([status]);
    // The very same object, not an equal one: a later change of status then shows in the list of
    // threads too.
    expect(chats.currentThread.lastMessage).toBe(held[0]);
    expect(chats.totalUnreadCount).toBe(0);
  });

  // 12 is pushed before the page with 10 and 11 has been taken in. The page must neither drop it
  // nor put itself behind it.
  it('what arrives while a page is read stays, in order', () => {
    notifications.receive({ type: 'chat', object: message(12, 'you') } as any);
    ways['page']();
    expect(chats.discussions[1].map(({ id }) => id)).toEqual([10, 11, 12]);
  });
});

it('counts what others write in threads that are not open, and confirms it in the open one', async () => {
  replies['collaboration/discussions?p=1&q='] = {
    items: [
      { id: 1, unReadMsgCount: 1, lastMessage: message(5, 'you') },
      { id: 2, unReadMsgCount: 0 },
    ],
    not_read_messages: [message(4, 'you', { status: 'received' }), message(5, 'you')],
    totalUnreadCount: 1,
  };
  const receive = (...args: Parameters<typeof message>) => notifications.receive({ type: 'chat', object: message(...args) } as any);
  const receipts = () => sent.filter(({ url }) => url.endsWith('message_read')).map(({ body }) => `${body.message_id} ${body.status}`);
  await chats.list.initializeList();
  // Thread 2 is now the open one.
  chats.currentThread = chats.list.items[1];

  receive(5, 'you'); // has come with the list
  receive(6, 'you');
  receive(7, 'me'); // from another device
  receive(8, 'you', { thread_id: 2 });
  receive(9, 'you', { thread_id: 3 }); // a new thread
  // Thread 1 had 1 from the list and gains 1 by message 6; 5 is known and 7 is the user's own.
  // Message 8 adds nothing, as its thread is open, and 9 brings thread 3 with 1. The thread with
  // the latest message stands first.
  expect(chats.list.items.map(({ id, unReadMsgCount }) => [id, unReadMsgCount])).toEqual([
    [3, 1],
    [2, 0],
    [1, 2],
  ]);
  expect(chats.totalUnreadCount).toBe(3);
  // Message 4 came with the status "received" and needs no receipt; 5 had none yet. 8 is read at
  // once, since its thread is open.
  expect(receipts()).toEqual(['5 received', '8 read']);
});

it('a text that got no answer waits in its thread until it comes back by push; an older one that says the same is another', async () => {
  const text = message(null!, 'me', { text: 'On my way', type: 'text', after: 6 });
  replies['collaboration/discussions/1/messages'] = 'none';
  await expect(chats.send(text)).rejects.toMatchObject({ noAnswer: true });
  // Message 5 has the same words but does not come after 6, the id in `after`, so the text still
  // waits. The pushed 7 does and takes its place.
  chats.loadMessage(1, { data: { items: [message(5, 'me', { text: 'On my way', type: 'text' }), message(6, 'you')], persons: [] } });
  expect(chats.unsentIn(1)).toEqual([text]);
  notifications.receive({ type: 'chat', object: message(7, 'me', { text: 'On my way', type: 'text' }) } as any);
  expect(chats.unsentIn(1)).toEqual([]);
});

it('a text that says the same as one on its way comes back when it is refused', async () => {
  const replyTo = [new Subject(), new Subject()];
  const sendings = replyTo.map((reply, i) => {
    replies['collaboration/discussions/1/messages'] = reply;
    const sending = chats.send(message(null!, 'me', { text: 'Yes', type: 'text' }));
    // The push comes between the two sendings and belongs to the first. If it also settled the
    // second, the refusal below would be lost and the user would think that both were sent.
    if (!i) notifications.receive({ type: 'chat', object: message(7, 'me', { text: 'Yes', type: 'text' }) } as any);
    return sending;
  });
  replyTo[0].next(new HttpResponse({ body: { data: { id: 7, not_sent: 0 } } }));
  await sendings[0];
  replyTo[1].error(new HttpErrorResponse({ status: 500 }));
  await expect(sendings[1]).rejects.toMatchObject({ status: 500 });
});

it('older messages are read on from where the known ones end; after a long time without the push node none are known', async () => {
  // The first page is asked for without a query, the others with "?p=".
  const page = (p: number, id: number) =>
    (replies[`collaboration/discussions/1${p > 1 ? `?p=${p}` : ''}`] = { items: [message(id, 'you')], pageIndex: String(p), persons: [] });
  const known = () => chats.discussions[1].map(({ id }) => id);
  const thread: ChatThread = { id: 1, name: '', type: 'group', base64: '', unReadMsgCount: 0 };
  page(1, 50);
  page(2, 40);
  page(3, 30);
  // Opening reads page 1 again in both rounds. In the second, 40 is already known, so the older
  // ones must go on with page 3, which holds 30.
  for (const ids of [
    [40, 50],
    [30, 40, 50],
  ]) {
    await chats.open(thread);
    await chats.loadOlder(thread);
    expect(known()).toEqual(ids);
  }
  // The new page 1 does not meet the known 50, and what lies between is unknown. The old ones must
  // go, or the thread would show 50 right before 80.
  page(1, 90);
  page(2, 80);
  await chats.open(thread);
  await chats.loadOlder(thread);
  expect(known()).toEqual([80, 90]);
});

it('takes a notification once, whether pushed or asked for', async () => {
  const notice = { user_id: 7, time: '2026-03-01 08:00:00', identifier: 'a' };
  // The server names the fields `content`, `extra_type` and `extra_id` where a push has `alert`,
  // `type` and `id`; the identifier tells that both mean the same notification.
  replies['admin/employees/E7/notifications/'] = {
    items: [notice, { ...notice, identifier: 'b', content: 'Pump', extra_type: 'wo', extra_id: 3 }],
  };
  notifications.receive({ ...notice, alert: 'Press', type: 'wo', id: 2 });
  await notifications.checkNotification();
  await notifications.checkNotification();
  notifications.receive({ ...notice, alert: 'Press', type: 'wo', id: 2 });
  expect(notifications.notifications.map(({ alert, id }) => [alert, id])).toEqual([
    ['Pump', 3],
    ['Press', 2],
  ]);
  notifications.search(notifications.notifications[0]);
  expect(notifications.getNbUnread()).toBe(1);

  // Emptied in place, as the service holds this very array. The storage still knows that "a" and
  // "b" were announced.
  notifications.notifications.length = 0; // after the next start
  const announce = vi.spyOn(TestBed.inject(LocalNotificationService), 'localNotification');
  replies['admin/employees/E7/notifications/'] = { items: [notice, { ...notice, identifier: 'c', content: 'Valve' }] };
  await notifications.checkNotification();
  expect(notifications.getNbUnread()).toBe(2);
  // Both "a" and "c" are new to the list and count as unread, but "a" was announced before the
  // start, so the phone speaks of "c" alone.
  expect(announce.mock.calls).toEqual([['Valve']]);
});

// The maker's name may come with blanks around it or in capitals. A maker without a push service
// of its own here gives undefined.
it.each([
  [' OnePlus', 'oppo'],
  ['HONOR', 'huawei'],
  ['samsung', undefined],
])('phones of %s are woken by %s', (maker, provider) => expect(pushProvider(maker)).toBe(provider));
