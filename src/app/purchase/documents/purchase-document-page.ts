import { Directive, inject } from '@angular/core';
import type { PartsLine } from '../../services/parts-document.service';
import { PartsDocumentPage } from '../../shared/parts-documents/parts-document-page';
import { PurchaseSettings } from '../purchase-settings';

/** What requisitions and purchase orders have in common. */
@Directive()
export abstract class PurchaseDocumentPage<Doc extends object, Line extends PartsLine> extends PartsDocumentPage<Doc, Line> {
  protected settings = inject(PurchaseSettings);

  /** Nobody approves quantities and prices that he hasn't seen. */
  protected override get standing(): string {
    return super.standing + JSON.stringify(this.sections.lines);
  }
}
