/*
 * Shows a spinner, a failure with its retry button, or a note that a search found nothing, as the
 * inputs demand. It loads nothing itself: the button only emits, and the parent has to read again
 * and pass in the new status.
 */
import { Component, EventEmitter, Input, Output } from '@angular/core';
import { IONIC } from '../../core/ionic';
import { LoadingStatus } from '../list/paged-list';

/** What stands in place of contents that are not there yet, or not at all. */
@Component({
  selector: 'app-loading-status',
  imports: [IONIC],
  host: { role: 'status' },
  styles: `
    div {
      display: flex;
      flex-direction: column;
      align-items: center;
      gap: var(--orb-3);
      padding: 48px var(--orb-5);
      text-align: center;
      color: var(--orb-quiet);
    }
    ion-icon {
      font-size: 40px;
    }
    p {
      margin: 0;
      max-width: 320px;
    }
  `,
  template: `
    @if (loading_status === 1) {
      <div>
        <ion-spinner name="crescent" />
        <span class="orb-hidden">{{ 'DIALOG.LOADING' | translate }}</span>
      </div>
    }
    @if (failures[loading_status ?? 0]; as failure) {
      <div>
        <ion-icon [name]="failure.icon" />
        <p>{{ failure.text | translate }}</p>
        <ion-button fill="outline" (click)="clickRetry.emit()">{{ 'DIALOG.RETRY' | translate }}</ion-button>
      </div>
    }
    @if (noResult) {
      <div>
        <ion-icon name="search-outline" />
        <p>{{ 'DIALOG.NO_RESULT_FOR_THIS_SEARCH' | translate }}</p>
      </div>
    }
  `,
})
export class LoadingStatusComponent {
  /**
   * By status: one without an entry here draws no failure. The template looks up null as 0, which
   * has none either.
   */
  failures: Partial<Record<LoadingStatus, { icon: string; text: string }>> = {
    2: { icon: 'time-outline', text: 'DIALOG.TIMEOUT' },
    3: { icon: 'cloud-offline-outline', text: 'DIALOG.NO_NETWORK' },
    4: { icon: 'alert-circle', text: 'DIALOG.UNKNOWN_ERROR' },
  };
  /**
   * 1 draws the spinner, 2 to 4 a failure; null draws neither.
   */
  @Input() loading_status: LoadingStatus | null = null;
  /**
   * Tested apart from the status: a parent that sets it during a failure gets both blocks, one
   * below the other.
   */
  @Input() noResult: boolean | null = null;
  @Output() clickRetry = new EventEmitter<void>();
}
