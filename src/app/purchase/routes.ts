import { inject } from '@angular/core';
import { CanActivateFn, Router, Routes } from '@angular/router';
import { UserService } from '../core/user.service';
import { guarded } from '../shared/page/guarded';
import type { PageRoute } from '../shared/page/page-route';
import { recordRoutes } from '../shared/records/record-kind';
import type { PurchaseDocumentType } from './documents/line.page';
import { lists, supplierList } from './lists';
import { rights } from './rights';
import { contracts, suppliers } from './suppliers/record-kinds';

/** Suppliers are listed, and they and orders written, only with the right. Single records show to everybody who approves them. */
const sees =
  (right: number): CanActivateFn =>
  () =>
    inject(UserService).getUserRight(right) > 0 || inject(Router).parseUrl('/tabs/tab1');

/** The page of a document with spare parts, and that of a line. */
const documentRoutes = (
  type: PurchaseDocumentType,
  page: Routes[number]['loadComponent'],
  writes: number,
  canActivate: CanActivateFn[] = [],
): PageRoute[] => [
  { path: type, above: `purchase/${type}-list`, writes, canActivate, loadComponent: page },
  { path: `${type}/:id`, above: `purchase/${type}-list`, loadComponent: page },
  {
    path: `${type}/:id/details`,
    above: `purchase/${type}/:id`,
    writes,
    data: { type },
    loadComponent: () => import('./documents/line.page'),
  },
  {
    path: `${type}/:id/details/:line`,
    above: `purchase/${type}/:id`,
    data: { type },
    loadComponent: () => import('./documents/line.page'),
  },
];

export default guarded([
  ...lists,
  ...documentRoutes('requisition', () => import('./documents/requisition.page'), rights.requisitions),
  ...documentRoutes('purchase-order', () => import('./documents/purchase-order.page'), rights.orders, [sees(rights.orders)]),
  ...recordRoutes(contracts),
  { ...supplierList, canActivate: [sees(rights.suppliers)] },
  ...recordRoutes(suppliers, () => import('./suppliers/supplier.page')).map((route) =>
    route.writes ? { ...route, canActivate: [sees(rights.suppliers)] } : route,
  ),
]);
