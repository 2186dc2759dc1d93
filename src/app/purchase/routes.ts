import { inject } from '@angular/core';
import { CanActivateFn, Router, Routes } from '@angular/router';
import { UserService } from '../core/user.service';
import { guarded } from '../shared/page/guarded';
import type { PageRoute } from '../shared/page/page-route';
import type { PurchaseDocumentType } from './documents/line.page';
import { rights } from './rights';
import { contracts, suppliers } from './suppliers/record-kinds';

const list = () => import('./purchase-list.page');
const record = () => import('./suppliers/record.page');
const form = () => import('./suppliers/record-edit.page');

/** Without the right there is no list and no form. Single records show to everybody: whoever approves one may lack the right. */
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
  { path: 'requisition-list', data: { type: 'requisition' }, loadComponent: list },
  ...documentRoutes('requisition', () => import('./documents/requisition.page'), rights.requisitions),
  { path: 'purchase-order-list', data: { type: 'order' }, loadComponent: list },
  ...documentRoutes('purchase-order', () => import('./documents/purchase-order.page'), rights.orders, [sees(rights.orders)]),
  { path: 'contracts-list', data: { type: 'contract' }, loadComponent: list },
  { path: 'contracts/:id', above: 'purchase/contracts-list', data: { kind: contracts }, loadComponent: record },
  { path: 'contracts-create', above: 'purchase/contracts-list', writes: rights.contracts, data: { kind: contracts }, loadComponent: form },
  {
    path: 'contracts-create/:id',
    above: 'purchase/contracts/:id',
    writes: rights.contracts,
    data: { kind: contracts },
    loadComponent: form,
  },
  { path: 'supplier-list', data: { type: 'supplier' }, canActivate: [sees(rights.suppliers)], loadComponent: list },
  { path: 'supplier/:id', above: 'purchase/supplier-list', data: { kind: suppliers }, loadComponent: record },
  {
    path: 'supplier-create',
    above: 'purchase/supplier-list',
    writes: rights.suppliers,
    data: { kind: suppliers },
    canActivate: [sees(rights.suppliers)],
    loadComponent: form,
  },
  {
    path: 'supplier-create/:id',
    above: 'purchase/supplier/:id',
    writes: rights.suppliers,
    data: { kind: suppliers },
    canActivate: [sees(rights.suppliers)],
    loadComponent: form,
  },
]);
