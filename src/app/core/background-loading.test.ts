import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { PreloadingStrategy, RouterPreloader, Routes, provideRouter } from '@angular/router';
import { BackgroundLoading } from './background-loading';

@Component({ template: '' })
class Page {}

describe('BackgroundLoading', () => {
  beforeEach(() => vi.useFakeTimers());
  afterEach(() => vi.useRealTimers());

  it('takes one file after the other, also those that an area names, and goes on when one fails', async () => {
    const arrived: string[] = [];
    let [loading, most] = [0, 0];
    /** Like `import()`, which fetches a file once. */
    function file<T>(name: string, content?: T) {
      // Keeps the promise, even a failed one, so a second call neither counts nor records the file
      // again.
      let fetched: Promise<T> | undefined;
      const fetch = async () => {
        most = Math.max(most, ++loading);
        await new Promise((done) => setTimeout(done, 100));
        loading--;
        arrived.push(name);
        // Thrown after the name is recorded, so 'lost' counts as arrived although it fails.
        if (!content) throw new Error('lost');
        return content;
      };
      return () => (fetched ??= fetch());
    }
    const area: Routes = ['c', 'd'].map((path) => ({ path, loadComponent: file(path, Page) }));
    const routes: Routes = [
      { path: 'a', loadComponent: file('a', Page) },
      { path: 'lost', loadComponent: file('lost') },
      { path: 'area', loadChildren: file('area', area) },
      { path: 'b', loadComponent: file('b', Page) },
    ];
    TestBed.configureTestingModule({
      providers: [provideRouter(routes), { provide: PreloadingStrategy, useExisting: BackgroundLoading }],
    });
    TestBed.inject(RouterPreloader).preload().subscribe();
    // `c` and `d` are known only once `area` has loaded, and wait anew: 4000 + 100 + 4000 + 100 =
    // 8200 ms, well within this.
    await vi.advanceTimersByTimeAsync(20_000);
    expect([most, arrived]).toEqual([1, ['a', 'lost', 'area', 'b', 'c', 'd']]);
  });
});
