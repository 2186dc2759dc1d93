import { Routes } from '@angular/router';
import { autoLogin, privacy } from '../core/guards';

/** What shows before anybody is signed in. */
export const start: Routes = [
  { path: 'login', canMatch: [privacy, autoLogin], loadComponent: () => import('./login.page') },
  {
    path: 'home',
    children: [
      { path: '', pathMatch: 'full', redirectTo: '/login' },
      { path: 'change-logs', loadComponent: () => import('./change-logs.page') },
      { path: 'password-lost', loadComponent: () => import('./password-lost.page') },
      { path: 'privacy-acceptance', loadComponent: () => import('./privacy-acceptance.page') },
      { path: 'welcome-slider', loadComponent: () => import('./welcome-slider.page') },
    ],
  },
];
