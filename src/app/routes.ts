import { Routes } from '@angular/router';
import { session } from './core/guards';
import { fixtures } from './fixtures';
import { start } from './start/routes';

/** The areas of the app; each is loaded on first use, or in the background once the first page stands. */
const areas: Routes = [
  { path: 'maintenance', loadChildren: () => import('./maintenance/routes') },
  { path: 'request', loadChildren: () => import('./request/routes') },
  { path: 'modal-offline', loadComponent: async () => (await import('./shared/modal-offline.component')).ModalOfflinePage },
];

/** The tabs, what they open, and a page for everything that has none: asked last. */
const home = { path: '', loadChildren: () => import('./home/routes') };

export const routes: Routes = [
  { path: '', pathMatch: 'full', redirectTo: 'login' },
  ...start,
  ...[...areas, ...fixtures, home].map((area) => ({ ...area, canMatch: [session] })),
];
