import type { Route } from '@angular/router';
import type DialogPage from './dialog.page';

/** The address of a dialog that pages open otherwise, for the route lists. `open` shows it as they do. */
export const dialogAddress = (path: string, open: DialogPage['open']): Route => ({
  path,
  data: { open },
  loadComponent: () => import('./dialog.page'),
});
