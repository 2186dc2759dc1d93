import { Injectable } from '@angular/core';
import { ActivatedRouteSnapshot, Params, Router, UrlCreationOptions, UrlTree } from '@angular/router';
import { IonicRouteStrategy } from '@ionic/angular/ionic-route-strategy';

// Another query is another page. By itself the framework looks only at the path, and shows another record's page again.

/** What stands around other pages, like the tabs, has no query of its own. */
const queryOf = (route: ActivatedRouteSnapshot): Params => (route.firstChild ? {} : route.queryParams);

/** When the address changes: whether the page stays. */
export class PageStrategy extends IonicRouteStrategy {
  override shouldReuseRoute(next: ActivatedRouteSnapshot, now: ActivatedRouteSnapshot): boolean {
    return super.shouldReuseRoute(next, now) && JSON.stringify(queryOf(next)) === JSON.stringify(queryOf(now));
  }
}

/** The framework finds the pages below the one in view by their addresses: it asks for "." there, which has its query here. */
@Injectable()
export class PageRouter extends Router {
  override createUrlTree(commands: readonly unknown[], extras: UrlCreationOptions = {}): UrlTree {
    const page = commands[0] === '.' && extras.relativeTo?.snapshot;
    return super.createUrlTree(commands, page ? { queryParams: queryOf(page), ...extras } : extras);
  }
}
