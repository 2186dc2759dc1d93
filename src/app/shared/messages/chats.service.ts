import { Injectable, inject } from '@angular/core';
import dayjs from 'dayjs';
import { Subject } from 'rxjs';
import { HttpErrorInfo } from '../../core/failure';
import { Id } from '../../core/id';
import { standardCode } from '../../core/translation.service';
import { UserService } from '../../core/user.service';
import { Api, url } from '../../services/api';
import { PushNode } from '../../services/push-node';
import { PagedList } from '../list/paged-list';

/** A record that a message shares. */
export interface ChatCustomObject {
  type: 'wo' | 'asset' | 'sp';
  id: Id;
  content: string;
}

const statuses = ['sent', 'received', 'read'] as const;
export type ChatMessageStatus = (typeof statuses)[number];

export class ChatMessage {
  /** Given by the server, in ascending order. */
  id: number | null = null;
  thread_id: Id | null = null;
  thread_name = '';
  thread_type: ChatThread['type'] | null = null;
  sentAt = new Date().toISOString();
  status: ChatMessageStatus = 'sent';
  author: string | null = null;
  author_push_id: string | null = null;
  /** The text, or a file's name. */
  text = '';
  type: 'text' | 'image' | 'voice' | 'file' | 'custom' | null = null;
  customObject: ChatCustomObject | null = null;
  /** Somebody else wrote it. */
  incoming = false;
  /** Seconds of a voice message */
  duration = 0;
  base64 = '';
  /** The time stands above it. */
  showTime = false;

  constructor(source: Partial<ChatMessage> = {}) {
    Object.assign(this, source);
  }
}

export interface ChatThread {
  id: Id;
  name: string;
  type: 'single' | 'group';
  /** The other person's picture */
  base64: string;
  lastMessage?: ChatMessage | null;
  unReadMsgCount: number;
  /** The last page of older messages that was read. */
  page: number;
}

interface ThreadsReply {
  data: { items: ChatThread[]; not_read_messages: ChatMessage[]; my_base64: string; totalUnreadCount: number };
}
interface MessagesReply {
  data: { items: ChatMessage[]; pageIndex?: Id; persons: { employee_code: string; employee_phone: string | null }[] };
}
interface SentReply {
  data: { id: Id | null; not_sent?: unknown };
}
/** Somebody to chat with. */
export interface ChatContact {
  id: Id;
  code: string;
  name: string;
  base64?: string;
}
export interface ChatGroupMember {
  /** The membership, not the person */
  discussion_group_id: Id;
  employee_code: string;
  employee_name: string;
  employee_phone: string | null;
  base64: string;
  isOwner: boolean;
}
interface MembersReply {
  data: { items: ChatGroupMember[]; am_owner: boolean; discussion_group_name: string };
}

/** After so long a line that gave no answer is tried again. */
const PAUSE = 10_000;
/** Threads that the server gives; the others are found by searching. */
const THREADS = 25;

/** "Thursday", "Yesterday". */
function dayWord(day: dayjs.Dayjs, language: string, isYesterday: boolean): string {
  const locale = standardCode(language).split('-')[0]; // Chinese has the same words in both scripts
  const word = isYesterday
    ? new Intl.RelativeTimeFormat(locale, { numeric: 'auto' }).format(-1, 'day')
    : new Intl.DateTimeFormat(locale, { weekday: 'long' }).format(day.toDate());
  return (word.charAt(0).toUpperCase() + word.slice(1)).replace('星期日', '星期天');
}

const same = (a?: Id | null, b?: Id | null) => String(a) === String(b);
const contentOf = ({ thread_id, type, text, customObject }: ChatMessage) =>
  [thread_id, type, customObject?.type, customObject?.id, text?.trim()].join('\n'); // the server may drop blanks at its ends
const later = (a: ChatMessageStatus, b: ChatMessageStatus) => (statuses.indexOf(a) > statuses.indexOf(b) ? a : b);

/**
 * The user's conversations. A message comes by up to three ways, in any order: in the reply to its sending, by push, and when
 * its thread is read. `addMessages` is the one place where it enters a thread.
 */
@Injectable({ providedIn: 'root' })
export class ChatsService {
  private api = inject(Api);
  private node = inject(PushNode);
  private userService = inject(UserService);
  /** Raised by whatever makes a list that is being read old. */
  private changes = 0;

