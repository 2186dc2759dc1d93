/*
 * Lists the trainings people follow, filtered by a segment, and lets the user switch a row between
 * open and completed. The segment sets trainingsStatus, which goes out with the list's next query.
 * The button in a row calls training_mark with the opposite of the present state. A row whose
 * training_completed is null gets no button.
 */
import { Component, inject } from '@angular/core';
import { DialogService } from '../../core/dialog.service';
import { StatusCatalog } from '../../services/records/status';
import { PagedList } from '../../shared/list/paged-list';
import { UI } from '../../shared/ui';
import { TrainingTile, TrainingsService } from './trainings.service';

/** Who follows which training, and whether it is completed: the box at the end of a row tells, and changes it. */
@Component({
  selector: 'app-trainings-list',
  imports: [UI],
  template: `
    <app-header heading="MENU.TRAININGS" />
    <app-list [list]="list">
      <app-segments [list]="list" [segments]="segments" [(value)]="trainingsStatus" />
      <ng-template [rowOf]="list" let-row>
        <div class="orb-row">
          <ion-item [routerLink]="['/risks/trainings', row.training_code]">
            <ion-label class="ion-text-wrap">
              <h2>{{ row.training_code }} {{ row.training_name }}</h2>
              @if (row.training_type) {
                <p>{{ 'TRAINING_P.TYPE' | translate }}: {{ row.training_type }}</p>
              }
              <app-badge-status type="training" [status]="row.training_completed" />
            </ion-label>
          </ion-item>
          @if (row.training_completed !== null) {
            @let isCompleted = +row.training_completed === 1;
            <ion-button
              fill="clear"
              [attr.aria-label]="marks[1].name | translate"
              [attr.aria-pressed]="isCompleted"
              (click)="training_mark(row, isCompleted ? 0 : 1)"
            >
              <ion-icon slot="icon-only" [name]="isCompleted ? 'checkbox' : 'square-outline'" />
            </ion-button>
          }
        </div>
      </ng-template>
    </app-list>
  `,
})
export default class TrainingsListPage {
  private dialogCtrl = inject(DialogService);
  private trainings = inject(TrainingsService);
  /**
   * Indexed by the value of training_completed. The segments, the button's label and the question
   * before a change all take their words from here. It has to stand above segments, because fields
   * are set in the order they are written.
   */
  marks = StatusCatalog['training'];
  segments = [
    { value: '0', label: this.marks[0].name },
    { value: '1', label: this.marks[1].name },
    { value: '', label: 'ALL' },
  ];
  /**
   * Empty stands for the segment ALL, which is chosen at first.
   */
  trainingsStatus = '';
  /**
   * trainingsStatus is read inside the callback, so each request carries the segment chosen at
   * that time and not the one from when the page was built.
   */
  list = new PagedList<TrainingTile>((query) =>
    this.trainings.browse({ ...query, data_type: '', training_completed: this.trainingsStatus }),
  );

  /** The row stays in the list, even if the filter no longer fits it. */
  async training_mark(row: TrainingTile, value: 0 | 1) {
    // The row changes only if run gives a true result, so otherwise the box keeps its old state.
    // Completing a training asks with marks[1].name, taking that back with marks[0].name. Setting
    // the value on the row itself spares a reload.
    if (await this.dialogCtrl.run(() => this.trainings.mark(row, value), { confirm: this.marks[value].name }))
      row.training_completed = value;
  }
}
