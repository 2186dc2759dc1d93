/*
 * Plays each pairing of a start tap with an ending tap (Stop, On hold or Finish) against a fake
 * server and expects 13:00 hours, even if a tap is lost or gets no answer. `Plant` holds the
 * phone, the server's row and the current fate, which the server handler looks up at each write.
 * `work` runs one case: open, tap Start, move the clock, tap the ending button, then read the
 * hours from the server's row. `open` has to come first, as it builds the store, the steps and the
 * sync that `tap` uses.
 */
import { EnvironmentInjector, createEnvironmentInjector } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import dayjs from 'dayjs';
import { BasicService } from '../../core/basic.service';
import { DialogService } from '../../core/dialog.service';
import { UserService } from '../../core/user.service';
import { Phone, row } from '../../services/offline/phone.testing';
import { SyncWorkorderService } from '../../services/offline/sync-workorder.service';
import { WorkOrderSteps } from './work-order-steps';
import { WorkOrderStore } from './work-order-store';

const HOUR = 3_600_000;
const BEGIN = new Date('2026-03-02T09:00:20').getTime();
const textOf = (time: dayjs.Dayjs) => time.format('YYYY-MM-DD HH:mm:ss');
const buttons = ['Stop', 'On hold', 'Finish'] as const;
/** What becomes of a tap. */
const fates = ['arrives', 'is lost', 'gets no answer'] as const;
type Fate = (typeof fates)[number];

/** A phone, and a server that starts and stops the clocks of people by its own time. */
class Plant {
  private phone = new Phone();
  private sync!: SyncWorkorderService;
  private store!: WorkOrderStore;
  private steps!: WorkOrderSteps;
  private fate: Fate = 'arrives';
  private row = { ...row, employee_id: 1, wo_worked_hour: '', wo_worked_time: '' };

  constructor() {
    this.phone.work['wo_status'] = 5;
    Object.assign(this.phone.sections, { employees: [this.row], wo_feedback: [], permits: [], tasks: [] });
    this.phone.server = (path, body, _, query) => this.write(path, body, query);
  }
  /**
   * A lost write answers 0 before the row is touched. One without an answer changes the row and
   * still answers 0, so the phone can't tell the two apart.
   */
  private write(path: string, body: any, query = ''): unknown {
    if (this.fate === 'is lost') return 0;
    const { row } = this;
    const now = textOf(dayjs());
    if (path.includes('employees')) Object.assign(row, body);
    if (query.includes('start')) row.wo_worked_time = now;
    const step = body.d?.[0]?.t ?? (path.endsWith('status') && now);
    // A stop counts up to the server's own time. Any other end only fills in hours that are still
    // missing, so a later step doesn't overwrite them.
    const end = query.includes('stop') ? now : !row.wo_worked_hour && step;
    // The difference is added to midnight and printed as a time of day: 09:00:20 to 22:00:20 gives
    // 13:00. This holds below 24 hours.
    if (end) row.wo_worked_hour = dayjs(BEGIN).startOf('day').add(dayjs(end).diff(row.wo_worked_time)).format('HH:mm');
    return this.fate === 'gets no answer' ? 0 : { time: now };
  }

  private async open() {
    this.sync = await this.phone.start();
    TestBed.inject(BasicService).basic_data.config = [{ id: 62, value: '0' }]; // a pause needs no reason
    Object.assign(TestBed.inject(UserService), { pages: {} });
    Object.assign(TestBed.inject(DialogService), { confirm: async () => true, ask: async () => true });
    const injector = createEnvironmentInjector([WorkOrderStore, WorkOrderSteps], TestBed.inject(EnvironmentInjector));
    this.store = injector.get(WorkOrderStore);
    this.steps = injector.get(WorkOrderSteps);
    const act = async (call: (answer: unknown) => Promise<unknown>, { ask }: { ask: () => Promise<unknown> }) => {
      await call(await ask());
      return true;
    };
    this.store.page = { act, leave: async () => {}, mustBeOpen: async () => {} } as never;
  }
  /** An hour later all of it has arrived. */
  private async tap(button: 'Start' | (typeof buttons)[number], fate: Fate) {
    const { phone, steps, store, sync } = this;
    this.fate = fate;
    store.data = phone.seen as never;
    if (button === 'On hold') await steps.hold();
    else if (button === 'Finish') await steps.finish();
    else await (await store.keepClock(3, button === 'Start' ? 'start' : 'stop')).reply;
    // What waits now goes out an hour late. Counted from its arrival, a late start would give
    // 12:00 and a late stop 14:00.
    this.fate = 'arrives';
    vi.setSystemTime(Date.now() + HOUR);
    await sync.syncAll();
    expect(sync.nbToSync()).toBe(0);
  }
  /** What he has worked in the end. */
  async work(start: Fate, button: (typeof buttons)[number], stop: Fate): Promise<string> {
    vi.setSystemTime(BEGIN);
    await this.open();
    await this.tap('Start', start);
    // Counted from BEGIN, because `tap` has already moved the clock on by an hour.
    vi.setSystemTime(BEGIN + 13 * HOUR);
    await this.tap(button, stop);
    return this.row.wo_worked_hour;
  }
}

it('hours count from tap to tap, whatever becomes of both', async () => {
  // Only Date is faked: real timers keep running, so awaited code that uses them can't hang.
  vi.useFakeTimers({ toFake: ['Date'] });
  const wrong: string[] = [];
  for (const start of fates)
    for (const button of buttons)
      for (const stop of fates) {
        const hours = await new Plant().work(start, button, stop);
        if (hours !== '13:00') wrong.push(`Start ${start}, ${button} ${stop}: ${hours}`);
      }
  vi.useRealTimers();
  expect(wrong).toEqual([]);
});
