/*
 * Asks for the microphone, records until told to stop, and closes the dialog with the recorded
 * data. `start` sets up the stream and the recorder, `release` ends both, and the recorder's data
 * event is what closes the dialog with a result. The user can leave at any moment, even while
 * permission is being asked, so `left` tells late steps to clean up instead of going on.
 */
import { Component, ElementRef, OnDestroy, OnInit, inject } from '@angular/core';
import { DialogService } from '../core/dialog.service';
import { Refusal } from '../core/failure';
import { IONIC } from '../core/ionic';
import { PermissionNotices } from '../services/device/permission-notices';

/**
 * In order of preference: the first type the browser supports is taken.
 */
const TYPES = ['audio/mp4', 'audio/webm'];

/** Records one voice note. Closing it without stopping records nothing. */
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
      font-size: 32px;
      font-variant-numeric: tabular-nums;
    }
    ion-button {
      width: 100%;
    }
  `,
  template: `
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
export class AudioRecordModalComponent implements OnInit, OnDestroy {
  private dialogCtrl = inject(DialogService);
  private host: HTMLElement = inject(ElementRef).nativeElement;
  private notices = inject(PermissionNotices);
  private recorder?: MediaRecorder;
  private counter?: ReturnType<typeof setInterval>;
  private left = false;
  starting = false;
  isRecording = false;
  seconds = 0;

  /**
   * 75 seconds give "01:15". Minutes don't roll over into hours, so 3600 seconds give "60:00".
   */
  get timer(): string {
    return [Math.floor(this.seconds / 60), this.seconds % 60].map((part) => String(part).padStart(2, '0')).join(':');
  }

  ngOnInit() {
    const modal = this.host.closest('ion-modal');
    // A tap beside the panel must not lose what is being said.
    if (modal) modal.canDismiss = async (_, role) => !(this.isRecording && role === 'backdrop');
  }
  async start() {
    this.starting = true;
    try {
      await this.notices.show('microphone');
      // `mediaDevices` is undefined outside a secure context, and the request rejects when the
      // user refuses. Both end as an undefined stream, so one message covers them.
      const stream = await navigator.mediaDevices?.getUserMedia({ audio: true }).catch(() => undefined);
      if (!stream) throw new Refusal('DIALOG.NO_MICROPHONE');
      // If neither type is supported, `mimeType` is undefined and the browser chooses its own.
      this.recorder = new MediaRecorder(stream, { mimeType: TYPES.find((type) => MediaRecorder.isTypeSupported(type)) });
      // It also ends by itself, when a call comes in.
      this.recorder.ondataavailable = ({ data }) => this.left || this.dialogCtrl.close(data);
      // The dialog may have been closed during the awaits above, when `ngOnDestroy` had no
      // recorder to release yet. The recorder is assigned before this check so that `release` can
      // reach its stream and turn the microphone off.
      if (this.left) return this.release();
      // Without a time slice the data comes in one piece at the end, so the dialog closes once,
      // with the whole note.
      this.recorder.start();
      this.isRecording = true;
      this.counter = setInterval(() => this.seconds++, 1000);
    } finally {
      // Also reached after a refusal, so that the user can try again.
      this.starting = false;
    }
  }
  ngOnDestroy() {
    // Stopping makes the recorder deliver its data; with `left` set that data is dropped.
    this.left = true;
    this.release();
  }
  /** Ends the recording; the recorder hands over what it has. */
  release() {
    // This can run twice, from the button and again on destroy, so each step must bear repeating.
    clearInterval(this.counter);
    this.isRecording = false;
    // Stopping the recorder doesn't free the microphone; ending the tracks does.
    if (this.recorder?.state === 'recording') this.recorder.stop();
    this.recorder?.stream.getTracks().forEach((track) => track.stop());
  }
}
