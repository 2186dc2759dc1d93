import { HttpBackend, HttpErrorResponse, HttpRequest, HttpResponse, provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { Subject, of, throwError } from 'rxjs';
import { DialogService } from '../../core/dialog.service';
import { provideTexts } from '../../core/translation.service';
import { UserService } from '../../core/user.service';
import { LocalNotificationService } from '../../services/device/notices';
import { pushProvider } from '../../services/device/push';
import { ChatMessage, ChatsService } from './chats.service';
import { NotificationService } from './notification.service';

const message = (id: number, author_push_id: string, more: Partial<ChatMessage> = {}) =>
  new ChatMessage({ id, thread_id: 1, thread_name: 'Line 3', thread_type: 'group', author_push_id, text: `text ${id}`, ...more });

let chats: ChatsService;
let notifications: NotificationService;
let replies: Record<string, unknown>;
let sent: HttpRequest<any>[];

beforeEach(() => {
  [replies, sent] = [{}, []];
  const handle = (request: HttpRequest<any>) => {
    sent.push(request);
    const path = request.url.split('api/v1/')[1];
    if (replies[path] instanceof Subject) return replies[path];
    if (replies[path] === 'none') return throwError(() => new HttpErrorResponse({ status: 0 }));
    return of(new HttpResponse({ body: { data: structuredClone(replies[path] ?? {}) } }));
  };
  const stubs = [
    { provide: HttpBackend, useValue: { handle } },
    { provide: DialogService, useValue: {} },
  ];
  TestBed.configureTestingModule({ providers: [provideHttpClient(), provideTexts(), stubs] });
  TestBed.inject(UserService).setUser({ code: 'E7', user_rights: [{ p: 53, m: 0, u: 2 }] });
  chats = TestBed.inject(ChatsService);
  chats.my_push_id = 'me';
  notifications = TestBed.inject(NotificationService);
});

describe('a chat message comes by several ways', () => {
  const own = message(11, 'me');
  const ways: Record<string, () => void> = {
    reply: () => chats.sendText_update(message(null!, 'me', { text: 'text 11' }), { data: { id: 11, not_sent: 0 } }),
    push: () => notifications.receive({ type: 'chat', identifier: 'm11', object: { ...own } } as any),
    page: () => chats.loadMessage(1, { data: { items: [message(10, 'you'), { ...own, status: 'received' }], persons: [] } }),
    read: () => chats.updateMessageExist({ thread_id: 1, message_id: 11, status: 'read' }),
  };

  it.each([
    ['reply push', 'received'],
    ['push reply', 'received'],
    ['push read reply', 'read'],
    ['reply read page', 'read'],
    ['page push reply push', 'received'],
  ])('%s: once, and %s', (order, status) => {
    chats.list.items = [{ id: 1, name: '', type: 'group', base64: '', unReadMsgCount: 0, page: 1 }];
    chats.currentThread = chats.list.items[0];
    for (const way of order.split(' ')) ways[way]();
    const held = chats.discussions[1].filter(({ id }) => id === 11);
    expect(held.map((m) => m.status)).toEqual([status]);
    expect(chats.currentThread.lastMessage).toBe(held[0]);
    expect(chats.totalUnreadCount).toBe(0);
  });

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
  chats.currentThread = chats.list.items[1];

  receive(5, 'you'); // has come with the list
  receive(6, 'you');
  receive(7, 'me'); // from another device
  receive(8, 'you', { thread_id: 2 });
  receive(9, 'you', { thread_id: 3 }); // a new thread
  expect(chats.list.items.map(({ id, unReadMsgCount }) => [id, unReadMsgCount])).toEqual([
    [3, 1],
    [2, 0],
    [1, 2],
  ]);
  expect(chats.totalUnreadCount).toBe(3);
  expect(receipts()).toEqual(['5 received', '8 read']);
});

it('a text that got no answer is not sent again when it has arrived', async () => {
  const thread = 'collaboration/discussions/1';
  Object.assign(replies, { [thread]: 'none', [`${thread}/messages`]: 'none' });
  const send = () => chats.send(message(null!, 'me', { text: 'On my way', type: 'text' }));
  const posts = () => sent.filter(({ method, url }) => method === 'POST' && url.endsWith('messages')).length;
  await expect(send()).rejects.toMatchObject({ noAnswer: true });
  chats.drafts[1] = 'On my way\nwith a ladder';

  const arrived = message(7, 'me', { text: 'On my way', type: 'text' });
  replies[thread] = { items: [arrived], persons: [] };
  await send();
  expect(posts()).toBe(1);
  replies[`${thread}/messages`] = 'none';
  chats.discussions[1] = [];
  replies[thread] = 'none';
  await expect(send()).rejects.toMatchObject({ noAnswer: true });
  notifications.receive({ type: 'chat', object: { ...arrived, id: 8 } } as any);
  expect(chats.drafts[1]).toBe('with a ladder');
  expect(posts()).toBe(2);

  for (const next of ['On my wayward pump', 'On my way home']) {
    await expect(send()).rejects.toMatchObject({ noAnswer: true });
    chats.drafts[1] = next;
    notifications.receive({ type: 'chat', object: { ...arrived, id: chats.newestIn(1) + 1 } } as any);
    expect(chats.drafts[1]).toBe(next);
  }
});

it('a text that says the same as one on its way comes back when it is refused', async () => {
  const replyTo = [new Subject(), new Subject()];
  const sendings = replyTo.map((reply, i) => {
    replies['collaboration/discussions/1/messages'] = reply;
    const sending = chats.send(message(null!, 'me', { text: 'Yes', type: 'text' }));
    if (!i) notifications.receive({ type: 'chat', object: message(7, 'me', { text: 'Yes', type: 'text' }) } as any);
    return sending;
  });
  replyTo[0].next(new HttpResponse({ body: { data: { id: 7, not_sent: 0 } } }));
  await sendings[0];
  replyTo[1].error(new HttpErrorResponse({ status: 500 }));
  await expect(sendings[1]).rejects.toMatchObject({ status: 500 });
});

it('an older text that says the same is not taken for one that got no answer', async () => {
  const [thread, text] = ['collaboration/discussions/1', 'On my way'];
  const [older, last] = [message(7, 'me', { text, type: 'text' }), message(9, 'you')];
  chats.list.items = [{ id: 1, name: '', type: 'group', base64: '', unReadMsgCount: 0, page: 1, lastMessage: last }];
  Object.assign(replies, { [thread]: 'none', [`${thread}/messages`]: 'none' }); // it was opened without a network
  const send = () => chats.send(message(null!, 'me', { text, type: 'text' }));
  await expect(send()).rejects.toMatchObject({ noAnswer: true });
  chats.drafts[1] = text;

  replies[thread] = { items: [older, last], persons: [] };
  chats.loadMessage(1, await chats.getMessage(1));
  expect(chats.drafts[1]).toBe(text);
  replies[`${thread}/messages`] = { id: 10, not_sent: 0 };
  await send();
  expect(chats.discussions[1].map(({ id }) => id)).toEqual([7, 9, 10]);
});

it('after a long time without the push node, older messages are read from the second page on', async () => {
  chats.currentThread = { id: 1, name: '', type: 'group', base64: '', unReadMsgCount: 0, page: 3 };
  chats.discussions[1] = [message(10, 'you')];
  replies['collaboration/discussions/1'] = { items: [message(90, 'you')], persons: [] };
  replies['collaboration/discussions?p=1&q='] = { items: [], not_read_messages: [], totalUnreadCount: 0 };
  await chats.catchUp();
  replies['collaboration/discussions/1?p=2'] = { items: [message(80, 'you')], pageIndex: '2' };
  replies['collaboration/discussions/1?p=3'] = { items: [message(70, 'you')], pageIndex: '3' };
  await chats.loadOlder(chats.currentThread);
  await chats.loadOlder(chats.currentThread);
  expect(chats.discussions[1].map(({ id }) => id)).toEqual([70, 80, 90]);
});

it('on a dead line the chats are asked for once, however often the push node comes back, and again when the line answers or after a while', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const list = 'collaboration/discussions?p=1&q=';
  const asked = () => sent.filter(({ url }) => url.endsWith(list)).length;
  replies[list] = 'none';
  for (let i = 0; i < 3; i++) await chats.catchUp();
  expect(asked()).toBe(1);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(asked()).toBe(2);
  vi.useRealTimers();
  replies[list] = { items: [], not_read_messages: [], totalUnreadCount: 0 };
  replies['admin/employees/E7/notifications/'] = { items: [] };
  await notifications.checkNotification(); // anything that is answered
  await vi.waitFor(() => expect(asked()).toBe(3));
});

