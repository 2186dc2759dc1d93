import type { PageRoute } from '../page/page-route';
import type { ConfiguredType } from './configured-type';
import type { DocumentList, DocumentType } from './document-type';

export const documentList = (path: string, type: DocumentList): PageRoute => ({
  path,
  above: 'tabs',
  data: { type },
  loadComponent: () => import('./document-list.page'),
});

/** The pages of one kind of document: the list at `path`, all others below it. */
export const documentRoutes = (path: string, type: DocumentType): PageRoute[] => [
  documentList(path, type),
  { path: `${path}/:code`, above: type.path, data: { type }, loadComponent: () => import('./document.page') },
  { path: `${path}/:code/details`, above: `${type.path}/:code`, data: { type }, loadComponent: () => import('./document-line.page') },
  ...(type.lines.fixed
    ? []
    : [
        {
          path: `${path}/:code/details/:line`,
          above: `${type.path}/:code`,
          data: { type },
          loadComponent: () => import('./document-line.page'),
        },
      ]),
];

/** One of the older kinds: the list at `list`, the page of a new document at `path`, all others below it. */
export const configuredRoutes = (list: string, path: string, type: ConfiguredType): PageRoute[] => [
  documentList(list, type),
  { path, above: type.path.replace(path, list), data: { type }, loadComponent: () => import('./configured.page') },
  { path: `${path}/:code`, above: type.path.replace(path, list), data: { type }, loadComponent: () => import('./configured.page') },
];
