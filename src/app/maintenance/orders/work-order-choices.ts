import { Injectable } from '@angular/core';
import { Id } from '../../core/id';

/** Statuses of work that is still to be done. */
export const UNFINISHED = [0, 1, 2, 3, 4, 5];

interface Choice {
  id: Id;
}
/** How a list of work orders is sorted, and the kind that it shows: each visit starts with these. */
export class WorkOrderSorting {
  order: 'wo_id' | 'wo_schedule_time' | 'priority' = 'wo_id';
  dir: 'ASC' | 'DESC' = 'DESC';
  type_type: '' | 'PREV' | 'CORR' | 'IMP' = '';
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
    return Object.values(this.query).some((value) => value.length > 0);
  }
  /** As the server is asked. */
  get query() {
    const ids = (choices: Choice[]) => choices.map(({ id }) => id);
    return {
      types: ids(this.types),
      priorities: ids(this.priorities),
      specialities: ids(this.specialities),
      filter_status: this.filter_status.map(({ code }) => code),
      from_creation_time: this.from_creation_time,
      to_creation_time: this.to_creation_time,
    };
  }
}
/** The same for the archive of finished work orders. */
@Injectable({ providedIn: 'root' })
export class HistoryChoices extends WorkOrderChoices {}
