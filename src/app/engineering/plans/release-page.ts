import { Directive } from '@angular/core';
import type { DateTimeInputResult } from '../../shared/inputs/date-time-modal.component';
import { RecordKindPage } from '../../shared/records/record-kind-page';

/** Work orders are released from here. */
@Directive()
export abstract class ReleasePage<Item extends object, Sections extends object> extends RecordKindPage<Item, Sections> {
  /** What is remembered of a plan, in its group and on its own page: some have no date that would tell whether they were released. */
  protected nameOf = (mp_code: string) => `release ${mp_code}`;

  /** When the work is to be done: "YYYY-MM-DD HH:mm", or nothing when the user backs out. */
  protected async askTime(current_value = ''): Promise<string | undefined> {
    const { ModalInputDateTimePage } = await import('../../shared/inputs/date-time-modal.component');
    const inputs = { field_description: this.translate.instant('SCHEDULE_TIME'), current_value };
    return (await this.dialogCtrl.open<DateTimeInputResult>(ModalInputDateTimePage, inputs, 'orb-datetimeInputModal'))?.value;
  }
}
