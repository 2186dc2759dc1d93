import { Component } from '@angular/core';
import RecordEditPage from '../../shared/records/record-edit.page';
import { RecordFrameComponent } from '../../shared/records/record-frame.component';

/** Enters a tool, or changes one. "CANCEL" also empties a new one. */
@Component({
  selector: 'app-tool-create',
  imports: [RecordFrameComponent],
  template: `<app-record-frame [page]="this" />`,
})
export default class ToolCreatePage extends RecordEditPage {
  override get canCancel(): boolean {
    return this.changed;
  }
}
