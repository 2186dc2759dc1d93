import { Injectable, inject } from '@angular/core';
import { UserService } from '../core/user.service';
import { Attachment, AttachmentOwnerKind } from './attachment';
import { FileService } from './device/files';
import { StoredList } from './stored-list';

type Id = number | string;

/** A captured file that has not reached the server yet. */
export interface QueuedAttachment {
  /** The kind of record it belongs to, and its id. */
  page: AttachmentOwnerKind;
  target_id: Id;
  path: string;
  ext: string;
  name: string;
  origin?: Attachment['sourcefrom'];
  thumbnail_base64?: string;
  /** Whose work it is: nobody else sends it. */
  user: Id;
}

/** Files whose upload failed. They wait here whatever becomes of the page, and go with the next run of the offline queue. */
@Injectable({ providedIn: 'root' })
export class FileQueue {
  private userService = inject(UserService);
  readonly list = new StoredList<QueuedAttachment>(inject(FileService), 'sync_attachment');

  get own(): QueuedAttachment[] {
    return this.list.items.filter((entry) => String(entry.user) === String(this.userService.getUserId()));
  }
  add(file: Attachment, page: AttachmentOwnerKind, target_id: Id): Promise<void> {
    return this.list.add(this.entry(file, page, target_id));
  }
  entry({ path, ext, name, sourcefrom, thumbnail_base64 }: Attachment, page: AttachmentOwnerKind, target_id: Id): QueuedAttachment {
    return { page, target_id, path: path!, ext, name, origin: sourcefrom, thumbnail_base64, user: this.userService.getUserId() };
  }
  /** What waits for one record. */
  async waiting(page: AttachmentOwnerKind, target_id: Id): Promise<QueuedAttachment[]> {
    await this.list.ready;
    return this.own.filter((entry) => entry.page === page && String(entry.target_id) === String(target_id));
  }
  remove(path: string | undefined): Promise<void> {
    return this.list.change((items) => (items.some((e) => e.path === path) ? items.filter((e) => e.path !== path) : items));
  }
}
