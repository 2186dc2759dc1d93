import { guarded } from '../shared/page/guarded';
import { articles } from './catalogue/articles';
import { catalogueRoutes } from './catalogue/catalogue';
import { profiles } from './catalogue/profiles';
import { stockDocuments } from './documents/document-routes';
import { rights } from './rights';

export default guarded([
  { path: 'spare-parts-list', loadComponent: () => import('./spare-parts/spare-parts-list.page') },
  { path: 'spare-part/:id', above: 'stock/spare-parts-list', loadComponent: () => import('./spare-parts/spare-part.page') },
  {
    path: 'spare-part-create',
    above: 'stock/spare-parts-list',
    writes: rights.spareParts,
    loadComponent: () => import('./spare-parts/spare-part-create.page'),
  },
  {
    path: 'spare-part-create/:id',
    above: 'stock/spare-part/:id',
    writes: rights.spareParts,
    loadComponent: () => import('./spare-parts/spare-part-create.page'),
  },
  {
    path: 'spare-parts-transaction/:id',
    above: 'stock/spare-part/:id',
    loadComponent: () => import('./spare-parts/spare-parts-transaction.page'),
  },
  { path: 'tool-list', loadComponent: () => import('./tools/tool-list.page') },
  { path: 'tool/:id', above: 'stock/tool-list', loadComponent: () => import('./tools/tool.page') },
  {
    path: 'tool/:id/details',
    above: 'stock/tool-bookings-list/:id',
    writes: rights.tools,
    loadComponent: () => import('./tools/tool-booking.page'),
  },
  { path: 'tool/:id/details/:line', above: 'stock/tool-bookings-list/:id', loadComponent: () => import('./tools/tool-booking.page') },
  { path: 'tool-create', above: 'stock/tool-list', writes: rights.tools, loadComponent: () => import('./tools/tool-create.page') },
  { path: 'tool-create/:id', above: 'stock/tool/:id', writes: rights.tools, loadComponent: () => import('./tools/tool-create.page') },
  { path: 'tool-issue/:id', above: 'stock/tool/:id', writes: rights.tools, loadComponent: () => import('./tools/tool-issue.page') },
  { path: 'tool-bookings-list/:id', above: 'stock/tool/:id', loadComponent: () => import('./tools/tool-bookings-list.page') },
  ...catalogueRoutes(articles),
  ...catalogueRoutes(profiles),
  ...stockDocuments,
  { path: 'movements-list', loadComponent: () => import('./movements/movements-list.page') },
  { path: 'movements', above: 'stock/movements-list', writes: rights.movements, loadComponent: () => import('./movements/movement.page') },
  { path: 'movements/:id', above: 'stock/movements-list', loadComponent: () => import('./movements/movement.page') },
]);
