import { inject } from '@angular/core';
import { ActivatedRouteSnapshot, CanActivateFn, Params, Route, Router } from '@angular/router';
import { Id } from '../../core/id';
import { UserService } from '../../core/user.service';

/** The address of a page, with what every page has to know of it. */
export interface PageRoute extends Route {
  /** Where "back" leads whoever came here without the page above: its address, with parameters of this one. */
  above?: string;
  /** A form: the user right whose level 2 it needs, or whoever else may write. Others are led to the page above. */
  right?: number | ((user: UserService, query: Params) => boolean);
}

/** The page above, as the parts of its address; nothing for a page that is reached from the menu, or a dialog. */
export function pageAbove({ data, params, queryParams }: ActivatedRouteSnapshot): Id[] | undefined {
  const above: string | undefined = data['above'];
  const known: Record<string, Id> = { ...queryParams, ...params };
  const parts = above
    ?.replace(/^\//, '')
    .split('/')
    .map((part) => (part.startsWith(':') ? known[part.slice(1)] : part));
  return parts?.some((part) => part === undefined) ? undefined : parts && ['/', ...parts];
}

const writers =
  (right: NonNullable<PageRoute['right']>): CanActivateFn =>
  (route) => {
    const user = inject(UserService);
    const mayWrite = typeof right === 'number' ? user.getUserRight(right) === 2 : right(user, route.queryParams);
    return mayWrite || inject(Router).createUrlTree(pageAbove(route) ?? ['/tabs']);
  };

/** As the router knows it. */
export const pageRoute = ({ above, right, ...route }: PageRoute): Route => ({
  ...route,
  ...(above && { data: { ...route.data, above } }),
  ...(right !== undefined && { canActivate: [...(route.canActivate ?? []), writers(right)] }),
});
