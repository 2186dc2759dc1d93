/*
 * Edits one line of either a requisition or a purchase order, depending on the `type` input. A
 * table holds what differs between the two, and the getters look up the current entry each time
 * they are read. Right and lock status are copied from that entry in `ngOnInit`, because the input
 * isn't set before then.
 */
import { Component, Input, OnInit, inject } from '@angular/core';
import { BasicService } from '../../core/basic.service';
import { Field, isComplete } from '../../shared/form/form.component';
import { LineFormComponent } from '../../shared/lines/line-form.component';
import { PartsLinePage } from '../../shared/parts-documents/parts-line-page';
import { rights } from '../rights';
import { PurchaseSettings } from '../purchase-settings';
import { PurchaseOrderLine, PurchaseOrderService } from './purchase-order.service';
import { RequisitionLine, RequisitionService } from './requisition.service';

/** As the addresses call them. */
export type PurchaseDocumentType = 'requisition' | 'purchase-order';

/** One spare part of a requisition or a purchase order. */
@Component({
  selector: 'app-purchase-line',
  imports: [LineFormComponent],
  template: `<app-line-form title="SPARE_PARTS" [page]="this" />`,
})
export default class PurchaseLinePage extends PartsLinePage<object, any> implements OnInit {
  private orders = inject(PurchaseOrderService);
  private requisitions = inject(RequisitionService);
  private settings = inject(PurchaseSettings);
  @Input({ required: true }) type!: PurchaseDocumentType;
  /**
   * Holds only until `ngOnInit` puts in the value of the chosen kind: 5 for a requisition, 6 for a
   * purchase order.
   */
  protected override lockedFrom = 6;

  /**
   * Must stay below the injected fields, since its initializer reads them, and must stay an
   * initializer, since it calls `inject` itself. Both entries are built whatever the type is, so
   * the free fields of both are asked for.
   */
  private kinds = {
    requisition: {
      service: this.requisitions,
      right: rights.requisitions,
      lockedFrom: 5,
      key: 'requisition_details_id',
      same: ['sp_id', 'requisition_qty'],
      // A new requisition line carries the code of its requisition from the start; `this.id` is
      // read when the function is called, not when the table is built.
      blank: () => new RequisitionLine({ requisition_code: this.id }),
      /** Proposed: what the part cost last. */
      price: 'requisition_estimated_unit_price',
      fields: (unit: string): Field<RequisitionLine>[] => [
        { key: 'requisition_qty', label: 'QUANTITY', kind: 'number', min: 0, unit, required: true },
        { key: 'requisition_estimated_unit_price', label: 'UNIT_PRICE', kind: 'number', unit: this.settings.currency },
        { key: 'requisition_date', label: 'REQUEST_DATE', kind: 'date' },
        { key: 'requisition_details_remarks', label: 'REMARKS', kind: 'area' },
      ],
      freeFields: inject(BasicService).getFreefields('pur_requisition_deta'),
      needsFreeFields: true,
    },
    'purchase-order': {
      service: this.orders,
      right: rights.orders,
      lockedFrom: 6,
      key: 'order_details_id',
      same: ['sp_id', 'order_qty'],
      blank: () => new PurchaseOrderLine(),
      price: undefined,
      fields: (unit: string): Field<PurchaseOrderLine>[] => [
        { key: 'order_qty', label: 'QUANTITY', kind: 'number', min: 0, unit, required: true },
        { key: 'order_unit_price', label: 'UNIT_PRICE', kind: 'number', unit: this.settings.currency },
        { key: 'order_request_date', label: 'REQUEST_DATE', kind: 'date' },
      ],
      freeFields: inject(BasicService).getFreefields('pur_order_details'),
      needsFreeFields: false,
    },
  };
  /**
   * A getter and not a field: `type` is still undefined while the fields are initialized.
   */
  private get kind() {
    return this.kinds[this.type];
  }
  get service() {
    return this.kind.service;
  }
  get path() {
    return `/purchase/${this.type}`;
  }
  get key() {
    return this.kind.key;
  }
  get same() {
    return this.kind.same;
  }
  ngOnInit() {
    this.right = this.kind.right;
    this.lockedFrom = this.kind.lockedFrom;
  }

  /**
   * Puts the part first, then the fields of the kind, then the free fields. The part can be
   * changed only while the line is new.
   */
  fields = (line: any): Field<any>[] => [
    ...this.partFields({ label: 'SP_P.CODE', readonly: !this.isNew, pick: () => this.pickPart() }),
    ...(this.kind.fields(line.sp_unit) as Field<any>[]),
    ...this.ownFields(this.kind.freeFields, line),
  ];
  protected blank() {
    return this.kind.blank();
  }
  private async pickPart() {
    const part = await this.pickers.sparePart();
    const { price } = this.kind;
    // The price goes in under the name that the kind gives. For a requisition, a part that cost 12
    // brings `requisition_estimated_unit_price: 12`; a purchase order names no price field and
    // brings nothing extra.
    return this.choose(part, price ? { [price]: part?.sp_unit_price } : {});
  }

  override async submit() {
    const { freeFields, needsFreeFields } = this.kind;
    // Only requisitions are stopped here by empty free fields; the early return means that nothing
    // is saved. Purchase orders go straight on to the inherited `submit`.
    if (needsFreeFields && !isComplete(this.ownFields(freeFields, this.item, true), this.item)) return this.dialogCtrl.fieldEmpty();
    await super.submit();
  }
}
