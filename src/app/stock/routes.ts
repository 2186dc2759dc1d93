import { guarded } from '../shared/page/guarded';
import { articles } from './catalogue/articles';
import { catalogueRoutes } from './catalogue/catalogue';
import { profiles } from './catalogue/profiles';
import { stockDocuments } from './documents/document-routes';

export default guarded([
  { path: 'spare-parts-list', loadComponent: () => import('./spare-parts/spare-parts-list.page') },
  { path: 'spare-part/:id', loadComponent: () => import('./spare-parts/spare-part.page') },
  { path: 'spare-part-create', loadComponent: () => import('./spare-parts/spare-part-create.page') },
  { path: 'spare-part-create/:id', loadComponent: () => import('./spare-parts/spare-part-create.page') },
  { path: 'spare-parts-transaction/:id', loadComponent: () => import('./spare-parts/spare-parts-transaction.page') },
  { path: 'tool-list', loadComponent: () => import('./tools/tool-list.page') },
  { path: 'tool/:id', loadComponent: () => import('./tools/tool.page') },
  { path: 'tool/:id/details', loadComponent: () => import('./tools/tool-booking.page') },
  { path: 'tool/:id/details/:line', loadComponent: () => import('./tools/tool-booking.page') },
  { path: 'tool-create', loadComponent: () => import('./tools/tool-create.page') },
  { path: 'tool-create/:id', loadComponent: () => import('./tools/tool-create.page') },
  { path: 'tool-issue/:id', loadComponent: () => import('./tools/tool-issue.page') },
  { path: 'tool-bookings-list/:id', loadComponent: () => import('./tools/tool-bookings-list.page') },
  ...catalogueRoutes(articles),
  ...catalogueRoutes(profiles),
  ...stockDocuments,
  { path: 'movements-list', loadComponent: () => import('./movements/movements-list.page') },
  { path: 'movements', loadComponent: () => import('./movements/movement.page') },
  { path: 'movements/:id', loadComponent: () => import('./movements/movement.page') },
]);
