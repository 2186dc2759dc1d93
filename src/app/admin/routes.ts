import { inject } from '@angular/core';
import { CanActivateFn, Router } from '@angular/router';
import { UserService } from '../core/user.service';
import { guarded } from '../shared/page/guarded';

const administrator: CanActivateFn = () => inject(UserService).user.is_admin > 0 || inject(Router).parseUrl('/tabs/tab1');

export default guarded(
  [
    { path: 'accounts-list', loadComponent: () => import('./accounts-list.page') },
    { path: 'accounts/:code', loadComponent: () => import('./accounts.page') },
    { path: 'accounts-create', loadComponent: () => import('./accounts-create.page') },
  ].map((route) => ({ ...route, canActivate: [administrator] })),
);
