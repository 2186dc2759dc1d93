import { Directive } from '@angular/core';
import { RecordKindPage } from '../../shared/records/record-kind-page';

/** Work orders are released from here. */
@Directive()
export abstract class ReleasePage<Item extends object, Sections extends object> extends RecordKindPage<Item, Sections> {
  /** When the work is to be done: "YYYY-MM-DD HH:mm", or nothing when the user backs out. */
  protected async askTime(current_value = ''): Promise<string | undefined> {
    const { ModalInputDateTimePage } = await this.dialogCtrl.load(import('../../shared/inputs/date-time-modal.component'));
    const inputs = { field_description: this.translate.instant('SCHEDULE_TIME'), current_value };
    return this.dialogCtrl.open<string>(ModalInputDateTimePage, inputs, 'orb-datetimeInputModal');
  }
}
