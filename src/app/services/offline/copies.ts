import { Injectable, inject } from '@angular/core';
import { DialogService } from '../../core/dialog.service';
import { Id } from '../../core/id';
import { Api, url } from '../api';
import { FileService } from '../device/files';
import { workOrderLists } from '../records/work-order';
import { Entry, Owned } from './changes';
import { OfflineQueue } from './offline-queue';
import { WorkOrderDetails, lay } from './overlay';

interface Copy extends WorkOrderDetails, Owned {
  expires: number;
}
const KEPT_MS = 12 * 3_600_000;
const nameOf = (wo_id: Id) => `wo_${wo_id}`;

/** Work orders that lie on the phone for work without a network. */
@Injectable({ providedIn: 'root' })
export class Copies {
  private api = inject(Api);
  private dialogCtrl = inject(DialogService);
  private files = inject(FileService);
  private queue = inject(OfflineQueue);
  /** Whose copy lies there, by its name. */
  private owners = new Map<string, Owned>();
  private found = this.find().catch(() => {});

  /** Those that have passed their time go at the next start. */
  private async find() {
    for (const name of (await this.files.recordNames()).filter((name) => name.startsWith('wo_'))) {
      const copy = await this.files.readRecord<Copy>(name);
      if (copy && copy.expires > Date.now()) this.owners.set(name, copy);
      else await this.files.removeRecord(name);
    }
  }

  has(wo_id: Id): boolean {
    const owner = this.owners.get(nameOf(wo_id));
    return !!owner && this.queue.isOwn(owner);
  }
  /** The user's own. */
  get ids(): Id[] {
    return [...this.owners.keys()].map((name) => Number(name.slice(3))).filter((id) => this.has(id));
  }
  /** Reads a work order and keeps a copy for twelve hours. */
  async download(wo_id: Id): Promise<void> {
    await this.keep(await this.api.get<WorkOrderDetails>(url`maintenance/work_orders/${wo_id}`, {}, { lists: workOrderLists }));
    this.dialogCtrl.presentToast('PATROL.WORK_ORDER_DOWNLOADED');
  }
  private async keep(details: WorkOrderDetails) {
    const { owner } = this.queue;
    const name = nameOf(details.data.item.wo_id!);
    await this.files.writeRecord(name, { ...details, ...owner, expires: Date.now() + KEPT_MS });
    this.owners.set(name, owner);
  }
  /** A newer reading replaces the copy, where there is one. */
  async renew(details: WorkOrderDetails): Promise<void> {
    if (this.has(details.data.item.wo_id!)) await this.keep(details);
  }
  /** What has arrived stands in the copy from then on: without a network nothing else knows it. */
  async add(entries: Entry[]): Promise<void> {
    for (const wo_id of new Set(entries.map((entry) => entry.wo_id))) {
      const copy = wo_id !== undefined && this.has(wo_id) && (await this.files.readRecord<Copy>(nameOf(wo_id)));
      if (copy) await this.files.writeRecord(nameOf(wo_id), lay(copy, entries, this.queue.maker));
    }
  }
  /** The copy with what was done since, or nothing. */
  async read(wo_id: Id): Promise<WorkOrderDetails | undefined> {
    await this.found;
    const copy = this.has(wo_id) && (await this.files.readRecord<Copy>(nameOf(wo_id)));
    return copy ? lay(copy, this.queue.entries, this.queue.maker) : undefined;
  }
}
