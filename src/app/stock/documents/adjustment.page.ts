/*
 * Puts one stock adjustment on the shared parts document view and prepares the values of a new
 * one. The page hands itself to `app-parts-document` and draws a line with `app-count`. The number
 * of lines decides whether they are listed here or reached by a button that leads to their own
 * page, because the document may arrive with only some of them.
 */
import { Component, inject } from '@angular/core';
import { TranslationService } from '../../core/translation.service';
import type { Field } from '../../shared/form/field';
import { PartsDocumentComponent } from '../../shared/parts-documents/parts-document.component';
import { UI } from '../../shared/ui';
import { AdjustmentSections, AdjustmentService, StockAdjustment, StockAdjustmentLine, adjustmentTypes } from './adjustment.service';
import { CountComponent } from './count.component';
import { StockDocumentPage } from './stock-document-page';

/** More lines than these are counted on a page of their own. */
const FEW = 10;

/** A store is counted: the shelves against the books. */
@Component({
  selector: 'app-adjustment',
  imports: [UI, CountComponent, PartsDocumentComponent],
  template: `
    <app-parts-document heading="ADJUSTMENT" linesTitle="SP_P.LIST" [page]="this">
      <ng-template [rowOf]="sections.lines" let-line>
        <ion-label class="ion-text-wrap"><app-count [line]="line" /></ion-label>
      </ng-template>
      @if (!listsLines()) {
        <div class="orb-actions">
          <ion-button fill="outline" [routerLink]="['/stock/adjustment-spare-parts', head.code]">
            {{ 'ADJUSTMENT_P.BROWSE_SP_ADJUSTMENT' | translate }} ({{ lineCount }})
          </ion-button>
        </div>
      }
    </app-parts-document>
  `,
})
export default class AdjustmentPage extends StockDocumentPage<StockAdjustment, StockAdjustmentLine, AdjustmentSections> {
  private translate = inject(TranslationService);
  readonly service = inject(AdjustmentService);
  readonly files = undefined; // each line has its own
  protected readonly source = ['location', 'adjustment_location_id'] as const;
  /**
   * Ids start at 1 while the array starts at 0, so the second label becomes id 2 and reads "2."
   * before its text. The labels are translated once, when the page is created.
   */
  private types = adjustmentTypes.map((label, i) => ({ id: i + 1, label: `${i + 1}. ${this.translate.instant(label)}` }));

  /** A large document comes with some of its lines only. */
  override get lineCount() {
    // With a `totalItems` of 250 and 20 lines loaded this gives 250; without a total the inherited
    // count stands.
    return Number(this.sections.totalItems ?? super.lineCount);
  }
  override listsLines() {
    // 10 lines are still listed, 11 are not. It has to go by the total, or a long document that
    // came with few lines would look complete.
    return this.lineCount <= FEW;
  }
  override needsFreeFields() {
    return false;
  }
  fields = (): Field<StockAdjustment>[] => [
    { key: 'adjustment_type', label: 'TYPE', kind: 'select', options: this.types },
    this.stockField(),
    { key: 'adjustment_description', label: 'DESCRIPTION' },
    { key: 'adjustment_time', label: 'ADJUSTMENT_P.ADJUSTMENT_TIME', kind: 'date-time' },
    this.progress()[0],
  ];
  protected blank(): StockAdjustment {
    // The store's `id` and `label` are renamed to the two fields that `source` names.
    const { id: adjustment_location_id, label: location } = this.settings.ownStock;
    return new StockAdjustment({ adjustment_time: this.time.now(), adjustment_location_id, location });
  }
}
