/*
 * Checks how `TimeService` formats, shifts and compares times, with the clock held at one moment
 * so that results about "now" can be written down.
 */
import { TimeService } from './time.service';

describe('TimeService', () => {
  const time = new TimeService();
  const at = '2024-11-26 08:05:40';
  const none = '0000-00-00 00:00:00';
  // Months count from 0, so this is 28 February of a leap year: two hours later it is the 29th.
  beforeEach(() => vi.useFakeTimers({ now: new Date(2024, 1, 28, 23, 30, 15) }));
  afterEach(() => vi.useRealTimers());

  it.each([
    ['formatDateTime', time.formatDateTime, [at, '2024-11-26T08:05', '', null, none], ['2024-11-26 08:05', '2024-11-26 08:05', '', '', '']],
    ['formatDate', time.formatDate, [at, '', undefined, none, '26/11/2024'], ['2024-11-26', '', '', '', '26/11/2024']],
    ['formatHourMinute', time.formatHourMinute, ['08:30:00', '', none], ['08:30', '', '']],
    ['convertToISO8601', time.convertToISO8601, [at, '', null], ['2024-11-26T08:05', '', '']],
  ])('%s', (_, format, times, texts) => {
    // The methods were taken off their object and need it back as `this`.
    expect(times.map((value) => format.call(time, value))).toEqual(texts);
  });

  it('tells and counts the time', () => {
    // Left out, the time means now; null, as in the table above, gives an empty text.
    expect([time.today(), time.now(), time.convertToISO8601()]).toEqual(['2024-02-28', '2024-02-28 23:30:15', '2024-02-28T23:30']);
    expect(time.getCalculatedTime('add', 2, 'hour')).toBe('2024-02-29 01:30:15');
    expect(time.getCalculatedTime('sub', 1, 'month', at)).toBe('2024-10-26 08:05:40');
    expect(time.differenceBetweenDates('2024-11-26 08:06:39', at)).toBe(0);
    expect(time.isAfter(at, '2024-11-26 08:05:39')).toBe(true);
  });

  it.each([
    ['2024-11-26 08:05:40', '00:00'],
    ['2024-11-26 10:10:40', '02:05'],
    ['2024-11-27 09:10:40', '25:05'],
    ['2024-11-26 06:35:40', '-01:30'],
    [none, null],
    ['', null],
    [undefined, null],
  ])('timeDifference up to %s', (end, text) => {
    // Hours run on past a day: 1505 minutes are "25:05".
    expect(time.timeDifference(at, end)).toBe(text);
  });
});
