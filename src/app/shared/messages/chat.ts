import { Id } from '../../core/id';

/** A record that a message shares. */
export interface ChatCustomObject {
  type: 'wo' | 'asset' | 'sp';
  id: Id;
  content: string;
}

/** "failed" and "sending" are known on this phone only: the server doesn't have the message yet. */
export const statuses = ['failed', 'sending', 'sent', 'received', 'read'] as const;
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
  showTime = false;
  /** The newest message of the thread when the user wrote this one. A later one that says the same is this one. */
  after = 0;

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
}

/** Somebody to chat with. */
export interface ChatContact {
  id: Id;
  code: string;
  name: string;
  base64?: string;
}
export interface ChatGroupMember {
  /** Names the membership, not the person. */
  discussion_group_id: Id;
  employee_code: string;
  employee_name: string;
  employee_phone: string | null;
  base64: string;
  isOwner: boolean;
}
