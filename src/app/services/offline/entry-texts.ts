import { Injectable, inject } from '@angular/core';
import { TranslationService } from '../../core/translation.service';
import { UserService } from '../../core/user.service';
import { StatusCatalog, taskResults } from '../records/status';
import { EmployeeChange, Entry, labels, workOf } from './entries';

/** What waits, as its maker knows it. */
@Injectable({ providedIn: 'root' })
export class EntryTexts {
  private translate = inject(TranslationService);
  private userService = inject(UserService);

  /** Why the server does not take it, and what was entered. */
  refusalOf(entry: Entry, reason: string): string {
    const named = `${this.translate.instant(labels[entry.queue])} ${this.nameOf(entry)}: ${reason}`;
    return [named, this.textOf(entry)].filter(Boolean).join('\n');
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
        return `${entry.s}. ${translate.instant(StatusCatalog['wo'][entry.s].name)} · ${this.userService.display(entry.t)}`;
      case 'sync_task':
        return [translate.instant(taskResults[entry.c]), entry.r].filter(Boolean).join('\n');
      case 'sync_reading':
        return String(entry.v);
      case 'sync_feedback':
        return entry.f;
      case 'sync_fa':
        return entry.says;
      case 'sync_employee':
        return entry.says ?? this.clockText(entry.item);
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
