/*
 * Shows a stored record inside the common frame, with a list for each group of related records.
 * With several groups the lists fold and empty ones are left out; a single group stays unfolded
 * and is shown even when empty. The folds share one section value, so opening one replaces the one
 * open before. Tapping a row navigates to the link its group builds.
 */
import { Component, inject } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { UI } from '../../shared/ui';
import { RecordFrameComponent } from './record-frame.component';
import { RecordKindPage } from './record-kind-page';
import { RelatedRowComponent } from './related-row.component';

/** An error message, a task or a task group, with what belongs to it. */
@Component({
  selector: 'app-engineering-record',
  imports: [UI, RecordFrameComponent, RelatedRowComponent],
  template: `
    <app-record-frame [page]="this">
      @if (item) {
        @let folds = kind.related.length > 1;
        @for (related of kind.related; track related.title) {
          @let rows = sections[related.rows] ?? [];
          @if (rows.length || !folds) {
            <app-lines
              [title]="related.title"
              [rows]="rows"
              [section]="folds ? section : undefined"
              (sectionChange)="section = $event"
              (open)="nav.navigateForward(related.link($event))"
            >
              <ng-template [rowOf]="rows" let-row><app-related-row [related]="related" [row]="row" /></ng-template>
            </app-lines>
          }
        }
      }
    </app-record-frame>
  `,
})
export default class EngineeringRecordPage extends RecordKindPage {
  /**
   * Public because the template calls it when a row is opened.
   */
  nav = inject(NavController);
  /** The group that is open: none at first. */
  section = '';
}
