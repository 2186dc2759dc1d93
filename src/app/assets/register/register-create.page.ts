/*
 * Form page for a new or an existing asset, resting on the shared edit page for the form itself.
 * The presence of an id decides the heading, the way the record is loaded and whether attachments
 * are offered.
 */
import { Component, inject } from '@angular/core';
import { RegisterService } from '../../services/records/register.service';
import RecordEditPage from '../../shared/records/record-edit.page';
import { RecordFrameComponent } from '../../shared/records/record-frame.component';
import { UI } from '../../shared/ui';

/** Enters an asset into the register, or changes one that stands there. Once it is stored, files are added here. */
@Component({
  selector: 'app-register-create',
  imports: [UI, RecordFrameComponent],
  template: `
    <app-record-frame [page]="this">
      @if (item && id) {
        <app-attachments
          kind="asset"
          [item_id]="item.asset_id"
          [about]="item.asset_code"
          [attachments]="sections.attachments"
          [page]="this"
        />
      }
    </app-record-frame>
  `,
})
export default class RegisterCreatePage extends RecordEditPage {
  private registerService = inject(RegisterService);

  override get heading(): string {
    return this.id ? super.heading : this.translate.instant('ASSET_P.CREATE_REGISTER');
  }
  /**
   * Without an id there is nothing in the register to read, so the base class supplies the item.
   * Otherwise the attachments are taken out of the details and returned beside the item, where the
   * template finds them as sections.attachments.
   */
  protected override async load() {
    if (!this.id) return super.load();
    const { item, details } = (await this.registerService.readDetails(this.id)).data;
    return { item, attachments: details.attachment };
  }
}
