/*
 * Describes the lists of requisitions, purchase orders, contracts and suppliers as data for the
 * shared list code. An entry ties a page and a right to a service, and says how the query is made
 * and what a tile shows. The supplier list is exported by itself, because the routes put a guard
 * of its own on it.
 */
import { inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { words } from '../core/labels';
import { ofKind, recordList } from '../shared/list/record-list';
import { PurchaseOrderService } from './documents/purchase-order.service';
import { RequisitionService } from './documents/requisition.service';
import { PurchaseSettings } from './purchase-settings';
import { rights } from './rights';
import { contracts, suppliers } from './suppliers/record-kinds';

export const lists = [
  recordList({
    title: 'REQUISITIONS',
    page: '/purchase/requisition',
    right: rights.requisitions,
    service: RequisitionService,
    query: (requisition_status) => {
      // Calling inject here means that query has to run in an injection context. Without the
      // parameter, wo_id becomes 0.
      const { work_order = 0 } = inject(ActivatedRoute).snapshot.queryParams; // only those for this one
      return { requisition_status, wo_id: Number(work_order) };
    },
    tile: ({ code, description, time }) => ({ text: words(code, description), time }),
    badge: 'stock',
    // A function, since the settings can be injected only once the list is set up. Statuses 1 and
    // 2 are offered just where requisitions are looked at twice.
    filters: () => (inject(PurchaseSettings).stages === 1 ? [0, 1, 2, 5, 6] : [0, 5, 6]),
  }),
  recordList({
    title: 'PURCHASE_ORDER',
    page: '/purchase/purchase-order',
    right: rights.orders,
    service: PurchaseOrderService,
    query: (order_status) => ({ order_status }),
    // The fallbacks keep the words null and undefined out of the text.
    tile: ({ code, description, supplier, time }) => ({ text: `${code} ${description ?? ''} - ${supplier ?? ''}`, time }),
    badge: 'stock',
    filters: [0, 5, 6],
  }),
  recordList({ ...ofKind(contracts), tile: ({ contractor }) => ({ notes: [contractor] }) }),
];
export const supplierList = recordList(ofKind(suppliers));
