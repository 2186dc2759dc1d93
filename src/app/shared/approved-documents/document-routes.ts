import { inject } from '@angular/core';
import type { PageRoute } from '../page/page-route';
import type { ConfiguredKind } from './configured-kind';
import type { DocumentList, DocumentKind } from './document-kind';

export const documentList = (path: string, kind: DocumentList): PageRoute => ({
  path,
  above: 'tabs',
  data: { kind },
  loadComponent: () => import('./document-list.page'),
});

const writer =
  ({ service }: DocumentList): PageRoute['right'] =>
  (user) =>
    user.getUserRight(inject(service).page_id) === 2;

/** The pages of one kind of document: the list at `path`, all others below it. */
export const documentRoutes = (path: string, kind: DocumentKind): PageRoute[] => {
  const document = { above: kind.path, data: { kind }, loadComponent: () => import('./document.page') };
  const line = { above: `${kind.path}/:code`, data: { kind }, loadComponent: () => import('./document-line.page') };
  return [
    documentList(path, kind),
    { path: `${path}/create`, ...document, right: writer(kind) },
    { path: `${path}/:code`, ...document },
    { path: `${path}/:code/details`, ...line },
    ...(kind.lines.fixed ? [] : [{ path: `${path}/:code/details/:line`, ...line }]),
  ];
};

/** One of the older kinds: the list at `list`, the page of a new document at `path`, all others below it. */
export const configuredRoutes = (list: string, path: string, kind: ConfiguredKind): PageRoute[] => {
  const document = { above: kind.path.replace(path, list), data: { kind }, loadComponent: () => import('./configured.page') };
  return [documentList(list, kind), { path, ...document, right: writer(kind) }, { path: `${path}/:code`, ...document }];
};
