/*
 * Searches spare parts, assets, parameters and work orders with one request and opens the hit that
 * is tapped. Typed text, a scanned code and the asset code of a tag all end up in `list.myInput`
 * and go through `initializeList`; the paged list holds the hits of all kinds mixed, and the
 * template splits them again. Opening a hit adds it to a history in storage, which is shown while
 * the search field is empty. A scanned web address is opened instead of searched, with the user's
 * token added if it lies on the app's own server.
 */
import { Component, Input, OnInit, ViewChild, inject } from '@angular/core';
import { Router } from '@angular/router';
import { IonSearchbar } from '@ionic/angular/ion-searchbar';
import { BasicService } from '../core/basic.service';
import { DialogService } from '../core/dialog.service';
import { IabService } from '../core/iab.service';
import { StorageService } from '../core/storage.service';
import { UrlService } from '../core/url.service';
import { UserService } from '../core/user.service';
import { BarcodeScannerService } from '../services/device/scanner';
import { PictureComponent } from '../shared/files/picture.component';
import { NfcModalComponent, NfcReadResult } from '../shared/inputs/nfc-modal.component';
import { PagedList, letGo } from '../shared/list/paged-list';
import { UI } from '../shared/ui';
import { HomeService, SearchHit, SearchReply } from './home.service';

type HitKind = 'sp' | 'asset' | 'parameter' | 'wo';
/**
 * The picture is left out, so the stored history holds only short texts.
 */
interface SearchHistoryEntry extends Omit<SearchHit, 'base64'> {
  type: HitKind;
}

/**
 * The order here is the order of the sections on the page. `type` marks hits and history entries,
 * `hits` is the key in the reply, and the two differ for assets and parameters. Stored entries
 * carry `type`, so renaming one would leave old entries without a page to open.
 */
const kinds: { type: HitKind; hits: keyof Omit<SearchReply, 'pageIndex' | 'rowCount'>; title: string; page: string }[] = [
  { type: 'sp', hits: 'sp', title: 'SPARE_PARTS', page: '/stock/spare-part' },
  { type: 'asset', hits: 'assets', title: 'MENU.ASSETS', page: '/assets/register' },
  { type: 'parameter', hits: 'parameters', title: 'MENU.PARAMETERS', page: '/assets/parameter' },
  { type: 'wo', hits: 'wo', title: 'MENU.WORK_ORDERS', page: '/maintenance/work-order-execute' },
];

