import { Directive, Input, TemplateRef, inject } from '@angular/core';
import { Naming } from '../form/naming';

export interface RowContext<Row> {
  $implicit: Row;
  /** The row above. */
  before?: Row;
}

/** Draws one row of a list: `<ng-template [rowOf]="list" let-row>`. The list tells the compiler what a row holds. */
@Directive({ selector: 'ng-template[rowOf]' })
export class RowDirective<Row> {
  template = inject<TemplateRef<RowContext<Row>>>(TemplateRef);
  @Input({ required: true }) rowOf!: { items: Row[] } | readonly Row[];
  /** What the list is called, for whoever is told that it has changed. `app-lines` says it itself. */
  @Input() title = '';
  rowTemplate = this;

  constructor() {
    inject(Naming).join(this);
  }
  get rows() {
    return this.title && Array.isArray(this.rowOf) ? this.rowOf : undefined;
  }

  static ngTemplateContextGuard<Row>(_: RowDirective<Row>, _context: unknown): _context is RowContext<Row> {
    return true;
  }
}
