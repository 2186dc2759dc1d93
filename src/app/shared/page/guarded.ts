import { inject } from '@angular/core';
import { ChildrenOutletContexts, Routes } from '@angular/router';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { NavController } from '@ionic/angular/nav-controller';
import { DialogService } from '../../core/dialog.service';
import { PageRoute, pageRoute } from './page-route';

interface View {
  url: string;
  element: Element;
}

/** The pages that end on the way to this address: those above it, where it is open already. A new one opens above the others. */
function endingPages(address: string): View[] {
  const outlet = inject(ChildrenOutletContexts).getContext('primary')!.outlet as unknown as IonRouterOutlet;
  const views: View[] = outlet['stackCtrl'].views;
  const direction = inject(NavController)['direction'];
  const next = views.findIndex(({ url }) => url === address.replace(/^\/tabs\/.*/, '/tabs'));
  if (next >= 0 && direction !== 'root') return views.slice(next + 1);
  const opens = direction === 'forward' || (direction === 'auto' && !inject(DialogService).isGoingBack);
  return opens ? [] : views;
}

/** Leave guard of every page: asks when unsaved changes would be lost. */
export async function pendingChanges(_page: unknown, _route: unknown, _now: unknown, next: { url: string }) {
  const dialogCtrl = inject(DialogService);
  const ending = endingPages(next.url);
  const loses = () => dialogCtrl.isModalDirty || ending.some(({ element }) => dialogCtrl.isPageDirty(element));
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
