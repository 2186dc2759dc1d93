/*
 * Builds a form from the columns of a free table and saves one line of it, new or existing. The
 * columns come in with the table input and become fields, while load gives the base class the line
 * to edit and the lines around it. The first load uses the lines the caller already has; later
 * ones ask the server and reload the work order's page as well. A new line is sent under the work
 * order's code, an existing one under its own id.
 */
import { Component, Input, inject } from '@angular/core';
import { BasicService } from '../../core/basic.service';
import { WorkOrderService } from '../../services/records/work-order.service';
import { Field } from '../../shared/form/field';
import { LineFormComponent } from '../../shared/lines/line-form.component';
import { LinePage } from '../../shared/lines/line-page';
import { isClosed } from './work-order-data';
import type { WorkOrderStore } from './work-order-store';

export interface FreeTableColumn {
  field_name: string;
  field_description: string;
  field_type: string;
  unit?: string;
  readonly?: unknown;
}
export type FreeTableLine = Record<string, any>;
export interface FreeTable {
  fields: FreeTableColumn[];
  items: FreeTableLine[];
}

/**
 * A column type that is not listed here gives a field without a kind.
 */
const kinds: Record<string, Field<FreeTableLine>['kind']> = {
  number: 'number',
  select: 'select',
  time: 'duration',
  date: 'date',
  datetime: 'date-time',
};
/**
 * Flags may come as numbers or text: null, '', 0 and '0' are off, 1 and '1' are on. A word such as
 * 'yes' is on too, because NaN differs from 0.
 */
const set = (value: unknown) => !!value && Number(value) !== 0;

/** One line of a free table. */
@Component({
  selector: 'app-work-order-freetables-form',
  imports: [LineFormComponent],
  template: `<app-line-form [page]="this" [heading]="title" />`,
})
export class WorkOrderFreetablesFormPage extends LinePage<FreeTableLine> {
  private basic = inject(BasicService);
  private woService = inject(WorkOrderService);
  @Input() title = '';
  /** The table's name, and the work order it belongs to. */
  @Input() freetable = '';
  @Input() code: number | string = '';
  @Input() table: FreeTable = { fields: [], items: [] };
  @Input() line?: FreeTableLine;
  @Input() work?: WorkOrderStore;

  /**
   * Lines carry their id under the table's name, so a table "wo_ft2" has "wo_ft2_id".
   */
  get key() {
    return `${this.freetable}_id`;
  }
  fields = () =>
    this.table.fields.map(({ field_name: key, field_description: label, field_type, unit, readonly }): Field<FreeTableLine> => ({
      key,
      label,
      named: true,
      unit,
      kind: kinds[field_type],
      signed: true,
      readonly: set(readonly),
      options: this.basic.getSelects(key).map(({ value }) => ({ id: value, label: value })),
    }));

  protected override get toast() {
    return this.isNew ? 'SUCCESSFULLY_UPLOADED' : 'DIALOG.SUCCESSFULLY_SAVED';
  }
  protected async load() {
    // i runs from 0 to 9, which gives the empty keys wo_ft1_field_1 to wo_ft1_field_10.
    const blank = Object.fromEntries(Array.from({ length: 10 }, (_, i) => [`wo_ft1_field_${i + 1}`, '']));
    const lines = this.item ? await this.readLines() : this.table.items; // it opens with what the table shows
    const item = this.line ? this.copyOf(lines, this.line[this.key]) : { wo_ft1_id: null, wo_ft2_id: null, wo_ft3_id: null, ...blank };
    return { item, lines };
  }
  private async readLines() {
    // Both calls run side by side, and if one fails the whole load fails. Without a work order the
    // second entry is undefined, which Promise.all accepts.
    const [{ data }] = await Promise.all([this.woService.readFreeTable(this.code, this.freetable), this.work?.page.reload()]);
    return data.items as FreeTableLine[];
  }
  protected isLocked(): boolean {
    return !!this.work && isClosed(this.work.data.item);
  }
  protected add(line: FreeTableLine) {
    return this.woService.updateFreeTable(this.code, this.freetable, line);
  }
  protected update(line: FreeTableLine) {
    return this.woService.patchFreeTable(line[this.key], this.freetable, line);
  }
}
