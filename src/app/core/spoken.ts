import { Directive, ElementRef, Input, NgZone, OnChanges, inject } from '@angular/core';
import { TranslationService } from './translation.service';

/** An icon stands beside a text or in a button with a name. One that says something itself carries `aria-hidden="false"` and a label. */
@Directive({ selector: 'ion-icon, ion-spinner', host: { 'aria-hidden': 'true' } })
export class SilentDirective {}

/** The framework names the parts of a search bar in English only. */
@Directive({ selector: 'ion-searchbar' })
export class SearchbarNamesDirective {
  private translate = inject(TranslationService);
  private searchbar: HTMLIonSearchbarElement = inject(ElementRef).nativeElement;

  constructor() {
    this.searchbar.cancelButtonText = this.translate.instant('CANCEL');
    this.name();
  }
  private async name() {
    const input = await this.searchbar.getInputElement();
    input.ariaLabel = this.translate.instant('SEARCH');
    this.searchbar.querySelector('.searchbar-clear-button')!.ariaLabel = this.translate.instant('CLEAR');
  }
}

/** The framework draws a component a moment after Angular has made it. */
function whenDrawn(host: HTMLElement, part: string, tell: (drawn: HTMLElement) => void) {
  requestAnimationFrame(() => {
    const drawn = host.shadowRoot?.querySelector<HTMLElement>(part);
    if (drawn) tell(drawn);
    else if (host.isConnected) whenDrawn(host, part, tell);
  });
}

/** The title of a group of rows, without the buttons beside it, is a heading: screen readers go from one to the next. */
@Directive({ selector: 'ion-item-divider' })
export class DividerHeadingDirective {
  constructor() {
    const divider: HTMLElement = inject(ElementRef).nativeElement;
    inject(NgZone).runOutsideAngular(() =>
      whenDrawn(divider, '.item-divider-wrapper', (title) => Object.assign(title, { role: 'heading', ariaLevel: '2' })),
    );
  }
}

/** The framework marks the chosen day as only lists and tables may: it is a pressed button. */
@Directive({ selector: 'ion-datetime' })
export class PressedDayDirective {
  constructor() {
    const calendar = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement.shadowRoot!;
    const tell = () =>
      calendar.querySelectorAll('.calendar-day').forEach((day) => {
        day.ariaSelected = null;
        day.ariaPressed = String(day.classList.contains('calendar-day-active'));
      });
    inject(NgZone).runOutsideAngular(() =>
      new MutationObserver(tell).observe(calendar, { subtree: true, childList: true, attributeFilter: ['class'] }),
    );
  }
}

/** Tells whether what a row opens or chooses is open or chosen: the framework hands only a row's name on to its button. */
@Directive({ selector: 'ion-item[expanded], ion-item[pressed]' })
export class RowStateDirective implements OnChanges {
  private row: HTMLElement = inject(ElementRef).nativeElement;
  private zone = inject(NgZone);
  @Input() expanded?: boolean;
  @Input() pressed?: boolean;

  ngOnChanges() {
    const { expanded, pressed } = this;
    this.zone.runOutsideAngular(() =>
      whenDrawn(this.row, '.item-native', (button) => {
        button.ariaExpanded = expanded === undefined ? null : String(expanded);
        button.ariaPressed = pressed === undefined ? null : String(pressed);
      }),
    );
  }
}
