/*
 * Lists the queues that still hold something for the server, with their number and buttons to send
 * or delete them. The template reads counts, progress and the last failure straight from
 * SyncWorkorderService, so a row goes by itself once its queue is empty. While a sync runs, a
 * spinner takes the place of the send buttons. The last failure and the server's address show even
 * when nothing waits.
 */
import { Component, inject } from '@angular/core';
import { DialogService } from '../core/dialog.service';
import { IONIC } from '../core/ionic';
import { UrlService } from '../core/url.service';
import { QueueName } from '../services/offline-queue';
import { SyncWorkorderService } from '../services/sync-workorder.service';
import { HeaderComponent } from './header.component';

/** The queues as the user knows them; the last three go on with everything else once they are sent. */
const rows: { name: QueueName; label: string; goesOn?: boolean }[] = [
  { name: 'sync_status', label: 'STATUS' },
  { name: 'sync_task', label: 'TASKS' },
  { name: 'sync_reading', label: 'READING' },
  { name: 'sync_feedback', label: 'FEEDBACK' },
  { name: 'sync_acceptance', label: 'ACCEPTED_BY' },
  { name: 'sync_attachment', label: 'ATTACHMENTS', goesOn: true },
  { name: 'sync_fa', label: 'FAILURE_ANALYSIS', goesOn: true },
  { name: 'sync_new_wo', label: 'WORK_ORDER', goesOn: true },
];

/** What waits for the server, queue by queue. */
@Component({
  selector: 'app-modal-offline',
  imports: [IONIC, HeaderComponent],
  template: `
    <app-header title="PATROL.DATA_NOT_SYNCED" [modal]="true" />
    <ion-content>
      @if (!sync.nbToSync()) {
        <p class="orb-end">{{ 'PATROL.SUCCESSFULLY_SYNCED' | translate }}</p>
      } @else {
        <div class="orb-card">
          @for (row of rows; track row.name) {
            @let waiting = sync.queue.own(row.name).length;
            @if (waiting) {
              <ion-item>
                <ion-label class="ion-text-wrap">{{ row.label | translate }}</ion-label>
                <ion-badge slot="end" color="danger">{{ waiting }}</ion-badge>
                @if (sync.loading) {
                  <ion-spinner slot="end" />
                } @else {
                  <ion-button
                    slot="end"
                    fill="clear"
                    color="success"
                    [attr.aria-label]="'PATROL.CLICK_SYNC' | translate"
                    (click)="send(row)"
                  >
                    <ion-icon slot="icon-only" name="sync-outline" />
                  </ion-button>
                }
                <ion-button slot="end" fill="clear" color="medium" [attr.aria-label]="'DELETE' | translate" (click)="clear(row.name)">
                  <ion-icon slot="icon-only" name="trash-outline" />
                </ion-button>
              </ion-item>
            }
          }
        </div>
      }
      @if (sync.lastFailure; as failure) {
        <h2 class="orb-heading">Last log - 同步详情 {{ failure.time }}</h2>
        <p class="orb-page orb-wrap">{{ failure.text }}</p>
      }
      <p class="orb-end orb-wrap">{{ 'PATROL.SERVER_ADDRESS' | translate }}: {{ url.purl }}</p>
    </ion-content>
  `,
})
export class ModalOfflinePage {
  private dialogCtrl = inject(DialogService);
  sync = inject(SyncWorkorderService);
  url = inject(UrlService);
  /**
   * The template sees members of the class, not constants of the module.
   */
  rows = rows;

  send({ name, goesOn }: (typeof rows)[number]) {
    // Without a name everything is sent. A tap on STATUS passes "sync_status" and sends that
    // queue; a tap on WORK_ORDER passes undefined, since the other queues go on with it.
    return this.sync.syncAll(goesOn ? undefined : name);
  }
  /** What is cleared is lost for good. */
  async clear(name: QueueName) {
    // The queue is touched only after the user agrees; a refusal leaves it as it is.
    if (await this.dialogCtrl.confirm()) await this.sync.clear(name);
  }
}
