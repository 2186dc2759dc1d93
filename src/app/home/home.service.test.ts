/*
 * Checks which favourites HomeService starts with and how it filters a group by the user's rights.
 * The user is set before HomeService is injected, because the service builds its storage key and
 * starts reading while it is constructed.
 */
import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { DialogService } from '../core/dialog.service';
import { StorageService } from '../core/storage.service';
import { provideTexts } from '../core/translation.service';
import { UserService } from '../core/user.service';
import { HomeService } from './home.service';

beforeEach(() => {
  const dialogCtrl = { provide: DialogService, useValue: {} };
  TestBed.configureTestingModule({ providers: [provideHttpClient(), provideTexts(), dialogCtrl] });
});

it.each([
  ['of a new user', undefined, [10, 13, 26, 12, 63, 16, 17, 18, 19, 45, 5, 23, 36, 24]],
  ['chosen', [17, 14], [17, 14]],
  ['all taken away', [], []],
])('favourites: %s', async (_, stored, expected) => {
  localStorage.clear();
  TestBed.inject(UserService).setUser({ id: 7 });
  const storage = TestBed.inject(StorageService);
  await storage.set('favorite_8', [30]); // a colleague's, on the same phone
  // An empty array is truthy, so it is stored as well and must not be replaced by the defaults.
  if (stored) await storage.set('favorite_7', stored);
  const home = TestBed.inject(HomeService);
  await home.ready;
  expect(home.selected_id).toEqual(expected);
});

it('a group holds what the user has a right to, in order', () => {
  // Feature 6 has right 0 and 10 belongs to another group; 14 precedes 17 as in the catalogue, not
  // as given here.
  const user_rights = [17, 14, 6, 10].map((p) => ({ m: 0, p, u: p === 6 ? 0 : 1 }));
  TestBed.inject(UserService).setUser({ id: 7, user_rights });
  const ids = TestBed.inject(HomeService)
    .group('stock')
    .map(({ id }) => id);
  expect(ids).toEqual([14, 17]);
});
