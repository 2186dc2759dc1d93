/*
 * Loads the records behind a chart point and shows them as tables in a modal. The component is
 * itself the query: its inputs go to the report service as they stand. The reply is turned into at
 * most two tables, one built from records and one that the server has already laid out.
 */
import { Component, Input, OnInit, inject } from '@angular/core';
import type { Id } from '../core/id';
import { TranslationService } from '../core/translation.service';
import { PagedList } from '../shared/list/paged-list';
import { UI } from '../shared/ui';
import { ReportTableComponent } from './report-table.component';
import { ReportDetailsQuery, ReportFilter, ReportService, ReportType } from './report.service';

/** The records behind a point of a chart. */
@Component({
  selector: 'app-report-details-modal',
  imports: [UI, ReportTableComponent],
  template: `
    <app-header heading="DETAILS" />
    <ion-content>
      <app-loading-status [loading_status]="list.loading_status" [noResult]="list.noResult" (clickRetry)="list.initializeList()" />
      @for (table of list.items; track table) {
        <app-report-table class="orb-card" [name]="'DETAILS' | translate" [thead]="table.thead" [data]="table.data" />
      }
    </ion-content>
  `,
})
export class ReportDetailsModalComponent implements OnInit, ReportDetailsQuery {
  private reportService = inject(ReportService);
  private translate = inject(TranslationService);
  @Input({ required: true }) type!: ReportType;
  @Input({ required: true }) label!: Record<string, unknown>;
  @Input({ required: true }) options!: ReportFilter;
  @Input() query_id?: Id;
  @Input() report_id?: Id;
  /**
   * The inputs are read when the list loads, not when it is created. The reply needs thead and
   * data as arrays for all types, because the filter below reads their lengths.
   */
  list = new PagedList<{ thead: string[]; data: unknown[][] }>(async () => {
    const { items, thead, data } = (await this.reportService.browseDetails(this)).data;
    // Charts that the server defines bring their columns as `thead` and `data`.
    const records = ['dashboard', 'customized'].includes(this.type) ? [] : items;
    // The first record decides the columns. From { code: 'A', qty: 2 } and { code: 'B' } come the
    // columns code and qty and the rows ['A', 2] and ['B', undefined]; a key found only in a later
    // record is not shown.
    const columns = Object.keys(records[0] ?? {});
    const table = {
      thead: columns.map((key) => this.translate.instant(key)),
      data: records.map((row) => columns.map((key) => row[key])),
    };
    // A table without columns and rows is dropped, so with no records at all the list is empty
    // instead of holding blank tables.
    return { data: { items: [table, { thead, data }].filter((shown) => shown.thead.length || shown.data.length) } };
  }, Infinity);

  ngOnInit() {
    return this.list.initializeList();
  }
}
