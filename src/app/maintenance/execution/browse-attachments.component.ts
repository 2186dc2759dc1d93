/*
 * Shows the files of one work order page by page, a row being an asset with its tasks and their
 * pictures. The list asks the service for a page at a time. A tap on a picture goes to
 * `openAttachment`, which either downloads the file or opens the viewer on the files of the same
 * task.
 */
import { Component, Input, inject } from '@angular/core';
import { DialogService } from '../../core/dialog.service';
import { Id } from '../../core/id';
import { Attachment } from '../../services/attachment';
import { FileTransferService } from '../../services/device/file-transfer';
import { WorkOrderService } from '../../services/records/work-order.service';
import { MediaViewerModalComponent } from '../../shared/files/media-viewer.component';
import { PictureComponent } from '../../shared/files/picture.component';
import { PagedList } from '../../shared/list/paged-list';
import { UI } from '../../shared/ui';
import { resultIcons } from '../task-icons';

/**
 * One row of the list. Attachments are grouped by task and not by asset, and that group is also
 * what the viewer gets to page through.
 */
interface AssetFiles {
  asset_code: string;
  asset_name: string;
  /**
   * The result code may be a number or a string. The template turns it into a number before the
   * lookup, so 2 and "2" find the same icon, and a code without an entry shows none. A task with
   * an empty name gets no heading, but its files still appear.
   */
  tasks: { task_id: Id; task_name: string; task_result_code: number | string; attachments: Attachment[] }[];
}

/** All files of a work order, by asset and task. */
@Component({
  selector: 'app-browse-attachment-attachment',
  imports: [UI, PictureComponent],
  styles: `
    ion-item-divider {
      position: sticky;
      top: 0;
      z-index: 1;
      --background: var(--ion-background-color);
    }
    .files {
      display: grid;
      grid-template-columns: repeat(3, 1fr);
      gap: var(--orb-2);
      padding: var(--orb-2) var(--orb-4);
    }
    button {
      padding: 0;
      overflow: hidden;
    }
    app-picture {
      width: 100%;
      height: auto;
      aspect-ratio: 1;
      font-size: 32px;
    }
  `,
  template: `
    <app-header heading="ATTACHMENTS" />
    <app-list [list]="list" [searchable]="false">
      <ng-template [rowOf]="list" let-asset>
        <ion-item-divider>{{ asset.asset_code }} {{ asset.asset_name }}</ion-item-divider>
        @for (task of asset.tasks; track task.task_id) {
          @if (task.task_name) {
            <ion-item lines="none">
              <ion-label class="ion-text-wrap">{{ task.task_name }}</ion-label>
              @if (results[+task.task_result_code]; as result) {
                <ion-icon
                  slot="end"
                  aria-hidden="false"
                  [name]="result.icon"
                  [color]="result.color"
                  [attr.aria-label]="result.label | translate"
                />
              }
            </ion-item>
          }
          <div class="files">
            @for (file of task.attachments; track file.id) {
              <button type="button" class="orb-press" [attr.aria-label]="file.name" (click)="openAttachment(task.attachments, file)">
                <app-picture icon="document-outline" [path]="file.base64" />
              </button>
            }
          </div>
        }
      </ng-template>
    </app-list>
  `,
})
export class BrowseAttachmentsComponent {
  private dialogCtrl = inject(DialogService);
  private files = inject(FileTransferService);
  private woService = inject(WorkOrderService);
  /**
   * The loader of `list` reads this when a page is requested and not when the list is constructed,
   * so the value set by the opener is the one that counts.
   */
  @Input() wo_id: Id = -1;
  /**
   * A template reaches members of its component only, so the imported table is repeated as a
   * field.
   */
  results = resultIcons;
  /** The server decides how many assets a page holds: only an empty one is the last. */
  list = new PagedList<AssetFiles>(({ p }) => this.woService.browseAttachments(this.wo_id, p), 1);

  /**
   * `file` has to be an element of `attachments`, as `indexOf` compares the objects themselves:
   * the third of five opens at index 2, but a copy of it would give -1. The download is decided
   * first, so such a file does not open the viewer when tapped, though it still belongs to the
   * array that a neighbouring file hands over.
   */
  openAttachment(attachments: Attachment[], file: Attachment) {
    if (this.files.shouldBeDownloaded(file)) return this.files.downloadAttachment(file);
    return this.dialogCtrl.open(MediaViewerModalComponent, { attachments, initialIndex: attachments.indexOf(file) }, 'orb-viewerModal');
  }
}
