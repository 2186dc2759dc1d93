/*
 * Checks how the roles in setting 139 decide whether a user of role 3 may exchange assets.
 */
import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { BasicService } from '../core/basic.service';
import { UserService } from '../core/user.service';
import { AssetSettings } from './asset-settings';

it.each([
  ['all roles', '0', true],
  ['his and another', '3,5', true],
  ['others', '0,1', false],
  ['nobody', '', false],
])('role 3 may exchange assets when it is granted to %s', (_, value, granted) => {
  const user = { provide: UserService, useValue: { user: { role: '3' } } };
  TestBed.configureTestingModule({ providers: [provideHttpClient(), user] });
  // Must come before AssetSettings is first injected, since its fields read the configuration
  // while it is constructed.
  TestBed.inject(BasicService).basic_data.config = [{ id: 139, value }];
  expect(TestBed.inject(AssetSettings).mayExchange).toBe(granted);
});
