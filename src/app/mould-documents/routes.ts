/*
 * Builds three routes for each kind of mould document: its list, the page for a new document and
 * the page for a stored one. Both pages load the same component and receive the kind as route
 * data.
 */
import { recordList } from '../shared/list/record-list';
import { guarded } from '../shared/page/guarded';
import { issue } from './issue';
import type { MouldDocumentKind } from './mould-document-kind';
import { receipt } from './receipt';
import { scrap } from './scrap';

const pages = (path: string, kind: MouldDocumentKind) => [
  recordList({
    title: kind.listTitle,
    page: kind.path,
    right: kind.right,
    service: kind.service,
    // The column for the time differs by kind, so its name is taken from there.
    tile: (row) => ({ text: row.code, time: row[kind.time] }),
    badge: 'wo',
    scanToOpen: 'DIALOG.SCAN_QR_CODE_ASSET',
  }),
  { path, above: `moulds/${path}-list`, right: kind.right, data: { kind }, loadComponent: () => import('./mould-document.page') },
  { path: `${path}/:code`, above: `moulds/${path}-list`, data: { kind }, loadComponent: () => import('./mould-document.page') },
];

export default guarded([...pages('moulds-issue', issue), ...pages('moulds-receipt', receipt), ...pages('moulds-scrap', scrap)]);
