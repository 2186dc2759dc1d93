import { Injectable, NgZone, inject } from '@angular/core';
import { App, RestoredListenerEvent } from '@capacitor/app';
import type { CameraDirection, CameraResultType, CameraSource } from '@capacitor/camera';
import { Capacitor } from '@capacitor/core';
import { DialogService } from '../core/dialog.service';
import { HttpErrorInfo } from '../core/failure';
import { Id } from '../core/id';
import { StorageService } from '../core/storage.service';
import { TranslationService } from '../core/translation.service';
import { Path } from './api';
import { Attachment, AttachmentOwnerKind, getFileMimeType } from './attachment';
import { Owned } from './offline/changes';
import { OfflineQueue } from './offline/offline-queue';
import { UploadOptions, Uploads } from './offline/uploads';
import { timeForName } from './util.service';
import { drawn } from './device/canvas';
import { FileTransferService, PictureOwner } from './device/file-transfer';
import { FileService, extensionOf } from './device/files';
import { PermissionNotices } from './device/permission-notices';
import type { RecordedVideo } from './device/video-view.component';

const labels: Record<string, string> = {
  wo_task: 'TASK',
  wo: 'WORK_ORDER',
  request: 'REQUEST',
  tests: 'MENU.TESTS',
  projects: 'PROJECTS',
  certificates: 'CERTIFICATES',
  spare_parts: 'SPARE_PARTS',
};
const ALBUM_LIMIT = 9;
/** The longer side of a photo. */
const LONGEST = 1000;

type RecordOptions = Pick<UploadOptions, 'listed' | 'wo_id' | 'message'>;
/** The record for which the camera was last opened: one that gets a file, or a picture of its own. */
type PhotoPurpose = { id: Id } & (({ page: AttachmentOwnerKind; about: string } & RecordOptions) | { owner: PictureOwner });
const PURPOSE = 'orb_photo_for';

/** Captures pictures, videos and sound, and uploads them to the record they belong to. Backing out gives nothing. */
@Injectable({ providedIn: 'root' })
export class NativeAttachmentsService {
  private dialogCtrl = inject(DialogService);
  private files = inject(FileService);
  private notices = inject(PermissionNotices);
  private queue = inject(OfflineQueue);
  private storage = inject(StorageService);
  private translate = inject(TranslationService);
  private uploads = inject(Uploads);
  fileTransferService = inject(FileTransferService);

  constructor() {
    const zone = inject(NgZone);
    App.addListener('appRestoredResult', (result) => zone.run(() => this.restorePhoto(result)));
  }

  // The names of what is captured tell when, and what it is about: what the page says, or else a picture's kind of record.

