import { Component, Input, OnChanges, OnInit, SimpleChanges, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonProgressBar } from '@ionic/angular/ion-progress-bar';
import { DialogService } from '../../core/dialog.service';
import { Id } from '../../core/id';
import { IONIC } from '../../core/ionic';
import { Api } from '../../services/api';
import { Attachment, AttachmentOwnerKind, MediaKind, mediaKind } from '../../services/attachment';
import { NativeAttachmentsService } from '../../services/native-attachments';
import { isTimestamp } from '../../services/offline/changes';
import { SyncWorkorderService } from '../../services/offline/sync-workorder.service';
import type { RecordPage } from '../page/record-page';

const icons: Partial<Record<MediaKind, string>> = { audio: 'mic-outline', image: 'image-outline', video: 'videocam-outline' };

/** A file may stand in the list twice: as it was captured here, and as the server has it since. */
const isSame = (a: Attachment) => (b: Attachment) => a === b || (!!a.id && a.id === b.id);

/**
 * The files of a record, and the buttons that add some. Like a form it edits what its page hands over: the list of files. A new
 * record has no id yet; its page sends the files after the first save. What fails to upload stays in the list, and a tap sends it
 * again. Buttons inside this element show beside the title.
 */
@Component({
  selector: 'app-attachments',
  imports: [IONIC, IonProgressBar],
  styles: `
    :host {
      display: block;
      padding-bottom: var(--orb-3);
    }
    .capture {
      display: grid;
      grid-template-columns: repeat(4, 1fr);
      gap: var(--orb-2);
      padding: 0 var(--orb-4);
    }
    .capture ion-button {
      margin: 0;
      min-height: 56px;
    }
    .capture ion-icon {
      font-size: 26px;
    }
    img,
    ion-icon[slot='start'] {
      width: 44px;
      margin-inline: 0 var(--orb-3);
    }
    img {
      height: 44px;
      border-radius: 8px;
      object-fit: cover;
    }
  `,
  template: `
    @if (!readonly || attachments.length) {
      <ion-item-divider>{{ 'ATTACHMENTS' | translate }}<ng-content /></ion-item-divider>
    }
    @if (!readonly) {
      <div class="capture">
        <ion-button fill="outline" [attr.aria-label]="'DIALOG.TAKE_PICTURE' | translate" (click)="takePicture()">
          <ion-icon slot="icon-only" name="camera-outline" />
        </ion-button>
        @if (showGetPictureBtn) {
          <ion-button fill="outline" [attr.aria-label]="'DIALOG.OPEN_ALBUM' | translate" (click)="openAlbum()">
            <ion-icon slot="icon-only" name="images-outline" />
          </ion-button>
        }
        <ion-button fill="outline" [attr.aria-label]="'VIDEO' | translate" (click)="takeVideo()">
          <ion-icon slot="icon-only" name="videocam-outline" />
        </ion-button>
        <ion-button fill="outline" [attr.aria-label]="'AUDIO' | translate" (click)="recordVoice()">
          <ion-icon slot="icon-only" name="mic-outline" />
        </ion-button>
      </div>
    }
    @if (attachments.length && showList) {
      <div class="orb-card">
        @for (file of files; track file) {
          <div class="orb-row">
            <ion-item button [detail]="false" (click)="openFile(file)">
              @if (file.base64 || isPicture(file)) {
                <img slot="start" alt="" [src]="file.base64 || file.src" />
              } @else {
                <ion-icon slot="start" [name]="icon(file)" />
              }
              <ion-label class="ion-text-wrap">
                {{ file.name }}
                @if (sending.has(file)) {
                  <ion-progress-bar [value]="sending.get(file)" />
                } @else if (!file.id && isSending) {
                  <p class="orb-text-error">{{ 'PATROL.NOT_SYNCED' | translate }}</p>
                }
              </ion-label>
            </ion-item>
            @if (!file.id && isSending && !closed && !sending.has(file)) {
              <ion-button fill="clear" [attr.aria-label]="'DIALOG.RETRY' | translate" (click)="send([file], item_id!)">
                <ion-icon slot="icon-only" name="refresh" />
              </ion-button>
            }
            @if (canDelete(file) && !sending.has(file)) {
              <ion-button fill="clear" [attr.aria-label]="'DELETE' | translate" (click)="deleteFile(file)">
                <ion-icon slot="icon-only" name="trash-outline" />
              </ion-button>
            }
          </div>
        }
      </div>
    }
  `,
})
export class AttachmentsComponent implements OnChanges, OnInit {
  private api = inject(Api);
  private dialogCtrl = inject(DialogService);
  private native = inject(NativeAttachmentsService);
  /** The server's name for the kind of record. */
  @Input({ required: true }) kind!: AttachmentOwnerKind;
  @Input() item_id?: Id | null;
  /** The work order, for the files of one of its tasks. */
  @Input() wo_id?: Id;
  /** Stands in the names of new files. */
  @Input() about = '';
  /** The page's own list, not a copy. */
  @Input() attachments: Attachment[] = [];
  @Input() showGetPictureBtn = true;
  @Input() readonly = false;
  /** The record takes no more files: those that wait on the phone can only be deleted. */
  @Input() closed = false;
  /** Files can be added, but those that the record has stay. */
  @Input() addsOnly = false;
  /** The page that shows the record: it is read before one of its files is deleted. */
  @Input() page?: Pick<RecordPage<any>, 'act' | 'isStale'>;
  @Input() showList = true;
  /** The camera opens with the page. */
  @Input() opensCamera = false;
  /** Files on their way, with the part that has left, from 0 to 1. */
  sending = new Map<Attachment, number>();

