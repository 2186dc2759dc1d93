/*
 * Puts together the routes for the purchasing lists, documents and records, and passes them
 * through the shared guarded helper. Orders and suppliers also get a guard that checks a user
 * right and otherwise redirects to the first tab. That guard is laid only on routes that carry a
 * right themselves, so the remaining ones stay reachable for approvers.
 */
import { inject } from '@angular/core';
import { CanActivateFn, Router } from '@angular/router';
import { UserService } from '../core/user.service';
import { guarded } from '../shared/page/guarded';
import type { PageRoute } from '../shared/page/page-route';
import { partsDocumentRoutes } from '../shared/parts-documents/parts-document-routes';
import { recordRoutes } from '../shared/records/record-kind';
import { lists, supplierList } from './lists';
import { rights } from './rights';
import { contracts, suppliers } from './suppliers/record-kinds';

/**
 * Takes the right first and returns the guard, which looks the right up anew at each navigation. A
 * right of 0 yields a redirect address instead of true.
 */
const sees =
  (right: number): CanActivateFn =>
  () =>
    inject(UserService).getUserRight(right) > 0 || inject(Router).parseUrl('/tabs/tab1');
/** Suppliers are listed, and they and orders written, only with the right. Single records show to everybody who approves them. */
const writtenWith = (right: number, routes: PageRoute[]) =>
  routes.map((route) => (route.right ? { ...route, canActivate: [sees(right)] } : route));

export default guarded([
  ...lists,
  ...partsDocumentRoutes('/purchase/requisition', rights.requisitions, {
    // The import runs when the route is opened, which keeps the page out of the code loaded at the
    // start.
    document: () => import('./documents/requisition.page'),
    line: () => import('./documents/requisition-line.page'),
  }),
  ...writtenWith(
    rights.orders,
    partsDocumentRoutes('/purchase/purchase-order', rights.orders, {
      document: () => import('./documents/purchase-order.page'),
      line: () => import('./documents/purchase-order-line.page'),
    }),
  ),
  ...recordRoutes(contracts),
  { ...supplierList, canActivate: [sees(rights.suppliers)] },
  ...writtenWith(
    rights.suppliers,
    recordRoutes(suppliers, () => import('./suppliers/supplier.page')),
  ),
]);