  /** `id`: the record, if there is one already. */
  async getPicture(page: AttachmentOwnerKind = '', title = '', id?: Id | null, options?: RecordOptions): Promise<Attachment | undefined> {
    const about = title || this.translate.instant(labels[page] ?? 'ATTACHMENT');
    const photo = await this.takePhoto(id ? { page, about, id, ...options } : undefined);
    return photo && this.captured(photo, about, 'Camera');
  }
  private async takePhoto(purpose?: PhotoPurpose, front = false): Promise<Blob | undefined> {
    await this.notices.show('camera');
    await this.storage.set(PURPOSE, purpose && { ...purpose, ...this.queue.owner });
    const { Camera } = await import('@capacitor/camera');
    const options = { quality: 70, correctOrientation: true };
    // On Android only the older call hands over a photo after the app was ended.
    const taken =
      Capacitor.getPlatform() === 'android'
        ? Camera.getPhoto({
            ...options,
            width: LONGEST,
            height: LONGEST,
            source: 'CAMERA' as CameraSource,
            resultType: 'uri' as CameraResultType,
          })
        : Camera.takePhoto({
            ...options,
            targetWidth: LONGEST,
            targetHeight: LONGEST,
            cameraDirection: (front ? 'FRONT' : 'REAR') as CameraDirection,
            webUseInput: true,
          });
    const photo = await taken.catch(backedOut);
    return photo?.webPath ? scaled(await contentOf(photo.webPath)) : undefined;
  }
  /** Android ends apps while their camera is open. The photo comes with the next start, and goes to the record that was noted. */
  private async restorePhoto({ pluginId, data }: RestoredListenerEvent) {
    const purpose = await this.storage.get<PhotoPurpose & Owned>(PURPOSE);
    if (pluginId !== 'Camera' || !data?.webPath || !purpose) return;
    const { id, user, server } = purpose;
    const photo = await contentOf(data.webPath);
    if ('owner' in purpose) {
      if (this.queue.isOwn(purpose)) await this.uploadPictureItem(purpose.owner, await this.keep(photo, `${id}.jpg`, 'Camera'), id);
      return;
    }
    const { page, about } = purpose;
    const file = await this.captured(photo, about, 'Camera');
    const entry = { ...this.uploads.entryOf(file, page, id, purpose), user, server };
    await this.queue.add([entry]); // whoever has signed in by now
    if (this.queue.isOwn(entry)) await this.uploadAttachment(file, page, id).catch((e) => this.tellWaiting(e));
  }
  /** At most nine pictures out of the album. */
  async getPictureFromLibrary(): Promise<Attachment[]> {
    await this.notices.show('folder');
    const chosen = (await choosePictures()).slice(0, ALBUM_LIMIT);
    return chosen.length ? this.cover(Promise.all(chosen.map((file) => this.keep(file, file.name, 'Library')))) : [];
  }
  async recordVideo(about = ''): Promise<Attachment | undefined> {
    await this.notices.show('camera');
    const { VideoViewComponent } = await import('./device/video-view.component');
    const recorded = await this.dialogCtrl.open<RecordedVideo>(VideoViewComponent, {}, 'orb-viewerModal');
    if (!recorded) return undefined;
    return { ...(await this.cover(this.captured(recorded.clip, about, 'compressVideo'))), thumbnail_base64: recorded.thumbnail };
  }
  /** Phones store large files slowly. Meanwhile nobody saves the record without them, or chooses them once more. */
  private async cover<T>(storing: Promise<T>): Promise<T> {
    const loading = this.dialogCtrl.showLoading();
    try {
      return await storing;
    } finally {
      await (await loading).dismiss();
    }
  }
  /** A recording of the microphone. */
  saveVoice(recorded: Blob, about = ''): Promise<Attachment> {
    return this.captured(recorded, about, 'Voice');
  }
  private captured(content: Blob, about: string, sourcefrom: Attachment['sourcefrom']): Promise<Attachment> {
    const name = [timeForName(), about].filter(Boolean).join(' ');
    return this.keep(content, `${name}.${extensionFor(content)}`, sourcefrom);
  }
  private async keep(content: Blob, name: string, sourcefrom: Attachment['sourcefrom']): Promise<Attachment> {
    const ext = extensionOf(name, content.type);
    const path = await this.files.keep(content, ext);
    return { id: null, name, ext, path, src: URL.createObjectURL(content), sourcefrom };
  }

