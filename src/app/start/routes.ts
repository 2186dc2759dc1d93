import { Routes } from '@angular/router';
import { autoLogin, privacy } from '../core/guards';
import { dialogAddress } from '../shared/page/dialog-address';

/** What shows before anybody is signed in. */
export const start: Routes = [
  { path: 'login', canMatch: [privacy, autoLogin], loadComponent: () => import('./login.page') },
  {
    path: 'home',
    children: [
      { path: '', pathMatch: 'full', redirectTo: '/login' },
      { path: 'change-logs', loadComponent: () => import('./change-logs.page') },
      dialogAddress('password-lost', async ({ dialogCtrl }) => dialogCtrl.open((await import('./password-lost.page')).default)),
      { path: 'privacy-acceptance', loadComponent: () => import('./privacy-acceptance.page') },
      { path: 'welcome-slider', loadComponent: () => import('./welcome-slider.page') },
    ],
  },
];
