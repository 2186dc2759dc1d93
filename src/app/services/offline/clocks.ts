import { Injectable, inject } from '@angular/core';
import { WorkOrderEmployee } from '../records/work-order';
import { ServerClock } from '../server-clock';
import { hhmmToSecond } from '../util.service';
import { RowEntry, State, madeBy, rowIn } from './entries';

/**
 * A clock stops at a time of day. What it has counted depends on the start that stands there when that arrives: it may be corrected, or
 * the phone may know the server's clock only since.
 */
@Injectable({ providedIn: 'root' })
export class Clocks {
  private clock = inject(ServerClock);

  /** What an entry makes of the row as it is by now; nothing when that is gone, or its clock was started anew since. */
  changed(entry: RowEntry, row?: WorkOrderEmployee): RowEntry['item'] | undefined {
    const { item, since, until } = entry;
    const start = row?.wo_worked_time;
    if (!item.wo_worked_hour || !since || !start) return row && item;
    const end = until ?? this.clock.momentOf(since) + hhmmToSecond(item.wo_worked_hour)! * 1000;
    const wo_worked_hour = this.clock.between(start, end) ?? (start === since ? item.wo_worked_hour : undefined);
    return wo_worked_hour === undefined ? undefined : { ...item, wo_worked_hour };
  }
  madeOf(entry: RowEntry, data: Record<string, any>): State | undefined {
    const item = this.changed(entry, rowIn(data, entry));
    return item && madeBy({ ...entry, item });
  }
}