  /** Sends a file to its record. What fails waits on the phone, and the failure tells why. */
  async uploadAttachment(file: Attachment, page: AttachmentOwnerKind, id: Id, options?: UploadOptions): Promise<Attachment> {
    const first = !this.isLeaving(file); // who else shows it hears of it too
    const sent = await this.uploads.upload(file, page, id, options);
    Object.assign(file, { id: sent.id, base64: file.thumbnail_base64 || sent.base64 });
    if (first) this.dialogCtrl.presentToast(`${file.name} ${this.translate.instant('DIALOG.SUCCESSFULLY_UPLOADED')}`);
    return file;
  }
  /** The files of new records that are still on their way. */
  leaving: Promise<unknown> = Promise.resolve();
  /** Sends the files of a new record one after the other; it goes on after the page is left. */
  async uploadAllAttachments(files: Attachment[], page: AttachmentOwnerKind, id: Id, listed: Path): Promise<void> {
    let after: Promise<unknown> = Promise.resolve();
    for (const file of files) after = this.uploadAttachment(file, page, id, { after, listed }).catch((e) => this.tellWaiting(e));
    await (this.leaving = after);
  }
  /** Why a file waits; without a network that alone says enough. */
  async tellWaiting(failure: unknown) {
    if (!(failure instanceof HttpErrorInfo) || !failure.noAnswer) return this.dialogCtrl.handle_error(failure);
    if (!failure.catched) await this.dialogCtrl.presentToast('PATROL.NOT_SYNCED');
    failure.catched = true;
  }
  /** Takes the phone's copy away: the server has the file, or nobody wants it. */
  async discard(file: Attachment): Promise<void> {
    const { path } = file;
    const sent = await this.uploads.outcomeOf(path!); // by a run, while its page still shows it as waiting
    if (sent) {
      file.id = sent.id; // the page may have read it since
      return void (await this.fileTransferService.deleteAttachment(sent.id!));
    }
    const waiting = this.queue.fileAt(path!);
    if (waiting) await this.queue.remove([waiting]);
    await this.files.remove(path!);
  }
  /** Files of a record that have not reached the server yet. */
  async getWaiting(page: AttachmentOwnerKind, id: Id): Promise<Attachment[]> {
    const entries = await this.queue.filesOf(page, id);
    return Promise.all(
      entries.map(({ name, ext, path, origin: sourcefrom, thumbnail_base64 }) =>
        this.seen({ id: null, name, ext, path, sourcefrom, thumbnail_base64 }),
      ),
    );
  }
  isLeaving({ path }: Attachment): boolean {
    return !!this.uploads.outcomeOf(path!);
  }
  /** A file that lies on the phone, so that the screen can show it after a restart too. */
  async seen(file: Attachment): Promise<Attachment> {
    const src = await this.files.read(file.path!, getFileMimeType(file.ext)).then(URL.createObjectURL, () => undefined);
    return { ...file, src };
  }

  /** Asks for a new picture of an asset, a spare part or an article: what the server made of it, or nothing. */
  async changePicture(owner: PictureOwner, id: Id): Promise<any> {
    const source = await this.dialogCtrl.openActionSheet();
    if (source === 'camera') return this.takePictureItem(owner, id);
    return source === 'album' ? this.openAlbumItem(owner, id) : undefined;
  }
  async takePictureItem(owner: PictureOwner, id: Id, front = false): Promise<any> {
    const photo = await this.takePhoto({ owner, id }, front);
    return photo && this.uploadPictureItem(owner, await this.keep(photo, `${id}.${extensionFor(photo)}`, 'Camera'), id);
  }
  async openAlbumItem(owner: PictureOwner, id: Id): Promise<any> {
    const [picture] = await this.getPictureFromLibrary();
    return picture && this.uploadPictureItem(owner, picture, id);
  }
  private async uploadPictureItem(owner: PictureOwner, picture: Attachment, id: Id) {
    let data: any;
    const send = async () => ({ data } = await this.fileTransferService.uploadItemPicture(owner, picture, id));
    await this.dialogCtrl.run(send, { toast: 'DIALOG.SUCCESSFULLY_UPLOADED' });
    await this.discard(picture);
    return data;
  }
}

const extensionFor = ({ type }: Blob) => extensionOf('', type || 'image/jpeg');

const contentOf = async (address: string): Promise<Blob> => (await fetch(address)).blob();

/** The camera reports the user's way back as a failure. */
function backedOut(failure: Error): undefined {
  if (!/cancel|no image/i.test(failure.message)) throw failure;
}

async function choosePictures(): Promise<File[]> {
  const input = Object.assign(document.createElement('input'), { type: 'file', accept: 'image/*', hidden: true, multiple: true });
  document.body.append(input); // some browsers forget one that stands nowhere
  try {
    return await new Promise((resolve) => {
      input.onchange = () => resolve([...(input.files ?? [])]);
      input.oncancel = () => resolve([]);
      input.click();
    });
  } finally {
    input.remove();
  }
}

/** A browser hands a photo over as large as the camera took it. */
async function scaled(photo: Blob): Promise<Blob> {
  const picture = await createImageBitmap(photo).catch(() => undefined);
  const factor = picture ? LONGEST / Math.max(picture.width, picture.height) : 1;
  if (!picture || factor >= 1) return photo;
  const canvas = drawn(picture, picture.width * factor, picture.height * factor);
  return new Promise((resolve) => canvas.toBlob((smaller) => resolve(smaller ?? photo), 'image/jpeg', 0.7));
}
