import type { Routes } from '@angular/router';
import type { StockDocumentKind } from './approvals';

type Load = Routes[number]['loadComponent'];

/** The list of one kind of document, its page and that of a line. */
const documentRoutes = (type: StockDocumentKind, document: Load, line: Load, newLine = line): Routes => [
  { path: `${type}-list`, data: { type }, loadComponent: () => import('./document-list.page') },
  { path: type, loadComponent: document },
  { path: `${type}/:id`, loadComponent: document },
  { path: `${type}/:id/details`, data: { type }, loadComponent: newLine },
  { path: `${type}/:id/details/:line`, loadComponent: line },
];
const offeredParts = () => import('./offered-parts.page');

export const stockDocuments: Routes = [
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
  { path: 'issue/:id/planned', data: { type: 'issue' }, loadComponent: offeredParts },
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
  { path: 'adjustment-spare-parts/:id', loadComponent: () => import('./adjustment-spare-parts.page') },
];
