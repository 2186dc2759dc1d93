import { Directive, Input, TemplateRef, inject } from '@angular/core';

interface RowContext<Row> {
  $implicit: Row;
  /** The row above. */
  before?: Row;
}

/** Draws one row of a list: `<ng-template [rowOf]="list" let-row>`. The list tells the compiler what a row holds. */
@Directive({ selector: 'ng-template[rowOf]' })
export class RowDirective<Row> {
  template = inject<TemplateRef<RowContext<Row>>>(TemplateRef);
  @Input({ required: true }) rowOf!: { items: Row[] } | readonly Row[];

  static ngTemplateContextGuard<Row>(_: RowDirective<Row>, _context: unknown): _context is RowContext<Row> {
    return true;
  }
}