  constructor() {
    inject(SyncWorkorderService)
      .ended.pipe(takeUntilDestroyed())
      .subscribe(() => this.follow());
  }
  ngOnInit() {
    if (this.opensCamera) this.takePicture();
  }
  async ngOnChanges({ item_id, attachments }: SimpleChanges) {
    if (!(item_id || attachments) || !this.item_id) return;
    const list = this.attachments;
    const add = (files: Attachment[]) => list.push(...files.filter((file) => !list.some(({ path }) => path === file.path)));
    const former: Attachment[] = attachments?.previousValue ?? [];
    // The new list lacks a file that has arrived while it was read. One that has arrived before was deleted since.
    add(former.filter((file) => this.native.isLeaving(file) && (!file.id || this.page?.isStale)));
    add(await this.native.getWaiting(this.kind, this.item_id));
    if (list === this.attachments) await this.follow();
  }
  /** Files may leave without this page, with others that wait. Their rows get the number that the server has given them. */
  private async follow() {
    const sent = this.attachments.filter((file) => !file.id && !this.sending.has(file) && this.native.isLeaving(file));
    if (sent.length) await this.send(sent, this.item_id!);
  }

  /** Files leave at once. Those of a new work order wait with it on the phone. */
  get isSending(): boolean {
    return !!this.item_id && !isTimestamp(this.item_id);
  }
  get files(): Attachment[] {
    return this.attachments.filter((file, at, all) => all.findIndex(isSame(file)) === at);
  }
  isPicture({ ext, src }: Attachment): boolean {
    return !!src && mediaKind(ext) === 'image';
  }
  icon({ ext }: Attachment): string {
    return icons[mediaKind(ext)!] ?? 'document-outline';
  }

  async takePicture() {
    const { about, item_id, kind, wo_id } = this;
    const listed = this.api.sourceOf(this.attachments);
    await this.take([await this.native.getPicture(kind, about, item_id, { listed, wo_id })]);
  }
  async openAlbum() {
    await this.take(await this.native.getPictureFromLibrary());
  }
  async takeVideo() {
    await this.take([await this.native.recordVideo(this.about)]);
  }
  async recordVoice() {
    const { AudioRecordModalComponent } = await import('./audio-record.component');
    const recorded = await this.dialogCtrl.open<Blob>(AudioRecordModalComponent, {}, 'orb-audioModal');
    if (recorded) await this.take([await this.native.saveVoice(recorded, this.about)]);
  }
  private async take(captured: (Attachment | undefined)[]) {
    const files = captured.filter((file) => file !== undefined);
    this.attachments.push(...files);
    if (this.item_id) await this.send(files, this.item_id);
  }

  /** Each file succeeds or fails on its own. */
  async send(files: Attachment[], id: Id): Promise<void> {
    const { wo_id } = this;
    const listed = this.api.sourceOf(this.attachments);
    const outcomes = await Promise.allSettled(
      files.map(async (file) => {
        const progress = (part: number) => this.sending.set(file, part);
        progress(0);
        try {
          await this.native.uploadAttachment(file, this.kind, id, { listed, wo_id, progress });
        } finally {
          this.sending.delete(file);
        }
      }),
    );
    const failed = outcomes.filter((outcome) => outcome.status === 'rejected');
    if (failed.length) await this.native.tellWaiting(failed[0].reason);
  }

  async openFile(file: Attachment) {
    const { fileTransferService } = this.native;
    if (fileTransferService.shouldBeDownloaded(file)) return void (file.id && fileTransferService.downloadAttachment(file));
    const { MediaViewerModalComponent } = await import('./media-viewer.component');
    const { files } = this;
    const inputs = { attachments: files, initialIndex: files.indexOf(file) };
    await this.dialogCtrl.open(MediaViewerModalComponent, inputs, 'orb-viewerModal');
  }

  canDelete({ id }: Attachment): boolean {
    return id ? !this.readonly && !this.addsOnly : !this.readonly || this.closed;
  }
  async deleteFile(file: Attachment) {
    const { id, name } = file;
    const remove = () => (id ? this.native.fileTransferService.deleteAttachment(id) : this.native.discard(file));
    const blocked = () => !this.canDelete(file) && 'DIALOG.LOOK_AGAIN';
    const gone = await (id && this.page
      ? this.page.act(remove, { blocked, deletes: name })
      : this.dialogCtrl.run(remove, { deletes: name }));
    if (!gone) return;
    const isGone = isSame(file);
    this.attachments.splice(0, Infinity, ...this.attachments.filter((other) => !isGone(other)));
  }
}