/** Finds spare parts, assets, parameters and work orders by a text, a code or a tag. */
@Component({
  selector: 'app-homepage-search-modal',
  imports: [UI, PictureComponent],
  styles: `
    .heading {
      display: flex;
      align-items: center;
      justify-content: space-between;
    }
  `,
  template: `
    <app-header heading="SEARCH" />
    <ion-toolbar>
      <ion-searchbar debounce="500" enterkeyhint="search" placeholder=" " [(ngModel)]="list.myInput" (ionInput)="initializeList()" />
      <ion-buttons slot="end">
        @if (basic.readsTags) {
          <ion-button [attr.aria-label]="'DIALOG.SCANNING_NFC_TAG' | translate" (click)="scnNfc()">
            <ion-icon slot="icon-only" name="radio-outline" />
          </ion-button>
        }
        <ion-button [attr.aria-label]="'TASK_P.SCAN' | translate" (click)="scanQRcode()">
          <ion-icon slot="icon-only" name="scan" />
        </ion-button>
      </ion-buttons>
    </ion-toolbar>
    <ion-content>
      <ion-refresher slot="fixed" (ionRefresh)="doRefresh($event)"><ion-refresher-content /></ion-refresher>
      <app-loading-status
        [loading_status]="list.loading_status"
        [noResult]="!!list.myInput && list.noResult"
        (clickRetry)="initializeList()"
      />
      @if (!list.myInput && history.length) {
        <h2 class="orb-heading heading">
          {{ 'HISTORY' | translate }}
          <ion-button fill="clear" [attr.aria-label]="'DELETE' | translate" (click)="clearHistory()">
            <ion-icon slot="icon-only" name="trash-outline" />
          </ion-button>
        </h2>
        <ion-list>
          @for (entry of history; track $index) {
            <ion-item button [detail]="true" (click)="openHistory(entry)">
              <ion-icon slot="start" name="time-outline" />
              <ion-label class="ion-text-wrap">{{ entry.code }} {{ entry.name }}</ion-label>
            </ion-item>
          }
        </ion-list>
      }
      @for (kind of kinds; track kind.type) {
        @let hits = hitsOf(kind.type);
        @if (hits.length) {
          <ion-item-divider>{{ kind.title | translate }}</ion-item-divider>
          <ion-list>
            @for (hit of hits; track $index) {
              <ion-item button [detail]="true" (click)="openObj(kind.type, hit)">
                <ion-label class="ion-text-wrap">
                  <h2>{{ hit.code }} {{ hit.name }}</h2>
                  @if (kind.type === 'wo') {
                    <p>{{ hit.time | convertDatetime: 'date_time_s' }}</p>
                    <app-badge-status [status]="hit.status!" />
                  }
                </ion-label>
                @if (hit.base64) {
                  <app-picture slot="end" [path]="hit.base64" />
                }
              </ion-item>
            }
          </ion-list>
        }
      }
      @if (list.complete && list.items.length) {
        <p class="orb-end">{{ 'DIALOG.LAST_RESULT_REACHED' | translate }}</p>
      }
      <ion-infinite-scroll [disabled]="!list.haveMore || !list.items.length" (ionInfinite)="infiniteList($event)">
        <ion-infinite-scroll-content />
      </ion-infinite-scroll>
    </ion-content>
  `,
})
export default class HomepageSearchModalPage implements OnInit {
  private barcodeScanner = inject(BarcodeScannerService);
  private dialogCtrl = inject(DialogService);
  private home = inject(HomeService);
  private iab = inject(IabService);
  private router = inject(Router);
  private storage = inject(StorageService);
  private url = inject(UrlService);
  private userService = inject(UserService);
  basic = inject(BasicService);
  /** Start with a scan, or with a tag. */
  @Input() scan?: string;
  @Input() nfc?: string;
  @ViewChild(IonSearchbar) private searchbar!: IonSearchbar;

  /**
   * Templates see only members of the class, hence this copy of the constant.
   */
  readonly kinds = kinds;
  /**
   * Newest first, as `openObj` puts entries at the front.
   */
  history: SearchHistoryEntry[] = [];
  /** Several people may use this phone. */
  private historyKey = `velto_search_history_${this.userService.getUserId()}_${this.url.purl}`;
  /**
   * The router knows the current navigation only while it runs, so this is read during
   * construction. With no previous page it is an empty text, and then no scan starts by itself.
   */
  private cameFrom = String(this.router.currentNavigation()?.previousNavigation?.finalUrl ?? '');

  /** The hits of all kinds; the server pages them together. */
  list = new PagedList<{ type: HitKind; hit: SearchHit }>(async ({ p, itemsPerPage, q }) => {
    const { data } = await this.home.browseSearch({ p, itemsPerPage, q });
    // Each hit is tagged with its kind because one list holds them all.
    const items = kinds.flatMap(({ type, hits }) => data[hits].map((hit) => ({ type, hit })));
    // The rows of all kinds count together: with 15 per page, a `rowCount` of 15 means that more
    // may follow, while 9 ends the list.
    return { data: { items, haveMore: data.rowCount >= itemsPerPage } };
  });

