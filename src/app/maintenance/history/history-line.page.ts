/*
 * Shows, for reading only, the lines of an archived work order that belong to one task, employee
 * or spare part. `kind` selects one of three descriptions, which tell where the lines are in the
 * archive, what code identifies them and which fields they have. `load` opens the archive, filters
 * the lines by `code` and returns them as the page's item; the template then draws a card for each
 * line with the fields of the same description.
 */
import { Component, Input, inject } from '@angular/core';
import { Id } from '../../core/id';
import { words } from '../../core/labels';
import { Refusal } from '../../core/failure';
import { TimeService } from '../../core/time.service';
import { taskResultLabels } from '../../services/records/status';
import { TranslationService } from '../../core/translation.service';
import { Field } from '../../shared/form/field';
import { RecordPage } from '../../shared/page/record-page';
import { UI } from '../../shared/ui';
import { ArchivedEmployee, ArchivedSections, ArchivedSparePart, ArchivedTask } from './history';
import { HistoryService } from './history.service';

/**
 * What differs between the three kinds. `load` takes `codeOf` and `rows` out of the object and
 * calls them on their own, so they must not rely on `this` being the description; the arrow
 * functions below keep the page as `this`.
 */
interface Kind<Line> {
  title: string;
  codeOf(line: Line): Id;
  rows(archived: ArchivedSections): Line[];
  fields(line: Line): Field<Line>[];
}

/** One task, employee or spare part of an archived work order, in full: all lines of it, as none has an id of its own. */
@Component({
  selector: 'app-history-line',
  imports: [UI],
  template: `
    <app-header [heading]="shown.title" />
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @for (line of item?.lines; track line) {
        <div class="orb-card"><app-form [fields]="shown.fields" [item]="line" [readonly]="true" /></div>
      }
    </ion-content>
  `,
})
export default class HistoryLinePage extends RecordPage<{ lines: object[] }> {
  private historyService = inject(HistoryService);
  private time = inject(TimeService);
  private translate = inject(TranslationService);
  @Input() wo_id = '';
  @Input() kind = '';
  @Input() code = '';
  /** A task may have been done on several. */
  @Input() asset?: string;

  private tasks: Kind<ArchivedTask> = {
    title: 'TASK',
    // `code` therefore has to carry the name for a task without an id. `||` passes over an empty
    // id as well as a missing one.
    codeOf: ({ task_id, task_name }) => task_id || task_name, // some have no id
    // Tasks are grouped by asset. A missing asset counts as an empty one on both sides, so a page
    // opened without an asset finds the groups that have none.
    rows: ({ tasks }) => tasks.filter(({ asset }) => (asset ?? '') === (this.asset ?? '')).flatMap(({ rows }) => rows),
    // A result with a known label reads as its code, a point and the translated label. For a code
    // without a label `text` stays undefined.
    fields: ({ task_result_code: code }) => [
      { key: 'task_id', label: 'ID' },
      { key: 'task_name', label: 'NAME' },
      { key: 'wo_task_details', label: 'DETAILS', kind: 'area' },
      { key: 'parameter', label: 'PARAMETER' },
      { key: 'reading', label: 'PARAMETER_P.READING' },
      {
        key: 'task_result_code',
        label: 'RESULT',
        text: taskResultLabels[code!] && `${code}. ${this.translate.instant(taskResultLabels[code!])}`,
      },
      { key: 'wo_task_remark', label: 'REMARK', kind: 'area' },
    ],
  };
  /**
   * An employee with two lines in the archive gets two cards, as the code matches both.
   */
  private employees: Kind<ArchivedEmployee> = {
    title: 'EMPLOYEE',
    codeOf: ({ employee_code }) => employee_code,
    rows: ({ employees }) => employees,
    fields: ({ employee_speciality_code, employee_speciality_name, wo_worked_hour }) => [
      { key: 'employee_code', label: 'CODE' },
      { key: 'employee_name', label: 'NAME' },
      { key: 'employee_speciality_name', label: 'SPECIALITY', text: words(employee_speciality_code, employee_speciality_name) },
      { key: 'wo_allocated_time', label: 'WO_P.ALLOCATED_TIME', kind: 'date-time' },
      { key: 'wo_allocated_hour', label: 'WO_P.ALLOCATED_HOURS' },
      { key: 'wo_worked_time', label: 'WO_P.WORKED_TIME', kind: 'date-time' },
      { key: 'wo_worked_hour', label: 'WO_P.WORKED_HOURS', text: this.time.formatHourMinute(wo_worked_hour) },
    ],
  };
  private spareParts: Kind<ArchivedSparePart> = {
    title: 'SPARE_PART',
    codeOf: ({ sp_code }) => sp_code,
    rows: ({ sp }) => sp,
    fields: () => [
      { key: 'sp_code', label: 'CODE' },
      { key: 'sp_name', label: 'NAME' },
      { key: 'wo_sp_planned_quantity', label: 'SCHEDULED' },
      { key: 'wo_sp_cond_safe', label: 'SP_P.COND_SAFE' },
      { key: 'wo_sp_cond_ok', label: 'SP_P.COND_ACCEPTABLE' },
      { key: 'wo_sp_cond_unfit', label: 'SP_P.COND_UNFIT' },
      { key: 'wo_logistic_delay_start', label: 'START_DATE' },
      { key: 'wo_logistic_delay_end', label: 'END_DATE' },
    ],
  };
  /**
   * Any `kind` other than the two listed, 'tasks' for example, falls back to tasks.
   */
  get shown(): Kind<any> {
    return { employees: this.employees, 'spare-parts': this.spareParts }[this.kind] ?? this.tasks;
  }

  protected async load() {
    const { codeOf, rows } = this.shown;
    // `code` is text, so the line's own code is converted first: an id of 7 matches '7'.
    const lines = rows(await this.historyService.open(this.wo_id, { cache: 60 })).filter((line) => String(codeOf(line)) === this.code);
    // Without this a wrong code or asset would leave a page with a heading and no cards.
    if (!lines.length) throw new Refusal('DIALOG.NOT_FOUND');
    return { item: { lines } };
  }
}
