/*
 * Checks the wording against a clock held at Wednesday 11 March 2026, 10:00, in the list form and
 * the long form. Two times a minute apart mark the limit six days back: 5 March at 10:01 is still
 * "Thursday", at 09:59 it is a date.
 */
import { messageTime } from './message-time';

describe('messageTime', () => {
  beforeEach(() => void vi.useFakeTimers({ now: new Date('2026-03-11T10:00:00'), toFake: ['Date'] })); // a Wednesday
  afterEach(() => void vi.useRealTimers());

  it.each([
    ['2026-03-11 08:05:00', 'en', '08:05', '08:05'],
    ['2026-03-10 23:59:00', 'fr', 'Hier', 'Hier 23:59'],
    ['2026-03-10 23:59:00', 'hk', '昨天', '昨天 23:59'],
    ['2026-03-05 10:01:00', 'en', 'Thursday', 'Thursday 10:01'],
    ['2026-03-09 10:01:00', 'kr', '월요일', '월요일 10:01'],
    ['2026-03-08 10:01:00', 'cn', '星期天', '星期天 10:01'],
    ['2026-03-05 09:59:00', 'en', '3/05/26', '3/05/26 09:59'],
    ['2026-03-05 09:59:00', 'cn', '3月5日', '3月5日 09:59'],
    ['2025-12-31 12:00:00', 'cn', '2025年12月31日', '2025年12月31日 12:00'],
  ])('%s in %s', (time, language, short, long) => {
    expect([messageTime(time, language, true), messageTime(time, language)]).toEqual([short, long]);
  });
});
