import { Injectable, inject } from '@angular/core';
import { Subject } from 'rxjs';
import { DialogService } from '../../core/dialog.service';
import { HttpErrorInfo, isRefused } from '../../core/failure';
import { Api } from '../api';
import { Arrivals } from './arrivals';
import { Entry, Kind, is, isAmong } from './changes';
import { Copies } from './copies';
import { EntryTexts } from './entry-texts';
import { OfflineQueue, isChange } from './offline-queue';
import { Requests } from './requests';
import { Turns } from './turns';
import { Uploads } from './uploads';

/** In this order a run sends changes, and so many of a kind at once; one line travels in one request. */
const stages: Partial<Record<Kind, number>>[] = [
  { new: 1 },
  { field: 1 },
  { freefield: 1 },
  { status: Infinity, task: 80, feedback: Infinity },
  { employee: 1 }, // the clocks that a step has moved end as the phone shows them
  { reading: 80 },
  { signature: 1 },
];

/** How a run has ended. */
export class Outcome {
  /** What kept it from going on. */
  failure?: HttpErrorInfo;
  /** What the server refuses, as its user reads it, by the keys of the entries. */
  refusals = new Map<string, string>();
}

/**
 * Sends what is in the queue: new changes by the call of their page (`send`), and what had to stay by a `flush`. There is one request at
 * a time, in all tabs of the browser, in the order in which they were asked for.
 */
@Injectable({ providedIn: 'root' })
export class Outbox {
  private api = inject(Api);
  private arrivals = inject(Arrivals);
  private copies = inject(Copies);
  private dialogCtrl = inject(DialogService);
  private queue = inject(OfflineQueue);
  private requests = inject(Requests);
  private texts = inject(EntryTexts);
  private turns = new Turns('offline_outbox');
  private uploads = inject(Uploads);
  /** Something was sent, or refused: what pages show may be old. */
  readonly ended = new Subject<void>();

  /**
   * Sends new changes by the call of their page. There are three ways in which that ends:
   * - The server has them. They leave the queue, and the reply is answered.
   * - Nothing answers, or something older of their work order can't leave. They stay in the queue, and nothing is answered.
   * - The server refuses them. With `goes` they leave the queue, and the caller gets the failure. With `stays` they remain there, and the
   *   user hears why.
   */
  async send<T>(entries: Entry[], call: () => Promise<T>, refused: 'goes' | 'stays'): Promise<T | undefined> {
    const { dialogCtrl, queue } = this;
    let reply: T | undefined;
    try {
      if (this.isTried(entries[0])) reply = await this.turns.take(() => this.sendInTurn(entries, call, refused));
    } catch (e) {
      if (isRefused(e)) throw e;
      if ((e as HttpErrorInfo).status === 401) await dialogCtrl.handle_error(e); // they wait while their user signs in again
    } finally {
      for (const { key } of entries) queue.leaving.delete(key);
    }
    const isWaiting = (entry: Entry) => isAmong(entries)(entry) && !entry.refusal;
    if (queue.entries.some(isWaiting)) dialogCtrl.presentToast('PATROL.NOT_SYNCED');
    return reply;
  }
  /**
   * On a silent line nobody waits for the request that may hang there. While no change waits none does, and a new work order is tried
   * all the same: later nothing sends it unasked.
   */
  private isTried({ kind }: Entry): boolean {
    return !this.api.isSilent || (kind === 'new' && !this.queue.waiting.some(isChange));
  }
  private async sendInTurn<T>(entries: Entry[], call: () => Promise<T>, refused: 'goes' | 'stays'): Promise<T | undefined> {
    const { api, queue } = this;
    await this.flushAhead(entries[0]);
    const isGone = !queue.entries.some(isAmong(entries)); // another tab has sent them, or something newer has taken their place
    if (isGone || !this.isTried(entries[0]) || queue.ahead(entries[0]).length) return undefined;
    const { writes } = api;
    try {
      const reply = await call();
      await this.settle(entries);
      return reply;
    } catch (e) {
      if (isRefused(e) && refused === 'stays') {
        void this.tell(await this.refuse(entries, e));
        return undefined;
      }
      if (isRefused(e)) await queue.remove(entries);
      else if (api.writes > writes) api.uncountWrite(); // a call that has failed while it read counted no write
      throw e;
    }
  }
  private async flushAhead(entry: Entry) {
    const outcome = new Outcome();
    while (!this.api.isSilent && (await this.sendNextBatch((one) => this.queue.ahead(entry).includes(one), outcome)));
    void this.tell(outcome);
  }