  async ngOnInit() {
    // Awaited before a scan or tag can bring up hits, since `openObj` builds the new history on
    // this one.
    this.history = (await this.storage.get(this.historyKey)) ?? [];
    // One start is chosen, a scan before a tag, and the scan only if the user came from a tab.
    // Otherwise the search field gets the focus, after a delay, because the view doesn't exist yet
    // when this method begins.
    if (this.scan && this.cameFrom.includes('/tab')) await this.scanQRcode();
    else if (this.nfc) await this.scnNfc();
    else setTimeout(() => this.searchbar.setFocus(), 300);
  }

  async initializeList() {
    // An empty text isn't sent to the server; emptying the list makes room for the history.
    if (this.list.myInput) await this.list.initializeList();
    else this.list.show([]);
  }
  infiniteList(scroll: Event) {
    return letGo(scroll, this.list.infiniteList());
  }
  doRefresh(pull: Event) {
    return letGo(pull, this.initializeList());
  }
  /**
   * Keeps the server's order within a kind. Hits of a further page join their own section, so they
   * can appear above rows that were already there.
   */
  hitsOf(kind: HitKind): SearchHit[] {
    return this.list.items.filter(({ type }) => type === kind).map(({ hit }) => hit);
  }

  async scanQRcode() {
    const text = await this.barcodeScanner.scan(undefined, { allowURL: true });
    // Without a text, the present search stays as it was.
    if (!text) return;
    if (isOpenUrl(text)) await this.iab.create(this.withToken(text));
    else await this.search(text);
  }
  async scnNfc() {
    const read = await this.dialogCtrl.open<NfcReadResult>(NfcModalComponent, { isAsset: true }, 'orb-audioModal');
    // A closed dialog or a tag without an asset changes nothing.
    if (read?.asset) await this.search(read.asset.asset_code);
  }
  /**
   * Setting the text in code doesn't fire the search bar's input event, so the search has to be
   * started here.
   */
  private async search(text: string) {
    this.list.myInput = text;
    await this.initializeList();
  }
  /** The server's own pages know the user by his token; nobody else gets it. */
  private withToken(text: string): string {
    // `new URL` throws on a text that is no address, so callers must have checked it with
    // `isOpenUrl`.
    const address = new URL(text);
    const { access_token } = this.userService;
    // An origin is scheme, host and port together, so the same host under another scheme or port
    // doesn't get the token.
    if (address.origin !== new URL(this.url.purl).origin || !access_token || access_token === 'offline_token') return text;
    // `?a=1` becomes `?a=1&token=…` and an empty query `?token=…`. Setting `search` keeps a `#`
    // part behind the query, and the encoding keeps signs such as `&` or `+` in the token from
    // being misread.
    address.search += `${address.search ? '&' : '?'}token=${encodeURIComponent(access_token)}`;
    return address.href;
  }

  async openObj(type: HitKind, { code, name, status, time }: SearchHit) {
    // Kind and code together make an entry unique, as two kinds may share a code. A hit opened
    // again keeps its old place.
    if (!this.history.some((entry) => entry.type === type && entry.code === code)) {
      await this.storeHistory([{ type, code, name, status, time }, ...this.history]);
    }
    await this.openHistory({ type, code });
  }
  openHistory({ type, code }: Pick<SearchHistoryEntry, 'type' | 'code'>) {
    return this.router.navigate([kinds.find((kind) => kind.type === type)!.page, code]);
  }
  async clearHistory() {
    if (await this.dialogCtrl.ask('DIALOG.ARE_YOU_SURE')) await this.storeHistory([]);
  }
  /**
   * The page shows the new history at once, before storage has finished. An empty history is
   * stored as null, which `ngOnInit` reads back as an empty list.
   */
  private async storeHistory(history: SearchHistoryEntry[]) {
    this.history = history;
    await this.storage.set(this.historyKey, history.length ? history : null);
  }
}

function isOpenUrl(text: string): boolean {
  // Both tests are needed: a code such as "WO:12" also parses as a URL, with "wo" as its scheme,
  // and a bare web scheme without a host passes the pattern but doesn't parse.
  return /^https?:\/\//i.test(text) && URL.canParse(text);
}
