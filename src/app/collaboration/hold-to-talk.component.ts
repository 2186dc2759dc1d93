import { Component, EventEmitter, HostListener, OnDestroy, Output, inject } from '@angular/core';
import { Microphone, Recording } from '../services/device/recorder';
import { UI } from '../shared/ui';

export interface RecordedVoice {
  content: Blob;
  /** In whole seconds */
  duration: number;
}

/** Records as long as it is held. */
@Component({
  selector: 'app-hold-to-talk',
  imports: [UI],
  styles: `
    ion-button {
      width: 100%;
      margin: 0;
      touch-action: none;
      user-select: none;
      -webkit-touch-callout: none;
    }
  `,
  template: `
    <ion-button
      [fill]="isRecording ? 'solid' : 'outline'"
      (pointerdown)="recordVoice()"
      (keydown.space)="recordVoice()"
      (contextmenu)="$event.preventDefault()"
    >
      {{ (isRecording ? 'CHAT_P.RELEASE_TO_SEND' : 'CHAT_P.HOLD_TO_TALK') | translate }}
    </ion-button>
  `,
})
export class HoldToTalkComponent implements OnDestroy {
  private microphone = inject(Microphone);
  private held?: Recording;
  private left = false;
  isRecording = false;
  @Output() recorded = new EventEmitter<RecordedVoice>();

  async recordVoice() {
    if (this.held) return;
    const recording = (this.held = new Recording());
    await this.microphone.open(recording);
    const began = Date.now();
    this.isRecording = recording.begin(this.microphone.types, (content) => {
      this.isRecording = false; // a recording may end by itself
      if (!this.left) this.recorded.emit({ content, duration: Math.round((Date.now() - began) / 1000) });
    });
  }
  /** The finger may be elsewhere by now. A call that comes in, or the phone's question for the microphone, ends the recording too. */
  @HostListener('window:pointerup')
  @HostListener('window:pointercancel')
  @HostListener('window:keyup.space')
  @HostListener('window:blur')
  didRecordVoice() {
    this.held?.end();
    this.held = undefined;
    this.isRecording = false;
  }
  ngOnDestroy() {
    this.left = true;
    this.didRecordVoice();
  }
}