  /** Sends those changes that are meant of all that wait. It ends when they are sent or refused, or when nothing answers. */
  async flush(isMeant: (entry: Entry) => boolean): Promise<Outcome> {
    const outcome = new Outcome();
    while (await this.turns.take(() => this.sendNextBatch(isMeant, outcome)));
    return outcome;
  }
  /** Uploads files that wait. They may take minutes, so nothing else waits for them. */
  async uploadFiles(isMeant: (entry: Entry) => boolean): Promise<Outcome> {
    const outcome = new Outcome();
    for (const file of this.queue.own('file').filter(isMeant)) {
      try {
        if (this.queue.fileAt(file.path)) await this.sendBatch([file], outcome); // its user may have deleted it since
      } catch (e) {
        outcome.failure = e as HttpErrorInfo;
        if (this.api.isSilent) break; // where the server answers, it is only this file that doesn't pass
      }
    }
    return outcome;
  }
  /** Sends the next changes that travel together. False when none are left, or when nothing answers. */
  private async sendNextBatch(isMeant: (entry: Entry) => boolean, outcome: Outcome): Promise<boolean> {
    try {
      await this.queue.refresh(); // another tab may have sent some
      const batch = batchOf(this.queue.waiting.filter((entry) => isMeant(entry) && !outcome.refusals.has(entry.key)));
      if (batch.length) await this.sendBatch(batch, outcome);
      return batch.length > 0;
    } catch (e) {
      outcome.failure = e as HttpErrorInfo;
      return false;
    }
  }
  /** When the server refuses several together, each goes alone. */
  private async sendBatch(batch: Entry[], outcome: Outcome): Promise<void> {
    try {
      await this.sendUnlessArrived(batch);
    } catch (e) {
      if (!isRefused(e)) throw e;
      if (batch.length > 1) for (const entry of batch) await this.sendBatch([entry], outcome);
      else await this.refuse(batch, e, outcome);
    }
  }
  /** Some of them may have arrived before, without an answer. */
  private async sendUnlessArrived(batch: Entry[]): Promise<unknown> {
    const [entry] = batch;
    if (entry.kind === 'file') return this.uploads.uploadEntry(entry);
    if (entry.kind === 'new') return this.create(entry);
    const arrived = await this.arrivals.among(batch);
    const left = batch.filter((one) => !arrived.includes(one));
    if (left.length) await this.requests.send(left);
    return this.settle(batch);
  }
  /** Its steps and fields travel in a new work order. The rest follows under its number; when it had arrived, all of it. */
  private async create(entry: Entry<'new'>) {
    const work = this.queue.allOf(entry.wo_id);
    const found = await this.arrivals.workOrder(entry.record, entry.wo_id);
    const id = found ?? (await this.requests.create(entry, work));
    const isIn = ({ kind }: Entry) => kind === 'status' || kind === 'field' || kind === 'freefield';
    await this.queue.number(entry.wo_id, id, found ? [entry] : [entry, ...work.filter(isIn)]);
  }
  /** The server has them. */
  private async settle(entries: Entry[]) {
    await this.copies.add(entries).catch(() => {}); // on a full phone the copy stays older
    await this.queue.remove(entries);
  }
  /** They stay where they are; their user reads why. */
  private async refuse(entries: Entry[], e: unknown, outcome = new Outcome()): Promise<Outcome> {
    const reason = this.dialogCtrl.reason(e);
    for (const entry of entries) {
      await this.queue.refuse(entry, reason).catch(() => {}); // on a full phone
      outcome.refusals.set(entry.key, this.texts.refusalOf(entry, reason));
    }
    return outcome;
  }
  /** It ends when the user has read what was refused. Pages show what the server has instead. */
  async tell({ refusals }: Outcome): Promise<void> {
    if (!refusals.size) return;
    this.api.markStale(); // also where only a reading was refused
    this.ended.next();
    const alert = await this.dialogCtrl.stdAlert('PATROL.DATA_NOT_SYNCED', [...refusals.values()].join('\n'), 'DIALOG.CLOSE');
    await alert.onDidDismiss();
  }
}

/** The first that are to be sent, with all that travels along. */
function batchOf(entries: Entry[]): Entry[] {
  const batches = stages.map((stage) => (Object.keys(stage) as Kind[]).flatMap((kind) => entries.filter(is(kind)).slice(0, stage[kind])));
  return batches.find(({ length }) => length) ?? [];
}
