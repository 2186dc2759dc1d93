import { Injectable, inject } from '@angular/core';
import { Subject, firstValueFrom, merge } from 'rxjs';
import { Id } from '../../core/id';
import { StorageService } from '../../core/storage.service';
import { UrlService } from '../../core/url.service';
import { UserService } from '../../core/user.service';
import { PushNode } from '../../services/push-node';
import { PagedList } from '../list/paged-list';
import { ChatMessage, ChatMessageStatus, ChatThread, statuses } from './chat';
import { ChatClient, MessagesReply, SentReply } from './chat-client';

/** The user right on the chat. */
const CHAT = 53;
/** Threads that the server gives; the others are found by searching. */
const THREADS = 25;

const same = (a?: Id | null, b?: Id | null) => String(a) === String(b);
/** The server may drop blanks at the ends of a text. */
const contentOf = ({ thread_id, text, customObject }: ChatMessage) => [thread_id, customObject?.id, text?.trim()].join('\n');
const later = (a: ChatMessageStatus, b: ChatMessageStatus) => (statuses.indexOf(a) > statuses.indexOf(b) ? a : b);

/**
 * The user's conversations. A message comes by up to three ways, in any order: in the reply to its sending, by push, and when
 * its thread is read. `addMessages` is the one place where it enters a thread.
 */
@Injectable({ providedIn: 'root' })
export class ChatsService {
  private client = inject(ChatClient);
  private node = inject(PushNode);
  private storage = inject(StorageService);
  private urls = inject(UrlService);
  private userService = inject(UserService);

  /** The threads, the one with the newest message first. */
  readonly list = new PagedList<ChatThread>(({ q }) => this.readThreads(q), Infinity, THREADS);
  /** The messages read so far, by thread, oldest first. */
  readonly discussions: Record<Id, ChatMessage[]> = {};
  /** The last of their pages that was read, by thread. */
  private readonly pages: Record<Id, number> = {};
  /** What is being written, by thread: it waits there when the page is left. */
  readonly drafts: Record<Id, string> = {};
  /** The thread that is open: its messages count as read. Its page sets it. */
  currentThread?: ChatThread;
  totalUnreadCount = 0;
  my_base64 = '';
  my_push_id = '';
  /** Tells of each message that comes by push. */
  readonly arrived = new Subject<ChatMessage>();
  /** Texts and shared records that the server doesn't have yet, oldest first. The phone keeps them, under their user and server. */
  outbox: ChatMessage[] = [];

  constructor() {
    const { offline, online } = this.userService;
    firstValueFrom(merge(offline, online)).then(() => this.loadOutbox());
    addEventListener('storage', ({ key }) => key?.endsWith(this.outboxKey) && this.loadOutbox()); // another tab has changed it
  }
  private async loadOutbox() {
    const stored = (await this.storage.get<ChatMessage[]>(this.outboxKey)) ?? [];
    this.outbox = stored.map((message) => ({ ...message, status: 'failed' }));
  }
  private keep(outbox: ChatMessage[]) {
    this.outbox = outbox;
    this.storage.set(this.outboxKey, outbox).catch(() => {}); // on a full phone they wait until the app ends
  }
  private get outboxKey(): string {
    return `unsent_messages_${this.userService.getUserId()}_${this.urls.purl}`;
  }

  get isAllowed(): boolean {
    return this.userService.getUserRight(CHAT) !== 0;
  }

  /** Sends a text or a shared record. What fails stays in its thread until its author sends it again, or drops it. */
  async send(message: ChatMessage) {
    const thread_id = message.thread_id!;
    const isWaiting = () => this.outbox.includes(message);
    const isNew = !isWaiting();
    message.status = 'sending';
    if (isNew) this.keep([...this.outbox, message]);
    try {
      if (!isNew) this.loadMessage(thread_id, await this.client.getMessage(thread_id)); // it may have arrived without an answer
      if (!isWaiting()) return;
      const reply = await this.client.sendText(message);
      this.drop(message);
      this.sendText_update(message, reply);
    } catch (e) {
      if (!isWaiting()) return; // it has come back by push
      message.status = 'failed';
      throw e;
    }
  }
  drop(...messages: ChatMessage[]) {
    this.keep(this.outbox.filter((one) => !messages.includes(one)));
  }
  unsentIn(thread_id: Id): ChatMessage[] {
    return this.outbox.filter((one) => same(one.thread_id, thread_id));
  }
  /** The newest message that the server has of a thread. It may not have been read yet, but the list of threads has the last one. */
  newestIn(thread_id: Id): number {
    return Math.max(this.discussions[thread_id]?.at(-1)?.id ?? 0, this.find(thread_id)?.lastMessage?.id ?? 0);
  }

