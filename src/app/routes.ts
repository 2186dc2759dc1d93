import { CanMatchFn, Routes } from '@angular/router';
import { session } from './core/guards';
import { dialogs } from './dialogs';
import { fixtures } from './fixtures';
import { start } from './start/routes';

/** The areas of the app; each is loaded on first use, or in the background once the first page stands. */
const areas: Routes = [
  { path: 'admin', loadChildren: () => import('./admin/routes') },
  { path: 'assets', loadChildren: () => import('./assets/routes') },
  { path: 'collaboration', loadChildren: () => import('./collaboration/routes') },
  { path: 'engineering', loadChildren: () => import('./engineering/routes') },
  { path: 'life_cycle', loadChildren: () => import('./life_cycle/routes') },
  { path: 'maintenance', loadChildren: () => import('./maintenance/routes') },
  { path: 'moulds', loadChildren: () => import('./mould-documents/routes') },
  { path: 'operation', loadChildren: () => import('./operation/routes') },
  { path: 'purchase', loadChildren: () => import('./purchase/routes') },
  { path: 'reports', loadChildren: () => import('./reports/routes') },
  { path: 'request', loadChildren: () => import('./request/routes') },
  { path: 'risks', loadChildren: () => import('./risks/routes') },
  { path: 'stock', loadChildren: () => import('./stock/routes') },
];

/** Only addresses below an area: "/stock" alone is no page. */
const below: CanMatchFn = (_area, segments) => segments.length > 1;

/** The tabs, what they open, and a page for everything that has none: asked last. */
const home = { path: '', loadChildren: () => import('./home/routes') };

const signedIn = (routes: Routes, ...guards: CanMatchFn[]): Routes => routes.map((route) => ({ ...route, canMatch: [session, ...guards] }));

export const routes: Routes = [
  { path: '', pathMatch: 'full', redirectTo: 'login' },
  ...start,
  ...signedIn(areas, below),
  ...signedIn([...dialogs, ...fixtures, home]),
];
