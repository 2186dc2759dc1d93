/*
 * Edits a spare part with the form behaviour inherited from RecordEditPage. It adds the
 * attachments inside the shared frame, and only once there are both an item and an id, since files
 * are attached by the part's sp_code.
 */
import { Component, inject } from '@angular/core';
import RecordEditPage from '../../shared/records/record-edit.page';
import { RecordFrameComponent } from '../../shared/records/record-frame.component';
import { UI } from '../../shared/ui';
import { StockSettings } from '../stock-settings';

/** Enters a spare part, or changes one. Once it is stored, files are added here. */
@Component({
  selector: 'app-spare-part-create',
  imports: [UI, RecordFrameComponent],
  template: `
    <app-record-frame [page]="this">
      @if (item && id) {
        <app-attachments
          kind="spare_parts"
          [item_id]="item.sp_code"
          [about]="item.sp_code"
          [attachments]="sections.attachments"
          [showGetPictureBtn]="album"
          [page]="this"
        />
      }
    </app-record-frame>
  `,
})
export default class SparePartCreatePage extends RecordEditPage {
  /**
   * Decides whether the attachments offer the button for getting a picture.
   */
  album = inject(StockSettings).album;
}
