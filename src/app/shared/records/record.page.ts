import { Component, inject } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { UI } from '../ui';
import { RecordFrameComponent } from './record-frame.component';
import { RecordKindPage } from './record-kind-page';
import { RelatedRowComponent } from './related-row.component';

/** Shows a record, with what belongs to it. */
@Component({
  selector: 'app-record',
  imports: [UI, RecordFrameComponent, RelatedRowComponent],
  template: `
    <app-record-frame [page]="this">
      @if (item) {
        @for (related of kind.related; track related.title) {
          @let rows = sections[related.rows] ?? [];
          @if (rows.length || !related.hidesEmpty) {
            <app-lines
              [title]="related.title"
              [rows]="rows"
              [fixed]="!related.link"
              [section]="related.folds ? section : undefined"
              (sectionChange)="section = $event"
              (open)="nav.navigateForward(related.link!($event))"
            >
              <ng-template [rowOf]="rows" let-row><app-related-row [related]="related" [row]="row" /></ng-template>
            </app-lines>
          }
        }
      }
    </app-record-frame>
  `,
})
export default class RecordShownPage extends RecordKindPage {
  nav = inject(NavController);
  /** The group that is open: none at first. */
  section = '';
}
