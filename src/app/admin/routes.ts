/*
 * Admin pages that load on demand, each behind the same administrator check, which the map puts on
 * every route before guarded gets the list.
 */
import { inject } from '@angular/core';
import { CanActivateFn, Router } from '@angular/router';
import { UserService } from '../core/user.service';
import { guarded } from '../shared/page/guarded';

/**
 * Gives a UrlTree instead of false, so the router redirects there rather than just stopping.
 */
const administrator: CanActivateFn = () => inject(UserService).user.is_admin > 0 || inject(Router).parseUrl('/tabs/tab1');

export default guarded(
  [
    { path: 'accounts-list', above: 'tabs', loadComponent: () => import('./accounts-list.page') },
    { path: 'accounts/:code', above: 'admin/accounts-list', loadComponent: () => import('./accounts.page') },
    { path: 'accounts-create', above: 'admin/accounts-list', loadComponent: () => import('./accounts-create.page') },
  ].map((route) => ({ ...route, canActivate: [administrator] })),
);
