import { guarded } from '../shared/page/guarded';
import { rights } from './rights';

export default guarded([
  { path: 'request-list', above: 'tabs', loadComponent: () => import('./request-list.page') },
  { path: 'request-list/:type', above: 'tabs', loadComponent: () => import('./request-list.page') },
  {
    path: 'request-create',
    above: 'request/request-list/all',
    right: rights.requests,
    loadComponent: () => import('./request-create.page'),
  },
  { path: 'request-create/:id', above: 'request/request-view/:id', loadComponent: () => import('./request-create.page') },
  { path: 'request-view/:id', above: 'request/request-list/all', loadComponent: () => import('./request-view.page') },
  { path: 'request-view/:id/:uuid', above: 'request/request-list/all', loadComponent: () => import('./request-view.page') },
  {
    path: 'request-view-cancelled/:id',
    above: 'request/request-list/cancelled',
    loadComponent: () => import('./request-view-cancelled.page'),
  },
]);
