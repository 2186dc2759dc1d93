import { inject } from '@angular/core';
import { Routes } from '@angular/router';
import { DialogService } from '../../core/dialog.service';
import { PageRoute, pageRoute } from './page-route';
import { endingPages } from './page-stack';

/** Leave guard of every page: asks when unsaved changes would be lost. */
export async function pendingChanges(_page: unknown, _route: unknown, _now: unknown, next: { url: string }) {
  const dialogCtrl = inject(DialogService);
  const ending = endingPages(next.url);
  const loses = () => dialogCtrl.isModalDirty || ending.some((page) => dialogCtrl.isPageDirty(page));
  if (loses()) await dialogCtrl.settled(); // what is on its way to the server is no loss
  return !loses() || dialogCtrl.askToLeave();
}

/** Puts the leave guard on an area's pages. */
export const guarded = (routes: PageRoute[]): Routes =>
  routes.map((route) => ({
    canDeactivate: [pendingChanges],
    runGuardsAndResolvers: 'paramsOrQueryParamsChange',
    ...pageRoute(route),
  }));
