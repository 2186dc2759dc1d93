import { Routes } from '@angular/router';

export default [
  {
    path: '',
    loadComponent: () => import('./tabs.page'),
    children: [
      { path: 'tab1', loadComponent: () => import('./home.page') },
      { path: '', pathMatch: 'full', redirectTo: 'tab1' },
    ],
  },
] satisfies Routes;
