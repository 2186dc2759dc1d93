import { Injectable } from '@angular/core';
import { Id } from '../../core/id';

/** A row of a list of work orders, as the server sends it or as a downloaded copy gives it. */
export interface WorkOrderTile {
  wo_id: Id;
  wo_name: string;
  status: number;
  time: string;
  asset_code: string;
  asset_name: string;
  location: string;
  took_over_two_hours: boolean;
  priority_name?: string;
  priority_color?: string;
  has_pic?: number;
  path?: string;
}

/** Statuses of work that is still to be done. */
const UNFINISHED = [0, 1, 2, 3, 4, 5];

/** Work orders by the time for which they are planned. */
export const plannedFor = [
  { value: 'backlog', label: 'BACKLOG', count: 'backlog' },
  { value: 'delayed', label: 'DELAYED', count: 'delayed' },
  { value: 'today', label: 'TODAY', count: 'today' },
  { value: 'later', label: 'LATER', count: 'later' },
  { value: 'all', label: 'ALL', count: 'all' },
];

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
/** The archive of finished work orders has a filter of its own. */
@Injectable({ providedIn: 'root' })
export class HistoryChoices extends WorkOrderChoices {}

/** What one list leaves out: the filter as it was when the list took it over, or all that is finished. */
export class ListFilter {
  query = new WorkOrderChoices().query;
  isActive = false;
  unfinishedOnly = false;

  constructor(private choices: WorkOrderChoices) {}

  take() {
    this.query = this.choices.query;
    this.isActive = this.choices.active;
    this.unfinishedOnly = false;
  }
  /** Takes the place of the chosen statuses until the filter is used again. */
  toggleUnfinished() {
    this.unfinishedOnly = !this.unfinishedOnly;
    this.query.filter_status = this.unfinishedOnly ? UNFINISHED : [];
  }
}
