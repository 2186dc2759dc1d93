/*
 * Puts together the routes of the stock area and hands them to guarded. Plain entries stand beside
 * groups generated by recordRoutes and partsDocumentRoutes from a record kind or from a base path
 * with its right and pages. Pages are given as functions around a dynamic import, so their code is
 * loaded on demand.
 */
import { guarded } from '../shared/page/guarded';
import { partsDocumentRoutes } from '../shared/parts-documents/parts-document-routes';
import { recordRoutes } from '../shared/records/record-kind';
import { articles } from './catalogue/articles';
import { profiles } from './catalogue/profiles';
import { lists } from './lists';
import { movements } from './movements/movements';
import { rights } from './rights';
import { spareParts } from './spare-parts/spare-parts';
import { tools } from './tools/tools';

/**
 * Shared by two routes: the planned parts of an issue, and the new line of a return.
 */
const offeredParts = () => import('./documents/offered-parts.page');

/**
 * The router takes the first route that matches, so an entry from lists wins over an equal path
 * further down. In the entries, above is the pattern of the page one level up, written with the
 * area's prefix and the same :id: tool/7/details lies below stock/tool-bookings-list/7.
 */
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
    right: rights.tools,
    // The route with :line opens this same page. Only the one without a line names rights.tools.
    loadComponent: () => import('./tools/tool-booking.page'),
  },
  { path: 'tool/:id/details/:line', above: 'stock/tool-bookings-list/:id', loadComponent: () => import('./tools/tool-booking.page') },
  { path: 'tool-issue/:id', above: 'stock/tool/:id', right: rights.tools, loadComponent: () => import('./tools/tool-issue.page') },
  { path: 'tool-bookings-list/:id', above: 'stock/tool/:id', loadComponent: () => import('./tools/tool-bookings-list.page') },
  ...recordRoutes(articles),
  ...recordRoutes(profiles),
  ...partsDocumentRoutes('/stock/receipt', rights.receipt, {
    // The document and its lines are separate pages, each loaded when its own function is called.
    document: () => import('./documents/receipt.page'),
    line: () => import('./documents/receipt-line.page'),
  }),
  ...partsDocumentRoutes('/stock/issue', rights.issue, {
    document: () => import('./documents/issue.page'),
    line: () => import('./documents/issue-line.page'),
  }),
  { path: 'issue/:id/planned', above: 'stock/issue/:id', right: rights.issue, data: { type: 'issue' }, loadComponent: offeredParts },
  ...partsDocumentRoutes('/stock/return', rights.return, {
    document: () => import('./documents/return.page'),
    line: () => import('./documents/return-line.page'),
    newLine: offeredParts, // only what was issued can come back
  }),
  ...partsDocumentRoutes('/stock/adjustment', rights.adjustment, {
    document: () => import('./documents/adjustment.page'),
    line: () => import('./documents/adjustment-line.page'),
  }),
  {
    path: 'adjustment-spare-parts/:id',
    above: 'stock/adjustment/:id',
    // The path isn't nested under adjustment/:id, so above is what ties it to its document.
    loadComponent: () => import('./documents/adjustment-spare-parts.page'),
  },
  { path: 'movements-list', loadComponent: () => import('./movements/movements-list.page') },
  ...recordRoutes(movements),
]);
