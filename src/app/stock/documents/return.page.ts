import { Component, inject } from '@angular/core';
import { BasicService } from '../../core/basic.service';
import type { Field } from '../../shared/form/form.component';
import { PartsDocumentComponent } from '../../shared/parts-documents/parts-document.component';
import { PickedItem } from '../../shared/pickers/picker.component';
import { UI } from '../../shared/ui';
import { DocumentDecisionComponent } from './document-decision.component';
import { IssueService, SignedSections } from './issue.service';
import { ReturnService, StockReturn, StockReturnLine } from './return.service';
import { StockDocumentPage } from './stock-document-page';
import { StockDocumentPickers } from './stock-document-pickers';
import { rights } from '../rights';

/** Spare parts of a validated issue come back into the store. */
@Component({
  selector: 'app-return',
  imports: [UI, PartsDocumentComponent, DocumentDecisionComponent],
  template: `
    <app-parts-document title="RETURN" linesTitle="SP_P.LIST" [page]="this">
      <ng-template [rowOf]="sections.lines" let-line>
        <ion-label class="ion-text-wrap">
          <h2>{{ line.sp }} {{ line.sp_specification }}</h2>
          <p>{{ line.return_qty }} {{ line.sp_unit }}</p>
        </ion-label>
      </ng-template>
      <app-document-decision [page]="this" />
    </app-parts-document>
  `,
})
export default class ReturnPage extends StockDocumentPage<StockReturn, StockReturnLine, SignedSections<StockReturnLine>> {
  private choices = inject(StockDocumentPickers);
  private issues = inject(IssueService);
  readonly service = inject(ReturnService);
  readonly path = '/stock/return';
  readonly files = 'return';
  readonly lineKey = 'return_details_id';
  protected override right = rights.return;
  protected readonly source = ['issue_code', 'issue_id', 'wo_id', 'wo_name'] as const;
  protected readonly workflows = this.settings.workflows.return;
  override freeFields = inject(BasicService).getFreefields('sp_return');
  protected override readonly otherwise = this.signedSteps((data_URI) => this.service.valid(this.item!, data_URI), {
    toast: 'DIALOG.SUCCESSFULLY_SAVED',
  });

  fields = ({ wo_id, wo_name }: StockReturn): Field<StockReturn>[] => [
    { key: 'issue_code', id: 'issue_id', label: 'ISSUE', required: true, readonly: this.lineCount > 0, pick: () => this.pickIssue() },
    { key: 'wo_name', label: 'WORK_ORDER', text: `${wo_id} ${wo_name ?? ''}`, readonly: true, hidden: !wo_id },
    this.requesterField() as Field<any>,
    { key: 'return_time', label: 'RETURN_P.TIME', kind: 'date-time' },
    { key: 'return_description', label: 'DESCRIPTION' },
    ...this.progress(),
  ];
  /** The list tells where an issue went as a text only: the issue itself knows its work order. */
  private async pickIssue(): Promise<PickedItem | undefined> {
    const picked = await this.choices.validatedIssue();
    if (!picked) return undefined;
    let brings: object | undefined;
    const read = async () => {
      const { issue_destination, wo_id, wo_name } = (await this.issues.read(picked.code)).data.item;
      brings = Number(issue_destination) === 0 ? { wo_id, wo_name } : { wo_id: null, wo_name: null };
    };
    return (await this.dialogCtrl.run(read)) ? { id: picked.id, label: picked.code, brings } : undefined;
  }
  protected blank(): StockReturn {
    const document = new StockReturn({ return_time: this.time.convertToISO8601() });
    const { userService } = this;
    const user = { employee_id: userService.getUserId(), employee: userService.getEmployee() };
    return this.settings.requester.isUser ? Object.assign(document, user) : document;
  }
}
