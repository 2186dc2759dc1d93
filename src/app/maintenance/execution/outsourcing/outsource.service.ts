import { Injectable, inject } from '@angular/core';
import { Id } from '../../../core/id';
import { Api, url } from '../../../services/api';
import type { WorkOrderFreeFieldValues } from '../../../services/records/work-order';
import { WorkOrderService } from '../../../services/records/work-order.service';
import type { Approval } from '../../../shared/workflow/workflow';

/** What is asked for: the other free fields may change while it is decided. */
const paperOf = (values: WorkOrderFreeFieldValues) =>
  JSON.stringify([15, 16, 17, 18, 19, 20].map((field) => String(values[`wo_ff_${field}`] ?? '')));

/** Work that is given to another firm has to be approved. */
@Injectable({ providedIn: 'root' })
export class OutsourceService {
  private api = inject(Api);
  private woService = inject(WorkOrderService);

  /** The server makes the levels of the approval. */
  applyForWorkflow(wo_id: Id) {
    return this.api.post(url`customized_24069/24069_work_orders/${wo_id}/add_validators`);
  }
  submitItem(wo_id: Id) {
    return this.api.post(url`customized_24069/24069_work_orders/${wo_id}/workflow_submit`);
  }
  /** `values`: the request as the user sees it. */
  approval(wo_id: Id, values: WorkOrderFreeFieldValues): Approval {
    return {
      paper: paperOf(values),
      validators: url`life_cycle/unpacks/${wo_id}`, // so named, though it is the work order's
      signature_id: 14,
      sign: (step) => this.api.post(url`customized_24069/24069_work_orders/${wo_id}/workflows/`, step),
      read: async () => {
        const { item, wo_freefields, workflow } = (await this.woService.read(wo_id)).data;
        const status = wo_freefields.outsource_status ?? 0;
        return { id: wo_id, code: wo_id, status, added_by_id: item.wo_creator_id, workflow, paper: paperOf(wo_freefields) };
      },
    };
  }
}
