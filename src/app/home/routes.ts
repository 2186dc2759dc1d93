/*
 * Maps addresses to the tabs and the pages reached from them, loading the code of a page only when
 * its route is opened. Angular takes the first route that matches, so the catch-all path has to
 * stay last in the list. An address of just tabs is redirected to tab1.
 */
import { guarded } from '../shared/page/guarded';

export default guarded([
  {
    path: 'tabs',
    loadComponent: () => import('./tabs.page'),
    children: [
      { path: 'tab1', loadComponent: () => import('./home.page') },
      { path: 'tab2', loadComponent: () => import('./maintenance.page') },
      { path: 'tab3', loadComponent: () => import('./stock.page') },
      { path: 'tab4', loadComponent: () => import('./settings.page') },
      { path: '', pathMatch: 'full', redirectTo: 'tab1' },
    ],
  },
  { path: 'homepage-modal', above: 'tabs', loadComponent: () => import('./homepage-modal.page') },
  { path: 'homepage-approvals', above: 'tabs', loadComponent: () => import('./oa-approvals.page') },
  { path: 'homepage-search-modal', above: 'tabs', loadComponent: () => import('./homepage-search-modal.page') },
  { path: 'menu1', above: 'tabs', loadComponent: () => import('./menu1.page') },
  { path: 'edit-menu', above: 'menu1', loadComponent: () => import('./edit-menu.page') },
  { path: '**', loadComponent: () => import('./not-found.page') },
]);
