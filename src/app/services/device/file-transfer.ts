import { Injectable, inject } from '@angular/core';
import { Router } from '@angular/router';
import { Capacitor } from '@capacitor/core';
import { DialogService } from '../../core/dialog.service';
import { HttpErrorInfo, isRefused } from '../../core/failure';
import { Id } from '../../core/id';
import { Api, Path, url } from '../api';
import { Attachment, AttachmentOwnerKind, CUSTOMISED, getFileMimeType, mediaKind } from '../attachment';
import { Arrivals } from '../offline/arrivals';
import { FileMessage, QueuedAttachment, isTimestamp } from '../offline/entries';
import { OfflineQueue } from '../offline/offline-queue';
import { Turns } from '../offline/turns';
import { FileService, extensionOf, safeExt } from './files';

const pictureOwners = {
  asset: (id: Id) => url`assets/register/${id}/picture`,
  sp: (id: Id) => url`stock/spare_parts/${id}/picture`,
  article: (id: Id) => url`stock/spare_parts/${id}/picture`,
  employee: (id: Id) => url`admin/employees/${id}/picture`,
};
export type PictureOwner = keyof typeof pictureOwners;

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

/** Moves files between the phone and the server. */
@Injectable({ providedIn: 'root' })
export class FileTransferService {
  private api = inject(Api);
  private arrivals = inject(Arrivals);
  private dialogCtrl = inject(DialogService);
  private files = inject(FileService);
  private queue = inject(OfflineQueue);
  private router = inject(Router);
  /** One file at a time, in all tabs of the browser. */
  private turns = new Turns('offline_files');
  /** By their paths. Those that have arrived stay, so that a page that still shows one as waiting learns its number. */
  private leaving = new Map<string, Promise<Uploaded>>();

  /** Brings a file to its record; it waits on the phone until the server has it. */
  upload(file: Attachment, page: AttachmentOwnerKind, id: Id, options: UploadOptions = {}): Promise<Uploaded> {
    const waiting = this.queue.fileAt(file.path!);
    return this.bring(waiting ?? this.entryOf(file, page, id, options), options, !waiting);
  }
  entryOf(file: Attachment, page: AttachmentOwnerKind, target_id: Id, { listed, wo_id, message }: UploadOptions = {}) {
    const { path, name, ext, sourcefrom: origin, thumbnail_base64 } = file;
    const record = { page, target_id, listed, wo_id, message };
    return this.queue.make('sync_attachment', { ...record, path: path!, name, ext, origin, thumbnail_base64 });
  }
  /** What becomes of a file that is on its way, or has arrived. */
  outcomeOf(path: string): Promise<Uploaded> | undefined {
    return this.leaving.get(path);
  }
  /** Whoever sends the same file gets the same outcome. One that isn't new has waited, and may have arrived without an answer. */
  bring(entry: QueuedAttachment, options: UploadOptions = {}, isNew = false): Promise<Uploaded> {
    const { path } = entry;
    const outcome = this.leaving.get(path) ?? this.deliver(entry, options, isNew);
    this.leaving.set(path, outcome);
    outcome.catch(() => this.leaving.delete(path));
    return outcome;
  }
  private async deliver(entry: QueuedAttachment, { after, progress }: UploadOptions, isNew: boolean): Promise<Uploaded> {
    const { files, queue } = this;
    queue.fresh.add(entry.key);
    try {
      if (isNew) await queue.add([entry]);
      await after;
      return await this.turns.take(async () => {
        const now = queue.fileAt(entry.path) ?? entry; // its work order may have got its number
        if (isTimestamp(now.target_id)) throw new HttpErrorInfo('TimeoutError'); // it waits, as if no answer had come
        const uploaded = (!isNew && (await this.arrivals.file(now))) || (await this.sendEntry(now, progress));
        await queue.remove([entry]);
        await files.remove(entry.path);
        return uploaded;
      });
    } catch (e) {
      if (isRefused(e)) await queue.refuse(entry, this.dialogCtrl.reason(e)).catch(() => {}); // on a full phone
      throw e;
    } finally {
      queue.fresh.delete(entry.key);
    }
  }
  private async sendEntry(entry: QueuedAttachment, progress?: (part: number) => void): Promise<Uploaded> {
    const { page, target_id, origin, thumbnail_base64, message, ...file } = entry;
    if (message) return this.sendMessage(entry, message);
    const path = CUSTOMISED.includes(page) ? url`customized_24069/24069_attachments/` : url`files/attachments/`;
    const fields: Record<string, string> = { name: page, id: String(target_id) };
    if (origin === 'Camera') fields['watermark'] = 'true';
    if (thumbnail_base64) fields['thumbnail_base64'] = thumbnail_base64;
    const { data } = await this.send<{ data: { attachment_id: number; base64: string } }>(path, file, fields, progress);
    return { id: data.attachment_id, base64: data.base64 };
  }
  private async sendMessage(entry: QueuedAttachment, { after, ...message }: FileMessage): Promise<Uploaded> {
    const fields = Object.fromEntries(Object.entries(message).map(([name, value]) => [name, String(value ?? '')]));
    return (await this.send<{ data: Uploaded }>(url`collaboration/discussions/${entry.target_id}/messages`, entry, fields)).data;
  }
  /** The picture of a record itself. */
  uploadItemPicture(owner: PictureOwner, file: Attachment, id: Id) {
    return this.send<{ data: any }>(pictureOwners[owner](id), file, {});
  }
  private async send<T>(
    path: Path,
    file: Pick<Attachment, 'name' | 'ext' | 'path'>,
    fields: Record<string, string>,
    progress?: (part: number) => void,
  ) {
    const form = new FormData();
    form.append('file', await this.files.read(file.path!, getFileMimeType(file.ext)), file.name);
    Object.entries(fields).forEach(([name, value]) => form.append(name, value));
    return this.api.upload<T>(path, form, progress);
  }

