import { Directive, OnInit, ViewChild, inject } from '@angular/core';
import { BasicService } from '../../core/basic.service';
import { TimeService } from '../../core/time.service';
import type { PartsDocumentService, PartsSections } from '../../services/parts-document.service';
import type { Field } from '../../shared/form/field';
import type { AcceptanceSignature } from '../../shared/inputs/signature-pad.component';
import { changesOf } from '../../shared/page/places';
import type { Step } from '../../shared/page/steps.component';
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
  Line extends object = any,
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
    this.freeFields = this.basic.getFreefields(`sp_${kind}`);
  }
  get path() {
    return `/stock/${this.service.kind}`;
  }
  protected get workflows() {
    return this.settings.workflows[this.service.kind];
  }

  /** Where a part lies, and how much of it: others take some all the time. */
  protected override readonly besides: RegExp = /^sp_(storage_bin|current_quantity)$/;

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
    const changes = changesOf({ lines: this.sections.lines ?? sections.lines }, { lines: sections.lines });
    super.renew(item, sections, typed);
    if (this.screen.mattering(changes, this.besides).length) {
      this.goods++;
      if (this.signature || this.decision?.pad?.isDrawn) this.signature = undefined;
    }
    const { data_URI: base64 = '' } = sections;
    if (this.head.status < 6 || !base64 || base64 === this.acceptance.base64) return;
    const { [`${this.service.kind}_validation_time`]: time, [`${this.service.kind}_validator`]: uploader } = item as Record<string, any>;
    this.acceptance = { base64, found: true, time, uploader };
  }
  /** `more`: what else belongs to their validation. */
  protected signedSteps(more: Partial<Step>): Partial<Record<StepName, Partial<Step>>> {
    const { required } = this.settings.signature;
    const isMissing = () => !this.signature && (required || this.signature === undefined || this.decision?.pad?.isDrawn);
    return {
      decline: { reason: { title: 'CONFIRM', message: 'DIALOG.INPUT_REASON' } },
      valid: {
        blocked: () => !!isMissing() && 'PLEASE_SIGN_SIGNATURE',
        call: () => this.service.valid(this.item!, this.signature),
        ...more,
      },
    };
  }
}
