import type { Route, Routes } from '@angular/router';
import type { ConfiguredType } from './configured-type';
import type { DocumentList, DocumentType } from './document-type';

export const documentList = (path: string, type: DocumentList): Route => ({
  path,
  data: { type },
  loadComponent: () => import('./document-list.page'),
});

/** The pages of one kind of document: the list at `path`, all others below it. */
export const documentRoutes = (path: string, type: DocumentType): Routes => [
  documentList(path, type),
  { path: `${path}/:code`, data: { type }, loadComponent: () => import('./document.page') },
  { path: `${path}/:code/details`, data: { type }, loadComponent: () => import('./document-line.page') },
  ...(type.lines.fixed
    ? []
    : [{ path: `${path}/:code/details/:line`, data: { type }, loadComponent: () => import('./document-line.page') }]),
];

/** One of the older kinds: the list at `list`, the page of a new document at `path`, all others below it. */
export const configuredRoutes = (list: string, path: string, type: ConfiguredType): Routes => [
  documentList(list, type),
  { path, data: { type }, loadComponent: () => import('./configured.page') },
  { path: `${path}/:code`, data: { type }, loadComponent: () => import('./configured.page') },
];
