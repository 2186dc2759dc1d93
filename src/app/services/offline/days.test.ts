/*
 * Lives through many random working days of a technician with a server held in memory, and checks
 * at the end that what she entered has arrived once. Each day draws its actions, lost requests and
 * sudden ends of the app from one seeded chance, so that a day can be repeated by its number. Her
 * actions go through the real sync service, whose requests the fake server answers from its own
 * map of work orders, while a separate list notes what she entered. At the end the line is made
 * reliable, the rest is sent, and that list is compared with the map.
 */
import dayjs from 'dayjs';
import { url } from '../api';
import { WorkOrder } from '../records/work-order';
import { Phone } from './phone.testing';
import { Change, SyncWorkorderService, WorkOrderDetails } from './sync-workorder.service';

/** How many days are lived through, and which is the first: more of them find what is rarer. */
const { DAYS = 100, FIRST = 1 } = process.env;
const HOUR = 3_600_000;

interface Work {
  item: Record<string, any>;
  wo_feedback: { feedback: string; feedback_saved_by: string; feedback_saved_time: string }[];
  acceptance: { found: boolean };
  attachments: { id: number; name: string }[];
}
/** What tells a work order from the others: a power cut stops several machines. */
const titleOf = ({ wo_name, asset }: any): string => `${wo_name.trim()}: ${asset}`;
/**
 * Follows the faked date. Written this way, times sort as text, which the search in read() relies
 * on.
 */
const now = () => dayjs().format('YYYY-MM-DD HH:mm:ss');

/** A technician, her phone and the server; what gets lost on the way, and when the app ends, is chance. */
class Day {
  private phone = new Phone();
  /**
   * Replaced at each start of the app, while the server's work orders stay as they are.
   */
  private sync!: SyncWorkorderService;
  private works = new Map<number, Work>();
  private files = 0;
  /** New work orders, by their timestamps. */
  private made: number[] = [];
  /** All that she has entered, in its order. */
  private entered: { place: string; text: string; name: string }[] = [];
  /** So many of them have shown on her screen. */
  private shown = 0;
  private count = 0;
  private isRough = true;

  constructor(private chance: () => number) {
    this.phone.reads = (path, query) => this.read(path, query);
    this.phone.server = (path, body) => this.write(path, body);
  }
  /**
   * chance() stays below 1, so the index stays inside the list; an entry named twice is drawn
   * twice as often.
   */
  private oneOf<T>(all: readonly T[]): T {
    return all[Math.floor(this.chance() * all.length)];
  }

  // ---------- the server ----------

  private create({ wo_name, wo_description, wo_status, ...item }: any): number {
    // Nothing is removed from the map, so its size gives the next free number. The first one is
    // 1001, which pick() counts on.
    const wo_id = 1001 + this.works.size;
    const texts = { wo_name: wo_name.trim(), wo_description: wo_description?.trim() };
    const record = { ...item, ...texts, wo_id, wo_status: wo_status || 0, wo_creation_time: now() };
    this.works.set(wo_id, { item: record, wo_feedback: [], acceptance: { found: false }, attachments: [] });
    return wo_id;
  }
  private read(path: string, query: URLSearchParams): unknown {
    if (path !== 'maintenance/work_orders') return this.works.get(Number(path.split('/')[2]));
    const items = [...this.works.values()].map(({ item }) => ({ ...item, asset_code: item['asset'] }) as Record<string, any>);
    // Finds by a part of the name and by the earliest time of creation, so that an order whose
    // answer got lost can be found again.
    const isMeant = (item: any) => item.wo_name.includes(query.get('q')!) && item.wo_creation_time >= query.get('from_creation_time')!;
    return { items: items.filter(isMeant) };
  }
  private write(path: string, body: any): unknown {
    // One draw decides the fate of a request: 0.1 is lost before anything is stored, 0.3 is stored
    // but gets no answer, 0.7 gets both. Once the line is good, it is 1.
    const luck = this.isRough ? this.chance() : 1;
    if (luck < 0.2) return 0;
    const [, kind, id, part] = path.split('/');
    const work = this.works.get(Number(id))!;
    let reply: object = {};
    if (path.startsWith('files')) {
      // Names come back with underscores, so die() and faults() turn them into blanks before they
      // compare.
      const file = { id: ++this.files, name: body.get('file').name.replaceAll(' ', '_') };
      this.works.get(Number(body.get('id')))!.attachments.push(file);
      reply = { attachment_id: file.id, base64: '' };
    } else if (kind === 'sync') {
      // A status sent twice leaves the same value, but feedback is added each time, so a repeated
      // sending shows in faults().
      for (const { w, s } of body.d) this.works.get(w)!.item['wo_status'] = s;
      for (const { w, f, t } of body.g)
        this.works.get(w)!.wo_feedback.push({ feedback: f.trim(), feedback_saved_by: 'T1 Tina', feedback_saved_time: t });
    } else if (!id) reply = { id: this.create(body) };
    else if (part === 'feedback')
      work.wo_feedback.push({ feedback: body.wo_feedback.trim(), feedback_saved_by: 'T1 Tina', feedback_saved_time: now() });
    else if (part === 'signature') work.acceptance.found = true;
    else work.item[body.field] = String(body.value).trim();
    return luck < 0.4 ? 0 : reply;
  }

