/*
 * Builds the routes of the four kinds of stock document from one pattern: new document, existing
 * document, new line, existing line. `above` names the page one level up, and `writes` marks the
 * routes that need the right to write. The page modules are imported only when their route is
 * opened.
 */
import type { Routes } from '@angular/router';
import type { PageRoute } from '../../shared/page/page-route';
import { rights } from '../rights';
import type { StockDocumentKind } from './approvals';

/**
 * The router's own type for a function that loads a page, so that what is passed below fits
 * `loadComponent`.
 */
type Load = Routes[number]['loadComponent'];

/** The page of one kind of document, and that of a line. */
const documentRoutes = (type: StockDocumentKind, document: Load, line: Load, newLine = line): PageRoute[] => [
  { path: type, above: `stock/${type}-list`, writes: rights[type], loadComponent: document },
  { path: `${type}/:id`, above: `stock/${type}-list`, loadComponent: document },
  { path: `${type}/:id/details`, above: `stock/${type}/:id`, writes: rights[type], data: { type }, loadComponent: newLine },
  { path: `${type}/:id/details/:line`, above: `stock/${type}/:id`, loadComponent: line },
];
/**
 * Serves two routes: the planned parts of an issue and the new lines of a return. Both carry
 * `type` in their data, which tells the two uses apart.
 */
const offeredParts = () => import('./offered-parts.page');

export const stockDocuments: PageRoute[] = [
  ...documentRoutes(
    'receipt',
    () => import('./receipt.page'),
    () => import('./receipt-line.page'),
  ),
  ...documentRoutes(
    'issue',
    () => import('./issue.page'),
    () => import('./issue-line.page'),
  ),
  { path: 'issue/:id/planned', above: 'stock/issue/:id', writes: rights.issue, data: { type: 'issue' }, loadComponent: offeredParts },
  ...documentRoutes(
    'return',
    () => import('./return.page'),
    () => import('./return-line.page'),
    offeredParts, // only what was issued can come back
  ),
  ...documentRoutes(
    'adjustment',
    () => import('./adjustment.page'),
    () => import('./adjustment-line.page'),
  ),
  { path: 'adjustment-spare-parts/:id', above: 'stock/adjustment/:id', loadComponent: () => import('./adjustment-spare-parts.page') },
];
