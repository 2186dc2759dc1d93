/*
 * Shows a stock return, whose parts all refer to one earlier issue. Picking that issue also reads
 * its full record, because the work order shown on the return is taken from there. Once the return
 * has lines, the issue and the work order are locked. Validating and declining follow the signed
 * steps of `StockDocumentPage`, which work with the decision component placed in the template.
 */
import { Component, inject } from '@angular/core';
import type { Field } from '../../shared/form/field';
import { PartsDocumentComponent } from '../../shared/parts-documents/parts-document.component';
import { PickedItem } from '../../shared/pickers/picker.component';
import { DocumentDecisionComponent } from './document-decision.component';
import { IssueDestination, IssueService, IssueTile, SignedSections } from './issue.service';
import { ReturnService, StockReturn, StockReturnLine } from './return.service';
import { StockDocumentPage } from './stock-document-page';

/** Spare parts of a validated issue come back into the store. */
@Component({
  selector: 'app-return',
  imports: [PartsDocumentComponent, DocumentDecisionComponent],
  template: `
    <app-parts-document heading="RETURN" linesTitle="SP_P.LIST" [page]="this">
      <app-document-decision [page]="this" />
    </app-parts-document>
  `,
})
export default class ReturnPage extends StockDocumentPage<StockReturn, StockReturnLine, SignedSections<StockReturnLine>> {
  private issues = inject(IssueService);
  readonly service = inject(ReturnService);
  readonly files = 'return';
  /**
   * Besides name and id, the work order is listed because it comes with the issue: changing it
   * alone would contradict the lines.
   */
  protected readonly source = ['issue_code', 'issue_id', 'wo_id', 'wo_name'] as const;
  /**
   * Runs while the page is being constructed. It can read `settings` because fields of the base
   * class are set first; the item and its lines are read later, when the step is used.
   */
  protected override readonly otherwise = this.signedSteps({ toast: 'DIALOG.SUCCESSFULLY_SAVED' });

  /**
   * The row for the work order joins id and name, and a missing name leaves just the id.
   */
  fields = ({ wo_id, wo_name }: StockReturn): Field<StockReturn>[] => [
    { key: 'issue_code', id: 'issue_id', label: 'ISSUE', required: true, readonly: this.lineCount > 0, pick: () => this.pickIssue() },
    { key: 'wo_name', label: 'WORK_ORDER', text: `${wo_id} ${wo_name ?? ''}`, readonly: true, hidden: !wo_id },
    this.requesterField(),
    { key: 'return_time', label: 'RETURN_P.TIME', kind: 'date-time' },
    { key: 'return_description', label: 'DESCRIPTION' },
    ...this.progress(),
  ];
  /** Only what has left the store can come back. The list tells where it went as a text only: the issue itself knows its work order. */
  private async pickIssue(): Promise<PickedItem | undefined> {
    const picked = await this.pickers.pick<IssueTile, IssueTile>({
      title: 'ISSUE',
      // The status stands after `...q`, so it wins over any status in the picker's query.
      browse: (q) => this.issues.browse({ ...q, issue_status: 6 }),
      text: ({ code, requester }) => `${code} - ${requester}`,
      // Empty parts are dropped before joining, so an issue without a destination shows its time
      // with no separator in front.
      note: ({ destination, time }) => [destination, this.userService.convertDateTime(time, 'date_time_s')].filter(Boolean).join(' · '),
      result: (issue) => issue,
    });
    if (!picked) return undefined;
    let brings: object | undefined;
    const read = async () => {
      const { issue_destination, wo_id, wo_name } = (await this.issues.read(picked.code)).data.item;
      // Both keys are set in either case. For another destination they are null, so that the work
      // order of an issue picked earlier can be overwritten.
      brings = Number(issue_destination) === IssueDestination.workOrder ? { wo_id, wo_name } : { wo_id: null, wo_name: null };
    };
    // `brings` is filled inside `read`, so it is used after `run` has reported success. If the
    // read fails the pick counts as none, and no issue is taken without its work order.
    return (await this.dialogCtrl.run(read)) ? { id: picked.id, label: picked.code, brings } : undefined;
  }
  protected blank(): StockReturn {
    // `requester` is an empty object unless the settings make the user the requester; the defaults
    // of `StockReturn` then remain.
    return new StockReturn({ return_time: this.time.convertToISO8601(), ...this.requester });
  }
}