  // ---------- the technician ----------

  /** What the page of a work order shows. */
  private async open(id: number): Promise<WorkOrderDetails['data']> {
    // The copy keeps what the app lays over the record from changing the server's own. An order
    // the server doesn't have is read from the phone.
    const read = this.works.get(Number(this.sync.queue.idNow(id)));
    return (read ? await this.sync.withWaiting({ data: structuredClone(read) as never }) : await this.sync.newWorkOrder(id))!.data;
  }
  private async pick(): Promise<[number, WorkOrderDetails['data']]> {
    // With two new orders the list has five places, and the known one is drawn once in five.
    const id = this.oneOf([1001, ...this.made, ...this.made]);
    return [id, await this.open(id)];
  }
  private enter(place: string, text: string, { item }: { item: any }) {
    this.entered.push({ place, text: text.trim(), name: titleOf(item) });
  }
  private actions: Record<string, () => Promise<unknown>> = {
    make: async () => {
      // Two orders in a row share a name and differ in the asset: New 1 on M3, New 1 on M4, then
      // New 2 on M3. An app that matched by name alone would mix them up.
      const wo_name = `New ${Math.ceil((this.made.length + 1) / 2)} `;
      const wo_asset_id = 3 + (this.made.length % 2);
      const asset = `M${wo_asset_id}`;
      const record = new WorkOrder({ wo_name, wo_description: 'First', wo_priority_id: 1, wo_asset_id, asset });
      const path = `${wo_name}${asset}.jpg`;
      this.enter('file', path, { item: record });
      this.made.push(Date.now());
      await this.sync.saveNewWo(record, [{ id: null, name: path, ext: 'jpg', path, sourcefrom: 'Camera' as const }]);
    },
    field: async () => {
      const [wo_id, on] = await this.pick();
      const field = this.oneOf(['wo_priority_id', 'wo_description'] as const);
      // The counter makes each value unique, so an older one left standing can't pass for the
      // last.
      const value = field === 'wo_priority_id' ? 100 + ++this.count : `Text ${++this.count} `;
      this.enter(field, String(value), on);
      await this.keep([{ kind: 'field', wo_id, field, value, says: String(value) }]);
    },
    step: async () => {
      const [wo_id, on] = await this.pick();
      if (on.item.wo_status! > 5) return;
      // Goes to and fro: the known order starts at 3, becomes 5, then 4, then 5 again.
      const status = on.item.wo_status === 5 ? 4 : 5;
      this.enter('wo_status', String(status), on);
      await this.keep([{ kind: 'status', wo_id, status }]);
    },
    sign: async () => {
      const [wo_id, on] = await this.pick();
      if (on.item.wo_status !== 5) return;
      this.enter('wo_status', '6', on);
      await this.keep([
        { kind: 'status', wo_id, status: 6 },
        { kind: 'signature', wo_id, data_URI: 'data:', asset_id: 3 },
      ]);
    },
    say: async () => {
      const [wo_id, on] = await this.pick();
      const text = `Said ${++this.count} `; // as keyboards end a word
      this.enter('feedback', text, on);
      const number = Number(this.sync.queue.idNow(wo_id));
      const path = url`maintenance/work_orders/${number}/feedback`;
      // Timestamps in milliseconds lie above 1e12, the server's numbers far below. Without a
      // number from the server there is no address to call, and the feedback can only wait.
      const call = number < 1e12 ? () => this.sync['api'].post(path, { wo_feedback: text }) : undefined;
      await this.keep([{ kind: 'feedback', wo_id: number, text }], call);
    },
    sync: () => this.sync.syncAll(),
    restart: async () => (this.sync = await this.phone.start()),
  };
  private async keep(changes: Change[], call?: () => Promise<unknown>) {
    const { reply } = await this.sync.keep(changes, call);
    // From here on an entry must survive, even if the app ends before the reply comes.
    this.shown = this.entered.length;
    await reply;
  }
  /** The app ends in the middle of it. What has not shown yet may be lost. */
  private async die() {
    // Up to 8 real milliseconds, for only the date is faked; so the end falls at varying points of
    // the action.
    await new Promise((resolve) => setTimeout(resolve, this.chance() * 8));
    this.sync = await this.phone.start();
    const kept = JSON.stringify([[...this.phone.disk.values()], [...this.works.values()]]).replaceAll('_', ' ');
    // An entry not yet shown is dropped only if neither the disk nor the server has its text. A
    // status is too short to search for and stays; faults() is lenient with it instead.
    this.entered = this.entered.filter(({ place, text }, i) => i < this.shown || place === 'wo_status' || kept.includes(text));
  }

