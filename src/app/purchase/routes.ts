import { inject } from '@angular/core';
import { Router, Routes } from '@angular/router';
import { UserService } from '../core/user.service';
import { guarded } from '../shared/page/guarded';
import { PurchaseSettings } from './purchase-settings';
import type { PurchaseDocumentType } from './documents/line.page';
import { contracts, suppliers } from './suppliers/record-kinds';

const list = () => import('./purchase-list.page');
const record = () => import('./suppliers/record.page');
const form = () => import('./suppliers/record-edit.page');

/** The page of a document with spare parts, and that of a line. */
const documentRoutes = (type: PurchaseDocumentType, page: Routes[number]['loadComponent']): Routes => [
  { path: type, loadComponent: page },
  { path: `${type}/:id`, loadComponent: page },
  { path: `${type}/:id/details`, data: { type }, loadComponent: () => import('./documents/line.page') },
  { path: `${type}/:id/details/:line`, data: { type }, loadComponent: () => import('./documents/line.page') },
];
const seesSuppliers = () =>
  inject(UserService).getUserRight(inject(PurchaseSettings).rights.suppliers) > 0 || inject(Router).parseUrl('/tabs/tab1');

export default guarded([
  { path: 'requisition-list', data: { type: 'requisition' }, loadComponent: list },
  ...documentRoutes('requisition', () => import('./documents/requisition.page')),
  { path: 'purchase-order-list', data: { type: 'order' }, loadComponent: list },
  ...documentRoutes('purchase-order', () => import('./documents/purchase-order.page')),
  { path: 'contracts-list', data: { type: 'contract' }, loadComponent: list },
  { path: 'contracts/:id', data: { kind: contracts }, loadComponent: record },
  { path: 'contracts-create', data: { kind: contracts }, loadComponent: form },
  { path: 'contracts-create/:id', data: { kind: contracts }, loadComponent: form },
  { path: 'supplier-list', data: { type: 'supplier' }, canActivate: [seesSuppliers], loadComponent: list },
  { path: 'supplier/:id', data: { kind: suppliers }, loadComponent: record },
  { path: 'supplier-create', data: { kind: suppliers }, loadComponent: form },
  { path: 'supplier-create/:id', data: { kind: suppliers }, loadComponent: form },
]);
