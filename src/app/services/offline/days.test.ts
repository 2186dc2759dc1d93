import dayjs from 'dayjs';
import { url } from '../api';
import { WorkOrder } from '../records/work-order';
import { Phone } from './phone.testing';
import { Change, SyncWorkorderService, WorkOrderDetails } from './sync-workorder.service';

/** How many days are lived through, and which is the first: more of them find what is rarer. */
const { DAYS = 100, FIRST = 1 } = process.env;
const HOUR = 3_600_000;

/** What stands on the server where somebody changes something. */
type Place = 'wo_priority_id' | 'wo_description' | 'status';
interface Work {
  item: Record<string, any>;
  wo_feedback: { feedback: string; feedback_saved_by: string }[];
  acceptance: { found: boolean; times: number };
  attachments: { id: number; name: string }[];
}
/** What tells a work order from the others: a power cut stops several machines. */
const titleOf = ({ wo_name, asset }: any): string => `${wo_name.trim()}: ${asset}`;
const stateIn = ({ item }: { item: any }, place: Place): string =>
  place === 'status' ? `${item.wo_status || 0} ${item.wo_last_start_time || item.wo_start_time || ''}` : String(item[place] ?? '').trim();

/** A technician, her phone, the server and a colleague; what gets lost on the way, and when the app ends, is chance. */
class Day {
  private phone = new Phone();
  private sync!: SyncWorkorderService;
  private works = new Map<number, Work>();
  private files = 0;
  /** New work orders, by their timestamps. */
  private made: number[] = [];
  /** What she has seen by the time of each of her changes: only that may be replaced, or what she has made herself. */
  private seen: Record<string, Set<string>> = {};
  private allowed = new Map<unknown, Set<string>>();
  private own = new Set<string>();
  /** All that she has entered, in its order. */
  private entered: { place: 'feedback' | 'file' | Place; text: string; name: string }[] = [];
  readonly faults: string[] = [];
  private count = 0;
  private isRough = true;
  /** At times her phone has room for a few records only, and can't always remember what has left it. */
  private isFull = false;

  constructor(
    private chance: () => number,
    private hasColleague: boolean,
  ) {
    this.phone.reads = (path, query) => this.read(path, query);
    this.phone.server = (path, body) => this.write(path, body);
    this.phone.choose = (entry, choices) =>
      Object.keys(choices).find((id) => titleOf(this.works.get(Number(id))?.item ?? { wo_name: '' }) === entry) ?? 'no';
  }
  private oneOf<T>(all: readonly T[]): T {
    return all[Math.floor(this.chance() * all.length)];
  }

  // ---------- the server ----------

  private create(item: any, by = 'T1 Tina'): number {
    const wo_id = 1001 + this.works.size;
    const record = {
      ...item,
      wo_name: item.wo_name.trim(),
      wo_description: item.wo_description?.trim(),
      wo_id,
      by,
      wo_status: item.wo_status || 0,
      wo_creation_time: dayjs().format('YYYY-MM-DD HH:mm:ss'),
    };
    this.works.set(wo_id, { item: record, wo_feedback: [], acceptance: { found: false, times: 0 }, attachments: [] });
    return wo_id;
  }
  private read(path: string, query: URLSearchParams): unknown {
    if (path !== 'maintenance/work_orders') return this.works.get(Number(path.split('/')[2]));
    const items = [...this.works.values()].map(({ item }) => item);
    const own = items.filter(({ by, wo_name }) => by === 'T1 Tina' && wo_name.includes(query.get('q')!));
    return { items: own.map((item) => ({ ...item, asset_code: item['asset'] })) };
  }
  private write(path: string, body: any): unknown {
    const luck = this.isRough ? this.chance() : 1;
    if (luck < 0.2) return 0;
    const [, kind, id, part] = path.split('/');
    const work = this.works.get(Number(id))!;
    let reply: object = {};
    if (path.startsWith('files')) {
      const file = { id: ++this.files, name: body.get('file').name.replaceAll(' ', '_') };
      this.works.get(Number(body.get('id')))!.attachments.push(file);
      reply = { attachment_id: file.id, base64: '' };
    } else if (kind === 'sync') {
      for (const { w, s, t } of body.d) this.step(this.works.get(w)!, s, t);
      for (const { w, f } of body.g) this.works.get(w)!.wo_feedback.push({ feedback: f.trim(), feedback_saved_by: 'T1 Tina' });
    } else if (!id) reply = { id: this.create(body) };
    else if (part === 'status') this.step(work, body.wo_status, dayjs().format('YYYY-MM-DD HH:mm:ss'));
    else if (part === 'signature') {
      if (work.item['wo_status'] < 6) this.faults.push(`the signature finishes ${id}`);
      work.acceptance = { found: true, times: work.acceptance.times + 1 };
    } else {
      this.mustBeSeen(work, body.field, body.value);
      work.item[body.field] = String(body.value).trim();
    }
    return luck < 0.4 ? 0 : { ...reply, time: dayjs().format('YYYY-MM-DD HH:mm:ss') };
  }
  private step(work: Work, wo_status: number, time: string) {
    this.mustBeSeen(work, 'status', time);
    this.set(work, wo_status, time);
    this.own.add(`${titleOf(work.item)} status ${stateIn(work, 'status')}`);
  }
  private set({ item }: Work, wo_status: number, time: string) {
    Object.assign(item, { wo_status }, wo_status === 5 && { wo_last_start_time: time });
  }
  /** Nothing is written over what she hadn't seen. */
  private mustBeSeen(work: Work, place: Place, change: unknown) {
    const state = `${titleOf(work.item)} ${place} ${stateIn(work, place)}`;
    if (!this.own.has(state) && this.allowed.get(change)?.has(state) === false) this.faults.push(`${change} is written over "${state}"`);
  }

