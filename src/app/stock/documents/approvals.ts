/*
 * Combines the stock settings, the user's right and workflows and the document's status into the
 * steps that can be taken now. Nothing is stored: each call of `offered` reads the settings and
 * the user again. The caller passes the status as a number, and the comparisons rely on statuses
 * growing as a document moves on.
 */
import { Injectable, inject } from '@angular/core';
import { UserService } from '../../core/user.service';
import { DocumentStatus } from '../../shared/parts-documents/document-status';
import type { StepName } from '../../shared/parts-documents/parts-document-page';
import { rights } from '../rights';
import { StockSettings } from '../stock-settings';

export type StockDocumentKind = 'receipt' | 'issue' | 'return' | 'adjustment';

/** Which steps a document with lines offers to the user, in their order. */
@Injectable({ providedIn: 'root' })
export class StockApprovals {
  private settings = inject(StockSettings);
  private userService = inject(UserService);

  offered(kind: StockDocumentKind, status: number): StepName[] {
    const { stages, workflows } = this.settings;
    const { preSubmit, submit }: { preSubmit?: number; submit: number } = workflows[kind];
    const writes = this.userService.getUserRight(rights[kind]) === 2;
    const validates = this.userService.getWorkflow(submit) > 0;
    // A kind without a workflow for the first stage counts as one the user doesn't hold.
    const first = preSubmit === undefined ? 0 : this.userService.getWorkflow(preSubmit);
    const twice = stages[kind] !== 0;
    const isReceipt = kind === 'receipt';
    const isPreValidated = status >= DocumentStatus.preValidated;
    // For receipts and issues the workflow isn't enough, the user must be able to write as well.
    const decides = validates && (writes || kind === 'return' || kind === 'adjustment');

    // The order of these keys is the order of the steps. A pre-validated receipt offers a writing
    // validator `submit` and `valid` when its stages are 1, but only `valid` when they are 2.
    const steps: Record<StepName, boolean> = {
      decline: kind === 'issue' ? writes : kind === 'return' && decides,
      preSubmit: twice && writes && status < DocumentStatus.preSubmitted && !(isReceipt && first !== 0),
      preValid: twice && writes && status < DocumentStatus.preValidated && (isReceipt ? first === 1 : first > 0),
      submit: writes && (!twice || (isPreValidated && !(isReceipt && stages.receipt !== 1))),
      valid: decides && (!twice || isPreValidated),
    };
    // From validated on, which includes cancelled, nothing is offered.
    return status < DocumentStatus.validated ? (Object.keys(steps) as StepName[]).filter((step) => steps[step]) : [];
  }
  /** Whether the user is one of those who validate it. */
  validates(kind: StockDocumentKind): boolean {
    return this.userService.getWorkflow(this.settings.workflows[kind].submit) > 0;
  }
}
