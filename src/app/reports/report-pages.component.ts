/*
 * Draws a row of page buttons and emits the page that was pressed. The arrows only move the
 * visible range of buttons; they do not turn the page. With one page or none, nothing is drawn.
 */
import { Component, EventEmitter, Input, OnInit, Output } from '@angular/core';
import { IONIC } from '../core/ionic';
import { earlierPages, firstPages, laterPages } from './pages';

/** The buttons for the pages of a long table. */
@Component({
  selector: 'app-report-pages',
  imports: [IONIC],
  styles: `
    div {
      justify-content: flex-end;
      padding-top: var(--orb-3);
    }
    button {
      text-align: center;
    }
  `,
  template: `
    @if (total > 1) {
      <div class="orb-chips" role="group" [attr.aria-label]="name">
        @if (pages[0] !== 1) {
          <button type="button" class="orb-chip" [attr.aria-label]="'PREVIOUS' | translate" (click)="pages = earlier(pages)">
            &lt;&lt;
          </button>
        }
        @for (page of pages; track page) {
          <button type="button" class="orb-chip" [attr.aria-pressed]="page === +current" (click)="turn.emit(page)">{{ page }}</button>
        }
        @if (pages.at(-1) !== +total) {
          <button type="button" class="orb-chip" [attr.aria-label]="'NEXT' | translate" (click)="pages = later(pages, +total)">
            &gt;&gt;
          </button>
        }
      </div>
    }
  `,
})
export class ReportPagesComponent implements OnInit {
  @Input({ required: true }) name!: string;
  @Input() total = 0;
  @Input() current: number | string = 1;
  /**
   * The parent has to set current in response, as the component does not mark the new page by
   * itself.
   */
  @Output() turn = new EventEmitter<number>();
  pages: number[] = [];
  /**
   * A template can reach only members of its class, hence these references to the imported
   * functions.
   */
  earlier = earlierPages;
  later = laterPages;

  ngOnInit() {
    // Runs once, so total must be known by now. With 12 pages the buttons are 1 to 10, then 6 to
    // 10, then 11 and 12.
    this.pages = firstPages(this.total);
  }
}
