import { Injectable, inject } from '@angular/core';
import { DialogService } from '../../core/dialog.service';
import { HttpErrorInfo, isRefused } from '../../core/failure';
import { Api } from '../api';
import { FileTransferService } from '../device/file-transfer';
import { Arrivals } from './arrivals';
import { Copies } from './copies';
import { Entry, QueueName, QueuedWorkOrder, is, valueOf } from './entries';
import { EntryTexts } from './entry-texts';
import { isLaidIn } from './new-work-orders';
import { OfflineQueue } from './offline-queue';
import { Requests } from './requests';
import { Turns } from './turns';

/** In this order a run sends them, and so many of a kind at once; one line travels in one request. Files come last: they take long. */
const stages: Partial<Record<QueueName, number>>[] = [
  { sync_new_wo: 1 },
  { sync_fa: 1 },
  { sync_status: Infinity, sync_task: 80, sync_feedback: Infinity },
  { sync_employee: 1 }, // the clocks that a step has moved end as the phone shows them
  { sync_reading: 80 },
  { sync_acceptance: 1 },
];
export const travelsWithOthers = (name: QueueName): boolean => stages.some((stage) => stage[name]! > 1);

/** How a run has ended: what the server refuses, as its user reads it, and what kept it from going on. */
export interface Outcome {
  refusals: string[];
  failure?: HttpErrorInfo;
}

/** The only way out of the queue: one request at a time, in all tabs of the browser. */
@Injectable({ providedIn: 'root' })
export class Outbox {
  private api = inject(Api);
  private arrivals = inject(Arrivals);
  private copies = inject(Copies);
  private dialogCtrl = inject(DialogService);
  private queue = inject(OfflineQueue);
  private requests = inject(Requests);
  private texts = inject(EntryTexts);
  private transfer = inject(FileTransferService);
  private turns = new Turns('offline_outbox');

  /** Sends entries for the first time, by a call of their page, unless they have to wait behind others. Then it answers nothing. */
  async first<T>(entries: Entry[], call: () => Promise<T>): Promise<T | undefined> {
    try {
      if (this.api.isSilent) return undefined; // nor does anybody wait for the request that is still on its way there
      return await this.turns.take(() => this.sendFirst(entries, call));
    } finally {
      for (const { key } of entries) this.queue.fresh.delete(key);
    }
  }
  private async sendFirst<T>(entries: Entry[], call: () => Promise<T>): Promise<T | undefined> {
    const { api, queue } = this;
    await queue.refresh(); // another tab may have sent them
    if (api.isSilent || queue.ahead(entries[0]).length || !queue.entries.some(isAmong(entries))) return undefined;
    const reply = await call();
    await this.settle(entries);
    return reply;
  }
  /** Sends what is meant of all that waits. It goes on until all of it is sent or refused, or nothing answers. */
  async run(isMeant: (entry: Entry) => boolean, once = false): Promise<Outcome> {
    const refusals = new Map<string, string>();
    const isLeft = (entry: Entry) => isMeant(entry) && !refusals.has(entry.key);
    const next = async () => {
      await this.queue.refresh();
      const batch = batchOf(this.queue.waiting.filter(isLeft));
      await this.deliver(batch, refusals);
      return batch.length > 0;
    };
    let failure: HttpErrorInfo | undefined;
    try {
      while ((await this.turns.take(next)) && !once);
      for (const file of this.queue.own('sync_attachment').filter(isLeft)) await this.deliver([file], refusals);
    } catch (e) {
      failure = e as HttpErrorInfo;
    }
    return { refusals: [...refusals.values()], failure };
  }
  /** When the server refuses several together, each goes alone. */
  private async deliver(batch: Entry[], refusals: Map<string, string>): Promise<void> {
    try {
      if (batch.length) await this.send(batch);
    } catch (e) {
      if (!isRefused(e)) throw e;
      if (batch.length > 1) for (const entry of batch) await this.deliver([entry], refusals);
      else refusals.set(batch[0].key, await this.refuse(batch[0], e));
    }
  }
  private async send(batch: Entry[]): Promise<unknown> {
    const [entry] = batch;
    if (entry.queue === 'sync_attachment') return this.transfer.bring(entry);
    if (entry.queue === 'sync_new_wo') return this.create(entry);
    const arrived = await this.arrivals.among(batch);
    const left = batch.filter((one) => !arrived.includes(one));
    if (left.length) await this.requests.send(left);
    return this.settle(batch);
  }
  /** Its steps and fields travel in it. The rest follows under its number; when it had arrived, all of it. */
  private async create(entry: QueuedWorkOrder) {
    const parts = this.queue.partsOf(entry);
    const found = await this.arrivals.workOrder(entry);
    const id = found ?? (await this.requests.create(entry, parts));
    await this.queue.number(entry, id, found ? [] : parts.filter(isLaidIn));
  }
  /** The server has them. What it refused of the same fields before is older: it must not go again. */
  private async settle(entries: Entry[]) {
    const { queue } = this;
    const isOlder = (one: Entry) => !!one.refusal && entries.some((entry) => valueOf(entry) === valueOf(one));
    await this.copies.add(entries).catch(() => {}); // on a full phone the copy stays older
    await queue.remove([...entries, ...queue.entries.filter(isOlder)]);
  }
  /** It stays where it is; its user reads why. */
  async refuse(entry: Entry, e: unknown): Promise<string> {
    const reason = this.dialogCtrl.reason(e);
    await this.queue.refuse(entry, reason).catch(() => {}); // on a full phone
    return this.texts.refusalOf(entry, reason);
  }
}

export const isAmong =
  (entries: Entry[]) =>
  ({ key }: Entry): boolean =>
    entries.some((entry) => entry.key === key);

/** The first that are to be sent, with all that travels along. */
function batchOf(entries: Entry[]): Entry[] {
  const batches = stages.map((stage) =>
    (Object.keys(stage) as QueueName[]).flatMap((name) => entries.filter(is(name)).slice(0, stage[name])),
  );
  return batches.find(({ length }) => length) ?? [];
}
