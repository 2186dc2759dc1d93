/*
 * Checks by a table of start times that `ServerClock` reads them by the right clock before it
 * counts the hours up to `NOW`.
 */
import { TestBed } from '@angular/core/testing';
import dayjs from 'dayjs';
import { StorageService } from '../core/storage.service';
import { UrlService } from '../core/url.service';
import { ServerClock } from './server-clock';

/** The phone's time; the server's clock is an hour behind. */
const NOW = '2026-03-05 10:00:10';
const START = '2026-03-05 09:15:20';

// With `START` told, 08:15 lies within two minutes of it once the hour is added, so it counts from
// 09:15; with nothing told, 06:00 has no seconds and is taken as the phone's own: four hours.
it.each([
  ['the server has written when a clock was started', [START], '2026-03-05 08:15:21', '00:45'],
  ['… at a full minute', [START], '2026-03-05 08:15:00', '00:45'],
  ['… and drops the seconds', [START], '2026-03-05 08:15', '00:45'],
  ['the server keeps what the phone has sent', [START], '2026-03-05 09:15:20', '00:45'],
  ['… without its seconds', [START], '2026-03-05 09:15', '00:45'],
  ['a colleague has started a clock', [], '2026-03-05 08:15:21', '00:45'],
  ['somebody has typed when he began', [], '2026-03-05 06:00', '04:00'],
])('%s', (_, told, start, hours) => {
  const storage = { get: async () => undefined, set: async () => {} };
  TestBed.configureTestingModule({
    providers: [
      { provide: StorageService, useValue: storage },
      { provide: UrlService, useValue: { serverAt: () => 'https://plant' } },
    ],
  });
  // `learn` compares the reply with the current time, so that must stand at `NOW`; `between` gets
  // its end passed in.
  vi.useFakeTimers({ now: dayjs(NOW).toDate() });
  const clock = TestBed.inject(ServerClock);
  clock.learn({ data: { time: dayjs(NOW).subtract(1, 'hour').format('YYYY-MM-DD HH:mm:ss') } });
  vi.useRealTimers();
  clock.tell(told);
  expect(clock.between(start, NOW)).toBe(hours);
});
