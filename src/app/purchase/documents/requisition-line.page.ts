/*
 * Edits one spare part of a requisition. Picking a part also proposes a price, and saving is held
 * back until the required free fields are filled in. From the submitted status on, the line is
 * locked.
 */
import { Component, inject } from '@angular/core';
import { Field, missingIn } from '../../shared/form/field';
import { LineFormComponent } from '../../shared/lines/line-form.component';
import { DocumentStatus } from '../../shared/parts-documents/document-status';
import { PartsLinePage } from '../../shared/parts-documents/parts-line-page';
import { PurchaseSettings } from '../purchase-settings';
import { rights } from '../rights';
import { Requisition, RequisitionLine, RequisitionService } from './requisition.service';

/**
 * Used both to show the free fields and to check them in `submit`, so the two can't drift apart.
 */
const FREE_FIELDS = 'pur_requisition_deta';

/** One spare part of a requisition. */
@Component({
  selector: 'app-requisition-line',
  imports: [LineFormComponent],
  template: `<app-line-form heading="SPARE_PARTS" [page]="this" />`,
})
export default class RequisitionLinePage extends PartsLinePage<Requisition, RequisitionLine> {
  private settings = inject(PurchaseSettings);
  readonly service = inject(RequisitionService);
  protected override right = rights.requisitions;
  protected override readonly lockedFrom = DocumentStatus.submitted;

  fields = (line: RequisitionLine): Field<RequisitionLine>[] => [
    ...this.partFields({ label: 'SP_P.CODE', readonly: !this.isNew, pick: () => this.pickPart() }),
    { key: 'requisition_qty', label: 'QUANTITY', kind: 'number', min: 0, unit: line.sp_unit, required: true },
    { key: 'requisition_estimated_unit_price', label: 'UNIT_PRICE', kind: 'number', unit: this.settings.currency },
    { key: 'requisition_date', label: 'REQUEST_DATE', kind: 'date' },
    { key: 'requisition_details_remarks', label: 'REMARKS', kind: 'area' },
    ...this.ownFields(FREE_FIELDS),
  ];
  protected blank() {
    // Ties the new line to its requisition by the code that the page has as its `id`.
    return new RequisitionLine({ requisition_code: this.id });
  }
  /** Proposes the price that the part had last; the user can change it. */
  private async pickPart() {
    const part = await this.pickers.sparePart();
    const chosen = this.choose(part);
    // When `choose` yields nothing, that is returned as it is. Otherwise the price is added last
    // to what the part brings: a part with `sp_unit_price` 12 sets the estimated price to 12 and
    // leaves the other values alone.
    return chosen && { ...chosen, brings: { ...chosen.brings, requisition_estimated_unit_price: part?.sp_unit_price } };
  }

  override async submit() {
    // Relies on the item being loaded; the `!` only silences the compiler.
    const line = this.item!;
    const missing = missingIn(this.ownFields(FREE_FIELDS, true), line);
    // Names the missing field in a toast and returns before the inherited `submit`, so nothing is
    // saved.
    if (missing) return this.dialogCtrl.presentToast(this.texts.pointTo(missing));
    await super.submit();
  }
}
