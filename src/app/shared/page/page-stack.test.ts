/*
 * Opens three addresses in a real outlet and checks which page elements `endingPages` returns for
 * a new address, for open ones, and for a change of root. The steps build on each other: the stack
 * filled at the start serves all later expectations, and the direction set near the end would
 * change the earlier ones.
 */
import { Component, EnvironmentInjector, runInInjectionContext } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { RouteReuseStrategy, Router, provideRouter } from '@angular/router';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { NavController } from '@ionic/angular/nav-controller';
import { PageRouter, PageStrategy, endingPages } from './page-stack';

@Component({ template: '' })
class Page {}
@Component({ imports: [IonRouterOutlet], template: '<ion-router-outlet />' })
class Pages {}

// It rests on private parts of the framework: this fails when an upgrade has changed them.
it('each address with its query is a page of its own, and those above it end on the way back', async () => {
  // One route serves all three addresses, so only the query tells the two records apart. Both
  // classes stand after `provideRouter` to replace its own providers.
  TestBed.configureTestingModule({
    providers: [
      provideRouter([{ path: ':kind', component: Page }]),
      { provide: Router, useClass: PageRouter },
      { provide: RouteReuseStrategy, useClass: PageStrategy },
    ],
  });
  const { nativeElement: app } = TestBed.createComponent(Pages);
  const nav = TestBed.inject(NavController);
  const opened = ['/list', '/record?id=1', '/record?id=2'];
  for (const address of opened) await nav.navigateForward(address);
  const pages = [...app.querySelectorAll('ng-component')];
  expect(pages).toHaveLength(3);
  // `endingPages` calls `inject`, which throws outside an injection context.
  const ending = (address: string) => runInInjectionContext(TestBed.inject(EnvironmentInjector), () => endingPages(address));
  expect(ending('/record?id=3')).toEqual([]);
  // Found at index 1, so only what lies above it ends: index 2.
  expect(ending('/record?id=1')).toEqual([pages[2]]);
  expect(ending('/list')).toEqual([pages[1], pages[2]]);
  // With a new root even the open page that is asked for ends, so all three come back.
  nav.setDirection('root');
  expect(ending('/list')).toEqual(pages);
});
