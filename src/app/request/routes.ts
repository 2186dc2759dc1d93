import { guarded } from '../shared/page/guarded';

export default guarded([
  { path: 'request-list', loadComponent: () => import('./request-list.page') },
  { path: 'request-list/:type', loadComponent: () => import('./request-list.page') },
  { path: 'request-create', loadComponent: () => import('./request-create.page') },
  { path: 'request-create/:id', loadComponent: () => import('./request-create.page') },
  { path: 'request-view/:id', loadComponent: () => import('./request-view.page') },
  { path: 'request-view/:id/:uuid', loadComponent: () => import('./request-view.page') },
  { path: 'request-view-cancelled/:id', loadComponent: () => import('./request-view-cancelled.page') },
]);
