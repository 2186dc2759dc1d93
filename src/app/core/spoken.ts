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

/** Tells whether what a row opens or chooses is open or chosen: the framework hands only a row's name on to its button. */
@Directive({ selector: 'ion-item[expanded], ion-item[pressed]' })
export class RowStateDirective implements OnChanges {
  private row: HTMLElement = inject(ElementRef).nativeElement;
  private zone = inject(NgZone);
  @Input() expanded?: boolean;
  @Input() pressed?: boolean;

  ngOnChanges() {
    this.zone.runOutsideAngular(() => requestAnimationFrame(() => this.tell()));
  }
  private tell() {
    const button = this.row.shadowRoot?.querySelector('.item-native');
    if (!button) return void (this.row.isConnected && requestAnimationFrame(() => this.tell()));
    button.ariaExpanded = this.expanded === undefined ? null : String(this.expanded);
    button.ariaPressed = this.pressed === undefined ? null : String(this.pressed);
  }
}
