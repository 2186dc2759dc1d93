/*
 * Shows a record's media full screen in a carousel and plays the sound or video that the user
 * lands on. Opening turns the attachments into slides, loads the carousel and starts it at the
 * chosen file. From then on each change of slide goes through `show`, which pauses the players,
 * reads missing content from the server and starts the current player. Closing aborts a read that
 * is still running and frees the addresses made for the content.
 */
import {
  CUSTOM_ELEMENTS_SCHEMA,
  ChangeDetectorRef,
  Component,
  ElementRef,
  Input,
  OnDestroy,
  OnInit,
  ViewChild,
  inject,
} from '@angular/core';
import { IonModalToken } from '@ionic/angular/common';
import type { SwiperContainer } from 'swiper/element';
import { IONIC } from '../../core/ionic';
import { StatusBarService } from '../../core/status-bar.service';
import { UserService } from '../../core/user.service';
import { Attachment, getFileMimeType, mediaKind } from '../../services/attachment';
import { FileTransferService } from '../../services/device/file-transfer';

interface Slide {
  file: Attachment;
  kind: string;
  /**
   * Either the address that the file came with or one made by `load`; while it is missing, the
   * slide has no picture or player.
   */
  src?: string;
  loading?: boolean;
}

/** The pictures, videos and sounds of a record, one after the other. What lies on the server is read when it is shown. */
@Component({
  selector: 'app-media-viewer-modal',
  imports: [IONIC],
  schemas: [CUSTOM_ELEMENTS_SCHEMA],
  styles: `
    :host {
      background: #000;
      color: #fff;
    }
    .back {
      position: absolute;
      top: max(env(safe-area-inset-top), 8px);
      left: 8px;
      z-index: 10;
      --color: #fff;
    }
    swiper-container {
      width: 100%;
      height: 100%;
      --swiper-pagination-color: #fff;
      --swiper-pagination-bullet-inactive-color: #fff;
    }
    swiper-slide {
      display: flex;
      align-items: center;
      justify-content: center;
    }
    img,
    video {
      max-width: 100%;
      max-height: 100%;
    }
    .sound {
      padding: var(--orb-5);
      text-align: center;
    }
    .sound ion-icon {
      font-size: 72px;
    }
  `,
  template: `
    <h1 class="orb-hidden">{{ 'ATTACHMENTS' | translate }}</h1>
    <ion-button class="back" fill="clear" [attr.aria-label]="'DIALOG.CLOSE' | translate" (click)="dialog.dismiss()">
      <ion-icon slot="icon-only" name="arrow-back" />
    </ion-button>
    @if (ready) {
      <swiper-container
        #carousel
        init="false"
        pagination="true"
        pagination-clickable="true"
        zoom="true"
        (swiperslidechange)="changed($any($event))"
      >
        @for (slide of slides; track slide.file) {
          <swiper-slide>
            @if (slide.loading) {
              <ion-spinner name="circles" color="light" />
            }
            @if (slide.src) {
              @switch (slide.kind) {
                @case ('image') {
                  <div class="swiper-zoom-container"><img [src]="slide.src" [alt]="slide.file.name" /></div>
                }
                @case ('video') {
                  <video [src]="slide.src" controls playsinline preload="metadata"></video>
                }
                @case ('audio') {
                  <div class="sound">
                    <h2>{{ 'AUDIO' | translate }}</h2>
                    <p>{{ slide.file.name }}</p>
                    <audio [src]="slide.src" controls></audio>
                  </div>
                }
              }
            }
          </swiper-slide>
        }
      </swiper-container>
    }
  `,
})
export class MediaViewerModalComponent implements OnInit, OnDestroy {
  dialog = inject(IonModalToken);
  private host: HTMLElement = inject(ElementRef).nativeElement;
  private statusBar = inject(StatusBarService);
  private transfer = inject(FileTransferService);
  private userService = inject(UserService);
  private view = inject(ChangeDetectorRef);
  @ViewChild('carousel') private carousel?: ElementRef<SwiperContainer>;
  @Input() attachments: Attachment[] = [];
  @Input() initialIndex = 0;

  slides: Slide[] = [];
  currentIndex = 0;
  ready = false;
  /**
   * Only addresses created here, since these have to be revoked; those that came with the files
   * are left alone.
   */
  private addresses: string[] = [];
  private closed = new AbortController();

  async ngOnInit() {
    this.statusBar.textColor('white');
    const opened = this.attachments[this.initialIndex];
    this.slides = this.attachments
      .map((file) => ({ file, kind: mediaKind(file.ext) ?? '', src: file.src }))
      .filter(({ kind }) => ['image', 'audio', 'video'].includes(kind));
    // Counted among the slides, not the attachments: with a document before two pictures, the
    // first picture is attachment 1 but slide 0. A file that is no slide gives -1, which becomes
    // 0.
    this.currentIndex = Math.max(
      0,
      this.slides.findIndex(({ file }) => file === opened),
    );
    // The elements must be registered before `ready` draws them, because `initialize` exists only
    // on a registered element.
    const { register } = await import('swiper/element/bundle');
    register();
    this.ready = true;
    this.view.detectChanges(); // the carousel starts with its slides in place
    const carousel = this.carousel!.nativeElement;
    // Has to be set before `initialize`; `init="false"` in the template holds the carousel back
    // until then.
    carousel.initialSlide = this.currentIndex;
    carousel.initialize();
    await this.show();
  }
  ngOnDestroy() {
    this.closed.abort();
    // An object URL keeps its content in memory until it is revoked.
    this.addresses.forEach((address) => URL.revokeObjectURL(address));
    // White text suits the black viewer; only the light mode needs black text again afterwards.
    if (this.userService.light_mode) this.statusBar.textColor('black');
  }

  changed({ detail: [swiper] }: CustomEvent<{ activeIndex: number }[]>) {
    this.currentIndex = swiper.activeIndex;
    return this.show();
  }
  private async show() {
    const slide = this.slides[this.currentIndex];
    // Pauses the players of all slides, so that the one just left doesn't go on sounding.
    this.players().forEach((player) => player.pause());
    // A slide that is swiped back to while it loads isn't read twice. After a failed read `src` is
    // still missing, so the next visit tries again.
    if (slide && !slide.src && !slide.loading && slide.file.id) await this.load(slide);
    // The user may have swiped on during the read; the slide left behind must not start to play.
    if (slide !== this.slides[this.currentIndex]) return;
    // The player is there only once the slide is drawn.
    setTimeout(() =>
      this.players(`swiper-slide:nth-child(${this.currentIndex + 1}) `)[0]
        ?.play()
        .catch(() => {}),
    );
  }
  private async load(slide: Slide) {
    slide.loading = true;
    try {
      const { id, ext } = slide.file;
      // The read gets the controller that `ngOnDestroy` aborts, one for the whole viewer.
      const content = await this.transfer.readAttachment(id!, this.closed);
      slide.src = URL.createObjectURL(new Blob([content], { type: getFileMimeType(ext) }));
      this.addresses.push(slide.src);
    } catch (e) {
      // A read that was cut off by closing is no failure to report; any other error is passed on.
      if (!this.closed.signal.aborted) throw e;
    } finally {
      slide.loading = false;
    }
  }
  /**
   * The prefix stands before both selectors, as a comma starts a new one. For index 2 it is
   * `swiper-slide:nth-child(3) `, since CSS counts from 1; without a prefix the players of every
   * slide are found.
   */
  private players(of = ''): HTMLMediaElement[] {
    return [...this.host.querySelectorAll<HTMLMediaElement>(`${of}video, ${of}audio`)];
  }
}
