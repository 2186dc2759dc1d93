import { Injectable, inject } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { LoadingController } from '@ionic/angular/loading-controller';
import { Taps } from './taps';
import { TranslationService } from './translation.service';

/** Lies over a page while its user has to wait for a call. */
export class Cover {
  private drawn?: Promise<HTMLIonLoadingElement>;
  private isWanted = false;
  private messages = 0;
  private finish!: () => void;
  isOver = false;
  readonly over = new Promise<void>((resolve) => (this.finish = resolve));

  constructor(
    private draw: () => Promise<HTMLIonLoadingElement>,
    /** The navigation under way when it was made: the one that leads to its page. */
    readonly navigation?: number,
  ) {}
  async show() {
    this.isWanted = true;
    await this.update();
  }
  async end() {
    this.isOver = true;
    await this.update();
    this.finish();
  }
  /** Something is said to the user, or asked: that lies above it. */
  async giveWay(closed: Promise<unknown>) {
    this.messages++;
    closed.then(() => {
      this.messages--;
      this.update();
    });
    await this.update();
  }
  private async update() {
    const { drawn } = this;
    if (this.isWanted && !this.isOver && !this.messages) {
      this.drawn ??= this.draw();
    } else if (drawn) {
      this.drawn = undefined;
      await (await drawn).dismiss();
    }
  }
}

@Injectable({ providedIn: 'root' })
export class Covers {
  private loadings = inject(LoadingController);
  private router = inject(Router);
  private taps = inject(Taps);
  private translate = inject(TranslationService);
  /** That of the page in view: one at a time. */
  current?: Cover;
  /** The dialog or message closed last leaves the screen: two that leave together would leave the page hidden from screen readers. */
  closing?: Promise<unknown>;

  constructor() {
    this.router.events.subscribe((event) => event instanceof NavigationEnd && event.id !== this.current?.navigation && this.current?.end());
  }

  /** Covers the page in view, unless a call of it does so already. It goes when the page is left, whatever becomes of its call. */
  begin(): Cover | undefined {
    const navigation = this.router.currentNavigation()?.id;
    const { current } = this;
    if (current && !current.isOver) {
      if (!navigation || navigation === current.navigation) return undefined;
      current.end(); // the next page begins before the last one has left
    }
    const cover = new Cover(() => this.draw(), navigation);
    this.taps.hold(cover.over);
    return (this.current = cover);
  }
  private async draw(): Promise<HTMLIonLoadingElement> {
    await this.closing;
    const cover = await this.loadings.create({ message: `${this.translate.instant('DIALOG.LOADING')}...`, animated: false });
    await cover.present();
    return cover;
  }
}
