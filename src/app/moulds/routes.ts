/*
 * Builds three routes for each type of mould document: the list, the page for a new one and the
 * page for a stored one. `writes` stands on the route for new documents alone; all three pass the
 * type as data.
 */
import { guarded } from '../shared/page/guarded';
import { issue } from './issue';
import type { MouldDocumentType } from './mould-document-type';
import { receipt } from './receipt';
import { scrap } from './scrap';

const pages = (path: string, type: MouldDocumentType) => [
  { path: `${path}-list`, data: { type }, loadComponent: () => import('./mould-document-list.page') },
  { path, above: `moulds/${path}-list`, writes: type.right, data: { type }, loadComponent: () => import('./mould-document.page') },
  { path: `${path}/:code`, above: `moulds/${path}-list`, data: { type }, loadComponent: () => import('./mould-document.page') },
];

export default guarded([...pages('moulds-issue', issue), ...pages('moulds-receipt', receipt), ...pages('moulds-scrap', scrap)]);
