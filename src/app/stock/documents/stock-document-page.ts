import { Directive, OnInit, ViewChild, inject } from '@angular/core';
import { BasicService } from '../../core/basic.service';
import { TimeService } from '../../core/time.service';
import type { PartsDocumentService, PartsLine, PartsSections } from '../../services/parts-document.service';
import type { Field } from '../../shared/form/field';
import { freeFieldRows } from '../../shared/form/free-fields';
import type { AcceptanceSignature } from '../../shared/inputs/signature-pad.component';
import type { Step } from '../../shared/page/steps.component';
import { DocumentStatus } from '../../shared/parts-documents/document-status';
import { PartsDocumentPage, StepName } from '../../shared/parts-documents/parts-document-page';
import { isEmpty } from '../../shared/values';
import { rights } from '../rights';
import { StockSettings } from '../stock-settings';
import { StockApprovals, StockDocumentKind } from './approvals';
import { DocumentDecisionComponent } from './document-decision.component';

/** What receipts, issues, returns and adjustments have in common. */
@Directive()
export abstract class StockDocumentPage<
  Doc extends object = any,
  Line extends PartsLine = any,
  Sections extends PartsSections<Line> & { data_URI?: string } = PartsSections<Line>,
>
  extends PartsDocumentPage<Doc, Line, Sections>
  implements OnInit
{
  private basic = inject(BasicService);
  protected approvals = inject(StockApprovals);
  protected time = inject(TimeService);
  settings = inject(StockSettings);
  abstract override readonly service: PartsDocumentService<Doc, Line, any, Sections> & { readonly kind: StockDocumentKind };

  ngOnInit() {
    const { kind } = this.service;
    this.right = rights[kind];
    this.freeFields = freeFieldRows(this.basic.getFreefields(`sp_${kind}`), this.basic);
  }
  get path() {
    return `/stock/${this.service.kind}`;
  }
  protected get workflows() {
    return this.settings.workflows[this.service.kind];
  }

  protected get offered(): StepName[] {
    return this.lineCount ? this.approvals.offered(this.service.kind, this.head.status) : [];
  }

  /** Name and id of what the lines are chosen from, and what comes with it: it can't change under them. */
  protected abstract readonly source: readonly [key: keyof Doc & string, id: keyof Doc & string, ...more: (keyof Doc & string)[]];
  protected override isFieldLocked(field: string): boolean {
    return this.lineCount > 0 && this.source.includes(field as keyof Doc & string);
  }
  protected stockField(): Field<Doc> {
    const [key, id] = this.source;
    const pick = async () => (this.lineCount ? void this.dialogCtrl.presentToast('DIALOG.CANNOT_CHANGE_STOCK') : this.pickers.stock());
    return { key, id, label: 'STOCK', required: true, pick };
  }
  protected requesterField(): Field<any> {
    const readonly = this.settings.requester.isFixed;
    return { key: 'employee', id: 'employee_id', label: 'REQUESTER', required: true, readonly, pick: () => this.pickers.employee() };
  }
  /** Who that is, unless told. */
  protected get requester() {
    const { settings, userService } = this;
    return settings.requester.isUser ? { employee_id: userService.getUserId(), employee: userService.getEmployee() } : {};
  }
  /** How far the document has come. */
  protected progress(submittedTo = 'PR_P.SUBMITTED_TO'): Field<any>[] {
    const { kind } = this.service;
    const { status } = this.head;
    const shown = (key: string, at: number) => ({ key, hidden: status !== at || isEmpty((this.item as Record<string, unknown>)[key]) });
    return [
      { key: `${kind}_status`, label: 'STATUS', badge: 'stock', readonly: true, hidden: this.isNew },
      { ...shown('submitted_to', DocumentStatus.submitted), label: submittedTo, readonly: true },
      { ...shown(`${kind}_validator`, DocumentStatus.validated), label: 'MR_P.VALIDATOR', readonly: true },
      { ...shown(`${kind}_validation_time`, DocumentStatus.validated), label: 'MR_P.VALIDATED_DATE', kind: 'date-time', readonly: true },
    ];
  }

  // Issues and returns are signed when they are validated, and declined with a reason.

  @ViewChild(DocumentDecisionComponent) private decision?: DocumentDecisionComponent;
  /** Drawn by the user and not sent yet. It is no part of the record: as a change it would hide the step that it is drawn for. */
  signature = '';
  /** What the pad shows; it draws a new one. */
  acceptance: AcceptanceSignature = { base64: '', found: false, time: '', uploader: '' };

  get signs(): boolean {
    if (!this.settings.signature.offered) return false;
    if (this.head.status < DocumentStatus.validated) return this.offered.includes('valid');
    return this.acceptance.found && this.approvals.validates(this.service.kind);
  }
  protected override renew(item: Doc, sections = this.sections, typed = this.edits()) {
    super.renew(item, sections, typed);
    const { data_URI: base64 = '' } = sections;
    if (this.head.status < DocumentStatus.validated || !base64 || base64 === this.acceptance.base64) return;
    const { [`${this.service.kind}_validation_time`]: time, [`${this.service.kind}_validator`]: uploader } = item as Record<string, any>;
    this.acceptance = { base64, found: true, time, uploader };
  }
  /** `more`: what else belongs to their validation. */
  protected signedSteps(more: Partial<Step>): Partial<Record<StepName, Partial<Step>>> {
    const { required } = this.settings.signature;
    const isMissing = () => !this.signature && (required || this.decision?.pad?.isDrawn);
    return {
      decline: { confirm: '', reason: { title: 'CONFIRM', message: 'DIALOG.INPUT_REASON' } },
      valid: {
        blocked: () => !!isMissing() && 'PLEASE_SIGN_SIGNATURE',
        call: () => this.service.valid(this.item!, this.signature),
        signs: () => this.sections.lines.map((line: any) => [line.sp_id, line[`${this.service.kind}_qty`]]),
        ...more,
      },
    };
  }
}
