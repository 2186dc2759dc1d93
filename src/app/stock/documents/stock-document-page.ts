import { Directive, ViewChild, inject } from '@angular/core';
import { TimeService } from '../../core/time.service';
import type { PartsDocumentService, PartsSections } from '../../services/parts-document.service';
import type { Field } from '../../shared/form/form.component';
import type { AcceptanceSignature } from '../../shared/inputs/signature-pad.component';
import { placesOf } from '../../shared/page/places';
import type { Step } from '../../shared/page/steps.component';
import { PartsDocumentPage, StepName } from '../../shared/parts-documents/parts-document-page';
import { isEmpty } from '../../shared/values';
import { StockSettings } from '../stock-settings';
import { StockApprovals, StockDocumentKind } from './approvals';
import { DocumentDecisionComponent } from './document-decision.component';

/** What receipts, issues, returns and adjustments have in common. */
@Directive()
export abstract class StockDocumentPage<
  Doc extends object = any,
  Line extends object = any,
  Sections extends PartsSections<Line> & { data_URI?: string } = PartsSections<Line>,
> extends PartsDocumentPage<Doc, Line, Sections> {
  protected approvals = inject(StockApprovals);
  protected time = inject(TimeService);
  settings = inject(StockSettings);
  abstract override readonly service: PartsDocumentService<Doc, Line, any, Sections> & { readonly kind: StockDocumentKind };

  /** Where a part lies. */
  protected override readonly besides: RegExp = /^sp_storage_bin$/;

  protected get offered(): StepName[] {
    return this.lineCount ? this.approvals.offered(this.service.kind, this.head.status) : [];
  }

  /** Name and id of what the lines were chosen from: it can't change under them. */
  protected abstract readonly source: readonly [key: keyof Doc & string, id: keyof Doc & string, ...more: (keyof Doc & string)[]];
  protected override isFieldLocked(field: keyof Doc & string, _document: Doc, { lines }: Sections): boolean {
    return lines.length > 0 && this.source.includes(field);
  }
  protected stockField(): Field<Doc> {
    const [key, id] = this.source;
    const pick = async () => (this.lineCount ? void this.dialogCtrl.presentToast('DIALOG.CANNOT_CHANGE_STOCK') : this.pickers.stock());
    return { key, id, label: 'STOCK', required: true, pick };
  }
  protected requesterField(): Field<{ employee: string; employee_id: unknown }> {
    const readonly = this.settings.requester.isFixed;
    return { key: 'employee', id: 'employee_id', label: 'REQUESTER', required: true, readonly, pick: () => this.pickers.employee() };
  }
  /** How far the document has come. */
  protected progress(submittedTo = 'PR_P.SUBMITTED_TO'): Field<any>[] {
    const { kind } = this.service;
    const { status } = this.head;
    const shown = (key: string, at: number) => ({ key, hidden: status !== at || isEmpty((this.item as Record<string, unknown>)[key]) });
    return [
      { key: `${kind}_status`, label: 'STATUS', badge: 'stock', readonly: true, hidden: this.isNew },
      { ...shown('submitted_to', 5), label: submittedTo, readonly: true },
      { ...shown(`${kind}_validator`, 6), label: 'MR_P.VALIDATOR', readonly: true },
      { ...shown(`${kind}_validation_time`, 6), label: 'MR_P.VALIDATED_DATE', kind: 'date-time', readonly: true },
    ];
  }

  // Issues and returns are signed when they are validated, and declined with a reason.

  @ViewChild(DocumentDecisionComponent) private decision?: DocumentDecisionComponent;
  /**
   * Drawn by the user and not sent yet; undefined: it was for other goods, and he has to sign again. It is no part of the record:
   * as a change it would hide the step that it is drawn for.
   */
  signature?: string = '';
  /** Counts what has been there to sign. */
  goods = 0;
  /** What the pad shows; it draws a new one. */
  acceptance: AcceptanceSignature = { base64: '', found: false, time: '', uploader: '' };

  get signs(): boolean {
    if (!this.settings.signature.offered) return false;
    if (this.head.status < 6) return this.offered.includes('valid');
    return this.acceptance.found && this.approvals.validates(this.service.kind);
  }
  protected override renew(item: Doc, sections = this.sections, typed = this.edits()) {
    const [before, now] = [this.sections.lines ?? sections.lines, sections.lines].map((lines) => placesOf({ lines }));
    super.renew(item, sections, typed);
    if (this.screen.changes(before, now, [this.besides]).length) {
      this.goods++;
      if (this.signature || this.decision?.pad?.isDrawn) this.signature = undefined;
    }
    const { data_URI: base64 = '' } = sections;
    if (this.head.status < 6 || !base64 || base64 === this.acceptance.base64) return;
    const { [`${this.service.kind}_validation_time`]: time, [`${this.service.kind}_validator`]: uploader } = item as Record<string, any>;
    this.acceptance = { base64, found: true, time, uploader };
  }
  /** `check`: what else is done before the document is validated. */
  protected signedSteps(
    valid: (data_URI: string) => Promise<unknown>,
    { check, ...more }: Partial<Step> & { check?: () => Promise<unknown> } = {},
  ): Partial<Record<StepName, Partial<Step>>> {
    const { required } = this.settings.signature;
    const isMissing = () => !this.signature && (required || this.signature === undefined || this.decision?.pad?.isDrawn);
    const ask = check && (async () => (await check()) || undefined);
    return {
      decline: { reason: { title: 'CONFIRM', message: 'DIALOG.INPUT_REASON' } },
      valid: {
        blocked: () => !!isMissing() && 'PLEASE_SIGN_SIGNATURE',
        ask,
        asksMuch: !!ask,
        call: () => valid(this.signature!),
        ...more,
      },
    };
  }
}