  /** The threads, the one with the newest message first. */
  readonly list = new PagedList<ChatThread>(({ q }) => this.readThreads(q), Infinity, THREADS);
  /** The messages read so far, by thread, oldest first. */
  readonly discussions: Record<Id, ChatMessage[]> = {};
  /** What is being written, by thread: it waits there when the page is left. */
  readonly drafts: Record<Id, string> = {};
  /** The thread that is open: its messages count as read. Its page sets it. */
  currentThread?: ChatThread;
  totalUnreadCount = 0;
  my_base64 = '';
  my_push_id = '';
  /** Each message that comes by push. */
  readonly arrived = new Subject<ChatMessage>();
  /** Messages that nobody has seen arrive, and the last one that stood in their thread before. */
  private unanswered = new Map<string, number>();
  /** Those of them that are on their way. What has come back stands in the draft. */
  private sending = new Map<string, ChatMessage>();

  /** What the push node could not tell is still to be read. */
  private isBehind = false;
  private nextTry?: ReturnType<typeof setTimeout>;

  constructor() {
    this.api.answers.subscribe(this.goOn);
    document.addEventListener('visibilitychange', this.goOn);
  }
  private goOn = () => {
    if (!this.isBehind || document.hidden) return;
    this.isBehind = false;
    this.catchUp().catch(() => {});
  };
  get isAllowed(): boolean {
    return this.userService.getUserRight(53) !== 0;
  }

  getDiscussion(q: string): Promise<ThreadsReply> {
    return this.api.get(url`collaboration/discussions`, { p: 1, q }, { lists: ['items', 'not_read_messages'] });
  }
  getMessage(thread_id: Id): Promise<MessagesReply> {
    return this.api.get(url`collaboration/discussions/${thread_id}`, {}, { lists: ['items', 'persons'] });
  }
  getMoreMessage(thread_id: Id, p: number): Promise<MessagesReply> {
    return this.api.get(url`collaboration/discussions/${thread_id}`, { p });
  }
  getUsersAccounts(q: string): Promise<{ data: { items: ChatContact[] } }> {
    return this.api.get(url`collaboration/accounts_v2?`, { p: 1, not_me: 1, q });
  }
  createDiscussion(users_id: Id[], discussion_group_name: string) {
    return this.api.post(url`collaboration/discussions`, { users_id, discussion_group_name });
  }
  addMemberDiscussion(thread_id: Id, users_id: Id[]) {
    return this.api.put(url`collaboration/discussions/${thread_id}/members`, { users_id });
  }
  getMemberDiscussion(thread_id: Id): Promise<MembersReply> {
    return this.api.get(url`collaboration/discussions/${thread_id}/groups`);
  }
  deleteMemberDiscussion(thread_id: Id, member: Id) {
    return this.api.delete(url`collaboration/discussions/${thread_id}/groups/${member}`);
  }
  async saveGroupName(thread_id: Id, value: string) {
    await this.api.patch(url`collaboration/discussions/${thread_id}`, { field: 'discussion_group_name', value });
    for (const thread of [this.currentThread, this.find(thread_id)]) if (same(thread?.id, thread_id)) thread!.name = value;
  }
  deleteDiscussion(thread_id: Id) {
    return this.api.delete(url`collaboration/discussions/${thread_id}`);
  }
  /** A text or a shared record; files go by `FileTransferService`. */
  sendText({ thread_id, thread_type, thread_name, text, type, customObject }: ChatMessage): Promise<SentReply> {
    const message = { message_text: text, message_type: type, message_object: customObject ?? undefined };
    return this.api.post(url`collaboration/discussions/${thread_id!}/messages`, {
      ...message,
      thread_type,
      thread_name,
      message_creation_system: 'velto',
    });
  }
  report(thread_id: Id, report_reason: string) {
    return this.api.post(url`collaboration/reports/`, { thread_id, report_reason });
  }

