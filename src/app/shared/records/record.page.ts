import { Component } from '@angular/core';
import { RecordFrameComponent } from './record-frame.component';
import { RecordKindPage } from './record-kind-page';
import { RelatedComponent } from './related.component';

/** Shows a record, with what belongs to it. */
@Component({
  selector: 'app-record',
  imports: [RecordFrameComponent, RelatedComponent],
  template: `
    <app-record-frame [page]="this">
      @if (item) {
        <app-related [page]="this" />
      }
    </app-record-frame>
  `,
})
export default class RecordShownPage extends RecordKindPage {}
