/*
 * Shows the intro slides side by side and then hands over to the login page. Swiping is plain CSS:
 * a row that scrolls sideways and snaps to sections of full width, so no code here follows the
 * current slide. The template runs through the same array twice, once for the sections and once
 * inside each section for its dots. Both the skip button and the button on the last slide end in
 * goToHome.
 */
import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';

/** What the app is for, in three pictures. */
@Component({
  selector: 'app-welcome-slider',
  imports: [IonButton, IonContent],
  styles: `
    ion-content {
      --padding-start: 0;
      --padding-end: 0;
    }
    .skip {
      position: absolute;
      top: max(env(safe-area-inset-top), 8px);
      right: 8px;
      z-index: 1;
    }
    .slides {
      display: flex;
      height: 100%;
      overflow-x: auto;
      scroll-snap-type: x mandatory;
      scrollbar-width: none;
    }
    section {
      position: relative;
      flex: 0 0 100%;
      scroll-snap-align: start;
      display: flex;
      flex-direction: column;
      align-items: center;
      justify-content: center;
      gap: var(--orb-5);
      padding: var(--orb-5);
      text-align: center;
    }
    section ion-button {
      position: absolute;
      bottom: max(env(safe-area-inset-bottom), 10vh);
    }
    img {
      width: min(80%, 320px);
    }
    h2 {
      margin: 0;
      font-size: var(--orb-title);
      font-weight: 700;
    }
    .dots {
      letter-spacing: 8px;
      color: var(--orb-quiet);
    }
    b {
      color: var(--ion-color-primary);
    }
  `,
  template: `
    <ion-content>
      <h1 class="orb-hidden">darevev</h1>
      <ion-button class="skip" fill="clear" (click)="goToHome()">跳过</ion-button>
      <div class="slides">
        @for (slide of slides; track slide.picture; let last = $last, i = $index) {
          <section>
            <img [src]="slide.picture" alt="" />
            <h2>{{ slide.heading }}</h2>
            <div class="dots" aria-hidden="true">
              @for (dot of slides; track dot.picture; let at = $index) {
                @if (at === i) {
                  <b>●</b>
                } @else {
                  ●
                }
              }
            </div>
            @if (last) {
              <ion-button size="large" (click)="goToHome()">立即体验</ion-button>
            }
          </section>
        }
      </div>
    </ion-content>
  `,
})
export default class WelcomeSliderPage {
  private nav = inject(NavController);
  /**
   * The order here is the order on screen. Both loops track by picture, so two slides must not
   * share one. The dots and the final button follow from the array: at index 1 of 3 the middle dot
   * is the highlighted one, and a fourth entry would add a dot everywhere and move the button to
   * the new last slide.
   */
  readonly slides = [
    { picture: 'assets/intro/slide1.svg', heading: '一键报修，尽在掌握' },
    { picture: 'assets/intro/slide2.svg', heading: '巡检保养，维护成本' },
    { picture: 'assets/intro/slide3.svg', heading: '报表在手，胸有成竹' },
  ];
  goToHome() {
    // Leads to the login, whatever the method's name says. As a new root with replaceUrl, it
    // leaves no slider to go back to.
    this.nav.navigateRoot('/login', { replaceUrl: true });
  }
}