  /** Sends a text or a shared record. One that got no answer may have arrived: then it is not sent again. */
  async send(message: ChatMessage) {
    const thread_id = message.thread_id!;
    const key = contentOf(message);
    const tried = this.unanswered.get(key);
    const before = tried ?? this.newestIn(thread_id);
    const isSame = (other: ChatMessage) => other.id! > before && !other.incoming && contentOf(other) === key;
    const arrived = async (): Promise<SentReply | undefined> => {
      const found = this.discussions[thread_id]?.find(isSame) ?? (await this.getMessage(thread_id)).data.items.find(isSame);
      return found && { data: { id: found.id!, not_sent: 0 } };
    };
    const isOnItsWay = () => this.sending.get(key) === message; // the same may be said again
    this.unanswered.set(key, before);
    this.sending.set(key, message);
    try {
      let reply = tried === undefined ? undefined : await arrived();
      reply ??= await this.sendText(message).catch(async (e: HttpErrorInfo) => {
        const found = e.noAnswer ? await arrived().catch(() => undefined) : undefined;
        if (!found) throw e;
        return found;
      });
      if (isOnItsWay()) this.unanswered.delete(key);
      this.sendText_update(message, reply);
    } catch (e) {
      const { noAnswer } = e as HttpErrorInfo;
      if (!isOnItsWay() && noAnswer) return; // it has come by push
      if (isOnItsWay() && tried === undefined && !noAnswer) this.unanswered.delete(key);
      throw e;
    } finally {
      if (isOnItsWay()) this.sending.delete(key);
    }
  }
  /** The texts on their way to a thread. */
  textsTo(thread_id: Id): string[] {
    const texts = [...this.sending.values()].filter((one) => one.type === 'text' && same(one.thread_id, thread_id));
    return texts.map(({ text }) => text);
  }
  /** What is sent now comes behind it. The messages may not have been read yet, but the list of threads has the last one. */
  newestIn(thread_id: Id): number {
    return Math.max(this.discussions[thread_id]?.at(-1)?.id ?? 0, this.find(thread_id)?.lastMessage?.id ?? 0);
  }
  /** What got no answer stands in its thread after all: it waits no more to be sent. */
  private settle(message: ChatMessage) {
    const key = contentOf(message);
    if (message.incoming || message.id! <= (this.unanswered.get(key) ?? Infinity)) return;
    this.unanswered.delete(key);
    if (this.sending.delete(key)) return;
    const text = message.text.trim();
    const draft = (this.drafts[message.thread_id!] ?? '').trimStart();
    const rest = draft.slice(text.length);
    // What goes on in the same line is another text by now.
    if (draft.startsWith(text) && /^\s*(\n|$)/.test(rest)) this.drafts[message.thread_id!] = rest.trimStart();
  }

  private async readThreads(q: string) {
    let reply: ThreadsReply;
    let changes: number;
    do {
      changes = this.changes;
      reply = await this.getDiscussion(q);
    } while (changes !== this.changes); // the reply may not know of what came, or was read, meanwhile
    const { items, not_read_messages, my_base64, totalUnreadCount } = reply.data;
    for (const message of not_read_messages) {
      if (message.author_push_id === this.my_push_id || message.status === 'received') continue; // that was said before
      this.node.confirm({ ...message, message_id: message.id, status: 'received' });
    }
    Object.assign(this, { my_base64, totalUnreadCount });
    const open = items.find(({ id }) => same(id, this.currentThread?.id));
    if (this.discussions[open?.id ?? '']?.some(({ id }) => same(id, open!.lastMessage?.id))) this.see(open!);
    return { data: { items } };
  }

  /** Takes over a thread's newest page, which the user now sees. */
  loadMessage(thread_id: Id, { data }: MessagesReply) {
    this.changes++;
    const held = this.discussions[thread_id] ?? [];
    const first = data.items[0]?.id ?? 0;
    this.discussions[thread_id] = [];
    this.addMessages(thread_id, [...data.items, ...held.filter(({ id }) => id! >= first)]); // older ones would leave a gap
    const thread = this.find(thread_id);
    if (thread) this.see(thread);
  }
  /** All its messages stand before the user. */
  private see(thread: ChatThread) {
    this.totalUnreadCount -= thread.unReadMsgCount;
    thread.unReadMsgCount = 0;
  }
  /** Reads what stands before the messages held. What came meanwhile has moved the pages on: some may bring nothing new. */
  async loadOlder(thread: ChatThread) {
    const { length } = this.discussions[thread.id];
    let read: number;
    do {
      read = thread.page;
      const { items, pageIndex } = (await this.getMoreMessage(thread.id, read + 1)).data;
      if (!items.length) return;
      this.addMessages(thread.id, items);
      thread.page = Number(pageIndex) || read + 1;
    } while (this.discussions[thread.id].length === length && thread.page > read);
  }
  /** The push node is in reach, for the first time or again: reads what it could not tell, once somebody looks and the line answers. */
  async catchUp() {
    if (!this.isAllowed || this.isBehind) return;
    this.isBehind = true;
    if (document.hidden) return;
    try {
      await this.readMissed();
    } finally {
      this.isBehind = this.api.isSilent;
      clearTimeout(this.nextTry);
      if (this.isBehind) this.nextTry = setTimeout(this.goOn, PAUSE); // who only reads makes no other call that would be answered
    }
  }
  private async readMissed() {
    const { currentThread, list } = this;
    if (currentThread) await this.catchUpWith(currentThread);
    if (list.loading_status !== 1) await (list.items.length ? list.doRefresh() : list.initializeList());
  }
  private async catchUpWith(thread: ChatThread) {
    const reply = await this.getMessage(thread.id);
    const { items } = reply.data;
    const joins = this.discussions[thread.id]?.some(({ id }) => same(id, items[0]?.id));
    if (joins) this.addMessages(thread.id, items);
    else {
      this.loadMessage(thread.id, reply);
      thread.page = 1;
    }
    this.markLastMessageRead();
  }

