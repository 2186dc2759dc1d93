import { inject } from '@angular/core';
import { Routes } from '@angular/router';
import { DialogService } from '../../core/dialog.service';
import type { RecordPage } from './record-page';

/** Leave guard of every page: asks when changes are unsaved, except on the way to a page below this one. */
export async function pendingChanges(page: Partial<RecordPage<object>> | null, _: unknown, from: { url: string }, to: { url: string }) {
  const dialogCtrl = inject(DialogService);
  const comesBack = to.url.startsWith(from.url.split('?')[0] + '/');
  const loses = () => dialogCtrl.isModalDirty || (!comesBack && !!page?.isFormDirty?.());
  if (loses()) await dialogCtrl.settled(); // what is on its way to the server is no loss
  return !loses() || dialogCtrl.askToLeave();
}

/** Puts the leave guard on an area's pages. */
export const guarded = (routes: Routes): Routes => routes.map((route) => ({ canDeactivate: [pendingChanges], ...route }));
