/*
 * Sends improvements and incidents to the server as work orders. The kind given to add and update
 * decides the address, and both pass the record through the same time formatting first.
 * Submitting, approving, archiving and cooperations have addresses of their own and send just the
 * data of that step. The fields path, recordLists and list set up the inherited Resource.
 */
import { Injectable, inject } from '@angular/core';
import { Id } from '../../core/id';
import { TimeService } from '../../core/time.service';
import { CallOptions, Query, customUrl, url } from '../../services/api';
import { workOrderLists } from '../../services/records/work-order';
import { ListReply, Resource } from '../../services/resource';
import type { WorkOrderTile } from '../orders/work-order-lists';
import { Approval, Cooperation, Improvement, ImprovementKind, ImprovementSections, improvements } from './improvement';

/** Improvements and incidents. Their steps are those of every work order: see `WorkOrderService`. */
@Injectable({ providedIn: 'root' })
export class ImprovementService extends Resource<Improvement, WorkOrderTile, ImprovementSections> {
  private time = inject(TimeService);
  protected path = url`maintenance/work_orders`;
  /**
   * An override replaces the inherited value, so the lists common to work orders are spread in
   * before the one added here.
   */
  protected override recordLists = [...workOrderLists, 'cooperations'];
  protected override list: CallOptions = { omit: 'null' };

  override add(record: Improvement, { isProposed }: ImprovementKind = improvements) {
    // Incidents go to the same address with page=wo_issue added. Without a kind the record counts
    // as a proposal, so a caller with an incident has to pass its kind.
    const path = isProposed ? this.path : url`maintenance/work_orders?page=wo_issue`;
    return this.api.post(path, this.sent(record), { timeout: 15_000 });
  }
  override update(id: Id, record: Improvement, { isProposed }: ImprovementKind = improvements) {
    const path = isProposed ? this.at(id) : url`maintenance/work_orders/${id}?page=wo_issue`;
    return this.api.put(path, this.sent(record), { again: true });
  }
  private sent(record: Improvement): Improvement {
    // wo_start_time is not picked here and goes out as the record holds it.
    const { wo_failure_time, wo_schedule_time, wo_target_time, wo_finish_time } = record;
    return { ...record, ...this.formatted({ wo_failure_time, wo_schedule_time, wo_target_time, wo_finish_time }) };
  }
  private formatted<Times extends Record<string, string | null>>(times: Times): Times {
    // The field names pass through unchanged, which the cast to Times relies on.
    return Object.fromEntries(Object.entries(times).map(([field, time]) => [field, this.time.formatDateTime(time)])) as Times;
  }

  submit(id: Id, submitted_to: Id) {
    return this.api.post(customUrl`wo_improvement_submit/${id}`, { submitted_to });
  }
  approve(id: Id, approval: Approval) {
    const { wo_schedule_time, wo_target_time } = approval;
    const times = this.formatted({ wo_schedule_time, wo_target_time });
    // The formatted times are spread last so that they replace the raw ones in approval.
    return this.api.post(customUrl`wo_improvement_valid/${id}`, { ...approval, ...times });
  }
  archive(wo_id: Id) {
    return this.api.post(url`maintenance/work_orders_delete/?check_conflict&no_error=true`, { wo_id, action: 'archive' });
  }

  browseDefects({ p, q }: Query): Promise<ListReply<{ id: Id; label: string }>> {
    return this.api.get(customUrl`wo_defect?data_type=select&status=6`, { p, q }, this.list);
  }
  addCooperation(id: Id, cooperation: Cooperation) {
    return this.api.post(customUrl`work_orders/${id}/cooperations/`, cooperation);
  }
  deleteCooperation(id: Id, cooperation: Id) {
    return this.api.delete(customUrl`work_orders/${id}/cooperations/${cooperation}`);
  }
}
