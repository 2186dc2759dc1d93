import { Routes } from '@angular/router';
import { guarded } from '../shared/page/guarded';
import { ImprovementKind, improvements, incidents } from './improvements/improvement';

const listed = () => import('./improvements/improvement-list.page');
const opened = () => import('./improvements/improvement.page');
const ofKind = (kind: ImprovementKind): Routes =>
  [
    { path: kind.path, loadComponent: listed },
    { path: `${kind.path}/list`, loadComponent: listed },
    { path: `${kind.path}/list/:type`, loadComponent: listed },
    { path: `${kind.path}/main`, loadComponent: opened },
    { path: `${kind.path}/main/:code`, loadComponent: opened },
  ].map((route) => ({ ...route, data: { kind } }));

export default guarded([
  { path: 'work-order-list', loadComponent: () => import('./orders/work-order-list.page') },
  { path: 'work-order-list/:id', loadComponent: () => import('./orders/work-order-list.page') },
  { path: 'work-order-create', loadComponent: () => import('./orders/work-order-create.page') },
  { path: 'work-order-not-synced', loadComponent: () => import('./orders/work-order-not-synced.page') },
  { path: 'work-order-not-synced/:id', loadComponent: () => import('./orders/work-order-not-synced.page') },
  { path: 'work-order-execute', loadComponent: () => import('./execution/work-order-execute.page') },
  { path: 'work-order-execute/:id', loadComponent: () => import('./execution/work-order-execute.page') },
  { path: 'permits-list', loadComponent: () => import('./permits/permits-list.page') },
  { path: 'permits-create', loadComponent: () => import('./permits/permits-create.page') },
  { path: 'permits-create/:permit_id', loadComponent: () => import('./permits/permits-create.page') },
  { path: 'permits/:id', loadComponent: () => import('./permits/permits.page') },
  { path: 'history-list', loadComponent: () => import('./history/history-list.page') },
  { path: 'history/:wo_id', loadComponent: () => import('./history/history.page') },
  { path: 'history/:wo_id/:kind/:position', loadComponent: () => import('./history/history-line.page') },
  ...ofKind(improvements),
  ...ofKind(incidents),
  // Dialogs that also have an address of their own; `data` stands in for what their callers hand them.
  {
    path: 'work-order-filter',
    data: { page: 'wo' },
    loadComponent: () => import('./orders/work-order-filter.page').then((m) => m.WorkOrderFilterPage),
  },
  {
    path: 'work-order-freetables',
    data: { data: { title: '' } },
    loadComponent: () => import('./execution/work-order-freetables.page').then((m) => m.WorkOrderFreetablesPage),
  },
  {
    path: 'work-order-freetables-form',
    data: { title: '', table: { fields: [], items: [] } },
    loadComponent: () => import('./execution/work-order-freetables-form.page').then((m) => m.WorkOrderFreetablesFormPage),
  },
  {
    path: 'work-order-asset-sop',
    loadComponent: () => import('./execution/work-order-asset-sop.page').then((m) => m.WorkOrderAssetSopPage),
  },
  {
    path: 'work-order-permits-checkbox',
    data: { data: { line_name: '', line_option: [] } },
    loadComponent: () => import('./permits/work-order-permits-checkbox.page').then((m) => m.WorkOrderPermitsCheckboxPage),
  },
  {
    path: 'work-order-confirm-multi',
    loadComponent: () => import('./orders/work-order-confirm-multi.page').then((m) => m.WorkOrderConfirmMultiPage),
  },
  { path: 'collect-task-modal', loadComponent: () => import('./execution/collect-task-modal.page').then((m) => m.CollectTaskModelPage) },
  {
    path: 'work-order-reassignment',
    loadComponent: () => import('./execution/work-order-reassignment.page').then((m) => m.WorkOrderReassignmentPage),
  },
  {
    path: 'work-order-evaluation',
    loadComponent: () => import('../shared/work-order/work-order-evaluation.page').then((m) => m.WorkOrderEvaluationPage),
  },
]);
