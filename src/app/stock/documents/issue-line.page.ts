/*
 * Edits one line of an issue, or adds one. `PartsLinePage` holds the document and the line; this
 * class supplies the fields, an empty line and the picker. Before saving it compares the quantity
 * with what the store held, and so depends on the picker having passed that number on.
 */
import { Component, inject } from '@angular/core';
import type { Field } from '../../shared/form/field';
import { writtenNumber } from '../../core/number';
import { LineFormComponent } from '../../shared/lines/line-form.component';
import { PartsLinePage } from '../../shared/parts-documents/parts-line-page';
import { rights } from '../rights';
import { IssueService, StockIssue, StockIssueLine } from './issue.service';

/** One spare part of an issue. */
@Component({
  selector: 'app-issue-details',
  imports: [LineFormComponent],
  template: `<app-line-form heading="ISSUES" [page]="this" [button]="isNew ? 'PR_P.ADD_SPARE_PART_REQUISITION' : 'SAVE'" />`,
})
export default class IssueDetailsPage extends PartsLinePage<StockIssue, StockIssueLine> {
  readonly service = inject(IssueService);
  protected override right = rights.issue;

  fields = (line: StockIssueLine): Field<StockIssueLine>[] => [
    ...this.partFields({ label: 'SPARE_PARTS', pick: () => this.pickPart() }),
    { key: 'sp_storage_bin', label: 'STORAGE_BIN', readonly: true },
    { key: 'sp_current_quantity', label: 'SP_P.CURRENT_QUANTITY', unit: line.sp_unit, readonly: true },
    { key: 'issue_qty', label: 'QUANTITY', kind: 'number', min: 0, unit: line.sp_unit, required: true },
    { key: 'issue_details_remarks', label: 'REMARKS' },
    ...this.ownFields('sp_issue_details'),
  ];
  /**
   * A new line refers to its issue by the code, which here is the page's `id`.
   */
  protected blank() {
    return new StockIssueLine({ issue_code: this.id });
  }
  /**
   * Offers the parts of the store that the issue leaves from. The current quantity is handed over
   * beside the part because `submit` compares with it; `part` may be undefined, hence the `?.`.
   */
  private async pickPart() {
    const part = await this.pickers.sparePart({ stock_id: this.document.issue_location_id!, page_type: 'issue' });
    return this.choose(part, { sp_current_quantity: part?.sp_current_quantity });
  }

  override async submit() {
    // Both are parsed before they are compared, since as texts '10' would be less than '9'. 5
    // wanted of 3 held stops here, 3 of 3 goes on.
    const { issue_qty, sp_current_quantity, sp_unit: unit } = this.item!;
    // What is no number stops nobody: the server knows better.
    if (parseFloat(String(issue_qty)) > parseFloat(String(sp_current_quantity))) {
      const option = { unit, issue_qty: writtenNumber(issue_qty), current_qty: writtenNumber(sp_current_quantity) };
      const message = { message: 'ISSUE_P.REQUESTED_QTY_OVER_CURRENT_QTY', option };
      // Returns once the alert is done, so the inherited `submit` isn't reached and the line isn't
      // sent.
      return void (await this.dialogCtrl.stdAlertParam('ALERT', message, 'DIALOG.CLOSE'));
    }
    await super.submit();
  }
}
