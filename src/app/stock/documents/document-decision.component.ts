/*
 * Adds to a stock document the part that tells how it was decided. A cancelled document gets a
 * read-only form with the decline's details; a page that signs gets a signature pad. The component
 * keeps no signature itself: it writes to `page.signature`, where the page can use it when
 * validating.
 */
import { Component, Input, ViewChild } from '@angular/core';
import type { Field } from '../../shared/form/field';
import { SignaturePadComponent } from '../../shared/inputs/signature-pad.component';
import { DocumentStatus } from '../../shared/parts-documents/document-status';
import { UI } from '../../shared/ui';
import { isEmpty } from '../../shared/values';
import type { StockDocumentPage } from './stock-document-page';

/** Why a document was declined, or the signature of whoever validates it. */
@Component({
  selector: 'app-document-decision',
  imports: [UI, SignaturePadComponent],
  template: `
    @if (page.head.status === DocumentStatus.cancelled) {
      <ion-item-divider>{{ 'ISSUE_P.DECLINE_INFORMATION' | translate }}</ion-item-divider>
      <div class="orb-card"><app-form [fields]="declined" [item]="page.item" [readonly]="true" /></div>
    }
    @if (page.signs) {
      <app-signature-pad
        [signatureData]="page.acceptance"
        [showActionBtn]="page.head.status < DocumentStatus.validated"
        [canSave]="!page.signature"
        (saveSignature)="page.signature = $event.data_URI"
        (clearSignature)="page.signature = ''"
      />
    }
  `,
})
export class DocumentDecisionComponent {
  @Input({ required: true }) page!: StockDocumentPage;
  DocumentStatus = DocumentStatus;
  /**
   * Undefined as long as the page doesn't sign, since the pad isn't rendered then.
   */
  @ViewChild(SignaturePadComponent) pad?: SignaturePadComponent;

  /**
   * An arrow function, because the form gets it as a value and it still needs `this.page`.
   */
  declined = (document: Record<string, unknown>): Field<any>[] => {
    // For an issue, 'decliner' becomes `issue_decliner`. A detail that is empty on the document is
    // hidden.
    const shown = (name: string) => {
      const key = `${this.page.service.kind}_${name}`;
      return { key, hidden: isEmpty(document[key]) };
    };
    return [
      { ...shown('decliner'), label: 'SAVED_BY' },
      { ...shown('decline_time'), label: 'DATE', kind: 'date-time' },
      { ...shown('decline_reason'), label: 'DESCRIPTION', kind: 'html' },
    ];
  };
}
