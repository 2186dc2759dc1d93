import { Injectable, inject } from '@angular/core';
import { Id } from '../../core/id';
import { UserService } from '../../core/user.service';
import { Attachment, AttachmentOwnerKind } from '../attachment';
import { FileService } from '../device/files';
import { TaskResultCode, WorkOrder, WorkOrderEmployee, WorkOrderStatus } from '../records/work-order';

interface Owned {
  /** Whose work it is: nobody else sees, counts or sends it. */
  user: Id;
}
/** What the user calls a task; it is not sent. */
interface OfTask extends Owned {
  name: string;
}
export interface QueuedStatusChange extends Owned {
  w: number;
  s: WorkOrderStatus;
  t: string;
}
export interface QueuedTaskResult extends OfTask {
  /** The task, its remark and result. */
  i: Id;
  r: string;
  c: TaskResultCode;
  t: string;
}
export interface QueuedReading extends OfTask {
  /** The task, the value, and the parameter's code. */
  i: Id;
  v: unknown;
  p: string;
  t: string;
  synced: false;
}
export interface QueuedFeedback extends Owned {
  w: number;
  f: string;
  t: string;
}
/** A captured file that has not reached the server yet. */
export interface QueuedAttachment extends Owned {
  page: AttachmentOwnerKind;
  target_id: Id;
  path: string;
  ext: string;
  name: string;
  origin?: Attachment['sourcefrom'];
  thumbnail_base64?: string;
}
export type QueuedPatch = Owned & {
  id: Id;
  /** What the screen shows with the new value (labels); it is not sent. */
  shown?: Record<string, unknown>;
} & (
    | { type: 'fa'; item: { field: string; value: unknown; option: string } }
    | { type: 'emp'; item: WorkOrderEmployee }
    | { type: 'freefield'; item: { field: string; value: unknown } }
  );
export interface QueuedAcceptance extends Owned {
  data_URI: string;
  type: 2;
  asset_id: Id | null;
  wo_id: Id;
}
export interface WorkOrderFeedback {
  wo_id: number;
  feedback: string;
  feedback_saved_by: string;
  feedback_saved_time: string;
}
export interface WorkOrderSignature {
  base64: string;
  found: boolean;
  time: string;
  uploader: string;
}
/** A work order made without the server; `timestamp` names it until it has an id. */
export interface QueuedWorkOrder extends WorkOrder, Owned {
  timestamp: number;
  attachments?: Attachment[];
  acceptance?: WorkOrderSignature;
  authorisationImage?: string;
}

/** In the order in which a run sends them. */
const empty = {
  sync_new_wo: [] as readonly QueuedWorkOrder[],
  sync_acceptance: [] as readonly QueuedAcceptance[],
  sync_attachment: [] as readonly QueuedAttachment[],
  sync_fa: [] as readonly QueuedPatch[],
  sync_status: [] as readonly QueuedStatusChange[],
  sync_task: [] as readonly QueuedTaskResult[],
  sync_feedback: [] as readonly QueuedFeedback[],
  sync_reading: [] as readonly QueuedReading[],
};
export type Queues = typeof empty;
export type QueueName = keyof Queues;
export type Entry<Name extends QueueName = QueueName> = Queues[Name][number];
export const queueNames = Object.keys(empty) as QueueName[];

const RECORD = 'offline_queue';

/**
 * What waits for the server, on the phone. All queues are one record, so that a change of several is stored as a whole or
 * not at all. Entries are never edited: they are replaced by new objects and removed by identity, so that whoever sent one
 * can tell whether it still is the one he sent.
 */
@Injectable({ providedIn: 'root' })
export class OfflineQueue {
  private files = inject(FileService);
  private userService = inject(UserService);
  private queues: Queues = empty;
  private writing: Promise<void>;
  readonly ready: Promise<void>;
  /** Paths of files on their way to the server. They are stored as waiting, but wait only if the app ends before they arrive. */
  readonly leaving = new Set<string>();

  constructor() {
    this.ready = this.files.readRecord<Queues>(RECORD).then((stored) => {
      this.queues = { ...empty, ...stored };
    });
    this.writing = this.ready;
  }

  /** The user's own entries, oldest first. */
  own<Name extends QueueName>(name: Name): Entry<Name>[] {
    return this.stored(name).filter((entry) => !('path' in entry && this.leaving.has(entry.path)));
  }
  private stored<Name extends QueueName>(name: Name): Entry<Name>[] {
    const user = String(this.userService.getUserId());
    return (this.queues[name] as readonly Entry<Name>[]).filter((entry) => String(entry.user) === user);
  }
  get count(): number {
    return queueNames.reduce((sum, name) => sum + this.own(name).length, 0);
  }

  /**
   * It fails, and everything stays as it was, when the phone can't store the change. What is `done` on the server is gone
   * from the queue even then: it must not be done again.
   */
  change(edit: (queues: Queues) => Partial<Queues>, { done = false } = {}): Promise<void> {
    const change = this.writing.then(async () => {
      const before = this.queues;
      const after = { ...before, ...edit(before) };
      if (done) this.queues = after;
      await this.files.writeRecord(RECORD, after);
      this.queues = after;
    });
    this.writing = change.catch(() => {});
    return change;
  }
  add<Name extends QueueName>(name: Name, ...entries: Omit<Entry<Name>, 'user'>[]): Promise<void> {
    const user = this.userService.getUserId();
    return this.change((queues) => ({ [name]: [...queues[name], ...entries.map((entry) => ({ ...entry, user }))] }));
  }
  remove<Name extends QueueName>(name: Name, entries: readonly Entry<Name>[]): Promise<void> {
    const gone = new Set<unknown>(entries);
    return this.change((queues) => ({ [name]: (queues[name] as readonly Entry<Name>[]).filter((entry) => !gone.has(entry)) }));
  }

  /** Files that wait for one record, or are on their way to it. */
  async filesOf(page: AttachmentOwnerKind, target: Id): Promise<QueuedAttachment[]> {
    await this.ready;
    return this.stored('sync_attachment').filter((file) => file.page === page && String(file.target_id) === String(target));
  }
  /** Keeps files for a record, each once. */
  async keepFiles(files: Attachment[], page: AttachmentOwnerKind, target: Id): Promise<void> {
    await this.ready;
    const held = new Set(this.queues.sync_attachment.map(({ path }) => path));
    const added = files.filter(({ path }) => !held.has(path!));
    if (added.length) await this.add('sync_attachment', ...added.map((file) => queuedFile(file, page, target)));
  }
  /** The phone's copy of a file is no longer needed. */
  async forgetFile(path: string): Promise<void> {
    this.leaving.delete(path);
    const others = (queues: Queues) => queues.sync_attachment.filter((file) => file.path !== path);
    try {
      if (others(this.queues).length < this.queues.sync_attachment.length) {
        await this.change((queues) => ({ sync_attachment: others(queues) }), { done: true });
      }
    } finally {
      await this.files.remove(path);
    }
  }
}

export const queuedFile = (file: Attachment, page: AttachmentOwnerKind, target_id: Id): Omit<QueuedAttachment, 'user'> => ({
  page,
  target_id,
  path: file.path!,
  ext: file.ext,
  name: file.name,
  origin: file.sourcefrom,
  thumbnail_base64: file.thumbnail_base64,
});
