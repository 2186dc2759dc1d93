/*
 * Offers ready-made pickers for records that stock documents refer to: contracts, issues and the
 * parts of one issue. Each hands its own search and texts to the shared `Pickers`, and the caller
 * gets back what that returns.
 */
import { Injectable, inject } from '@angular/core';
import { Id } from '../../core/id';
import { TranslationService } from '../../core/translation.service';
import { UserService } from '../../core/user.service';
import { ContractService } from '../../services/records/contract.service';
import { Pickers } from '../../shared/pickers/pickers';
import { IssueService, IssueTile, IssuedSparePart } from './issue.service';

/** What stock documents refer to. */
@Injectable({ providedIn: 'root' })
export class StockDocumentPickers {
  private contracts = inject(ContractService);
  private issues = inject(IssueService);
  private pickers = inject(Pickers);
  private translate = inject(TranslationService);
  private userService = inject(UserService);

  contract = () => this.pickers.pick({ title: 'CONTRACT', browse: (q) => this.contracts.browse({ ...q, data_type: 'select' }) });
  /** Only what has left the store can come back. */
  validatedIssue = () =>
    this.pickers.pick<IssueTile, IssueTile>({
      title: 'ISSUE',
      // The fixed status follows `...q` and so overrides one given by the picker.
      browse: (q) => this.issues.browse({ ...q, issue_status: 6 }),
      text: ({ code, requester }) => `${code} - ${requester}`,
      // Leaves out an empty destination or time, so no stray separator appears.
      note: ({ destination, time }) => [destination, this.userService.convertDateTime(time, 'date_time_s')].filter(Boolean).join(' · '),
      result: (issue) => issue,
    });
  /**
   * Needs the code of the issue and not its id, since `getSpareParts` is asked by code. The whole
   * row is the result, so the caller can also read the issued quantity.
   */
  issuedPart = (issue_code: Id) =>
    this.pickers.pick<IssuedSparePart, IssuedSparePart>({
      title: 'ISSUE',
      size: 1000,
      browse: (q) => this.issues.getSpareParts(issue_code, q),
      note: ({ qty, sp_unit }) => `${this.translate.instant('ISSUE_P.QUANTITY')}: ${qty}${sp_unit}`,
      result: (part) => part,
    });
}
