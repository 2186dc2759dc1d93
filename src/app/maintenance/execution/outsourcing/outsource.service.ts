import { Injectable, inject } from '@angular/core';
import { Id } from '../../../core/id';
import { Api, customUrl, url } from '../../../services/api';
import type { Approval } from '../../../shared/workflow/workflow';

/** Work that is given to another firm has to be approved. */
@Injectable({ providedIn: 'root' })
export class OutsourceService {
  private api = inject(Api);

  /** The server makes the levels of the approval. */
  applyForWorkflow(wo_id: Id) {
    return this.api.post(customUrl`work_orders/${wo_id}/add_validators`);
  }
  submitItem(wo_id: Id) {
    return this.api.post(customUrl`work_orders/${wo_id}/workflow_submit`);
  }
  approval(wo_id: Id): Approval {
    return {
      validators: url`life_cycle/unpacks/${wo_id}`, // so named, though it is the work order's
      signature_id: 14,
      sign: (step) => this.api.post(customUrl`work_orders/${wo_id}/workflows/`, step),
    };
  }
}
