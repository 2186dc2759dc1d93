/*
 * Opens the microphone on a tap and records until the stop button calls `release`. The recording
 * itself, its timer and `isRecording` come from `Recorder`; this class adds the panel and the
 * order of the start.
 */
import { Component, inject } from '@angular/core';
import { IONIC } from '../../core/ionic';
import { Microphone, Recorder } from '../../services/device/recorder';

/** Records one voice note. */
@Component({
  selector: 'app-audio-record-modal',
  imports: [IONIC],
  styles: `
    .panel {
      display: flex;
      flex-direction: column;
      align-items: center;
      gap: var(--orb-3);
      padding: var(--orb-5);
    }
    .microphone {
      font-size: 56px;
      color: var(--orb-quiet);
    }
    .recording {
      color: var(--ion-color-danger);
    }
    output {
      font-size: var(--orb-title);
      font-variant-numeric: tabular-nums;
    }
    ion-button {
      width: 100%;
    }
  `,
  template: `
    <h1 class="orb-hidden">{{ 'AUDIO' | translate }}</h1>
    <div class="panel">
      <ion-icon class="microphone" [class.recording]="isRecording" name="mic-outline" />
      <output>{{ timer }}</output>
      @if (isRecording) {
        <ion-button expand="block" color="danger" (click)="release()">
          <ion-icon slot="start" name="stop" />
          {{ 'STOP' | translate }}
        </ion-button>
      } @else {
        <ion-button expand="block" color="success" [disabled]="starting" (click)="start()">
          <ion-icon slot="start" name="play" />
          {{ 'START' | translate }}
        </ion-button>
      }
    </div>
  `,
})
export class AudioRecordModalComponent extends Recorder {
  private microphone = inject(Microphone);
  /**
   * Disables the start button while the microphone is being opened, so that a second tap can't
   * open it again.
   */
  starting = false;

  async start() {
    this.starting = true;
    try {
      // Must be awaited before `record`: if opening fails, the exception skips the recording and
      // goes on to the caller.
      await this.microphone.open(this.recording);
      this.record(this.microphone.types);
    } finally {
      // Runs after a failure too; otherwise the button would stay disabled and the user couldn't
      // try again.
      this.starting = false;
    }
  }
}
