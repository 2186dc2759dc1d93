import { Component, inject } from '@angular/core';
import { DialogService } from '../../core/dialog.service';
import { IONIC } from '../../core/ionic';
import { UrlService } from '../../core/url.service';
import { Entry, QueueName, queueLabels } from '../../services/offline/entries';
import { SyncWorkorderService } from '../../services/offline/sync-workorder.service';
import { ConvertDatetimePipe } from '../display/convert-datetime.pipe';
import { HeaderComponent } from '../page/header.component';

/** The queues in the order in which they show. */
const rows: QueueName[] = [
  'sync_status',
  'sync_task',
  'sync_reading',
  'sync_feedback',
  'sync_acceptance',
  'sync_attachment',
  'sync_fa',
  'sync_new_wo',
];

/** What waits for the server, queue by queue. */
@Component({
  selector: 'app-modal-offline',
  imports: [IONIC, ConvertDatetimePipe, HeaderComponent],
  template: `
    <app-header title="PATROL.DATA_NOT_SYNCED" [modal]="true" />
    <ion-content>
      @let away = sync.elsewhere;
      @if (sync.nbToSync() || away.length) {
        <div class="orb-card">
          @for (row of rows; track row) {
            @let waiting = sync.queue.own(row).length;
            @if (waiting) {
              <div class="orb-row">
                <ion-item>
                  <ion-label class="ion-text-wrap">{{ labels[row] | translate }}</ion-label>
                  <ion-badge slot="end" color="danger">{{ waiting }}</ion-badge>
                </ion-item>
                @if (sync.loading) {
                  <ion-spinner />
                } @else {
                  <ion-button fill="clear" color="success" [attr.aria-label]="'PATROL.CLICK_SYNC' | translate" (click)="send(row)">
                    <ion-icon slot="icon-only" name="sync-outline" />
                  </ion-button>
                }
                <ion-button fill="clear" [attr.aria-label]="'DELETE' | translate" (click)="clear(row)">
                  <ion-icon slot="icon-only" name="trash-outline" />
                </ion-button>
              </div>
            }
          }
          @if (away.length) {
            <ion-item>
              <ion-label class="ion-text-wrap">
                {{ 'PATROL.OTHER_SERVER' | translate }}
                <p>{{ serversOf(away) }}</p>
              </ion-label>
              <ion-badge slot="end" color="warning">{{ away.length }}</ion-badge>
            </ion-item>
          }
        </div>
      } @else if (!sync.loading) {
        <p class="orb-end">{{ 'PATROL.SUCCESSFULLY_SYNCED' | translate }}</p>
      }
      @if (sync.lastFailure; as failure) {
        <h2 class="orb-heading">Last log - 同步详情 {{ failure.time | convertDatetime }}</h2>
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
  rows = rows;
  labels = queueLabels;

  serversOf(entries: Entry[]): string {
    return [...new Set(entries.map(({ server }) => server))].join(', ');
  }
  send(name: QueueName) {
    return this.sync.syncAll(name);
  }
  async clear(name: QueueName) {
    if (await this.dialogCtrl.confirm()) await this.sync.clear(name);
  }
}