  async live(): Promise<string[]> {
    this.create({ wo_name: 'Known', asset: 'M1', wo_status: 3 });
    this.sync = await this.phone.start();
    const names = ['make', 'field', 'field', 'step', 'step', 'say', 'say', 'sign', 'sync', 'sync', 'restart'];
    let isCut = false;
    for (let i = 0; i < 14; i++) {
      vi.setSystemTime(Date.now() + HOUR / 4);
      this.shown = this.entered.length;
      // The first action makes an order, so pick() has a new one to draw from.
      const acting = this.actions[i ? this.oneOf(names) : 'make']();
      if (this.chance() < 0.15) {
        await this.die();
        isCut = true;
      } else await acting;
    }
    this.isRough = false;
    for (let i = 0; i < 2; i++) {
      await vi.waitFor(() => expect(this.sync.loading).toBe(false)); // what it has begun by itself
      await this.sync.syncAll();
    }
    return this.faults(isCut);
  }
  private faults(isCut: boolean): string[] {
    const works = [...this.works.values()];
    const names = works.map(({ item }) => titleOf(item));
    const faults = names.filter((name, i) => names.indexOf(name) !== i).map((name) => `${name} stands there twice`);
    if (this.sync.nbToSync()) faults.push(`${this.sync.nbToSync()} wait still`);
    for (const { place, text, name } of this.entered) {
      const work = works.find(({ item }) => titleOf(item) === name);
      const there =
        place === 'file' ? work?.attachments.map((file) => file.name.replaceAll('_', ' ')) : work?.wo_feedback.map((one) => one.feedback);
      // Without a work order this is undefined, which differs from 1 and so is reported too.
      const times = there?.filter((one) => one === text).length;
      if (place === 'file' || place === 'feedback') {
        if (times !== 1) faults.push(`"${text}" stands ${times} times on ${name}`);
        continue;
      }
      // Only the last value per field has to stand: after priorities 101 and 102, just 102 is
      // checked.
      const last = this.entered.filter((one) => one.place === place && one.name === name).at(-1)!.text;
      const value = String(work?.item[place]);
      if (last === text && value !== text && !(isCut && place === 'wo_status'))
        faults.push(`${place} of ${name} is "${value}", and not "${text}"`);
    }
    return faults;
  }
}

it('many days on a faulty line: nothing is lost, or doubled', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-03-02T07:00:00') });
  const faults: string[] = [];
  // Values from the environment are text, and adding them unconverted would join "1" and "100" to
  // "1100".
  for (let seed = Number(FIRST); seed < Number(FIRST) + Number(DAYS); seed++) {
    let state = seed * 7919;
    const chance = () => (state = (state * 48_271) % 2_147_483_647) / 2_147_483_647;
    // Neighbouring seeds begin alike: the first draw is about 0.18 for day 1 and 0.36 for day 2. A
    // few draws are thrown away to part them.
    for (let i = 0; i < 5; i++) chance();
    // The number allows a single day to be run again, with FIRST set to it and DAYS to 1.
    faults.push(...(await new Day(chance).live()).map((fault) => `day ${seed}: ${fault}`));
  }
  vi.useRealTimers();
  expect(faults).toEqual([]);
}, 60_000);
