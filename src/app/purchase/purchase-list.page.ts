/*
 * Shows one of four purchasing lists, chosen by the type input, through a single shared tiles
 * component. For each type there is a description with titles, pages, a right and a browse
 * function, which adds its own filters to the query and calls the matching service. The
 * descriptions are built as field initialisers, so their order in the class counts: services and
 * settings first, then the two long lists, then the table that joins them.
 */
import { Component, Input, inject } from '@angular/core';
import { codeAndName } from '../core/labels';
import { ContractService } from '../services/records/contract.service';
import { SupplierService } from '../services/records/supplier.service';
import { RecordTilesComponent, TileKind } from '../shared/list/record-tiles.component';
import { PurchaseOrderService, PurchaseOrderTile } from './documents/purchase-order.service';
import { RequisitionService, RequisitionTile } from './documents/requisition.service';
import { rights } from './rights';
import { PurchaseSettings } from './purchase-settings';

/**
 * The statuses that both requisitions and orders can be filtered by. Requisitions with two stages
 * add 1 and 2 in a copy, so this object stays the same for orders.
 */
const statuses = { 0: 'CREATED', 5: 'SUBMIT', 6: 'VALIDATED' };

/** All requisitions, purchase orders, contracts or suppliers. */
@Component({
  selector: 'app-purchase-list',
  imports: [RecordTilesComponent],
  template: `<app-record-tiles [kind]="kinds[type]" />`,
})
export default class PurchaseListPage {
  private contracts = inject(ContractService);
  private orders = inject(PurchaseOrderService);
  private requisitions = inject(RequisitionService);
  private settings = inject(PurchaseSettings);
  private suppliers = inject(SupplierService);
  @Input({ required: true }) type!: 'requisition' | 'order' | 'contract' | 'supplier';
  /** Only the requisitions for this one. */
  @Input() work_order?: string;

  /**
   * Has to stay below settings, which is read while this object is being built.
   */
  private requisitionList: TileKind<RequisitionTile> = {
    title: 'REQUISITIONS',
    page: '/purchase/requisition',
    form: '/purchase/requisition',
    right: rights.requisitions,
    // The tile calls its text description, while codeAndName expects it as name.
    heading: ({ code, description }) => codeAndName({ code, name: description }),
    time: ({ time }) => time,
    statuses: this.settings.stages === 1 ? { ...statuses, 1: 'PRE_SUBMITTED', 2: 'PRE_VALIDATED' } : statuses,
    // The work order is read at each call, not when the object is built, because inputs are not
    // yet set at that time. With work_order '42' the query gets wo_id 42, and without it 0.
    browse: (query, requisition_status) => this.requisitions.browse({ ...query, requisition_status, wo_id: Number(this.work_order ?? 0) }),
  };
  private orderList: TileKind<PurchaseOrderTile> = {
    title: 'PURCHASE_ORDER',
    page: '/purchase/purchase-order',
    form: '/purchase/purchase-order',
    right: rights.orders,
    heading: ({ code, description, supplier }) => `${code} ${description ?? ''} - ${supplier ?? ''}`,
    time: ({ time }) => time,
    statuses,
    browse: (query, order_status) => this.orders.browse({ ...query, order_status }),
  };
  /**
   * Must come after requisitionList and orderList, as it copies their references when the page is
   * created. The keys are the values of type, so a new type does not compile until it has an entry
   * here.
   */
  kinds: Record<typeof this.type, TileKind> = {
    requisition: this.requisitionList,
    order: this.orderList,
    contract: {
      title: 'CONTRACT',
      page: '/purchase/contracts',
      form: '/purchase/contracts-create',
      right: rights.contracts,
      heading: codeAndName,
      note: ({ contractor }) => contractor,
      browse: (query) => this.contracts.browse(query),
    },
    supplier: {
      title: 'SUPPLIER',
      page: '/purchase/supplier',
      form: '/purchase/supplier-create',
      right: rights.suppliers,
      heading: codeAndName,
      browse: (query) => this.suppliers.browse(query),
    },
  };
}
