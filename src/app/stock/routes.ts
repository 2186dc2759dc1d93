import { guarded } from '../shared/page/guarded';
import { recordRoutes } from '../shared/records/record-kind';
import { articles } from './catalogue/articles';
import { profiles } from './catalogue/profiles';
import { stockDocuments } from './documents/document-routes';
import { lists } from './lists';
import { movements } from './movements/movements';
import { rights } from './rights';
import { spareParts } from './spare-parts/spare-parts';
import { tools } from './tools/tools';

export default guarded([
  ...lists,
  { path: 'spare-parts-list', loadComponent: () => import('./spare-parts/spare-parts-list.page') },
  ...recordRoutes(
    spareParts,
    () => import('./spare-parts/spare-part.page'),
    () => import('./spare-parts/spare-part-create.page'),
  ),
  {
    path: 'spare-parts-transaction/:id',
    above: 'stock/spare-part/:id',
    loadComponent: () => import('./spare-parts/spare-parts-transaction.page'),
  },
  ...recordRoutes(
    tools,
    () => import('./tools/tool.page'),
    () => import('./tools/tool-create.page'),
  ),
  {
    path: 'tool/:id/details',
    above: 'stock/tool-bookings-list/:id',
    writes: rights.tools,
    loadComponent: () => import('./tools/tool-booking.page'),
  },
  { path: 'tool/:id/details/:line', above: 'stock/tool-bookings-list/:id', loadComponent: () => import('./tools/tool-booking.page') },
  { path: 'tool-issue/:id', above: 'stock/tool/:id', writes: rights.tools, loadComponent: () => import('./tools/tool-issue.page') },
  { path: 'tool-bookings-list/:id', above: 'stock/tool/:id', loadComponent: () => import('./tools/tool-bookings-list.page') },
  ...recordRoutes(articles),
  ...recordRoutes(profiles),
  ...stockDocuments,
  { path: 'movements-list', loadComponent: () => import('./movements/movements-list.page') },
  ...recordRoutes(movements),
]);
