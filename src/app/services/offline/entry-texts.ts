/*
 * Turns a waiting entry into words that its user recognises: which record it belongs to, and what
 * was entered. The kind of the entry decides where both come from, and labels and status names
 * pass through the translation service. A refusal joins the two: label, name and reason stand on
 * the first line, the entered text below it.
 */
import { Injectable, inject } from '@angular/core';
import { TranslationService } from '../../core/translation.service';
import { UserService } from '../../core/user.service';
import { StatusCatalog, taskResultLabels } from '../records/status';
import { EmployeeChange, Entry, Kind } from './changes';

/** What the user calls them. */
export const labels: Record<Kind, string> = {
  new: 'WORK_ORDER',
  field: 'FAILURE_ANALYSIS',
  freefield: 'FAILURE_ANALYSIS',
  status: 'STATUS',
  task: 'TASKS',
  feedback: 'FEEDBACK',
  employee: 'EMPLOYEES',
  reading: 'READING',
  signature: 'ACCEPTED_BY',
  file: 'ATTACHMENTS',
};

/** What waits, as its maker knows it. */
@Injectable({ providedIn: 'root' })
export class EntryTexts {
  private translate = inject(TranslationService);
  private userService = inject(UserService);

  /** Why the server does not take it, and what was entered. */
  refusalOf(entry: Entry, reason: string): string {
    const named = `${this.translate.instant(labels[entry.kind])} ${this.nameOf(entry)}: ${reason}`;
    return [named, this.textOf(entry)].filter(Boolean).join('\n');
  }
  /** The record, as the user knows it. */
  nameOf(entry: Entry): string {
    if (entry.kind === 'new') return entry.record.wo_name.trim();
    // An entry that carries a name shows it; the others fall back on the short label and the work
    // order's id.
    return 'name' in entry ? entry.name : `${this.translate.instant('WORK_ORDERS_SHORT')} ${entry.wo_id}`;
  }
  textOf(entry: Entry): string {
    const { translate } = this;
    switch (entry.kind) {
      case 'new':
        return entry.record.asset;
      case 'status':
        return `${entry.status}. ${translate.instant(StatusCatalog['wo'][entry.status].name)} · ${this.userService.display(entry.time)}`;
      case 'task':
        return [translate.instant(taskResultLabels[entry.code]), entry.remark].filter(Boolean).join('\n');
      case 'reading':
        return this.userService.display(entry.value);
      case 'feedback':
        return entry.text;
      case 'field':
      case 'freefield':
        return entry.says;
      case 'employee':
        // A ready text wins, even an empty one; the clock values are used only if `says` is null
        // or undefined.
        return entry.says ?? this.clockText(entry.employee);
      default:
        // Signatures and files have nothing to read back, and the empty text makes refusalOf leave
        // out its second line.
        return '';
    }
  }
  private clockText({ wo_worked_time, wo_worked_hour }: EmployeeChange): string {
    const texts = { 'WO_P.WORKED_TIME': wo_worked_time, 'WO_P.WORKED_HOURS': wo_worked_hour };
    // Empty or zero values are dropped, so a change of the hours alone gives one line, and a row
    // with neither gives ''.
    const told = Object.entries(texts).filter(([, text]) => text);
    return told.map(([label, text]) => `${this.translate.instant(label)}: ${this.userService.display(text)}`).join('\n');
  }
}
