import { Directive, Injectable, OnDestroy, inject } from '@angular/core';
import { IonModalToken } from '@ionic/angular/common';
import { Refusal } from '../../core/failure';
import { PermissionNotices } from './permission-notices';

/** One recording of the camera or the microphone. When it is ended before it has begun, it never begins. */
export class Recording {
  private recorder?: MediaRecorder;
  private over = false;
  stream?: MediaStream;

  /** Fails with the message when the device can't be used, or may not. */
  async open(refusal: string, ...wanted: MediaStreamConstraints[]) {
    for (const constraints of wanted) this.stream ??= await navigator.mediaDevices?.getUserMedia(constraints).catch(() => undefined);
    if (!this.stream) throw new Refusal(refusal);
    if (this.over) this.end();
  }
  /**
   * Begins to record, in the first of the types that the phone knows; `ended` gets what was recorded. It also ends by itself,
   * when a call comes in.
   */
  begin(types: string[], ended: (recorded: Blob) => void, options: MediaRecorderOptions = {}): boolean {
    if (this.over) return false;
    const mimeType = types.find((type) => MediaRecorder.isTypeSupported(type));
    this.recorder = new MediaRecorder(this.stream!, { ...options, mimeType });
    this.recorder.addEventListener('dataavailable', ({ data }) => ended(data));
    this.recorder.start();
    return true;
  }
  /** The recorder hands over what it has. */
  end() {
    this.over = true;
    if (this.recorder?.state === 'recording') this.recorder.stop();
    this.stream?.getTracks().forEach((track) => track.stop());
  }
}

/** Records voices: what every phone plays comes first. */
@Injectable({ providedIn: 'root' })
export class Microphone {
  private notices = inject(PermissionNotices);
  readonly types = ['audio/mp4', 'audio/webm'];

  async open(recording: Recording) {
    await this.notices.show('microphone');
    await recording.open('DIALOG.NO_MICROPHONE', { audio: true });
  }
}

/** A modal that records sound or video. Closing it without stopping records nothing. */
@Directive()
export abstract class Recorder implements OnDestroy {
  protected dialog = inject(IonModalToken);
  private counter?: ReturnType<typeof setInterval>;
  private left = false;
  protected recording = new Recording();
  /** Seconds after which the recording ends by itself. */
  protected limit = Infinity;
  isRecording = false;
  seconds = 0;

  get timer(): string {
    return [Math.floor(this.seconds / 60), this.seconds % 60].map((part) => String(part).padStart(2, '0')).join(':');
  }

  constructor() {
    // A tap beside the panel, or the phone's back button, must not lose what is being recorded.
    this.dialog.canDismiss = async (_, role) => !(this.isRecording && role === 'backdrop');
  }
  protected record(types: string[], options?: MediaRecorderOptions) {
    const hand = (recorded: Blob) => this.left || this.dialog.dismiss(this.result(recorded));
    if (!this.recording.begin(types, hand, options)) return;
    this.isRecording = true;
    this.counter = setInterval(() => this.tick(), 1000);
  }
  protected tick() {
    if (++this.seconds >= this.limit) this.release();
  }
  /** What the modal hands back. */
  protected result(recorded: Blob): unknown {
    return recorded;
  }
  release() {
    clearInterval(this.counter);
    this.isRecording = false;
    this.recording.end();
  }
  ngOnDestroy() {
    this.left = true;
    this.release();
  }
}
