import { ActivatedRoute, ActivatedRouteSnapshot, Params, Router } from '@angular/router';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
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

/** The pages below the one in view are found by their whole address. */
export function findByAddress(outlet: IonRouterOutlet, router: Router) {
  const stack = outlet['stackCtrl'];
  const create = stack.createView.bind(stack);
  const addressOf = (route: ActivatedRoute) =>
    String(router.createUrlTree(['.'], { relativeTo: route, queryParams: queryOf(route.snapshot) }));
  stack.createView = (page: unknown, route: ActivatedRoute) => Object.assign(create(page, route), { url: addressOf(route) });
  stack.getExistingView = (route: ActivatedRoute) => {
    const found = stack.views.find(({ url }: { url: string }) => url === addressOf(route));
    found?.ref.changeDetectorRef.reattach();
    return found;
  };
}
