/*
 * Shows the form for a single line of a record, as described by the table in `related.line`.
 * `load` reads the whole record, takes its lines out of the reply and hands over a copy of the one
 * in the address, or a blank one; `add` and `update` then go to the client that the kind names.
 * The table's functions run in an injection context, because they may call `inject`.
 */
import { Component, Injector, Input, OnInit, inject, runInInjectionContext } from '@angular/core';
import { Fields, tableOf } from '../form/field';
import { LineFormComponent } from '../lines/line-form.component';
import { LinePage } from '../lines/line-page';
import { once } from '../values';
import type { LineTable, RecordKind, Related } from './record-kind';

interface Sections {
  lines: any[];
  record: object;
}

/** One line of a record. */
@Component({
  selector: 'app-record-line',
  imports: [LineFormComponent],
  template: `<app-line-form [heading]="table.title ?? related.title" [page]="this" />`,
})
export default class RecordLinePage extends LinePage<any, Sections> implements OnInit {
  private injector = inject(Injector);
  /** From the route. */
  @Input({ required: true }) kind!: RecordKind;
  @Input({ required: true }) related!: Related;
  /** The record's code, and the line to change; without one a new line is written. */
  @Input() id = '';
  @Input() line?: string;
  fields: Fields<any> = (line) =>
    tableOf(
      runInInjectionContext(this.injector, () => this.table.fields(this.sections.record)),
      line,
    );
  private blank = once(() => runInInjectionContext(this.injector, this.table.blank));

  ngOnInit() {
    // The inputs are set only after construction: in a field initializer `kind` would still be
    // undefined.
    this.right = this.kind.right;
  }
  get table() {
    // The cast holds for the addresses of `recordRoutes`, which leave out relations that have a
    // `link` and thus may name no more than a `key`.
    return this.related.line as LineTable;
  }
  get key() {
    return this.table.key;
  }
  private get service() {
    return this.injector.get(this.kind.service);
  }

  protected isLocked(_line: object, { record }: Sections): boolean {
    return !!this.kind.isLocked?.(record);
  }
  protected async load() {
    // `related.rows` names the part of the reply that has the lines: with "contacts" it is
    // `data.contacts`.
    const { item: record, [this.related.rows]: lines } = (await this.service.read(this.id)).data;
    return { item: this.line ? this.copyOf(lines, this.line) : await this.blank(), lines, record };
  }
  protected add(line: object) {
    return this.service.addLine(this.id, line);
  }
  protected update(line: any) {
    return this.service.updateLine(this.id, line, line[this.key]);
  }
}
