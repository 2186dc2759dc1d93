/*
 * Looks for the picture on the phone first, and otherwise fetches it and writes it there for the
 * next time. It is held as a data URL, so the thumbnail and the viewer share it without another
 * request. If it can't be had, nothing is drawn.
 */
import { Component, Input, OnInit, inject } from '@angular/core';
import { DialogService } from '../../../core/dialog.service';
import { IONIC } from '../../../core/ionic';
import { UrlService } from '../../../core/url.service';
import { Api, url } from '../../../services/api';
import { FileService, toDataUrl } from '../../../services/device/files';

/**
 * The server is kept with the picture, because the same file name on another server may stand for
 * a different image.
 */
interface Kept {
  server: string;
  picture: string;
}

/** Shows how a task is done. Once seen, the picture stays on the phone for work without a network. */
@Component({
  selector: 'app-task-picture',
  imports: [IONIC],
  styles: `
    :host {
      display: block;
      text-align: center;
    }
    button {
      width: 100%;
      padding: 0;
      border: 0;
      background: none;
    }
    img {
      display: block;
      width: 100%;
      max-height: 40vh;
      object-fit: contain;
    }
  `,
  template: `
    @if (loading) {
      <ion-spinner aria-hidden="true" />
    } @else if (picture) {
      <button [attr.aria-label]="'PICTURE' | translate" (click)="open()"><img alt="" [src]="picture" /></button>
    }
  `,
})
export class TaskPictureComponent implements OnInit {
  private api = inject(Api);
  private dialogCtrl = inject(DialogService);
  private files = inject(FileService);
  private urls = inject(UrlService);
  /** The file's name on the server. */
  @Input({ required: true }) name!: string;
  picture = '';
  loading = false;

  async ngOnInit() {
    // Makes the name usable for a record: 'a b.jpg' becomes 'a%20b.jpg' and then
    // 'task_picture_a_20b.jpg'. A slash turns into '_2F', so it can't act as a path.
    const record = `task_picture_${encodeURIComponent(this.name).replaceAll('%', '_')}`;
    const { purl: server } = this.urls;
    // A record that can't be read counts as none, and the picture is fetched.
    const kept = await this.files.readRecord<Kept>(record).catch(() => undefined);
    if (kept?.server === server) {
      this.picture = kept.picture;
      return;
    }
    this.loading = true;
    try {
      // Set before the record is written, so the picture shows even if writing fails.
      this.picture = await toDataUrl(await this.api.file(url`files/tasks/${this.name}`));
      await this.files.writeRecord(record, { server, picture: this.picture });
    } catch {
      // the task can be done without it
    } finally {
      this.loading = false;
    }
  }
  async open() {
    const { MediaViewerModalComponent } = await import('../../../shared/files/media-viewer.component');
    const attachments = [{ id: null, name: 'task', ext: 'jpg', src: this.picture }];
    await this.dialogCtrl.open(MediaViewerModalComponent, { attachments }, 'orb-viewerModal');
  }
}
