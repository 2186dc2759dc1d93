import { Injectable, inject } from '@angular/core';
import { TranslationService } from '../../core/translation.service';
import { UserService } from '../../core/user.service';
import { StatusCatalog, taskResults } from '../records/status';
import { WorkOrder, WorkOrderStatus } from '../records/work-order';
import { EmployeeChange, Entry, workOf } from './entries';

/** What waits, as its maker knows it. */
@Injectable({ providedIn: 'root' })
export class EntryTexts {
  private translate = inject(TranslationService);
  private userService = inject(UserService);

  /** All of it, to be read and copied. */
  of(entry: Entry): string {
    return [this.nameOf(entry), this.textOf(entry)].filter(Boolean).join(': ');
  }
  /** A work order on the server, to be told from others like it. */
  ofStored({ wo_id, wo_name, wo_creation_time, wo_status }: WorkOrder): string {
    return [wo_id, wo_name, this.userService.display(wo_creation_time), this.statusOf(wo_status!)].join(' · ');
  }
  private statusOf(status: WorkOrderStatus): string {
    return `${status}. ${this.translate.instant(StatusCatalog['wo'][status].name)}`;
  }
  /** The record, as the user knows it. */
  nameOf(entry: Entry): string {
    if (entry.queue === 'sync_new_wo') return entry.wo_name.trim();
    return 'name' in entry ? entry.name : `${this.translate.instant('WORK_ORDERS_SHORT')} ${workOf(entry)}`;
  }
  textOf(entry: Entry): string {
    const { translate } = this;
    switch (entry.queue) {
      case 'sync_new_wo':
        return entry.asset;
      case 'sync_status':
        return [this.statusOf(entry.s), this.userService.display(entry.t)].join(' · ');
      case 'sync_task':
        return [translate.instant(taskResults[entry.c]), entry.r].filter(Boolean).join('\n');
      case 'sync_reading':
        return String(entry.v);
      case 'sync_feedback':
        return entry.f;
      case 'sync_acceptance':
        return [translate.instant('ACCEPTED_BY'), this.userService.display(entry.t)].filter(Boolean).join(' · ');
      case 'sync_fa':
        return entry.says ?? (entry.type === 'emp' ? this.clockText(entry.item) : '');
      default:
        return '';
    }
  }
  private clockText({ wo_worked_time, wo_worked_hour }: EmployeeChange): string {
    const texts = { 'WO_P.WORKED_TIME': wo_worked_time, 'WO_P.WORKED_HOURS': wo_worked_hour };
    const told = Object.entries(texts).filter(([, text]) => text);
    return told.map(([label, text]) => `${this.translate.instant(label)}: ${this.userService.display(text)}`).join('\n');
  }
}
