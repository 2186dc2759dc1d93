import type DialogPage from './dialog.page';
import type { PageRoute } from './page-route';

/** The address of a dialog that pages open otherwise, for the route lists. `open` shows it as they do. */
export const dialogAddress = (path: string, open: DialogPage['open']): PageRoute => ({
  path,
  above: 'tabs',
  data: { open },
  loadComponent: () => import('./dialog.page'),
});
