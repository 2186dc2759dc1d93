/*
 * Shows one report as a column of charts and tables under a form with its period and place. The
 * `type` input picks a definition, which fills the filter and later turns the server's reply into
 * cards. Opening the page and the refresh button both end in read(), which wraps load() and notes
 * whether it failed. The form edits `filter` in place, while `sent` keeps a copy of what the
 * present cards were asked with. Taps on a chart open a dialog with details, and turning a page
 * replaces the rows of one table.
 */
import { Component, Input, OnInit, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { IonFooter } from '@ionic/angular/ion-footer';
import { DialogService } from '../core/dialog.service';
import { HttpErrorInfo } from '../core/failure';
import { Id } from '../core/id';
import { TimeService } from '../core/time.service';
import { TranslationService } from '../core/translation.service';
import type { ChartClick } from '../shared/charts/chart-canvas.component';
import { ChartComponent } from '../shared/charts/chart.component';
import type { Field } from '../shared/form/field';
import { pageAbove } from '../shared/page/page-route';
import { Pickers } from '../shared/pickers/pickers';
import { UI } from '../shared/ui';
import { ReportDetailsModalComponent } from './report-details.component';
import { ReportPagesComponent } from './report-pages.component';
import { ReportTableComponent } from './report-table.component';
import { ReportFilter, ReportService, ReportType } from './report.service';
import { Report, ReportCard, ReportTable, reports } from './reports';

/** Days back from today until the server has told a customised report's own period. */
const FIRST_PERIOD = 210;

/** A report of any type for a period and a place. */
@Component({
  selector: 'app-report',
  imports: [UI, IonFooter, ChartComponent, ReportPagesComponent, ReportTableComponent],
  template: `
    <app-header [heading]="report.title" />
    <ion-content>
      <div class="orb-page">
        <app-form class="orb-card" [fields]="fields" [item]="filter" (changed)="isChanged = true" />
        @for (card of cards; track card) {
          <h2 class="orb-heading">{{ card.title }}</h2>
          <div class="orb-card">
            @if (card.chart; as chart) {
              <app-chart
                [type]="chart.type"
                [series]="chart.series"
                [names]="chart.names"
                [labels]="chart.labels"
                [unit]="chart.unit"
                [unit2]="chart.unit2"
                [colors]="chart.colors"
                [objective]="chart.objective"
                [legend]="chart.legend"
                [nbYkeys2]="chart.nbYkeys2"
                [displayLabels]="chart.displayLabels"
                [height]="chart.legend ? heightWithNames : 120"
                (clickChart)="showDetails(card, $event)"
              />
            }
            @if (card.table; as table) {
              <app-report-pages
                [name]="card.title"
                [total]="table.totalPages ?? 0"
                [current]="table.pageIndex ?? 1"
                (turn)="turn(table, $event)"
              />
              <app-report-table [name]="card.title" [thead]="table.thead" [data]="table.data" />
            }
          </div>
        }
      </div>
    </ion-content>
    @if (isChanged || isMissing) {
      <ion-footer class="orb-actions">
        <ion-button expand="block" (click)="refresh()">{{ 'REFRESH' | translate }}</ion-button>
      </ion-footer>
    }
  `,
})
export default class ReportPage implements OnInit {
  private dialogCtrl = inject(DialogService);
  private pickers = inject(Pickers);
  private reportService = inject(ReportService);
  private time = inject(TimeService);
  private translate = inject(TranslationService);
  @Input({ required: true }) type!: ReportType;
  /** The number of a customised report; all others have none. */
  @Input() id?: Id;

  /** The height of a chart with the names of its series below it. */
  heightWithNames = 260;
  /**
   * Set in ngOnInit, because the `type` input has no value yet while the fields are initialised.
   */
  report!: Report;
  /**
   * The form is bound to this one object, so it is changed in place and not replaced.
   */
  filter: ReportFilter = { start_date: null, end_date: null, location_id: null, location: this.translate.instant('ALL') };
  fields: Field<ReportFilter>[] = [
    { key: 'start_date', label: 'START_DATE', kind: 'date' },
    { key: 'end_date', label: 'END_DATE', kind: 'date' },
    { key: 'location', id: 'location_id', label: 'LOCATION', pick: this.pickers.location },
  ];
  /** Made once for each reply: a chart draws itself again for every new list. */
  cards: ReportCard[] = [];
  /** The filter differs from the one last sent. */
  isChanged = false;
  /** The filter last sent got no reply. */
  isMissing = false;
  /** What the cards were asked with. */
  private sent?: ReportFilter;
  /**
   * Worked out here because inject() may be called while the fields are initialised, but not later
   * in load().
   */
  private above = pageAbove(inject(ActivatedRoute).snapshot);

  ngOnInit() {
    this.report = reports[this.type];
    // Adds what the report sends beside period and place, as std_dates 1 and an empty colour list
    // for a customised one. This has to happen before the first read().
    Object.assign(this.filter, this.report.more);
    if (!this.report.period) {
      // Only a report without a period number gets its dates here. The others keep null, which
      // makes load() ask the server for them.
      this.filter.start_date = this.time.formatDate(this.time.getCalculatedTime('sub', FIRST_PERIOD, 'day'));
      this.filter.end_date = this.time.today();
    }
    return this.read();
  }

  refresh() {
    if (this.report.clears) this.cards = [];
    // At first the server chooses the period; from then on the dates on the screen count.
    if (this.filter.std_dates && (this.isChanged || this.sent)) this.filter.std_dates = 0;
    // Must follow the test above, which still needs the old value. If the request fails, isMissing
    // keeps the button on the screen.
    this.isChanged = false;
    return this.read();
  }
  /**
   * load() returns no value, so success is read from what run() resolves to.
   */
  private async read() {
    this.isMissing = !(await this.dialogCtrl.run(() => this.load()));
  }
  private async load() {
    const { filter, report, id, type } = this;
    try {
      // Asks for the usual period only while a date is missing, and `||=` keeps the date that is
      // already there. With a start of 2025-01-01 and no end, only the end is filled in.
      if (report.period && (!filter.start_date || !filter.end_date)) {
        const { start_date, end_date } = await this.reportService.readStandardDate(report.period);
        filter.start_date ||= start_date;
        filter.end_date ||= end_date;
      }
      // A copy, since the form goes on changing `filter`: turn() must ask for further pages with
      // the values that the cards came from.
      const sent = { ...filter };
      const { data } = await (id ? this.reportService.browseCustomizedReport(id, sent) : this.reportService.browseBasicReport(type, sent));
      this.cards = report.cards(data, (key) => this.translate.instant(key));
      // Comes after the cards are made, so a failed request leaves the filter of the last good
      // reply in place.
      this.sent = sent;
      // Shows the period that the server used. `sent` was copied before and still holds the dates
      // of the request.
      if (id) Object.assign(filter, { start_date: data.start_date, end_date: data.end_date });
    } catch (e) {
      // With status 404 the page is left for the one above. The error is thrown again in each
      // case, otherwise read() would take the failure for a success.
      if ((e as HttpErrorInfo).status === 404) await this.dialogCtrl.pop(this.above);
      throw e;
    }
  }

  /**
   * Cards without `tap` ignore the click. What `tap` returns goes over the page's filter: a bar of
   * 2025-03 in the monthly digest replaces the null year and month by '2025' and '03'.
   */
  showDetails({ tap }: ReportCard, point: ChartClick) {
    if (!tap) return;
    const { label, query_id, options } = tap(point);
    const inputs = { type: this.type, report_id: this.id, query_id, label, options: { ...this.filter, ...options } };
    this.dialogCtrl.open(ReportDetailsModalComponent, inputs);
  }

  /**
   * The reply is searched for this table by its query_id, compared as text so that 12 and '12'
   * match. The table object is changed in place, which leaves the list of cards and its charts as
   * they are. If the reply lacks the table, the old rows stay.
   */
  async turn(table: ReportTable, p: number) {
    const { data } = await this.reportService.browseCustomizedReport(this.id!, { p, ...this.sent });
    const page = data.items.find(({ query_id }: ReportTable) => String(query_id) === String(table.query_id));
    if (page) Object.assign(table, { data: page.data, pageIndex: page.pageIndex });
  }
}
