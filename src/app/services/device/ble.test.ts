/*
 * Tests how a number is found in a meter's text, then runs one connection from scan to
 * disconnection on fake time, against the made-up meter used outside a native platform.
 */
import { TestBed } from '@angular/core/testing';
import { DialogService } from '../../core/dialog.service';
import { TranslationService } from '../../core/translation.service';
import { NativeBleService, readingIn } from './ble';

it.each([
  ['  23.7 C', 23.7],
  ['-1.5', -1.5],
  ['T=-.5 bar', -0.5],
  ['A- 12 3', 123],
  ['12.3.4', 12.3],
  ['---', NaN],
])('a meter that sends "%s" has read %s', (text, value) => {
  expect(readingIn(text)).toBe(value);
});

it('the first meter near by is connected, and heard until it is disconnected', async () => {
  vi.useFakeTimers();
  const presentToast = vi.fn();
  const instant = (key: string, { device }: any) => `${key} ${device}`;
  TestBed.configureTestingModule({
    providers: [
      { provide: DialogService, useValue: { presentToast } },
      { provide: TranslationService, useValue: { instant } },
    ],
  });
  const ble = TestBed.inject(NativeBleService);
  const told: number[] = [];
  ble.readings.subscribe((value) => told.push(value));
  // Not awaited: it can't finish before the fake clock moves. The scan reports its devices after
  // 500 ms.
  ble.connect();
  await vi.advanceTimersByTimeAsync(600);
  expect([ble.status, ble.device_name]).toEqual(['connected', 'ZC1000-A7']);
  // Values come every 4 seconds, so two arrive in 8.1. The third, 23.7, would fall into the wait
  // after disconnecting, and must not be heard.
  await vi.advanceTimersByTimeAsync(8100);
  await ble.disconnect();
  await vi.advanceTimersByTimeAsync(8100);
  expect(told).toEqual([54.5, -1.5]);
  expect(ble.status).toBe('disconnected');
  expect(presentToast).toHaveBeenLastCalledWith('PARAMETER_P.BLUETOOTH_DEVICE_IS_DISCONNECTED ZC1000-A7');
  vi.useRealTimers();
});
