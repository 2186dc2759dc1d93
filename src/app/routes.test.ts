/*
 * Walks the app's routes and fails with the addresses of pages that have no usable way back. The
 * areas are loaded for real, their route trees are flattened into pairs of address and route, and
 * the pairs are held against the menu and each other.
 */
import { Route, Routes } from '@angular/router';
import { features } from './home/home.service';
import { routes } from './routes';

/** Every page's address, with what its route says. */
async function pagesOf(routes: Routes, above = ''): Promise<[address: string, route: Route][]> {
  const found = routes.map(async (route): Promise<[string, Route][]> => {
    // An empty path would double the slash: "x" below "/" gives "//x", which becomes "/x".
    const address = `${above}/${route.path}`.replace('//', '/');
    const below = route.children ?? ((await route.loadChildren?.()) as { default: Routes } | undefined)?.default;
    return below ? pagesOf(below, address) : [[address, route]];
  });
  return (await Promise.all(found)).flat();
}

it('each page says which one is above it, unless the menu leads there', async () => {
  const menu = features.map(({ router }) => router);
  const areas = routes.filter(({ loadChildren }) => loadChildren);
  const pages = (await pagesOf(areas)).filter(([address]) => address !== '/**');
  // A parameter stands for any one segment: "/a/:id" fits "/a/7", but not "/a/7/b".
  const addresses = pages.map(([address]) => new RegExp(`^${address.replace(/:\w+/g, '[^/]+')}$`));
  const isLost = ([address, { data }]: (typeof pages)[number]) => {
    const above = data?.['above']?.replace(/^\/?/, '/');
    return above ? above !== '/tabs' && !addresses.some((page) => page.test(above)) : !menu.includes(address) && !/^\/tabs/.test(address);
  };
  expect(pages.filter(isLost).map(([address]) => address)).toEqual([]);
}, 30_000); // it loads every area
