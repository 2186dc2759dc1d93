/*
 * Edits one line of a stock return. A part is picked from those issued under the return's issue,
 * and the issued quantity and unit are copied to the line so that they can be shown beside the
 * quantity coming back. The picker therefore needs `issue_code` on the document. There is no empty
 * line to start from, as `blank` refuses.
 */
import { Component, inject } from '@angular/core';
import { Refusal } from '../../core/failure';
import { TranslationService } from '../../core/translation.service';
import type { Field } from '../../shared/form/field';
import { LineFormComponent } from '../../shared/lines/line-form.component';
import { PartsLinePage } from '../../shared/parts-documents/parts-line-page';
import { rights } from '../rights';
import { IssueService, IssuedSparePart } from './issue.service';
import { ReturnService, StockReturn, StockReturnLine } from './return.service';

/** One spare part of a return; new ones come from the list of what was issued. */
@Component({
  selector: 'app-return-details',
  imports: [LineFormComponent],
  template: `<app-line-form heading="RETURN" [page]="this" />`,
})
export default class ReturnDetailsPage extends PartsLinePage<StockReturn, StockReturnLine> {
  private issues = inject(IssueService);
  private translate = inject(TranslationService);
  readonly service = inject(ReturnService);
  protected override right = rights.return;

  /**
   * The two quantities have separate units: the issued one uses the unit copied from the issue,
   * the returned one that of the part.
   */
  fields = (line: StockReturnLine): Field<StockReturnLine>[] => [
    ...this.partFields({ label: 'SP_P.CODE', pick: () => this.pickPart() }),
    { key: 'sp_storage_bin', label: 'STORAGE_BIN', readonly: true },
    { key: 'issue_qty', label: 'ISSUE_P.QUANTITY', unit: line.issue_sp_unit, readonly: true },
    { key: 'return_qty', label: 'RETURN_P.QUANTITY', kind: 'number', min: 0, unit: line.sp_unit, required: true },
    ...this.ownFields('sp_return_details'),
  ];
  /**
   * Throws instead of returning a line, so whatever asks for an empty one has to handle the
   * `Refusal`.
   */
  protected blank(): StockReturnLine {
    throw new Refusal('DIALOG.NOT_FOUND');
  }
  private async pickPart() {
    const part = await this.pickers.pick<IssuedSparePart, IssuedSparePart>({
      title: 'ISSUE',
      size: 1000,
      // Limits the list to a single issue, and passes on the picker's own query `q`.
      browse: (q) => this.issues.getSpareParts(this.document.issue_code!, q),
      note: ({ qty, sp_unit }) => `${this.translate.instant('ISSUE_P.QUANTITY')}: ${qty}${sp_unit}`,
      result: (issued) => issued,
    });
    // Nothing was picked, so `choose` is not called.
    if (!part) return undefined;
    const { id, sp_code: code, sp_name: name, sp_specification, bin, unit, qty: issue_qty, can_be_return } = part;
    // The first argument describes the part, the second holds what is known about it from the
    // issue. A row with `qty` 5 gives `issue_qty` 5, while `return_qty` is left for the user to
    // type.
    return this.choose({ id, code, name, sp_specification, bin, unit }, { issue_qty, issue_sp_unit: unit, can_be_return });
  }
}