it('takes a notification once, whether pushed or asked for', async () => {
  const notice = { user_id: 7, time: '2026-03-01 08:00:00', identifier: 'a' };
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

  notifications.notifications.length = 0; // after the next start
  const announce = vi.spyOn(TestBed.inject(LocalNotificationService), 'localNotification');
  replies['admin/employees/E7/notifications/'] = { items: [notice, { ...notice, identifier: 'c', content: 'Valve' }] };
  await notifications.checkNotification();
  expect(notifications.getNbUnread()).toBe(2);
  expect(announce.mock.calls).toEqual([['Valve']]);
});

describe('msgTime', () => {
  beforeEach(() => void vi.useFakeTimers({ now: new Date('2026-03-11T10:00:00'), toFake: ['Date'] })); // a Wednesday
  afterEach(() => void vi.useRealTimers());

  it.each([
    ['2026-03-11 08:05:00', 'en', '08:05', '08:05'],
    ['2026-03-10 23:59:00', 'fr', 'Hier', 'Hier 23:59'],
    ['2026-03-10 23:59:00', 'hk', '昨天', '昨天 23:59'],
    ['2026-03-05 10:01:00', 'en', 'Thursday', 'Thursday 10:01'],
    ['2026-03-09 10:01:00', 'kr', '월요일', '월요일 10:01'],
    ['2026-03-08 10:01:00', 'cn', '星期天', '星期天 10:01'],
    ['2026-03-05 09:59:00', 'en', '3/05/26', '3/05/26 09:59'],
    ['2026-03-05 09:59:00', 'cn', '3月5日', '3月5日 09:59'],
    ['2025-12-31 12:00:00', 'cn', '2025年12月31日', '2025年12月31日 12:00'],
  ])('%s in %s', (time, language, short, long) => {
    TestBed.inject(UserService).language = language;
    expect([chats.msgTime(time, 'chatList'), chats.msgTime(time)]).toEqual([short, long]);
  });
});

it.each([
  [' OnePlus', 'oppo'],
  ['HONOR', 'huawei'],
  ['samsung', undefined],
])('phones of %s are woken by %s', (maker, provider) => expect(pushProvider(maker)).toBe(provider));
