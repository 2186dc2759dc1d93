import type { PageRoute } from '../page/page-route';

interface Pages {
  document: PageRoute['loadComponent'];
  line: PageRoute['loadComponent'];
  /** Where lines are added on another page than they are changed. */
  newLine?: PageRoute['loadComponent'];
}

/** The addresses of one kind of document with spare parts, like "/stock/receipt", and of its lines. */
export function partsDocumentRoutes(page: string, right: number, { document, line, newLine = line }: Pages): PageRoute[] {
  const type = page.split('/')[2]; // below its area
  const [list, stored] = [`${page}-list`, `${page}/:id`];
  return [
    { path: type, above: list, right, loadComponent: document },
    { path: `${type}/:id`, above: list, loadComponent: document },
    { path: `${type}/:id/details`, above: stored, right, data: { type }, loadComponent: newLine },
    { path: `${type}/:id/details/:line`, above: stored, loadComponent: line },
  ];
}
