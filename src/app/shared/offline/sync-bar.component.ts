import { Component, ElementRef, EventEmitter, Output, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonFooter } from '@ionic/angular/ion-footer';
import { DialogService } from '../../core/dialog.service';
import { IONIC } from '../../core/ionic';
import { SyncWorkorderService } from '../../services/offline/sync-workorder.service';
import { ModalOfflinePage } from './modal-offline.component';

/** Shows at the foot of a page while changes wait for the server. */
@Component({
  selector: 'app-sync-bar',
  imports: [IONIC, IonFooter],
  styles: `
    ion-footer {
      background: var(--ion-toolbar-background);
      border-top: 1px solid var(--orb-line);
      box-shadow: none;
    }
    .turns {
      animation: turn 1s linear infinite;
    }
    @keyframes turn {
      to {
        rotate: 360deg;
      }
    }
  `,
  template: `
    @let here = sync.nbToSync();
    @let away = sync.elsewhere.length;
    @if (here || away || isSending) {
      <ion-footer class="orb-actions">
        <ion-button fill="outline" (click)="openDetails()">
          {{ 'DETAILS' | translate }}
          @if (here || away) {
            ({{ here + away }})
          }
        </ion-button>
        @if (here || isSending) {
          <ion-button [disabled]="sync.loading" (click)="sync.syncAll()">
            <ion-icon slot="start" name="sync-outline" [class.turns]="isSending" />
            {{ 'PATROL.CLICK_SYNC' | translate }}
          </ion-button>
        }
      </ion-footer>
    }
  `,
})
export class SyncBarComponent {
  private dialogCtrl = inject(DialogService);
  sync = inject(SyncWorkorderService);
  /** The server has what waited, or some of it: what the page shows may be old. */
  @Output() synced = new EventEmitter<void>();

  constructor() {
    // The run may have been started on the page before. Pages out of view read themselves again when they come back.
    const page: HTMLElement = inject(ElementRef).nativeElement;
    this.sync.ended.pipe(takeUntilDestroyed()).subscribe(() => page.closest('.ion-page-hidden') || this.synced.emit());
  }
  get isSending(): boolean {
    return this.sync.loading || this.sync.uploading;
  }
  async openDetails() {
    await this.dialogCtrl.open(ModalOfflinePage);
    this.synced.emit();
  }
}
