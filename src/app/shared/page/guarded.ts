import { inject } from '@angular/core';
import { ChildrenOutletContexts, Router, Routes } from '@angular/router';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { NavController } from '@ionic/angular/nav-controller';
import { DialogService } from '../../core/dialog.service';
import { PageRoute, pageRoute } from './page-route';
import type { RecordPage } from './record-page';

interface View {
  url: string;
  element: Element;
  ref: { instance: Partial<RecordPage<object>> };
}

/**
 * The pages that this way ends. The framework keeps those below the next one, and shows them again as they were left, but
 * tells nobody which these are.
 */
function endingPages(to: string): View[] {
  const nav = inject(NavController);
  const outlet = inject(ChildrenOutletContexts).getContext('primary')!.outlet as unknown as IonRouterOutlet;
  const { replaceUrl } = inject(Router).currentNavigation()!.extras;
  const views: View[] = outlet['stackCtrl'].views;
  const direction = nav['direction'] === 'auto' ? nav['guessDirection'] : nav['direction'];
  const next = views.findIndex(({ url }) => url === to.replace(/^\/tabs\/.*/, '/tabs'));
  const stays = (i: number) => {
    if (i === next) return true;
    if (direction === 'root' || (replaceUrl && i === views.length - 1)) return false;
    return next < 0 ? direction === 'forward' : i < next;
  };
  return views.filter((_, i) => !stays(i));
}

/** Leave guard of every page: asks when unsaved changes would be lost. */
export async function pendingChanges(_page: unknown, _route: unknown, _from: unknown, to: { url: string }) {
  const dialogCtrl = inject(DialogService);
  const ending = endingPages(to.url);
  const isDirty = ({ element, ref }: View) => !!ref.instance.isFormDirty?.() || dialogCtrl.isPageDirty(element);
  const loses = () => dialogCtrl.isModalDirty || ending.some(isDirty);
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
