/*
 * Lists the entries that wait for the server, grouped under the label of their kind, and lets the
 * user unfold, send or delete a group. The groups are worked out from the one queue of
 * SyncWorkorderService whenever the template is checked, so they follow what is sent or added
 * meanwhile. WaitingEntriesComponent shows the entries of the open group and hands back those to
 * drop, which take the same way through `clear` as a whole group. Entries for other servers are
 * counted in a row of their own, without buttons.
 */
import { Component, inject } from '@angular/core';
import { DialogService } from '../../core/dialog.service';
import { IONIC } from '../../core/ionic';
import { UrlService } from '../../core/url.service';
import { Entry, is, isAmong } from '../../services/offline/changes';
import { EntryTexts, labels } from '../../services/offline/entry-texts';
import { SyncWorkorderService } from '../../services/offline/sync-workorder.service';
import { ConvertDatetimePipe } from '../display/convert-datetime.pipe';
import { HeaderComponent } from '../page/header.component';
import { WaitingEntriesComponent } from './waiting-entries.component';

/** What shows first. */
const order = ['STATUS', 'TASKS', 'READING', 'FEEDBACK', 'ACCEPTED_BY', 'ATTACHMENTS', 'EMPLOYEES', 'FAILURE_ANALYSIS', 'WORK_ORDER'];

/** What waits for the server, kind by kind. */
@Component({
  selector: 'app-modal-offline',
  imports: [IONIC, ConvertDatetimePipe, HeaderComponent, WaitingEntriesComponent],
  template: `
    <app-header heading="PATROL.DATA_NOT_SYNCED" />
    <ion-content>
      @let away = sync.elsewhere;
      @if (sync.nbToSync() || away.length) {
        <div class="orb-card">
          @for (row of rows; track row) {
            @let waiting = waitingIn(row);
            @if (waiting.length) {
              <div class="orb-row">
                <ion-item button [detail]="false" [expanded]="row === open" (click)="open = row === open ? undefined : row">
                  <ion-icon slot="start" [name]="row === open ? 'chevron-down-outline' : 'chevron-forward-outline'" />
                  <ion-label class="ion-text-wrap">{{ row | translate }}</ion-label>
                  <ion-badge slot="end" color="danger">{{ waiting.length }}</ion-badge>
                </ion-item>
                @if (sync.loading || (sync.uploading && row === 'ATTACHMENTS')) {
                  <ion-spinner />
                } @else {
                  <ion-button fill="clear" color="success" [attr.aria-label]="'PATROL.CLICK_SYNC' | translate" (click)="send(waiting)">
                    <ion-icon slot="icon-only" name="sync-outline" />
                  </ion-button>
                }
                <ion-button fill="clear" [attr.aria-label]="'DELETE' | translate" (click)="clear(waiting)">
                  <ion-icon slot="icon-only" name="trash-outline" />
                </ion-button>
              </div>
              @if (row === open) {
                <app-waiting-entries [waiting]="waiting" (dropped)="clear($event)" />
              }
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
      } @else if (sync.loading || sync.uploading) {
        <p class="orb-end"><ion-spinner /></p>
      } @else {
        <p class="orb-end">{{ (isCleared ? 'DIALOG.DELETED' : 'PATROL.SUCCESSFULLY_SYNCED') | translate }}</p>
      }
      @if (sync.lastFailure; as failure) {
        <h2 class="orb-heading">{{ 'Last log - 同步详情 · PATROL.LAST_SYNC' | translate }} {{ failure.time | convertDatetime }}</h2>
        <p class="orb-page orb-wrap">{{ failure.text }}</p>
      }
      <p class="orb-end orb-wrap">{{ 'PATROL.SERVER_ADDRESS' | translate }}: {{ url.purl }}</p>
    </ion-content>
  `,
})
export class ModalOfflinePage {
  private dialogCtrl = inject(DialogService);
  private texts = inject(EntryTexts);
  sync = inject(SyncWorkorderService);
  url = inject(UrlService);
  /**
   * A label missing here gets no row, even if entries of its kind wait.
   */
  rows = order;
  /** The one whose entries show. */
  open?: string;
  /** The user has deleted the last of it. */
  isCleared = false;

  /**
   * Kinds with the same label share a row. The array is a new one at each call, so what a button
   * passes on does not grow when the queue does.
   */
  waitingIn(row: string): Entry[] {
    return this.sync.queue.waiting.filter((entry) => labels[entry.kind] === row);
  }
  /**
   * Each server is named once: three entries for two servers give two names beside the number 3.
   */
  serversOf(entries: Entry[]): string {
    return [...new Set(entries.map(({ server }) => server))].join(', ');
  }
  send(waiting: Entry[]) {
    // The entries themselves choose what is sent, not the label of their row.
    return this.sync.syncAll(isAmong(waiting));
  }
  /** These, and not what joins them while the user is asked. He reads which files go with a new work order. */
  async clear(shown: Entry[]) {
    // A work order made on the phone can have entries in other rows. They are looked up by its
    // `wo_id`, and of these the files are kept for the question.
    const parts = shown.filter(is('new')).flatMap(({ wo_id }) => this.sync.queue.allOf(wo_id));
    const going = [...shown, ...parts.filter(is('file'))].map((entry) => this.texts.nameOf(entry));
    // A name stands once, even when a file is both among the shown entries and found through its
    // work order. A new order with two files thus gives up to three lines. On a refusal nothing
    // has changed yet.
    if (!(await this.dialogCtrl.confirm([...new Set(going)].join('\n')))) return;
    // Passes on `shown` alone; the files found above served the question.
    await this.sync.clear(shown);
    // Asked after the deletion, so that the count no longer holds what has gone. While other
    // entries remain it stays false, and once those are sent the page says "synced" and not
    // "deleted".
    this.isCleared = !this.sync.nbToSync();
  }
}
