/*
 * Shows exams in a list that can be narrowed by status. The segment writes its value to
 * exam_status and then makes the list start over. The list's callback reads that field for each
 * request, so the filter needs no argument of its own. A tapped row leads to the page of that
 * exam.
 */
import { Component, inject } from '@angular/core';
import { StatusCatalog } from '../../services/records/status';
import { PagedList } from '../../shared/list/paged-list';
import { UI } from '../../shared/ui';
import { CREATED, Exam, ExamsService, FINISHED, ON_GOING } from './exams.service';

/** The user's own exams. */
@Component({
  selector: 'app-exams-list',
  imports: [UI],
  template: `
    <app-header title="MENU.EXAMS" />
    <app-list [list]="list">
      <ion-segment [scrollable]="true" [(ngModel)]="exam_status" (ionChange)="list.initializeList()">
        @for (status of statuses; track status) {
          <ion-segment-button [value]="'' + status">{{ labels[status].name | translate }}</ion-segment-button>
        }
        <ion-segment-button value="">{{ 'ALL' | translate }}</ion-segment-button>
      </ion-segment>
      <ng-template [rowOf]="list" let-row>
        <ion-item [routerLink]="['/risks/exams', row.exam_id]">
          <ion-label class="ion-text-wrap">
            <h2>{{ row.exam_id }} {{ row.exam_name }}</h2>
            <app-badge-status type="exam" [status]="row.exam_status" />
          </ion-label>
        </ion-item>
      </ng-template>
    </app-list>
  `,
})
export default class ExamsListPage {
  private exams = inject(ExamsService);
  statuses = [CREATED, ON_GOING, FINISHED];
  labels = StatusCatalog['exam'];
  exam_status = '';
  /**
   * Reads exam_status when a request is made, not when the list is built. The two filters stand
   * after the spread, so entries of the same name in the query cannot replace them.
   */
  list = new PagedList<Exam>((query) => this.exams.browse({ ...query, data_type: '', exam_status: this.exam_status }));
}
