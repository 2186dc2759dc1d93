/*
 * Draws a record's picture as a button and keeps the page's header in step with it. Scrolling, a
 * new picture, and the page's coming and going all lead to one method, which sets classes and a
 * colour variable on the page element and the colour of the status bar. The page element is looked
 * up once at the start, so the component must already stand inside `ion-content` within a page of
 * the router outlet.
 */
import {
  Component,
  ElementRef,
  EventEmitter,
  Input,
  NgZone,
  OnChanges,
  OnDestroy,
  OnInit,
  Output,
  ViewEncapsulation,
  inject,
} from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { StatusBarService } from '../../core/status-bar.service';
import { UserService } from '../../core/user.service';

/**
 * Lays a record's picture under the page's header, which turns solid while the page scrolls. It stands first in
 * `<ion-content>`; without a picture there is nothing, and the header is the usual one.
 */
@Component({
  selector: 'app-picture-header',
  imports: [TranslatePipe],
  encapsulation: ViewEncapsulation.None, // the header is the page's own
  styles: `
    .orb-over-picture {
      ion-header {
        position: absolute; /* so the page reaches up behind it, and still ends above its footer */
        inset: 0 0 auto;
      }
      ion-header ion-toolbar {
        --background: var(--orb-over-picture);
      }
      &.orb-header-transparent ion-header ion-toolbar {
        --border-color: transparent;
        --color: #fff;
      }
    }
    app-picture-header button {
      display: block;
      width: 100vw; /* also beside the column in which the contents stand */
      margin-inline: calc(50% - 50vw);
      padding: 0;
      border: 0;
    }
    /* White letters are read on a white wall too, however many lines they need. */
    .orb-header-transparent ion-header::before {
      content: '';
      position: absolute;
      inset: 0 0 -32px;
      z-index: -1;
      background: linear-gradient(rgba(0, 0, 0, 0.6) calc(100% - 32px), transparent);
      pointer-events: none;
    }
    app-picture-header img {
      display: block;
      width: 100%;
      height: 40vh;
      object-fit: cover;
    }
    /* A wide screen would show a strip of it, blown up. */
    @media (min-aspect-ratio: 4 / 3) {
      app-picture-header img {
        object-fit: contain;
        background: #26282d;
      }
    }
  `,
  template: `
    @if (picture) {
      <button [attr.aria-label]="'PICTURE' | translate" (click)="open.emit()"><img alt="" [src]="picture" /></button>
    }
  `,
})
export class PictureHeaderComponent implements OnInit, OnChanges, OnDestroy {
  private host: HTMLElement = inject(ElementRef).nativeElement;
  private statusBar = inject(StatusBarService);
  private userService = inject(UserService);
  private zone = inject(NgZone);
  private page!: HTMLElement;
  /**
   * The status bar is shared with other pages: while this is false, nothing here may colour it
   * except the reset on leaving.
   */
  private inView = false;
  /**
   * The last known offset, used again when something other than scrolling calls for an update.
   */
  private scrollTop = 0;
  /** As an image's source. */
  @Input() picture?: string | null = '';
  @Output() open = new EventEmitter<void>();

  ngOnChanges() {
    // Angular calls this before `ngOnInit` the first time, when there is no page element yet.
    if (this.page) this.follow();
  }
  ngOnInit() {
    const content = this.host.closest('ion-content')!;
    // Ionic emits `ionScroll` only when this is set.
    content.scrollEvents = true;
    this.page = content.closest<HTMLElement>('ion-router-outlet > *')!;
    this.inView = !this.page.classList.contains('ion-page-hidden');
    // Scrolling fires many events, and none of them changes the template: outside the zone they
    // start no change detection.
    this.zone.runOutsideAngular(() => {
      content.addEventListener('ionScroll', ({ detail }) => this.follow(detail.scrollTop));
      this.page.addEventListener('ionViewWillEnter', () => this.come(true));
      this.page.addEventListener('ionViewWillLeave', () => this.come(false));
    });
    this.follow();
  }
  ngOnDestroy() {
    // Without a picture the update takes the class off the page and, if the page is in view,
    // brings back the normal header.
    this.picture = '';
    this.follow();
  }

  /** Colours are one for the whole app: they are set while the page is in view, and put only on its own header. */
  private follow(scrollTop = this.scrollTop) {
    this.scrollTop = scrollTop;
    const { inView, page, picture, statusBar, userService } = this;
    page.classList.toggle('orb-over-picture', !!picture);
    // The class above belongs to this page alone and may change while it is hidden; what follows
    // also reaches the status bar.
    if (!inView) return;
    // Solid after 100 pixels: at 20 the opacity is 0.2 and letters stay white, at 31 it is 0.31
    // and they take the normal colour. Without a picture it is 1 at once.
    const opacity = picture ? Math.min(scrollTop / 100, 1) : 1;
    const isTransparent = opacity <= 0.3;
    page.classList.toggle('orb-header-transparent', isTransparent);
    page.style.setProperty('--orb-over-picture', `rgba(${userService.light_mode ? '255, 255, 255' : '0, 0, 0'}, ${opacity})`);
    if (isTransparent) statusBar.textColor('white');
    else userService.normalHeader();
  }
  private come(inView: boolean) {
    // This has to happen here, because the update below returns early once the page is out of
    // view, and white letters would stay in the status bar of the next page.
    if (!inView && this.picture) this.userService.normalHeader();
    this.inView = inView;
    this.follow();
  }
}
