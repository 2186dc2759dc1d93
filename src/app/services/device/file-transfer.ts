import { Injectable, inject } from '@angular/core';
import { Router } from '@angular/router';
import { Capacitor } from '@capacitor/core';
import { DialogService } from '../../core/dialog.service';
import { Id } from '../../core/id';
import { Api, Path, url } from '../api';
import { Attachment, getFileMimeType, mediaKind } from '../attachment';
import { FileService, extensionOf, safeExt } from './files';

const pictureOwners = {
  asset: (id: Id) => url`assets/register/${id}/picture`,
  sp: (id: Id) => url`stock/spare_parts/${id}/picture`,
  article: (id: Id) => url`stock/spare_parts/${id}/picture`,
  employee: (id: Id) => url`admin/employees/${id}/picture`,
};
export type PictureOwner = keyof typeof pictureOwners;

/** Moves files between the phone and the server. */
@Injectable({ providedIn: 'root' })
export class FileTransferService {
  private api = inject(Api);
  private dialogCtrl = inject(DialogService);
  private files = inject(FileService);
  private router = inject(Router);

  /** The picture of a record itself. */
  uploadItemPicture(owner: PictureOwner, file: Attachment, id: Id) {
    return this.send<{ data: any }>(pictureOwners[owner](id), file, {});
  }
  /** A file of the phone, with what belongs to it. */
  async send<T>(
    path: Path,
    file: Pick<Attachment, 'name' | 'ext' | 'path'>,
    fields: Record<string, unknown>,
    progress?: (part: number) => void,
  ) {
    const form = new FormData();
    form.append('file', await this.files.read(file.path!, getFileMimeType(file.ext)), file.name);
    for (const [name, value] of Object.entries(fields)) form.append(name, String(value ?? ''));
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
