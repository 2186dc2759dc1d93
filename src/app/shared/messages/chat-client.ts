/*
 * Turns each chat operation into one request through `Api` and hands its promise back, so a
 * failure reaches the caller. It holds no messages or threads itself: ChatsService keeps those and
 * decides when to read or send. Ids go into the path through the `url` tag, other values into the
 * query or the body.
 */
import { Injectable, inject } from '@angular/core';
import { Id } from '../../core/id';
import { Api, url } from '../../services/api';
import { ChatContact, ChatGroupMember, ChatMessage, ChatThread } from './chat';

interface ThreadsReply {
  data: { items: ChatThread[]; not_read_messages: ChatMessage[]; my_base64: string; totalUnreadCount: number };
}
/**
 * ChatsService remembers `pageIndex` as the last page read; if it is missing or 0, the number it
 * asked for counts instead.
 */
export interface MessagesReply {
  data: { items: ChatMessage[]; pageIndex?: Id; persons: { employee_code: string; employee_phone: string | null }[] };
}
/**
 * ChatsService takes a `not_sent` of 0 as received and anything else, also a missing one, as sent.
 */
export interface SentReply {
  data: { id: Id | null; not_sent?: unknown };
}
interface MembersReply {
  data: { items: ChatGroupMember[]; am_owner: boolean; discussion_group_name: string };
}

/** The server's calls about discussions. */
@Injectable({ providedIn: 'root' })
export class ChatClient {
  private api = inject(Api);

  getDiscussion(q: string): Promise<ThreadsReply> {
    return this.api.get(url`collaboration/discussions`, { p: 1, q }, { lists: ['items', 'not_read_messages'] });
  }
  getMessage(thread_id: Id): Promise<MessagesReply> {
    return this.api.get(url`collaboration/discussions/${thread_id}`, {}, { lists: ['items', 'persons'] });
  }
  /**
   * Pages count back from the newest: `getMessage` brings page 1, so ChatsService asks here from
   * page 2 on.
   */
  getMoreMessage(thread_id: Id, p: number): Promise<MessagesReply> {
    return this.api.get(url`collaboration/discussions/${thread_id}`, { p }, { lists: ['items'] });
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
  saveGroupName(thread_id: Id, value: string) {
    return this.api.patch(url`collaboration/discussions/${thread_id}`, { field: 'discussion_group_name', value });
  }
  deleteDiscussion(thread_id: Id) {
    return this.api.delete(url`collaboration/discussions/${thread_id}`);
  }
  /** A text or a shared record; files go by `FileTransferService`. */
  sendText({ thread_id, thread_type, thread_name, text, type, customObject }: ChatMessage): Promise<SentReply> {
    // A null `customObject` turns into undefined, which JSON leaves out.
    const message = { message_text: text, message_type: type, message_object: customObject ?? undefined };
    // `thread_id` is null in a fresh ChatMessage and must be set before this call.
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
}
