/*
 * Films a clip of up to fifteen seconds and dismisses the modal with it and a small still picture.
 * The stream is opened first, and `ready` then frees the start button. From there the base class
 * counts the seconds, stops at the limit and, once the recorder hands over its data, asks `result`
 * for what to give back.
 */
import { Component, ElementRef, OnInit, ViewChild } from '@angular/core';
import { IONIC } from '../../core/ionic';
import { drawn } from './canvas';
import { Recorder } from './recorder';

export interface RecordedVideo {
  clip: Blob;
  /** As a data address. */
  thumbnail: string;
}

const THUMBNAIL = 100;
/** A small picture and a low rate, so that a clip can be sent on a weak line. */
const SIZE = { width: { ideal: 640 }, height: { ideal: 480 } };
/**
 * Bits per second for the picture: fifteen seconds come to about 1.9 MB, with the sound on top.
 */
const BITS = 1_000_000;

/** Films a short clip. */
@Component({
  selector: 'app-video-view',
  imports: [IONIC],
  styles: `
    :host {
      padding: max(env(safe-area-inset-top), var(--orb-4)) 0 max(env(safe-area-inset-bottom), var(--orb-4));
      background: #000;
      color: #fff;
    }
    output {
      text-align: center;
      font-size: var(--orb-title);
      font-variant-numeric: tabular-nums;
    }
    video {
      flex: 1;
      width: 100%;
      min-height: 0;
    }
    ion-button[fill='outline'] {
      --color: #fff;
      --border-color: #fff;
    }
  `,
  template: `
    <h1 class="orb-hidden">{{ 'VIDEO' | translate }}</h1>
    <output>{{ timer }} / 00:{{ limit }}</output>
    <video #view autoplay playsinline [muted]="true"></video>
    <div class="orb-actions">
      @if (isRecording) {
        <ion-button expand="block" color="danger" (click)="release()">
          <ion-icon slot="start" name="stop" />
          {{ 'STOP' | translate }}
        </ion-button>
      } @else {
        <ion-button expand="block" fill="outline" (click)="dialog.dismiss()">{{ 'CANCEL' | translate }}</ion-button>
        <ion-button expand="block" color="success" [disabled]="!ready" (click)="start()">
          <ion-icon slot="start" name="play" />
          {{ 'START' | translate }}
        </ion-button>
      }
    </div>
  `,
})
export class VideoViewComponent extends Recorder implements OnInit {
  @ViewChild('view', { static: true }) private view!: ElementRef<HTMLVideoElement>;
  /**
   * The template prints it behind '00:', so it has to stay a two-digit number below 60.
   */
  protected override limit = 15;
  private thumbnail = '';
  ready = false;

  async ngOnInit() {
    const video = { facingMode: 'environment', ...SIZE };
    try {
      // Tried in order: when picture and sound together are not to be had, the clip is filmed
      // without sound.
      await this.recording.open('DIALOG.NO_CAMERA', { video, audio: true }, { video });
    } catch (e) {
      await this.dialog.dismiss();
      throw e;
    }
    this.view.nativeElement.srcObject = this.recording.stream!;
    this.ready = true;
  }
  start() {
    this.record(['video/mp4', 'video/webm'], { videoBitsPerSecond: BITS });
  }
  protected override tick() {
    // Comes before the base tick, which may end the recording and stop the camera. An empty
    // picture is tried again at the next second; the first real one is kept.
    this.thumbnail ||= this.picture();
    super.tick();
  }
  protected override result(clip: Blob): RecordedVideo {
    // A clip that is stopped within its first second has seen no tick, so its picture is taken
    // here.
    return { clip, thumbnail: this.thumbnail || this.picture() };
  }
  private picture(): string {
    const { nativeElement: view } = this.view;
    // The width is 0 until the video knows its size, and the height below is divided by it. At 640
    // by 480 that height is 100 * 480 / 640 = 75.
    if (!view.videoWidth) return '';
    return drawn(view, THUMBNAIL, (THUMBNAIL * view.videoHeight) / view.videoWidth).toDataURL('image/jpeg');
  }
}
