import { guarded } from '../shared/page/guarded';

export default guarded([
  { path: 'register-list', loadComponent: () => import('./register/register-list.page') },
  { path: 'register/:id', loadComponent: () => import('./register/register.page') },
  { path: 'register-create', loadComponent: () => import('./register/register-create.page') },
  { path: 'register-create/:id', loadComponent: () => import('./register/register-create.page') },
  { path: 'register-details/:id', loadComponent: () => import('./register/register-details.page') },
  { path: 'register-movement', loadComponent: () => import('./register/register-movement.page') },
  { path: 'register-fault-tree/:id', loadComponent: () => import('./register/register-fault-tree.page') },
  { path: 'register-history', loadComponent: () => import('./register/register-history.page') },
  { path: 'register-parameters/:id', loadComponent: () => import('./register/register-parameters.page') },
  { path: 'register-calibrations', loadComponent: () => import('./register/register-calibrations.page') },
  { path: 'register-lifecycle', loadComponent: () => import('./register/register-lifecycle.page') },
  { path: 'asset-group-list', loadComponent: () => import('./groups/asset-group-list.page') },
  { path: 'asset-group/:id', loadComponent: () => import('./groups/asset-group.page') },
  { path: 'asset-group-create', loadComponent: () => import('./groups/asset-group-create.page') },
  { path: 'asset-group-create/:id', loadComponent: () => import('./groups/asset-group-create.page') },
]);