  private async readThreads(q: string) {
    const { items, not_read_messages, my_base64, totalUnreadCount } = (await this.client.getDiscussion(q)).data;
    for (const message of not_read_messages) {
      if (message.author_push_id === this.my_push_id || message.status === 'received') continue; // its author knows
      this.node.confirm({ ...message, message_id: message.id, status: 'received' });
    }
    Object.assign(this, { my_base64, totalUnreadCount });
    const open = items.find(({ id }) => same(id, this.currentThread?.id));
    if (open) this.see(open);
    return { data: { items } };
  }

  /** Reads the newest page of a thread, for a user who looks at it. */
  async open(thread: ChatThread) {
    const reply = await this.client.getMessage(thread.id);
    this.loadMessage(thread.id, reply);
    this.markLastMessageRead();
    return reply.data;
  }
  /** Takes over a thread's newest page, which the user now sees. */
  loadMessage(thread_id: Id, { data }: MessagesReply) {
    const held = this.discussions[thread_id] ?? [];
    const first = data.items[0]?.id ?? 0;
    if (!held.some(({ id }) => same(id, first))) {
      this.discussions[thread_id] = held.filter(({ id }) => id! >= first); // before it some may be missing
      this.pages[thread_id] = 1;
    }
    this.addMessages(thread_id, data.items);
    const thread = this.find(thread_id);
    if (thread) this.see(thread);
  }
  /** The user sees all messages of the thread. */
  private see(thread: ChatThread) {
    this.totalUnreadCount -= thread.unReadMsgCount;
    thread.unReadMsgCount = 0;
  }
  /** Reads the page before those that were read. */
  async loadOlder({ id }: ChatThread) {
    const page = (this.pages[id] ?? 1) + 1;
    const { items, pageIndex } = (await this.client.getMoreMessage(id, page)).data;
    this.addMessages(id, items);
    this.pages[id] = Number(pageIndex) || page;
  }
  /** The push node is in reach, for the first time or again: reads what it could not tell. */
  async catchUp() {
    if (!this.isAllowed) return;
    if (this.currentThread) await this.open(this.currentThread);
    if (this.list.loading_status !== 1) await this.list.doRefresh(); // while it is being read, it needs no second reading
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
  /** The server has this message: it waits no more, also if nobody has answered to its sending. */
  private settle(message: ChatMessage) {
    const isArrived = (unsent: ChatMessage) => message.id! > unsent.after && contentOf(unsent) === contentOf(message);
    const arrived = !message.incoming && this.outbox.find(isArrived);
    if (arrived) this.drop(arrived);
  }

  /** The server has taken a message and numbered it. */
  sendText_update(message: ChatMessage, { data }: SentReply) {
    const showTime = message.type === 'text' || message.type === 'custom';
    Object.assign(message, { id: Number(data.id), showTime, status: data.not_sent === 0 ? 'received' : 'sent' });
    this.addMessages(message.thread_id!, [message]);
  }

  /** A message by push: somebody else's, or the user's own, from this device or another. */
  receive(message: ChatMessage) {
    const incoming = message.author_push_id !== this.my_push_id;
    Object.assign(message, { incoming, status: incoming ? 'received' : 'sent' });
    const { thread_id, thread_name: name, thread_type } = message;
    const thread = this.find(thread_id) ?? { id: thread_id!, name, type: thread_type!, base64: '', unReadMsgCount: 0 };
    const isNew = message.id! > (thread.lastMessage?.id ?? 0); // an older one is counted already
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
  async rename(thread_id: Id, name: string) {
    await this.client.saveGroupName(thread_id, name);
    for (const thread of [this.currentThread, this.find(thread_id)]) if (same(thread?.id, thread_id)) thread!.name = name;
  }
  find(thread_id: Id | null): ChatThread | undefined {
    return this.list.items.find(({ id }) => same(id, thread_id));
  }
}
