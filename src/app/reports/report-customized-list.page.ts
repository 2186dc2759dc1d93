/*
 * Lists the customized reports, with a search text passed on to the server. The request asks for
 * grouped entries, so a row is either a report that links to its details or a group that unfolds
 * to show its reports.
 */
import { Component, inject } from '@angular/core';
import type { Id } from '../core/id';
import { PagedList } from '../shared/list/paged-list';
import { UI } from '../shared/ui';
import { ReportService } from './report.service';

/** A report, or a group of them. */
interface CustomizedReportEntry {
  /**
   * Becomes the last part of the link for a single report. A group's own id is not used, as only
   * its children are linked.
   */
  id: Id;
  name: string;
  /**
   * Its presence alone makes the row a group: even an empty array gives an accordion, with 0 in
   * the badge.
   */
  children?: { id: Id; name: string }[];
}

@Component({
  selector: 'app-report-customized-list',
  imports: [UI],
  styles: `
    [slot='content'] ion-item {
      --padding-start: calc(2 * var(--orb-4));
    }
  `,
  template: `
    <app-header heading="REPORT_P.LIST" />
    <app-list [list]="list">
      <ng-template [rowOf]="list" let-row>
        @if (row.children) {
          <ion-accordion-group>
            <ion-accordion>
              <ion-item slot="header">
                <ion-label class="ion-text-wrap">
                  <h2>{{ row.name | translate }}</h2>
                </ion-label>
                <ion-badge slot="end">{{ row.children.length }}</ion-badge>
              </ion-item>
              <div slot="content">
                @for (report of row.children; track report.id) {
                  <ion-item [routerLink]="[page, report.id]">
                    <ion-label class="ion-text-wrap">{{ report.name | translate }}</ion-label>
                  </ion-item>
                }
              </div>
            </ion-accordion>
          </ion-accordion-group>
        } @else {
          <ion-item [routerLink]="[page, row.id]">
            <ion-label class="ion-text-wrap">{{ row.name | translate }}</ion-label>
          </ion-item>
        }
      </ng-template>
    </app-list>
  `,
})
export default class ReportCustomizedListPage {
  private reportService = inject(ReportService);
  /**
   * Not private, because the template reads it. A report with id 12 opens at
   * /reports/report-customized-details/12.
   */
  page = '/reports/report-customized-details';
  list = new PagedList<CustomizedReportEntry>(({ q }) => this.reportService.browseBasicReport('customized', { q, grouped: 1 }), Infinity);
}
