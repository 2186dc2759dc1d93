import { Injectable } from '@angular/core';

interface Choice {
  id: number | string;
}
/** What the filter of the work-order lists holds, for as long as the app runs. */
@Injectable({ providedIn: 'root' })
export class WorkOrderChoices {
  types: Choice[] = [];
  priorities: Choice[] = [];
  specialities: Choice[] = [];
  filter_status: { code: number }[] = [];
  from_creation_time = '';
  to_creation_time = '';

  get active(): boolean {
    const { types, priorities, specialities, filter_status, from_creation_time, to_creation_time } = this;
    return [types, priorities, specialities, filter_status].some((list) => list.length) || !!from_creation_time || !!to_creation_time;
  }
}
/** The same for the archive of finished work orders. */
@Injectable({ providedIn: 'root' })
export class HistoryChoices extends WorkOrderChoices {}