  // ---------- the technician ----------

  /** What the page of a work order shows. */
  private async open(id: number): Promise<WorkOrderDetails['data']> {
    const number = this.sync.queue.numberOf(id) ?? id;
    const read = this.works.get(Number(number));
    const details = read ? await this.sync.withWaiting({ data: structuredClone(read) as never }) : await this.sync.newWorkOrder(id);
    this.see(titleOf(details!.data.item), details!.data);
    return details!.data;
  }
  private see(name: string, data: { item: any }) {
    for (const place of ['wo_priority_id', 'wo_description', 'status'] as const)
      (this.seen[name] ??= new Set()).add(`${name} ${place} ${stateIn(data, place)}`);
  }
  private async change(id: number, on: WorkOrderDetails['data'], ...changes: Change[]) {
    const name = titleOf(on.item);
    const key = dayjs().format('YYYY-MM-DD HH:mm:ss');
    for (const change of changes) {
      const value = change.kind === 'field' ? change.value : key;
      this.allowed.set(value, new Set(this.seen[name]));
      if (change.kind !== 'field') continue;
      this.entered.push({ place: change.field as Place, text: String(change.value).trim(), name });
      this.own.add(`${name} ${change.field} ${String(change.value).trim()}`);
    }
    const asSeen = changes.map((one) => ({ ...one, on }));
    const [first] = changes;
    const number = Number(this.sync.queue.numberOf(id) ?? id);
    if (first.kind === 'status' && changes.length === 1 && number < 1e12 && this.chance() < 0.5) {
      const call = () => this.sync['api'].put(url`maintenance/work_orders/${number}/status`, { wo_status: first.status });
      return void (await this.sync.sendOrQueue(call, { ...asSeen[0], wo_id: number } as Change));
    }
    await (
      await this.sync.keep(asSeen)
    ).reply;
  }
  private actions: Record<string, () => Promise<unknown>> = {
    make: async () => {
      const wo_name = `New ${Math.ceil((this.made.length + 1) / 2)} `;
      const wo_asset_id = 3 + (this.made.length % 2);
      const asset = `M${wo_asset_id}`;
      const wo_failure_time = this.chance() < 0.8 ? dayjs().format('YYYY-MM-DDTHH:mm') : '';
      const record = new WorkOrder({ wo_name, wo_failure_time, wo_description: 'First', wo_priority_id: 1, wo_asset_id, asset });
      const path = `${wo_name}${asset}.jpg`;
      const photo = { id: null, name: path, ext: 'jpg', path, sourcefrom: 'Camera' as const };
      this.entered.push({ place: 'file', text: photo.name, name: titleOf(record) });
      const timestamp = Date.now();
      await this.sync.saveNewWo(record, [photo]);
      this.made.push(timestamp);
      this.sync.queue.kept.next();
    },
    field: async () => {
      const [id, on] = await this.pick();
      const field = this.oneOf(['wo_priority_id', 'wo_description'] as const);
      const value = field === 'wo_priority_id' ? 100 + ++this.count : `Text ${++this.count} `;
      await this.change(id, on, { kind: 'field', wo_id: id, field, value, says: String(value) });
    },
    step: async () => {
      const [id, on] = await this.pick();
      const now = Number(on.item.wo_status);
      if (now < 6) await this.change(id, on, { kind: 'status', wo_id: id, status: now === 5 ? 4 : 5 });
    },
    sign: async () => {
      const [id, on] = await this.pick();
      if (Number(on.item.wo_status) !== 5 || this.sync.queue.numberOf(id) || id < 1e12) return; // later the page asks the server
      await this.change(id, on, { kind: 'status', wo_id: id, status: 6 }, { kind: 'signature', wo_id: id, data_URI: 'data:', asset_id: 3 });
    },
    say: async () => {
      const [id, on] = await this.pick();
      const feedback = `Said ${++this.count} `; // as keyboards end a word
      this.entered.push({ place: 'feedback', text: feedback.trim(), name: titleOf(on.item) });
      await this.change(id, on, { kind: 'feedback', wo_id: id, text: feedback });
    },
    sync: () => this.sync.syncAll(),
    restart: async () => (this.sync = await this.phone.start()),
  };
  private async pick(): Promise<[number, WorkOrderDetails['data']]> {
    const id = this.oneOf([1001, ...this.made, ...this.made]);
    return [id, await this.open(id)];
  }
  private colleague() {
    const work = this.oneOf([...this.works.values()]);
    const change = this.oneOf(['wo_priority_id', 'wo_description', 'status'] as const);
    if (change === 'status') this.set(work, this.oneOf([1, 4, 5]), dayjs().format('YYYY-MM-DD HH:mm:ss'));
    else work.item[change] = `Martin ${++this.count}`;
  }

