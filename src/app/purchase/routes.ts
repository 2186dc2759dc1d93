import { inject } from '@angular/core';
import { CanActivateFn, Router, Routes } from '@angular/router';
import { UserService } from '../core/user.service';
import { guarded } from '../shared/page/guarded';
import { PurchaseSettings } from './purchase-settings';
import type { PurchaseDocumentType } from './documents/line.page';
import { contracts, suppliers } from './suppliers/record-kinds';

const list = () => import('./purchase-list.page');
const record = () => import('./suppliers/record.page');
const form = () => import('./suppliers/record-edit.page');

/** Without the right there is no list and no form. Single records show to everybody: whoever approves one may lack the right. */
const sees =
  (right: keyof PurchaseSettings['rights']): CanActivateFn =>
  () =>
    inject(UserService).getUserRight(inject(PurchaseSettings).rights[right]) > 0 || inject(Router).parseUrl('/tabs/tab1');

/** The page of a document with spare parts, and that of a line; a new document may take a right. */
const documentRoutes = (type: PurchaseDocumentType, page: Routes[number]['loadComponent'], canActivate: CanActivateFn[] = []): Routes => [
  { path: type, canActivate, loadComponent: page },
  { path: `${type}/:id`, loadComponent: page },
  { path: `${type}/:id/details`, data: { type }, loadComponent: () => import('./documents/line.page') },
  { path: `${type}/:id/details/:line`, data: { type }, loadComponent: () => import('./documents/line.page') },
];

export default guarded([
  { path: 'requisition-list', data: { type: 'requisition' }, loadComponent: list },
  ...documentRoutes('requisition', () => import('./documents/requisition.page')),
  { path: 'purchase-order-list', data: { type: 'order' }, loadComponent: list },
  ...documentRoutes('purchase-order', () => import('./documents/purchase-order.page'), [sees('orders')]),
  { path: 'contracts-list', data: { type: 'contract' }, loadComponent: list },
  { path: 'contracts/:id', data: { kind: contracts }, loadComponent: record },
  { path: 'contracts-create', data: { kind: contracts }, loadComponent: form },
  { path: 'contracts-create/:id', data: { kind: contracts }, loadComponent: form },
  { path: 'supplier-list', data: { type: 'supplier' }, canActivate: [sees('suppliers')], loadComponent: list },
  { path: 'supplier/:id', data: { kind: suppliers }, loadComponent: record },
  { path: 'supplier-create', data: { kind: suppliers }, canActivate: [sees('suppliers')], loadComponent: form },
  { path: 'supplier-create/:id', data: { kind: suppliers }, canActivate: [sees('suppliers')], loadComponent: form },
]);
