import { Injectable, inject } from '@angular/core';
import { DialogService } from '../../core/dialog.service';
import { Id } from '../../core/id';
import { Api, url, withLists } from '../api';
import { Attachment } from '../attachment';
import { FileService } from '../device/files';
import { WorkOrderFreeFieldValues, workOrderLists } from '../records/work-order';
import { Entry, Owned, QueuedWorkOrder, is, workOf } from './entries';
import { detailsOf, isLaidIn } from './new-work-orders';
import { OfflineQueue } from './offline-queue';
import { WorkOrderDetails, isShown, lay } from './overlay';

interface Copy extends WorkOrderDetails, Owned {
  expires: number;
  mayBeBarred?: boolean;
}
const KEPT_MS = 12 * 3_600_000;

/** Work orders that lie on the phone for work without a network. */
@Injectable({ providedIn: 'root' })
export class Copies {
  private api = inject(Api);
  private dialogCtrl = inject(DialogService);
  private files = inject(FileService);
  private queue = inject(OfflineQueue);
  /** Those of everybody, with the names of their records. */
  private all: (Owned & { wo_id: Id; name: string })[] = [];
  private found = this.find().catch(() => {});
  /** Work orders for which a permit or a procedure was made since they were read. */
  private doubts = new Set<string>();

  constructor() {
    this.queue.arrives = (entries, reply) => this.add(entries, reply);
  }

  /** The user's own. */
  get ids(): Id[] {
    return this.all.filter((copy) => this.queue.isOwn(copy)).map(({ wo_id }) => wo_id);
  }
  private copyOf(wo_id: Id) {
    return this.all.find((copy) => this.queue.isOwn(copy) && String(copy.wo_id) === String(wo_id));
  }
  /** Reads a work order and keeps a copy for twelve hours. */
  async download(wo_id: Id): Promise<void> {
    await this.keep(await this.api.get<WorkOrderDetails>(url`maintenance/work_orders/${wo_id}`, {}, { lists: workOrderLists }));
    this.dialogCtrl.presentToast('PATROL.WORK_ORDER_DOWNLOADED');
  }
  private keep(details: WorkOrderDetails): Promise<void> {
    return this.inTurn(async () => {
      const { owner } = this.queue;
      const wo_id = details.data.item.wo_id!;
      const name = this.copyOf(wo_id)?.name ?? `wo_${wo_id}_${owner.user}_${Date.now()}`;
      await this.files.writeRecord(name, this.copy(details));
      this.doubts.delete(String(wo_id));
      if (!this.copyOf(wo_id)) this.all.push({ ...owner, wo_id, name });
    });
  }
  /** One that just got its number can be opened before it was ever read. */
  async keepNumbered(entry: QueuedWorkOrder, wo_id: Id): Promise<void> {
    const left = this.queue.partsOf(entry).filter((part) => part.tried && isLaidIn(part));
    const { item } = detailsOf(entry, left, this.queue.maker).data;
    const unsigned = { base64: '', found: false, time: '', uploader: '' };
    const sections = { acceptance: unsigned, authorization: unsigned, wo_freefields: new WorkOrderFreeFieldValues() };
    await this.keep(withLists({ data: { ...sections, item: { ...item, wo_id } } }, workOrderLists));
  }
  private copy(details: WorkOrderDetails): Copy {
    return { ...details, ...this.queue.owner, expires: Date.now() + KEPT_MS };
  }
  /** A newer reading replaces the copy, where there is one: what bars the start of the work must stand in it too. */
  async renew(details: WorkOrderDetails): Promise<void> {
    const wo_id = details.data.item.wo_id!;
    this.doubts.delete(String(wo_id));
    await this.edit(wo_id, () => this.copy(details));
  }
  /** What has arrived stands in the copy from then on: without a network nothing else knows it. */
  private async add(entries: Entry[], reply: unknown): Promise<void> {
    for (const wo_id of new Set(entries.map((entry) => String(workOf(entry))))) {
      const files = entries.filter(is('sync_attachment')).filter(({ page }) => page === 'wo');
      const added = files.map(({ name, ext }) => ({ ...(reply as Attachment), name, ext }));
      await this.edit(wo_id, (copy) => {
        if (added.length) copy.data['attachments'] = [...copy.data['attachments'], ...added];
        return lay(copy, entries, this.queue.maker);
      });
    }
  }
  private edit(wo_id: Id, edit: (copy: Copy) => Copy): Promise<void> {
    return this.inTurn(async () => {
      const copy = this.copyOf(wo_id);
      const details = copy && (await this.files.readRecord<Copy>(copy.name));
      if (details) await this.files.writeRecord(copy.name, edit(details));
    });
  }
  /** One change after the other, and nobody reads a copy meanwhile. */
  private inTurn(change: () => Promise<void>): Promise<void> {
    const changed = this.found.then(change);
    this.found = changed.catch(() => {});
    return changed;
  }
  /** Comes before whatever may bar the start of the work. On a full phone, which can't remember that, the copy has to go. */
  async doubt(wo_id: Id): Promise<void> {
    this.doubts.add(String(wo_id));
    await this.edit(wo_id, (copy) => ({ ...copy, mayBeBarred: true })).catch(() => {
      const copy = this.copyOf(wo_id)!;
      this.all = this.all.filter((one) => one !== copy);
      return this.files.removeRecord(copy.name);
    });
  }
  /** Until the server is read again, nobody knows whether its work may start. */
  mayBeBarred(wo_id: Id): boolean {
    return this.doubts.has(String(wo_id));
  }
  /** The copy with what was done since, or nothing. */
  async read(wo_id: Id): Promise<WorkOrderDetails | undefined> {
    const look = async () => (this.copyOf(wo_id) ? undefined : this.find()); // another tab may have made one
    await this.inTurn(look).catch(() => {});
    const name = this.copyOf(wo_id)?.name;
    const copy = name && (await this.files.readRecord<Copy>(name));
    if (!copy) return undefined;
    if (copy.mayBeBarred) this.doubts.add(String(wo_id));
    return lay(copy, this.queue.held.filter(isShown), this.queue.maker);
  }
  private async find() {
    await this.queue.ready;
    const all: typeof this.all = [];
    for (const name of (await this.files.recordNames()).filter((name) => name.startsWith('wo_'))) {
      const copy = await this.files.readRecord<Copy>(name);
      if (!copy || copy.expires < Date.now()) {
        await this.files.removeRecord(name);
        continue;
      }
      all.push({ user: copy.user, server: copy.server, wo_id: copy.data.item.wo_id!, name });
    }
    this.all = all;
  }
}
