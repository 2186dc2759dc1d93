import { Component, Input, inject, OnInit } from '@angular/core';
import { IonModalToken } from '@ionic/angular/common';
import { IONIC } from '../../core/ionic';
import { ListReply } from '../../services/resource';
import { ListComponent } from '../list/list.component';
import { PageQuery, PagedList } from '../list/paged-list';
import { RowDirective } from '../list/row.directive';
import { Segment, SegmentsComponent } from '../list/segments.component';
import { HeaderComponent } from '../page/header.component';

export interface PickedItem {
  id: any;
  label: string;
  /** What else it fills in the record. */
  brings?: object;
}

/** One choice out of a server list. */
export interface Picker<Row = any, Picked = PickedItem> {
  title: string;
  browse: (query: PageQuery, segment: string) => Promise<ListReply<Row>>;
  /** Filters above the list. The last one stands for all rows, and is chosen at first. */
  segments?: Segment[];
  /** Rows per page, 30 unless told, and the rows of a list that is cut short: see `PagedList`. */
  size?: number;
  cut?: number;
  /** False: a short list without a search. */
  searchable?: boolean;
  /** The row's first line, `label` unless told. */
  text?: (row: Row) => string;
  /** What stands below it. */
  note?: (row: Row) => string;
  /** A heading above the first row of each group. */
  group?: (row: Row) => string;
  /** Rows not to be offered. */
  hide?: (row: Row) => boolean;
  /** What is handed back, { id, label } unless told. */
  result?: (row: Row) => Picked;
}

/** A list that the server gives whole, and that it doesn't search: read once, searched on the phone. */
export function searchedHere<Row>(read: () => Promise<ListReply<Row>>, text: (row: Row) => string): Picker<Row>['browse'] {
  let rows: Row[] | undefined;
  return async ({ q }) => {
    rows ??= (await read()).data.items;
    const wanted = q.trim().toLowerCase();
    return { data: { items: rows.filter((row) => text(row).toLowerCase().includes(wanted)), isCut: false } };
  };
}

@Component({
  selector: 'app-picker',
  imports: [IONIC, HeaderComponent, ListComponent, RowDirective, SegmentsComponent],
  template: `
    <app-header [heading]="picker.title" />
    <app-list [list]="list" [searchable]="picker.searchable ?? true">
      @if (picker.segments; as segments) {
        <app-segments [list]="list" [segments]="segments" [(value)]="segment" />
      }
      <ng-template [rowOf]="list" let-row let-before="before">
        @if (picker.group && picker.group(row) !== (before && picker.group(before))) {
          <ion-item-divider>{{ picker.group(row) | translate }}</ion-item-divider>
        }
        @if (!picker.hide?.(row)) {
          <ion-item button [detail]="false" (click)="choose(row)">
            <ion-label class="ion-text-wrap">
              {{ text(row) }}
              @if (picker.note) {
                <p class="orb-wrap">{{ picker.note(row) }}</p>
              }
            </ion-label>
          </ion-item>
        }
      </ng-template>
    </app-list>
  `,
})
export class PickerComponent implements OnInit {
  private dialog = inject(IonModalToken);
  @Input({ required: true }) picker!: Picker;
  list!: PagedList;
  segment = '';

  ngOnInit() {
    const { segments, size, cut } = this.picker;
    this.segment = segments?.at(-1)?.value ?? '';
    this.list = new PagedList((query) => this.picker.browse(query, this.segment), size, cut);
  }
  text(row: any): string {
    return this.picker.text?.(row) ?? row.label;
  }
  choose(row: any) {
    this.dialog.dismiss(this.picker.result?.(row) ?? { id: row.id, label: this.text(row) });
  }
}
