import { Directive, ElementRef, OnDestroy, OnInit, inject } from '@angular/core';
import { DialogService } from '../../core/dialog.service';
import { Refusal } from '../../core/failure';

/** A modal that records sound or video. Closing it without stopping records nothing. */
@Directive()
export abstract class Recorder implements OnInit, OnDestroy {
  protected dialogCtrl = inject(DialogService);
  private host: HTMLElement = inject(ElementRef).nativeElement;
  private recorder?: MediaRecorder;
  private counter?: ReturnType<typeof setInterval>;
  private left = false;
  protected stream?: MediaStream;
  /** In the order of preference: what every phone plays comes first. */
  protected abstract types: string[];
  /** Seconds after which the recording ends by itself. */
  protected limit = Infinity;
  isRecording = false;
  seconds = 0;

  get timer(): string {
    return [Math.floor(this.seconds / 60), this.seconds % 60].map((part) => String(part).padStart(2, '0')).join(':');
  }

  ngOnInit() {
    const modal = this.host.closest('ion-modal');
    // A tap beside the panel, or the phone's back button, must not lose what is being recorded.
    if (modal) modal.canDismiss = async (_, role) => !(this.isRecording && role === 'backdrop');
  }
  /** Fails with the message when the device can't be used, or may not. */
  protected async open(refusal: string, ...wanted: MediaStreamConstraints[]) {
    for (const constraints of wanted) this.stream ??= await navigator.mediaDevices?.getUserMedia(constraints).catch(() => undefined);
    if (!this.stream) throw new Refusal(refusal);
    if (this.left) this.release();
  }
  protected record(options: MediaRecorderOptions = {}) {
    if (this.left) return;
    const mimeType = this.types.find((type) => MediaRecorder.isTypeSupported(type));
    this.recorder = new MediaRecorder(this.stream!, { ...options, mimeType });
    // It also ends by itself, when a call comes in.
    this.recorder.ondataavailable = ({ data }) => this.left || this.dialogCtrl.close(this.result(data));
    this.recorder.start();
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
  /** Ends the recording; the recorder hands over what it has. */
  release() {
    clearInterval(this.counter);
    this.isRecording = false;
    if (this.recorder?.state === 'recording') this.recorder.stop();
    this.stream?.getTracks().forEach((track) => track.stop());
  }
  ngOnDestroy() {
    this.left = true;
    this.release();
  }
}
