import { Injectable, inject } from '@angular/core';
import { ActivatedRouteSnapshot, ChildrenOutletContexts, Params, Router, UrlCreationOptions, UrlTree } from '@angular/router';
import type { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { IonicRouteStrategy } from '@ionic/angular/ionic-route-strategy';
import { NavController } from '@ionic/angular/nav-controller';

// The framework keeps the pages that were opened, one above the other. What the app needs of that beside what it offers stands here, and
// rests on its private parts: after an upgrade the test of this name tells whether they still are what they were.

/** What stands around other pages, like the tabs, has no query of its own. */
const queryOf = (route: ActivatedRouteSnapshot): Params => (route.firstChild ? {} : route.queryParams);

/** Another query is another page. By itself the framework looks only at the path, and shows another record's page again. */
export class PageStrategy extends IonicRouteStrategy {
  override shouldReuseRoute(next: ActivatedRouteSnapshot, now: ActivatedRouteSnapshot): boolean {
    return super.shouldReuseRoute(next, now) && JSON.stringify(queryOf(next)) === JSON.stringify(queryOf(now));
  }
}

/**
 * The framework finds an opened page by the address that it makes of its route, with `createUrlTree(['.'])`. That leaves out the query, by
 * which two records may differ: here it comes along.
 */
@Injectable()
export class PageRouter extends Router {
  override createUrlTree(commands: readonly unknown[], extras: UrlCreationOptions = {}): UrlTree {
    const page = commands[0] === '.' && extras.relativeTo?.snapshot;
    return super.createUrlTree(commands, page ? { queryParams: queryOf(page), ...extras } : extras);
  }
}

/** The pages that end on the way to this address: those above it, where it is open already. A new one opens above the others. */
export function endingPages(address: string): Element[] {
  const outlet = inject(ChildrenOutletContexts).getContext('primary')!.outlet as unknown as IonRouterOutlet;
  const views: { url: string; element: Element }[] = outlet['stackCtrl'].views;
  const pages = views.map(({ element }) => element);
  const direction = inject(NavController)['direction'];
  const next = views.findIndex(({ url }) => url === address.replace(/^\/tabs\/.*/, '/tabs'));
  if (next >= 0 && direction !== 'root') return pages.slice(next + 1);
  const isGoingBack = inject(Router).currentNavigation()?.trigger === 'popstate';
  const opens = direction === 'forward' || (direction === 'auto' && !isGoingBack);
  return opens ? [] : pages;
}
