import { Component, Input, inject } from '@angular/core';
import { IabService } from '../../core/iab.service';
import { isMarkup } from '../values';

/**
 * A text that somebody else wrote, formatted or plain. Whatever it holds stays inside its own box: it can't lie over the
 * app's buttons, and a link in it opens outside.
 */
@Component({
  selector: 'app-text',
  host: { '(click)': 'follow($event)' },
  styles: `
    :host {
      display: block;
      overflow: auto hidden;
      contain: content;
    }
  `,
  template: `
    @if (isMarkup(text)) {
      <div [innerHTML]="text"></div>
    } @else {
      <div class="orb-wrap">{{ text }}</div>
    }
  `,
})
export class TextComponent {
  private iab = inject(IabService);
  @Input({ required: true }) text!: string | null | undefined;
  isMarkup = isMarkup;

  follow(tap: Event) {
    const link = (tap.target as Element).closest('a');
    if (!link) return;
    tap.preventDefault();
    tap.stopPropagation();
    if (/^https?:/.test(link.href)) this.iab.openBrowser(link.href);
  }
}
