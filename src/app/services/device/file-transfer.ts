import { Injectable, inject } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { DialogService } from '../../core/dialog.service';
import { Id } from '../../core/id';
import { Api, Path, url } from '../api';
import { Attachment, AttachmentOwnerKind, CUSTOMISED, getFileMimeType, mediaKind } from '../attachment';
import { FileService, safeExt } from './files';

const pictureOwners = {
  asset: (id: Id) => url`assets/register/${id}/picture`,
  sp: (id: Id) => url`stock/spare_parts/${id}/picture`,
  article: (id: Id) => url`stock/spare_parts/${id}/picture`,
  employee: (id: Id) => url`admin/employees/${id}/picture`,
};
export type PictureOwner = keyof typeof pictureOwners;

interface UploadReply {
  data: { attachment_id: number; base64: string };
}

/** Moves files between the phone and the server. */
@Injectable({ providedIn: 'root' })
export class FileTransferService {
  private api = inject(Api);
  private dialogCtrl = inject(DialogService);
  private files = inject(FileService);

  /** By path: a file that its page and the offline queue both send arrives once. */
  private sent = new Map<string, Promise<UploadReply>>();

  upload(file: Attachment, page: AttachmentOwnerKind, id: Id, progress?: (part: number) => void): Promise<UploadReply> {
    const known = this.sent.get(file.path!);
    if (known) return known;
    const path = CUSTOMISED.includes(page) ? url`customized_24069/24069_attachments/` : url`files/attachments/`;
    const fields: Record<string, string> = { name: page, id: String(id) };
    if (file.sourcefrom === 'Camera') fields['watermark'] = 'true';
    if (file.thumbnail_base64) fields['thumbnail_base64'] = file.thumbnail_base64;
    const reply = this.send<UploadReply>(path, file, fields, progress);
    this.sent.set(file.path!, reply);
    reply.catch(() => this.sent.delete(file.path!));
    return reply;
  }
  /** The picture of a record itself. */
  uploadItemPicture(owner: PictureOwner, file: Attachment, id: Id) {
    return this.send<{ data: any }>(pictureOwners[owner](id), file, {});
  }
  uploadFileMessage(file: Attachment, fields: Record<string, string>, discussion: Id) {
    return this.send<{ data: { id: Id; not_sent?: unknown } }>(url`collaboration/discussions/${discussion}/messages`, file, fields);
  }
  private async send<T>(path: Path, file: Attachment, fields: Record<string, string>, progress?: (part: number) => void) {
    const form = new FormData();
    form.append('file', await this.files.read(file.path!, getFileMimeType(file.ext)), file.name);
    Object.entries(fields).forEach(([name, value]) => form.append(name, value));
    return this.api.upload<T>(path, form, progress);
  }

  readAttachment(id: Id): Promise<Blob> {
    return this.api.file(url`files/attachments/${id}`);
  }
  deleteAttachment(id: Id) {
    return this.api.delete(url`files/attachments/${id}`);
  }

  /** True when another program shows the file, false when the media viewer does. Phones have no viewer for PDF in the app. */
  shouldBeDownloaded({ ext }: Pick<Attachment, 'ext'>): boolean {
    const kind = mediaKind(ext);
    return !kind || (kind === 'pdf' && !navigator.pdfViewerEnabled);
  }
  downloadAttachment({ id, ext, name }: Attachment) {
    return this.open(url`files/attachments/${id!}`, ext, name);
  }
  downloadDocument(code: string, ext: string) {
    return this.open(url`engineering/documents/${code}/releases/0`, ext);
  }
  downloadPicture(key: Id, owner: 'asset' | 'spare_part', ext = 'jpg') {
    return this.open(owner === 'asset' ? pictureOwners.asset(key) : pictureOwners.sp(key), ext);
  }
  /** Reads a file and shows it by whatever program the phone has for it. */
  open(path: Path, ext: string, name?: string): Promise<boolean> {
    return this.dialogCtrl.run(async () => this.show(await this.api.file(path), ext, name));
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
    if (opened) opened.opener = null; // a link in it must not steer the app
    else Object.assign(document.createElement('a'), { href: address, download: name }).click();
    setTimeout(() => URL.revokeObjectURL(address), 60_000);
  }
}