  readAttachment(id: Id, givenUp?: AbortController): Promise<Blob> {
    return this.api.file(url`files/attachments/${id}`, givenUp);
  }
  deleteAttachment(id: Id) {
    return this.api.delete(url`files/attachments/${id}`);
  }

  /** True when another program shows the file, false when the media viewer does. In there a link in a PDF would replace the app. */
  shouldBeDownloaded({ ext }: Pick<Attachment, 'ext'>): boolean {
    return [undefined, 'pdf'].includes(mediaKind(ext));
  }
  downloadAttachment({ id, ext, name }: Attachment) {
    return this.open(url`files/attachments/${id!}`, ext ?? extensionOf(name), name);
  }
  downloadDocument(code: string, ext: string) {
    return this.open(url`engineering/documents/${code}/releases/0`, ext);
  }
  downloadPicture(key: Id, owner: 'asset' | 'spare_part', ext = 'jpg') {
    return this.open(owner === 'asset' ? pictureOwners.asset(key) : pictureOwners.sp(key), ext);
  }
  /** Reads a file and shows it by whatever program the phone has for it. */
  async open(path: Path, ext: string, name?: string): Promise<void> {
    const content = await this.fetch(path);
    if (content) await this.show(content, ext, name);
  }
  /** Reads a file for a user who waits for it: nothing when that fails, or when he has left the page before. */
  async fetch(path: Path): Promise<Blob | undefined> {
    const { url } = this.router;
    let content: Blob | undefined;
    await this.dialogCtrl.run(async () => (content = await this.api.file(path)));
    return this.router.url === url ? content : undefined;
  }

  private async show(content: Blob, ext: string, name = `file.${safeExt(ext)}`) {
    const contentType = getFileMimeType(ext);
    if (Capacitor.isNativePlatform()) {
      const [{ FileOpener }, { Filesystem, Directory }] = await Promise.all([
        import('@capacitor-community/file-opener'),
        import('@capacitor/filesystem'),
      ]);
      const directory = Directory.Cache; // other programs may read here, and the phone clears it
      const { uri } = await Filesystem.getUri({ path: await this.files.keep(content, ext, directory), directory });
      return FileOpener.open({ filePath: uri, contentType });
    }
    // Only what can't run in the app's own origin opens in a window; the rest is saved, as is what the browser won't open.
    const address = URL.createObjectURL(new Blob([content], { type: contentType }));
    const opened = mediaKind(ext) && window.open(address);
    if (opened)
      opened.opener = null; // a link in it must not steer the app
    else Object.assign(document.createElement('a'), { href: address, download: name }).click();
    setTimeout(() => URL.revokeObjectURL(address), 60_000);
  }
}
