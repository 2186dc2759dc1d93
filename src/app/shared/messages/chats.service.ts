import { Injectable, inject } from '@angular/core';
import dayjs from 'dayjs';
import { Subject } from 'rxjs';
import { Id } from '../../core/id';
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
  data: { items: ChatMessage[]; pageIndex?: number; persons: { employee_code: string; employee_phone: string | null }[] };
}
interface SentReply {
  data: { id: number; not_sent: number };
}

/** Threads that the server gives; the others are found by searching. */
const THREADS = 25;

/** Sunday to Saturday, then the day before today. */
const dayWords: Record<string, string[]> = {
  cn: ['星期天', '星期一', '星期二', '星期三', '星期四', '星期五', '星期六', '昨天'],
  hk: ['星期天', '星期壹', '星期二', '星期三', '星期四', '星期五', '星期六', '昨天'],
  en: ['Sunday', 'Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday', 'Yesterday'],
  fr: ['Dimanche', 'Lundi', 'Mardi', 'Mercredi', 'Jeudi', 'Vendredi', 'Samedi', 'Hier'],
};

const same = (a?: Id | null, b?: Id | null) => String(a) === String(b);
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
  private arrivals = 0;

  /** The threads, the one with the newest message first. */
  readonly list = new PagedList<ChatThread>(({ q }) => this.readThreads(q), Infinity, THREADS);
  /** The messages read so far, by thread, oldest first. */
  readonly discussions: Record<Id, ChatMessage[]> = {};
  /** The thread on the screen; its page sets it. */
  currentThread?: ChatThread;
  totalUnreadCount = 0;
  my_base64 = '';
  my_push_id = '';
  /** Each message that comes by push. */
  readonly arrived = new Subject<ChatMessage>();

  getDiscussion(q: string): Promise<ThreadsReply> {
    return this.api.get(url`collaboration/discussions`, { p: 1, q });
  }
  getMessage(thread_id: Id): Promise<MessagesReply> {
    return this.api.get(url`collaboration/discussions/${thread_id}`);
  }
  getMoreMessage(p: number): Promise<MessagesReply> {
    return this.api.get(url`collaboration/discussions/${this.open.id}`, { p });
  }
  getUsersAccounts(q: string) {
    return this.api.get(url`collaboration/accounts_v2?`, { p: 1, not_me: 1, q });
  }
  createDiscussion(users_id: Id[], discussion_group_name: string) {
    return this.api.post(url`collaboration/discussions`, { users_id, discussion_group_name });
  }
  addMemberDiscussion(users_id: Id[]) {
    return this.api.put(url`collaboration/discussions/${this.open.id}/members`, { users_id });
  }
  getMemberDiscussion(thread_id: Id) {
    return this.api.get(url`collaboration/discussions/${thread_id}/groups`);
  }
  deleteMemberDiscussion(thread_id: Id, member: Id) {
    return this.api.delete(url`collaboration/discussions/${thread_id}/groups/${member}`);
  }
  saveGroupName(thread_id: Id, value: string) {
    return this.api.patch(url`collaboration/discussions/${thread_id}`, { field: 'discussion_group_name', value });
  }
  deleteDiscussion(thread_id: Id) {
    return this.api.delete(url`collaboration/discussions/${thread_id}`);
  }
  /** A text or a shared record; files go by `FileTransferService`. */
  sendText({ text, type, customObject }: ChatMessage): Promise<SentReply> {
    const { id, type: thread_type, name: thread_name } = this.open;
    const message = { message_text: text, message_type: type, message_object: customObject ?? undefined };
    return this.api.post(url`collaboration/discussions/${id}/messages`, {
      ...message,
      thread_type,
      thread_name,
      message_creation_system: 'velto',
    });
  }
  report(report_reason: string) {
    return this.api.post(url`collaboration/reports/`, { thread_id: this.open.id, report_reason });
  }
  private get open(): ChatThread {
    if (!this.currentThread) throw new Error('No thread is open');
    return this.currentThread;
  }

  private async readThreads(q: string) {
    let reply: ThreadsReply;
    let arrivals: number;
    do {
      arrivals = this.arrivals;
      reply = await this.getDiscussion(q);
    } while (arrivals !== this.arrivals); // the reply may not know of what came meanwhile
    const { items, not_read_messages, my_base64, totalUnreadCount } = reply.data;
    for (const message of not_read_messages) {
      if (message.author_push_id === this.my_push_id) continue;
      this.node.confirm({ ...message, message_id: message.id, status: 'received' });
    }
    Object.assign(this, { my_base64, totalUnreadCount });
    return { data: { items } };
  }

  /** Takes over a thread's newest page, which the user now sees. */
  loadMessage(thread_id: Id, { data }: MessagesReply) {
    const held = this.discussions[thread_id] ?? [];
    const first = data.items[0]?.id ?? 0;
    this.discussions[thread_id] = data.items;
    this.addMessages(
      thread_id,
      held.filter(({ id }) => id! >= first), // older ones would leave a gap
    );
    const thread = this.find(thread_id);
    if (!thread) return;
    this.totalUnreadCount -= thread.unReadMsgCount;
    thread.unReadMsgCount = 0;
  }

  /** Lays messages into those of their thread: each once, by their numbers. */
  addMessages(thread_id: Id, messages: ChatMessage[]) {
    const held = (this.discussions[thread_id] ??= []);
    for (const message of messages) {
      const known = held.find(({ id }) => id === message.id);
      if (!known) held.push(message);
      else Object.assign(known, { status: later(known.status, message.status), base64: message.base64 || known.base64 });
    }
    held.sort((a, b) => a.id! - b.id!);
    const thread = this.find(thread_id);
    if (thread) thread.lastMessage = held.at(-1);
  }

  /** The server has taken a message and numbered it. */
  sendText_update(message: ChatMessage, { data }: SentReply) {
    Object.assign(message, { id: data.id, showTime: true, status: data.not_sent === 0 ? 'received' : message.status });
    this.addMessages(message.thread_id!, [message]);
  }

  /** A message by push: somebody else's, or the user's own, from this device or another. */
  receive(message: ChatMessage) {
    this.arrivals++;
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
    const last = this.discussions[this.open.id]?.at(-1);
    if (!last?.incoming || last.status === 'read') return;
    const { id: message_id, thread_id, author_push_id } = last;
    this.node.confirm({ message_id, thread_id, author_push_id, status: 'read' });
  }
  /** A message has come further on its way. */
  updateMessageExist({ thread_id, message_id, status }: { thread_id: Id; message_id: Id; status: ChatMessageStatus }) {
    const message = this.discussions[thread_id]?.find(({ id }) => same(id, message_id));
    if (message) message.status = later(message.status, status);
  }
  private find(thread_id: Id | null) {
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
    const words = dayWords[language] ?? dayWords['en'];
    let day = language === 'cn' ? sent.format(sent.isSame(now, 'year') ? 'M月D日' : 'YYYY年M月D日') : sent.format('M/DD/YY');
    if (sent.isAfter(now.subtract(6, 'day'))) day = words[sent.day()];
    if (sent.isSame(now.subtract(1, 'day'), 'day')) day = words[7];
    return place ? day : `${day} ${clock}`;
  }
}
