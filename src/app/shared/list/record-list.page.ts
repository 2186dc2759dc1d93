/*
 * Draws a list page from the `kind` it is given and turns server rows into tiles. The PagedList is
 * built with the component but calls its function only when a page is read, so `kind` must be set
 * by then. That function gets the kind's client from the injector, adds the kind's query fields
 * and passes each row through `tileOf`. A chosen filter or a searched scan starts the list again
 * from page 1.
 */
import { Component, Injector, Input, OnInit, inject, runInInjectionContext } from '@angular/core';
import { Router } from '@angular/router';
import { words } from '../../core/labels';
import { UserService } from '../../core/user.service';
import { StatusCatalog } from '../../services/records/status';
import { PictureComponent } from '../files/picture.component';
import { UI } from '../ui';
import { PagedList } from './paged-list';
import type { RecordList, Tile } from './record-list';
import type { Segment } from './segments.component';

/** All records of a kind, as its `RecordList` says. */
@Component({
  selector: 'app-record-list',
  imports: [UI, PictureComponent],
  template: `
    <app-header [heading]="kind.title" />
    <app-list
      [list]="list"
      [form]="kind.right ? (kind.form ?? kind.page) : ''"
      [right]="kind.right"
      [scan]="kind.scanToOpen ?? kind.scanToSearch ?? ''"
      (scanned)="scanned($event)"
    >
      @if (filters.length) {
        <app-segments [list]="list" [segments]="filters" [(value)]="filter" />
      }
      <ng-template [rowOf]="list" let-row>
        <ion-item [routerLink]="[kind.page, row.code]">
          @if (row.picture) {
            <app-picture slot="end" [path]="row.picture" />
          }
          <ion-label class="ion-text-wrap">
            <h2>{{ row.text }}</h2>
            @for (note of row.notes; track $index) {
              <p>{{ note[0] && (note[0] | translate) + ': ' }}{{ note[1] }}</p>
            }
            @if (kind.badge) {
              <div class="orb-badges">
                @if (row.time) {
                  <span class="orb-note">{{ row.time | convertDatetime: 'date_time_s' }}</span>
                }
                <app-badge-status [type]="kind.badge" [status]="row.status ?? null" />
              </div>
            }
          </ion-label>
        </ion-item>
      </ng-template>
    </app-list>
  `,
})
export default class RecordListPage implements OnInit {
  private injector = inject(Injector);
  private router = inject(Router);
  private userService = inject(UserService);
  @Input({ required: true }) kind!: RecordList;
  filters: Segment[] = [];
  /** The chosen one; none for all. */
  filter = '';
  list = new PagedList(async (query) => {
    const { service, query: more } = this.kind;
    // The kind's fields are spread last, so one called `q` or `p` would replace the list's own.
    const { data } = await this.injector.get(service).browse({ ...query, ...this.inside(() => more?.(this.filter)) });
    // The reply's other fields stay, since PagedList looks there for `haveMore` and `isCut`.
    return { data: { ...data, items: data.items.map((row) => this.tileOf(row)) } };
  });

  ngOnInit() {
    const { filters = [] } = this.kind;
    const values = typeof filters === 'function' ? this.inside(filters) : filters;
    // A numeric filter needs `badge`, which picks the status table that names it; a text is its
    // own label.
    const nameOf = (value: number | string) => (typeof value === 'number' ? StatusCatalog[this.kind.badge!][value].name : value);
    const named = values.map((value) => ({ value: String(value), label: nameOf(value) }));
    // The empty value equals the initial `filter`, so ALL is chosen at first. Without filters no
    // segments are drawn.
    this.filters = named.length ? [...named, { value: '', label: 'ALL' }] : [];
  }
  scanned(code: string) {
    if (this.kind.scanToOpen) return this.router.navigate([this.kind.page, code]);
    // Set before the reading starts, because the query takes the search text at that moment.
    this.list.myInput = code;
    return this.list.initializeList();
  }

  /**
   * `inject` works in `call` only up to its first await.
   */
  private inside<T>(call: () => T): T {
    return runInInjectionContext(this.injector, call);
  }
  private tileOf(row: any) {
    const { name, label, status, has_pic, path, base64 } = row;
    const code = row.code ?? row.id;
    const text = name === undefined && label ? label : words(code, name);
    const picture = has_pic === 1 ? (path ?? base64) : '';
    // The kind's tile comes last and replaces these defaults field by field.
    const tile: Partial<Tile> = { code, status, picture, text, ...this.kind.tile?.(row) };
    const notes = tile.notes?.map((note): [string, string] => {
      const [label, value] = Array.isArray(note) ? note : ['', note];
      return [label, this.shown(value)];
    });
    return { ...tile, notes: notes?.filter(([, value]) => value) };
  }
  /** A note may hold a date among its words: it shows in the user's pattern. */
  private shown(value: unknown): string {
    // Hides the imported `words` in this method. Null and undefined become one empty word.
    const words = String(value ?? '').split(' ');
    return words.map((word) => this.userService.display(word)).join(' ');
  }
}
