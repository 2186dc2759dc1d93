import type { Routes } from '@angular/router';
import type { DocumentType } from './document-type';

/** The pages of one kind of document: the list at `path`, all others below it. */
export const documentRoutes = (path: string, type: DocumentType): Routes => [
  { path, data: { type }, loadComponent: () => import('./document-list.page') },
  { path: `${path}/:code`, data: { type }, loadComponent: () => import('./document.page') },
  { path: `${path}/:code/details`, data: { type }, loadComponent: () => import('./document-line.page') },
  ...(type.lines.fixed
    ? []
    : [{ path: `${path}/:code/details/:line`, data: { type }, loadComponent: () => import('./document-line.page') }]),
];