  /** Lays messages into those of their thread: each once, by their numbers. */
  addMessages(thread_id: Id, messages: ChatMessage[]) {
    const held = (this.discussions[thread_id] ??= []);
    for (const message of messages) {
      message.text ??= '';
      const known = held.find(({ id }) => same(id, message.id));
      if (!known) {
        held.push(message);
        this.settle(message);
      } else Object.assign(known, { status: later(known.status, message.status), base64: message.base64 || known.base64 });
    }
    held.sort((a, b) => a.id! - b.id!);
    const thread = this.find(thread_id);
    if (thread) thread.lastMessage = held.at(-1);
  }

  /** The server has taken a message and numbered it. */
  sendText_update(message: ChatMessage, { data }: SentReply) {
    const showTime = message.type === 'text' || message.type === 'custom';
    Object.assign(message, { id: Number(data.id), showTime, status: data.not_sent === 0 ? 'received' : message.status });
    this.addMessages(message.thread_id!, [message]);
  }

  /** A message by push: somebody else's, or the user's own, from this device or another. */
  receive(message: ChatMessage) {
    this.changes++;
    const incoming = message.author_push_id !== this.my_push_id;
    Object.assign(message, { incoming, status: incoming ? 'received' : 'sent' });
    const { thread_id, thread_name: name, thread_type } = message;
    const thread = this.find(thread_id) ?? { id: thread_id!, name, type: thread_type!, base64: '', unReadMsgCount: 0, page: 1 };
    const isNew = message.id! > (thread.lastMessage?.id ?? 0); // else it is counted already
    this.list.items = [thread, ...this.list.items.filter((other) => other !== thread)];
    this.addMessages(thread.id, [message]);
    if (same(thread.id, this.currentThread?.id)) this.markLastMessageRead();
    else if (incoming && isNew) {
      thread.unReadMsgCount++;
      this.totalUnreadCount++;
    }
    this.arrived.next(message);
  }

  /** Tells the author of the open thread's last message that it was read. */
  markLastMessageRead() {
    const last = this.currentThread && this.discussions[this.currentThread.id]?.at(-1);
    if (!last?.incoming || last.status === 'read') return;
    const { id: message_id, thread_id, author_push_id } = last;
    this.node.confirm({ message_id, thread_id, author_push_id, status: 'read' });
  }
  /** A message has come further on its way. */
  updateMessageExist({ thread_id, message_id, status }: { thread_id: Id; message_id: Id; status: ChatMessageStatus }) {
    const message = this.discussions[thread_id]?.find(({ id }) => same(id, message_id));
    if (message) message.status = later(message.status, status);
  }
  find(thread_id: Id | null): ChatThread | undefined {
    return this.list.items.find(({ id }) => same(id, thread_id));
  }

  /** When a message was sent, in words. Lists and heads of threads show the day alone. */
  msgTime(time: string | null | undefined, place?: 'chatList' | 'thread'): string {
    if (!time) return '';
    const sent = dayjs(time);
    const now = dayjs();
    const clock = sent.format('HH:mm');
    if (sent.isSame(now, 'day')) return clock;
    const { language } = this.userService;
    let day = language === 'cn' ? sent.format(sent.isSame(now, 'year') ? 'M月D日' : 'YYYY年M月D日') : sent.format('M/DD/YY');
    const isYesterday = sent.isSame(now.subtract(1, 'day'), 'day');
    if (isYesterday || sent.isAfter(now.subtract(6, 'day'))) day = dayWord(sent, language, isYesterday);
    return place ? day : `${day} ${clock}`;
  }
}
