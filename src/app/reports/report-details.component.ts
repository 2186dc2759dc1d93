import { Component, Input, OnInit, inject } from '@angular/core';
import type { Id } from '../core/id';
import { TranslationService } from '../core/translation.service';
import { LoadingStatus, statusOf } from '../shared/list/paged-list';
import { UI } from '../shared/ui';
import { ReportTableComponent } from './report-table.component';
import { ReportDetailsQuery, ReportFilter, ReportService, ReportType } from './report.service';

/** The records behind a point of a chart. */
@Component({
  selector: 'app-report-details-modal',
  imports: [UI, ReportTableComponent],
  template: `
    <app-header title="DETAILS" [modal]="true" />
    <ion-content>
      <app-loading-status [loading_status]="loading_status" [noResult]="tables?.length === 0" (clickRetry)="read()" />
      @for (table of tables; track table) {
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
  loading_status: LoadingStatus = 0;
  tables?: { thead: string[]; data: unknown[][] }[];

  ngOnInit() {
    return this.read();
  }
  async read() {
    this.loading_status = 1;
    try {
      const { items = [], thead = [], data = [] } = (await this.reportService.browseDetails(this)).data;
      // Charts that the server defines have columns of their own.
      const records = ['dashboard', 'customized'].includes(this.type) ? [] : items;
      const columns = Object.keys(records[0] ?? {});
      const table = {
        thead: columns.map((key) => this.translate.instant(key)),
        data: records.map((row) => columns.map((key) => row[key])),
      };
      this.tables = [table, { thead, data }].filter((shown) => shown.thead.length || shown.data.length);
      this.loading_status = 0;
    } catch (e) {
      this.loading_status = statusOf(e);
      if (!this.loading_status) throw e;
    }
  }
}
