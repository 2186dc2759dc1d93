import {
  AfterViewChecked,
  Component,
  ContentChild,
  ElementRef,
  EventEmitter,
  Input,
  OnInit,
  Output,
  ViewChild,
  inject,
} from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IONIC } from '../../core/ionic';
import { UserService } from '../../core/user.service';
import { Api } from '../../services/api';
import { BarcodeScannerService } from '../../services/device/scanner';
import { LoadingStatusComponent } from '../page/loading-status.component';
import { PagedList, letGo } from './paged-list';
import { RowDirective } from './row.directive';

/**
 * The body of a list page or picker: search, rows by the given template, pull, scroll, retry, end line.
 * What stands inside besides the template (segments, filters) goes with the rows, above them; `ion-buttons` stand beside the search.
 * Above a list in use nothing may come or go: the next tap would hit another row.
 */
@Component({
  selector: 'app-list',
  imports: [IONIC, LoadingStatusComponent],
  styles: `
    :host {
      display: contents;
    }
    [role='listitem'] {
      content-visibility: auto;
      contain-intrinsic-size: auto 72px;
    }
    /* What a row draws at its own lower edge may be cut off. */
    [role='listitem'] + [role='listitem'] {
      border-top: 1px solid;
      border-image: linear-gradient(to right, var(--orb-surface) var(--orb-4), var(--orb-line) var(--orb-4)) 1;
    }
    [role='listitem']:empty {
      display: none;
    }
    ion-toolbar,
    .filters:not(:empty) {
      border-bottom: 1px solid var(--orb-line);
      background: var(--ion-toolbar-background);
    }
  `,
  template: `
    @if (searchable) {
      <ion-toolbar>
        <ion-searchbar
          debounce="500"
          enterkeyhint="search"
          showCancelButton="focus"
          cancelButtonIcon="arrow-back"
          [placeholder]="'SEARCH' | translate"
          [(ngModel)]="list.myInput"
          (ionInput)="list.initializeList()"
        />
        <ng-content select="ion-buttons" ngProjectAs="ion-buttons" />
        @if (form && mayAdd) {
          <ion-buttons slot="end">
            <ion-button [attr.aria-label]="'ADD' | translate" [routerLink]="form"><ion-icon slot="icon-only" name="add" /></ion-button>
          </ion-buttons>
        }
        @if (scan) {
          <ion-buttons slot="end">
            <ion-button [attr.aria-label]="'TASK_P.SCAN' | translate" (click)="scanQRcode()"
              ><ion-icon slot="icon-only" name="scan"
            /></ion-button>
          </ion-buttons>
        }
      </ion-toolbar>
    }
    <ion-content>
      <ion-refresher slot="fixed" (ionRefresh)="refresh($event)"><ion-refresher-content /></ion-refresher>
      <div class="filters"><ng-content /></div>
      <app-loading-status [loading_status]="list.loading_status" [noResult]="list.noResult" (clickRetry)="list.initializeList()" />
      @if (list.items.length) {
        <div role="list" [attr.tabindex]="opensNothing ? 0 : null">
          @for (row of list.items; track $index) {
            <div role="listitem">
              <ng-container *ngTemplateOutlet="rowTemplate.template; context: { $implicit: row, before: list.items[$index - 1] }" />
            </div>
          }
        </div>
      }
      @if (!list.haveMore && list.items.length) {
        <p class="orb-end">{{ (list.complete ? 'DIALOG.LAST_RESULT_REACHED' : 'DIALOG.SEARCH_FOR_MORE') | translate }}</p>
      }
      <ion-infinite-scroll [disabled]="!list.haveMore" (ionInfinite)="more($event)"><ion-infinite-scroll-content /></ion-infinite-scroll>
    </ion-content>
  `,
})
export class ListComponent<Row> implements OnInit, AfterViewChecked {
  private api = inject(Api);
  private barcodeScanner = inject(BarcodeScannerService);
  private host: HTMLElement = inject(ElementRef).nativeElement;
  private userService = inject(UserService);
  private readAfter = -1;
  private shown?: unknown[];
  /** The rows are only read. Then the list itself takes the focus, or nobody could scroll it by keyboard. */
  opensNothing = false;
  @Input({ required: true }) list!: PagedList<Row>;
  @Input() searchable = true;
  /** Where a new record is written. The button shows to those who have the user right for it, if it takes one. */
  @Input() form?: string;
  @Input() right?: number;
  /** Shows the scanner beside the search: what the user is asked to scan. */
  @Input() scan = '';
  /** A page that listens gets the code; otherwise it becomes the search text. */
  @Output() scanned = new EventEmitter<string>();
  @ContentChild(RowDirective) rowTemplate!: RowDirective<Row>;
  @ViewChild(IonContent) private content!: IonContent;

  get mayAdd(): boolean {
    return this.right === undefined || this.userService.getUserRight(this.right) === 2;
  }
  async ngOnInit() {
    const page = this.host.closest('ion-router-outlet > *');
    if (page) this.api.clearCache(); // a list page always asks the server; only pickers are answered from memory
    this.readAfter = this.api.writes;
    // Coming back to the page: what was written meanwhile shows.
    page?.addEventListener('ionViewWillEnter', async () => {
      const { writes } = this.api;
      if (this.readAfter === writes) return;
      await this.list.doRefresh();
      this.readAfter = writes;
    });
    try {
      await this.list.initializeList();
    } finally {
      setTimeout(() => this.showChosen());
    }
  }

  ngAfterViewChecked() {
    if (this.shown === this.list.items) return;
    this.shown = this.list.items;
    setTimeout(() => {
      this.opensNothing = !this.host.querySelector('[role=listitem] :is(.ion-focusable, button)');
      this.fill();
    }, 300);
  }

  async scanQRcode() {
    const code = await this.barcodeScanner.scan(this.scan);
    if (!code) return;
    if (this.scanned.observed) return this.scanned.emit(code);
    this.list.myInput = code;
    await this.list.initializeList();
  }
  refresh(pull: Event) {
    this.api.clearCache();
    this.readAfter = this.api.writes;
    return letGo(pull, this.list.doRefresh());
  }
  more(scroll: Event) {
    return letGo(scroll, this.list.infiniteList());
  }

  /** The chosen one of many segments may lie beyond the edge. */
  private showChosen() {
    for (const chosen of this.host.querySelectorAll('.segment-scrollable .segment-button-checked')) {
      chosen.scrollIntoView({ block: 'nearest', inline: 'center' });
    }
  }

  /** Reads the next page while the rows don't fill the screen: scrolling, which asks for it, isn't possible yet. */
  async fill() {
    const area = await this.content.getScrollElement();
    const short = area.clientHeight > 0 && area.scrollHeight <= area.clientHeight;
    const { items, haveMore, loading_status } = this.list;
    const isDrawn = items === this.shown && items.length > 0;
    if (short && isDrawn && haveMore && !loading_status) await this.list.infiniteList();
  }
}
