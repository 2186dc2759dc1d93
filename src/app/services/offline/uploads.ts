import { Injectable, inject } from '@angular/core';
import { DialogService } from '../../core/dialog.service';
import { HttpErrorInfo, isRefused } from '../../core/failure';
import { Id } from '../../core/id';
import { Path, customUrl, url } from '../api';
import { Attachment, AttachmentOwnerKind, CUSTOMISED } from '../attachment';
import { FileTransferService } from '../device/file-transfer';
import { FileService } from '../device/files';
import { Arrivals } from './arrivals';
import { Entry, FileMessage, isTimestamp } from './changes';
import { OfflineQueue } from './offline-queue';
import { Turns } from './turns';

export interface UploadOptions {
  /** Where the record's files are read: it tells whether one has arrived. Work orders are known. */
  listed?: Path;
  /** The work order, for a file of one of its tasks: it lists them. */
  wo_id?: Id;
  /** What a discussion gets with the file. */
  message?: FileMessage;
  /** It leaves when this is over. */
  after?: Promise<unknown>;
  /** Is told what part has left, from 0 to 1. */
  progress?: (part: number) => void;
}
type Uploaded = Pick<Attachment, 'id' | 'base64'> & { /** Of a message: 0 once it has reached the others. */ not_sent?: unknown };

/** Uploads captured files to their records. Each waits in the queue until the server has it. */
@Injectable({ providedIn: 'root' })
export class Uploads {
  private arrivals = inject(Arrivals);
  private dialogCtrl = inject(DialogService);
  private files = inject(FileService);
  private queue = inject(OfflineQueue);
  private transfer = inject(FileTransferService);
  /** One file at a time, in all tabs of the browser. */
  private turns = new Turns('offline_files');
  /** The paths of files that were captured since the app has started, and never sent: all others may have arrived without an answer. */
  private unsent = new Set<string>();
  /** By the files' paths. Those that have arrived stay, so that a page that still shows one as waiting learns its number. */
  private outcomes = new Map<string, Promise<Uploaded>>();

  entryOf(file: Attachment, page: AttachmentOwnerKind, target_id: Id, { listed, wo_id, message }: UploadOptions = {}): Entry<'file'> {
    const { name, ext, thumbnail_base64, sourcefrom: origin } = file;
    const path = file.path!;
    this.unsent.add(path);
    const record = { page, target_id, listed, wo_id: page === 'wo' ? target_id : wo_id, message };
    return this.queue.entryOf({ kind: 'file', ...record, path, name, ext, thumbnail_base64, origin });
  }
  /** What becomes of a file that is on its way, or has arrived. */
  outcomeOf(path: string): Promise<Uploaded> | undefined {
    return this.outcomes.get(path);
  }
  /** Uploads a file that a page shows. */
  upload(file: Attachment, page: AttachmentOwnerKind, id: Id, options?: UploadOptions): Promise<Uploaded> {
    return this.uploadEntry(this.queue.fileAt(file.path!) ?? this.entryOf(file, page, id, options), options);
  }
  /** Whoever uploads the same file gets the same outcome. */
  uploadEntry(entry: Entry<'file'>, options: UploadOptions = {}): Promise<Uploaded> {
    const { path } = entry;
    const outcome = this.outcomes.get(path) ?? this.uploadInTurn(entry, options);
    this.outcomes.set(path, outcome);
    outcome.catch(() => this.outcomes.delete(path));
    return outcome;
  }
  private async uploadInTurn(entry: Entry<'file'>, { after, progress }: UploadOptions): Promise<Uploaded> {
    const { dialogCtrl, files, queue } = this;
    queue.leaving.add(entry.key);
    try {
      if (!queue.fileAt(entry.path)) await queue.add([entry]);
      await after;
      return await this.turns.take(async () => {
        const uploaded = await this.sendUnlessArrived(queue.fileAt(entry.path) ?? entry, progress); // its work order may have got its number
        await queue.remove([entry]);
        await files.remove(entry.path);
        return uploaded;
      });
    } catch (e) {
      if (isRefused(e)) await queue.refuse(entry, dialogCtrl.reason(e)).catch(() => {}); // on a full phone
      throw e;
    } finally {
      queue.leaving.delete(entry.key);
    }
  }
  private async sendUnlessArrived(entry: Entry<'file'>, progress?: UploadOptions['progress']): Promise<Uploaded> {
    const { message, origin, page, path, target_id, thumbnail_base64 } = entry;
    if (isTimestamp(target_id)) throw new HttpErrorInfo('TimeoutError'); // it waits for the number, as if no answer had come
    const arrived = !this.unsent.delete(path) && (await this.arrivals.file(entry));
    if (arrived) return arrived;
    if (message) {
      const { after, ...fields } = message;
      const discussion = url`collaboration/discussions/${target_id}/messages`;
      return (await this.transfer.send<{ data: Uploaded }>(discussion, entry, fields, progress)).data;
    }
    const fields: Record<string, unknown> = { name: page, id: target_id };
    if (origin === 'Camera') fields['watermark'] = true;
    if (thumbnail_base64) fields['thumbnail_base64'] = thumbnail_base64;
    const address = CUSTOMISED.includes(page) ? customUrl`attachments/` : url`files/attachments/`;
    const { data } = await this.transfer.send<{ data: { attachment_id: number; base64: string } }>(address, entry, fields, progress);
    return { id: data.attachment_id, base64: data.base64 };
  }
}
