import { EnvironmentInjector, createEnvironmentInjector } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import dayjs from 'dayjs';
import { BasicService } from '../../core/basic.service';
import { DialogService } from '../../core/dialog.service';
import { UserService } from '../../core/user.service';
import { Phone, row } from '../../services/offline/phone.testing';
import { SyncWorkorderService } from '../../services/offline/sync-workorder.service';
import { ServerClock } from '../../services/server-clock';
import { WorkOrderSteps } from './work-order-steps';
import { WorkOrderStore } from './work-order-store';

const HOUR = 3_600_000;
const BEGIN = new Date('2026-03-02T09:00:20').getTime();
const textOf = (time: dayjs.Dayjs) => time.format('YYYY-MM-DD HH:mm:ss');
const buttons = ['Stop', 'On hold', 'Finish'] as const;
/** What becomes of a tap. The phone may fall asleep for ten hours, while it reads or while it sends. */
const fates = ['arrives', 'is lost', 'gets no answer', 'sleeps', 'sleeps on the way', 'is answered asleep'] as const;
type Fate = (typeof fates)[number];

/** A phone, and a server whose clock is some hours ahead. It starts and stops the clocks of people by that. */
class Plant {
  private phone = new Phone();
  private sync!: SyncWorkorderService;
  private store!: WorkOrderStore;
  private steps!: WorkOrderSteps;
  private fate: Fate = 'arrives';
  private row = { ...row, employee_id: 1, wo_worked_hour: '', wo_worked_time: '' };

  constructor(private ahead: number) {
    this.phone.work['wo_status'] = 5;
    Object.assign(this.phone.sections, { employees: [this.row], wo_feedback: [], permits: [], tasks: [] });
    this.phone.reads = () => void this.hasSlept('sleeps');
    this.phone.server = (path, body, _, query) => this.write(path, body, query);
  }
  private hasSlept(fate: Fate): boolean {
    if (this.fate !== fate) return false;
    vi.setSystemTime(Date.now() + 10 * HOUR);
    this.fate = 'arrives';
    return true;
  }
  private write(path: string, body: any, query = ''): unknown {
    if (this.fate === 'is lost' || this.hasSlept('sleeps on the way')) return 0;
    const { row } = this;
    const now = textOf(dayjs().add(this.ahead, 'hour'));
    if (path.includes('employees')) Object.assign(row, body);
    if (query.includes('start')) row.wo_worked_time = now;
    const step = body.d?.[0]?.t ?? (path.endsWith('status') && now);
    const end = query.includes('stop') ? now : !row.wo_worked_hour && step;
    if (end) row.wo_worked_hour = dayjs(BEGIN).startOf('day').add(dayjs(end).diff(row.wo_worked_time)).format('HH:mm');
    this.hasSlept('is answered asleep');
    return this.fate === 'gets no answer' ? 0 : { time: now };
  }

  private async open() {
    this.sync = await this.phone.start();
    TestBed.inject(ServerClock).learn({ data: { time: textOf(dayjs().add(this.ahead, 'hour')) } });
    TestBed.inject(BasicService).basic_data.config = [{ id: 62, value: '0' }]; // a pause needs no reason
    Object.assign(TestBed.inject(UserService), { pages: {} });
    Object.assign(TestBed.inject(DialogService), { confirm: async () => true, stdConfirm: async () => true });
    const injector = createEnvironmentInjector([WorkOrderStore, WorkOrderSteps], TestBed.inject(EnvironmentInjector));
    this.store = injector.get(WorkOrderStore);
    this.steps = injector.get(WorkOrderSteps);
    const act = async (call: (answer: unknown) => Promise<unknown>, { ask }: { ask: () => Promise<unknown> }) => {
      const answer = await ask();
      this.hasSlept('sleeps'); // it reads again
      await call(answer);
      return true;
    };
    this.store.page = { act, leave: async () => {}, write: (call: unknown) => call } as never;
  }
  /** An hour later all of it has arrived, and nobody has heard of a change. */
  private async tap(button: 'Start' | (typeof buttons)[number], fate: Fate) {
    const { phone, steps, store, sync } = this;
    this.fate = fate;
    store.data = phone.seen as never;
    if (button === 'On hold') await steps.hold();
    else if (button === 'Finish') await steps.finish();
    else await (await store.keepClock(3, button === 'Start' ? 'start' : 'stop')).reply;
    this.fate = 'arrives';
    vi.setSystemTime(Date.now() + HOUR);
    await sync.run();
    expect([sync.nbToSync(), phone.told]).toEqual([0, []]);
  }
  /** What he has worked in the end. */
  async work(start: Fate, button: (typeof buttons)[number], stop: Fate): Promise<string> {
    vi.setSystemTime(BEGIN);
    await this.open();
    await this.tap('Start', start);
    const reading = { kind: 'reading', wo_id: 7, wo_task_id: 3, name: 'Hours', value: 5, parameter: 'P1', time: '' } as const;
    await this.sync.sendOrQueue(async () => ({ data: { time: textOf(dayjs()) } }), reading); // the phone's own
    vi.setSystemTime(BEGIN + 13 * HOUR);
    await this.tap(button, stop);
    return this.row.wo_worked_hour;
  }
}

it.each([0, 7, -8])(
  'hours count from tap to tap, whatever becomes of both: the server is %i hours ahead',
  async (ahead) => {
    vi.useFakeTimers({ toFake: ['Date'] });
    const wrong: string[] = [];
    for (const start of fates)
      for (const button of buttons)
        for (const stop of fates) {
          const hours = await new Plant(ahead).work(start, button, stop);
          if (hours !== '13:00') wrong.push(`Start ${start}, ${button} ${stop}: ${hours}`);
        }
    vi.useRealTimers();
    expect(wrong).toEqual([]);
  },
  30_000,
);
