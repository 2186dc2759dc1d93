import {
  AfterContentInit,
  AfterViewChecked,
  Component,
  ContentChildren,
  ElementRef,
  Input,
  OnInit,
  QueryList,
  TemplateRef,
  ViewChild,
  inject,
} from '@angular/core';
import { IonContent } from '@ionic/angular';
import { IONIC } from '../core/ionic';
import { Api } from '../services/api';
import { BarcodeScannerService } from '../services/device/scanner';
import { LoadingStatusComponent } from './loading-status.component';
import { PagedList } from './paged-list';

/**
 * The body of a list page or picker: search, rows by the given template, pull, scroll, retry, end line.
 * What stands inside besides the template (segments, filters) shows above the rows, `ion-buttons` beside the search.
 */
@Component({
  selector: 'app-list',
  imports: [IONIC, LoadingStatusComponent],
  styles: `
    :host {
      display: contents;
    }
    ion-list > * {
      content-visibility: auto;
      contain-intrinsic-size: auto 72px;
    }
    .head {
      border-bottom: 1px solid var(--orb-line);
      background: var(--ion-toolbar-background);
    }
  `,
  template: `
    <div class="head">
      @if (searchable) {
        <ion-toolbar>
          <ion-searchbar
            debounce="500"
            enterkeyhint="search"
            [placeholder]="'SEARCH' | translate"
            [(ngModel)]="list.myInput"
            (ionInput)="list.initializeList()"
          />
          <ng-content select="ion-buttons" ngProjectAs="ion-buttons" />
          @if (scan) {
            <ion-buttons slot="end">
              <ion-button [attr.aria-label]="scan | translate" (click)="scanQRcode()"><ion-icon slot="icon-only" name="scan" /></ion-button>
            </ion-buttons>
          }
        </ion-toolbar>
      }
      <ng-content />
    </div>
    <ion-content>
      <ion-refresher slot="fixed" (ionRefresh)="refresh($event)"><ion-refresher-content /></ion-refresher>
      <app-loading-status [loading_status]="list.loading_status" [noResult]="list.noResult" (clickRetry)="list.initializeList()" />
      <ion-list>
        @for (row of list.items; track $index) {
          <ng-container *ngTemplateOutlet="rowTemplate; context: { $implicit: row, before: list.items[$index - 1] }" />
        }
      </ion-list>
      @if (list.complete && list.items.length) {
        <p class="orb-end">{{ 'DIALOG.LAST_RESULT_REACHED' | translate }}</p>
      }
      <ion-infinite-scroll [disabled]="!list.haveMore" (ionInfinite)="more($event)"><ion-infinite-scroll-content /></ion-infinite-scroll>
    </ion-content>
  `,
})
export class ListComponent implements OnInit, AfterContentInit, AfterViewChecked {
  private api = inject(Api);
  private barcodeScanner = inject(BarcodeScannerService);
  private host: HTMLElement = inject(ElementRef).nativeElement;
  private readAt = -1;
  private shown?: unknown[];
  @Input({ required: true }) list!: PagedList;
  @Input() searchable = true;
  /** Shows the scanner beside the search: what the user is asked to scan. */
  @Input() scan = '';
  @ContentChildren(TemplateRef) private templates!: QueryList<TemplateRef<unknown>>;
  rowTemplate!: TemplateRef<unknown>;
  @ViewChild(IonContent) private content!: IonContent;

  ngOnInit() {
    const page = this.host.closest('ion-router-outlet > *');
    if (page) this.api.clearCache(); // a list page always asks the server; only pickers are answered from memory
    this.readAt = this.api.writes;
    this.list.initializeList().finally(() => setTimeout(() => this.showChosen()));
    // Coming back to the page: what was written meanwhile shows.
    page?.addEventListener('ionViewWillEnter', () => {
      if (this.readAt === this.api.writes) return;
      this.readAt = this.api.writes;
      this.list.doRefresh();
    });
  }

  ngAfterContentInit() {
    // Blocks like `@for` around the filters are templates too, that of the rows stands last. Taken once: rows shown add their own.
    this.rowTemplate = this.templates.last;
  }

  ngAfterViewChecked() {
    if (this.shown === this.list.items) return;
    this.shown = this.list.items;
    setTimeout(() => this.fill(), 300);
  }

  async scanQRcode() {
    const code = await this.barcodeScanner.scan(this.scan);
    if (!code) return;
    this.list.myInput = code;
    await this.list.initializeList();
  }
  refresh(event: any) {
    this.api.clearCache();
    this.readAt = this.api.writes;
    return this.list.doRefresh().finally(() => event.target.complete());
  }
  more(event: any) {
    return this.list.infiniteList().finally(() => event.target.complete());
  }

  /** The chosen one of many segments may lie beyond the edge. */
  private showChosen() {
    for (const chosen of this.host.querySelectorAll('.segment-scrollable .segment-button-checked')) {
      chosen.scrollIntoView({ block: 'nearest', inline: 'center' });
    }
  }

  /** Rows too few to scroll would end the list: nothing could ask for the next page. */
  private async fill() {
    const area = await this.content.getScrollElement();
    const short = area.clientHeight > 0 && area.scrollHeight <= area.clientHeight;
    if (short && this.list.haveMore && !this.list.loading_status) await this.list.infiniteList();
  }
}
