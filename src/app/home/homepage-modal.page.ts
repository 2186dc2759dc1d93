/*
 * Lists the records behind one counter of the board, with one page for many kinds of record. The
 * parameter `p` picks a counter, whose `rows` picks a layout from `kinds` and whose role decides
 * the source: counters of a role take the rows that came with the board in HomeService, the shared
 * ones page through the server. The template then prints each row by the lines of its layout and
 * links it by `opens`. When no counter fits the user, `list` stays unset and the page shows that
 * there is no result.
 */
import { Component, Input, OnInit, inject } from '@angular/core';
import { TranslationService } from '../core/translation.service';
import { UserService } from '../core/user.service';
import { PagedList } from '../shared/list/paged-list';
import { UI } from '../shared/ui';
import { counters } from './counters';
import { HomeService } from './home.service';

/** Fields of a record, shown side by side; the value of a labelled line may have a unit. */
type Line = string[] | { label: string; field: string; unit?: string };
/**
 * How one kind of row is drawn and opened. The first of `lines` becomes the heading and the others
 * follow below, so there must be at least one.
 */
interface Kind {
  lines: Line[];
  /** Where a row leads: the page, and the field that names the record. */
  opens: [page: string, field: string];
}

const request = ['mr_id', 'mr_name'];
const workOrder = ['wo_id', 'wo_name'];
const asset = ['asset_code', 'asset_name'];
const type = ['type_code', 'type_name'];
const sparePart = ['sp_code', 'sp_name'];
const partDetails: Line = { label: 'SP_P.SPECIFICATIONS', field: 'sp_specification' };
/**
 * `unit` names a field too, not a text: a row with quantity 5 and `sp_unit` "pcs" reads "label: 5
 * pcs".
 */
const quantity = (label: string, field: string): Line => ({ label, field, unit: 'sp_unit' });
const inStock = quantity('SP_P.CURRENT_QUANTITY', 'sp_current_quantity');
const needed = [inStock, quantity('SP_P.PLANNED_QUANTITY', 'wo_sp_planned_quantity'), quantity('ISSUE_P.QUANTITY', 'qty_issue')];

const requestPage: Kind['opens'] = ['/request/request-view', 'mr_id'];
const workOrderPage: Kind['opens'] = ['/maintenance/work-order-execute', 'wo_id'];
const sparePartPage: Kind['opens'] = ['/stock/spare-part', 'sp_code'];

/**
 * `satisfies` checks each layout but keeps the exact keys, so `RowKind` is the union of these
 * names; a plain type annotation would widen it to any string.
 */
const kinds = {
  requestWithPriority: { lines: [request, asset, ['priority_code', 'priority_name'], ['mr_request_time']], opens: requestPage },
  plannedWorkOrder: { lines: [workOrder, asset, type, ['wo_schedule_time'], ['wo_target_time']], opens: workOrderPage },
  finishedWorkOrder: { lines: [workOrder, request, asset, type, ['wo_failure_time'], ['wo_finish_time']], opens: workOrderPage },
  plannedTransaction: {
    lines: [sparePart, partDetails, workOrder, { label: 'SCHEDULE_TIME', field: 'wo_schedule_time' }, ...needed],
    opens: sparePartPage,
  },
  shortage: { lines: [sparePart, partDetails, ...needed], opens: sparePartPage },
  toPurchase: {
    lines: [sparePart, partDetails, inStock, quantity('SP_P.MINIMUM_QUANTITY', 'sp_minimum_quantity')],
    opens: sparePartPage,
  },
  request: { lines: [request, asset, ['mr_request_time']], opens: requestPage },
  workOrder: { lines: [workOrder, asset, ['wo_schedule_time']], opens: workOrderPage },
  sparePart: { lines: [sparePart], opens: sparePartPage },
  permit: { lines: [['permit_id', 'wp_name'], workOrder], opens: ['/maintenance/permits', 'permit_id'] },
  certificate: {
    lines: [
      ['certificate_id', 'certificate_number', 'certificate_name'],
      ['employee_code', 'employee_name'],
    ],
    opens: ['/risks/certificate', 'certificate_id'],
  },
} satisfies Record<string, Kind>;
export type RowKind = keyof typeof kinds;

/** The records behind one number of a board. */
@Component({
  selector: 'app-homepage-modal',
  imports: [UI],
  template: `
    <app-header [heading]="title" />
    @if (list) {
      <app-list [list]="list" [searchable]="false">
        <ng-template [rowOf]="list" let-row>
          <ion-item button [routerLink]="[kind.opens[0], row[kind.opens[1]]]">
            <ion-label class="ion-text-wrap">
              <h2>{{ text(row, kind.lines[0]) }}</h2>
              @for (line of kind.lines.slice(1); track $index) {
                <p>{{ text(row, line) }}</p>
              }
            </ion-label>
          </ion-item>
        </ng-template>
      </app-list>
    } @else {
      <ion-content><app-loading-status [noResult]="true" /></ion-content>
    }
  `,
})
export default class HomepageModalPage implements OnInit {
  private home = inject(HomeService);
  private translate = inject(TranslationService);
  private userService = inject(UserService);
  @Input() p = '';
  title = 'HOMEPAGE';
  /**
   * Set whenever `list` is set; the template reads it only where `list` exists.
   */
  kind!: Kind;
  /** None for an address that the user's board doesn't lead to. */
  list?: PagedList;

  ngOnInit() {
    const { homepage } = this.userService.user;
    // A homepage of 2 becomes undefined and matches counters without a role, while 3 matches those
    // of role 3.
    const role = [0, 3].includes(homepage) ? homepage : undefined; // all other roles share their counters
    const counter = counters[this.p];
    // `browseData` puts `p` into the path of a request, so this check has to come first: only a
    // key of `counters` with rows and a fitting role gets past it.
    if (!counter?.rows || counter.role !== role) return;
    this.title = counter.title ?? counter.label;
    this.kind = kinds[counter.rows];
    this.list = counter.role === undefined ? this.serverList() : this.boardList(counter.field);
  }

  /** A reply that tells no page size is the whole list. */
  private serverList() {
    const list: PagedList = new PagedList(async ({ p }) => {
      const reply = await this.home.browseData(this.p, p);
      // The page size is known only from the reply, so the list learns it before it receives the
      // rows. With Infinity no number of rows fills a page.
      list.size = reply.data.itemsPerPage ?? Infinity;
      return reply;
    });
    return list;
  }
  /** The rows came with the board; only a second reading asks the server. */
  private boardList(field: string) {
    // True lets the first reading use the dashboard in memory. If this page is opened before any
    // board was read, it is false and the first reading loads the board.
    let read = this.home.indicators_loaded;
    return new PagedList(async () => {
      // Replaces the dashboard in the shared service, so the home page shows the new numbers as
      // well.
      if (!read) await this.home.loadHomepage(true);
      read = false;
      return { data: { items: this.home.dashboard[field] } };
    }, Infinity);
  }

  text(row: any, line: Line): string {
    // The name of the field decides: a time is formatted for the user only if its field ends in
    // `_time`.
    const value = (field: string) => (field.endsWith('_time') ? this.userService.convertDateTime(row[field]) : row[field]);
    // `join` writes null and undefined as empty text, so a missing name leaves just the code.
    if (Array.isArray(line)) return line.map(value).join(' ');
    // Compared with null rather than tested for truth, so a quantity of 0 keeps its unit.
    const unit = line.unit && row[line.field] !== null ? row[line.unit] : '';
    return `${this.translate.instant(line.label)}: ${value(line.field) ?? ''} ${unit}`;
  }
}