  /** What the full phone refuses was never entered. */
  private async act(name: string) {
    const { length } = this.entered;
    try {
      await this.actions[name]();
    } catch (e) {
      if ((e as Error).message !== 'DIALOG.NOT_STORED') throw e;
      this.entered.length = length;
    }
  }
  /** The app ends in the middle of it: what had not reached the storage yet was never entered. */
  private async die() {
    await new Promise((resolve) => setTimeout(resolve, this.chance() * 8));
    this.sync = await this.phone.start();
    const kept = JSON.stringify([[...this.phone.disk.values()], [...this.works.values()]]).replaceAll('_', ' ');
    this.entered = this.entered.filter(({ text }) => kept.includes(text));
  }

  async live(): Promise<string[]> {
    this.create({ wo_name: 'Known', asset: 'M1', wo_status: 3 }, 'M1 Martin');
    this.sync = await this.phone.start();
    this.isRough = false;
    await this.actions['field'](); // from then on the phone knows the server's clock
    this.isRough = true;
    this.isFull = this.chance() < 0.3;
    const names = ['make', 'field', 'field', 'step', 'step', 'say', 'say', 'sign', 'sync', 'sync', 'restart'];
    for (let i = 0; i < 14; i++) {
      vi.setSystemTime(Date.now() + HOUR / 4);
      const name = i ? this.oneOf(names) : 'make';
      this.phone.room = this.isFull && this.chance() < 0.3 ? Math.floor(this.chance() * 4) : Infinity;
      const acting = this.act(name);
      if (this.chance() < 0.15) await this.die();
      else await acting;
      if (this.hasColleague && this.chance() < 0.3) this.colleague();
    }
    this.isRough = false;
    this.phone.room = Infinity;
    for (let i = 0; i < 3; i++) {
      vi.setSystemTime(Date.now() + HOUR / 4);
      await this.sync.syncAll();
    }
    this.check();
    return this.faults;
  }
  private check() {
    const works = [...this.works.values()];
    const names = works.map(({ item }) => titleOf(item));
    const told = this.phone.told.flat().join('\n');
    const fault = (is: boolean, text: string) => is && this.faults.push(text);
    fault(this.sync.nbToSync() > 0, `${this.sync.nbToSync()} wait still`);
    for (const name of new Set(names)) fault(names.filter((one) => one === name).length > 1, `${name} stands there twice`);
    for (const { place, text, name } of this.entered) {
      const work = works.find(({ item }) => titleOf(item) === name);
      if (place === 'file' || place === 'feedback') {
        const there =
          place === 'file' ? work?.attachments.map((file) => file.name.replaceAll('_', ' ')) : work?.wo_feedback.map((one) => one.feedback);
        const times = there?.filter((one) => one === text).length;
        fault(this.isFull ? !times : times !== 1, `"${text}" stands ${times} times on ${name}`);
        continue;
      }
      const isLast = this.entered.filter((one) => one.place === place && one.name === name).at(-1)!.text === text;
      const now = String(work?.item[place]);
      fault(
        isLast && now !== text && !now.startsWith('Martin') && !told.includes(text),
        `${place} of ${name} is "${now}", and not "${text}"`,
      );
    }
    for (const { item, acceptance } of works) fault(acceptance.times > 1, `${titleOf(item)} is signed ${acceptance.times} times`);
    if (!this.hasColleague && !this.isFull) fault(this.phone.told.length + this.phone.questions > 0, `told or asked for nothing: ${told}`);
  }
}

it.each(['alone', 'with a colleague'])(
  `many days on a faulty line, %s: nothing is lost, doubled, or written over what she hadn't seen`,
  async (company) => {
    vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-03-02T07:00:00') });
    const faults: string[] = [];
    for (let seed = Number(FIRST); seed < Number(FIRST) + Number(DAYS) / 2; seed++) {
      let state = seed * 7919;
      const chance = () => (state = (state * 48_271) % 2_147_483_647) / 2_147_483_647;
      for (let i = 0; i < 5; i++) chance();
      faults.push(...(await new Day(chance, company !== 'alone').live()).map((fault) => `day ${seed}: ${fault}`));
    }
    vi.useRealTimers();
    expect(faults).toEqual([]);
  },
  60_000,
);
