import { Directive, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { DialogService, RunOptions } from '../core/dialog.service';
import { UserService } from '../core/user.service';
import { Api } from '../services/api';
import { LoadingStatus, statusOf } from './paged-list';

/** A page that shows or edits the one record its address names. */
@Directive()
export abstract class RecordPage<T extends object> {
  protected api = inject(Api);
  protected dialogCtrl = inject(DialogService);
  protected userService = inject(UserService);

  /** The user right that guards the record; only level 2 may change it. */
  protected right?: number;
  get canWrite(): boolean {
    return this.right === undefined || this.userService.getUserRight(this.right) === 2;
  }

  /** The page's own copy of the record; nothing before it is read. */
  item?: T;
  loading_status: LoadingStatus = 0;
  private saved = '';
  private readAt = -1;

  /** Reads the record and its sections, or makes a new one when the address names none. */
  protected abstract load(): Promise<T>;

  ionViewWillEnter() {
    return this.readAt === this.api.writes ? undefined : this.reload();
  }

  /** Reads again: sections always, the record itself unless it holds unsaved changes. "CANCEL" drops those. */
  async reload(discard = false) {
    const readAt = this.api.writes;
    if (!this.item) this.loading_status = 1;
    try {
      const item = await this.load();
      if (discard || !this.isFormDirty()) this.take(item);
      this.readAt = readAt;
      this.loading_status = 0;
    } catch (e) {
      this.loading_status = this.item ? 0 : statusOf(e);
      if (this.loading_status) return;
      if (!this.item) await this.dialogCtrl.close();
      throw e;
    }
  }

  isFormDirty(): boolean {
    return !!this.item && snapshot(this.item) !== this.saved;
  }

  /** Sends the record; what is on the page counts as saved only when the call succeeded. */
  protected save(call: (item: T) => Promise<unknown>, toast = 'DIALOG.SUCCESSFULLY_SAVED'): Promise<boolean> {
    return this.dialogCtrl.run(
      async () => {
        await call(this.item!);
        this.take(this.item!);
      },
      { toast },
    );
  }

  /** Runs what a button does to the stored record, then reads it again. */
  protected async act(call: () => Promise<unknown>, options?: RunOptions): Promise<boolean> {
    const done = await this.dialogCtrl.run(call, options);
    if (done) await this.reload();
    return done;
  }

  /** From here on this is what was read or saved. */
  protected take(item: T) {
    this.item = item;
    this.saved = snapshot(item);
  }
}

const snapshot = (item: object) => JSON.stringify(item, (key, value) => (key === 'base64' ? undefined : value));

/** Leave guard of every page: asks when changes are unsaved, except on the way to a page below this one. */
export function pendingChanges(page: Partial<RecordPage<object>> | null, _: unknown, from: { url: string }, to: { url: string }) {
  if (!page?.isFormDirty?.() || to.url.startsWith(from.url.split('?')[0] + '/')) return true;
  return inject(DialogService).stdConfirm('CONFIRM', 'DIALOG.WANT_TO_LEAVE_PAGE', 'OK', 'CANCEL');
}

/** Puts the leave guard on an area's pages. */
export const guarded = (routes: Routes): Routes => routes.map((route) => ({ canDeactivate: [pendingChanges], ...route }));
