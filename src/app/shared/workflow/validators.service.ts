import { Injectable, inject } from '@angular/core';
import { Id } from '../../core/id';
import { Api, Path, url } from '../../services/api';
import { Pickers } from '../pickers/pickers';
import { WorkflowStep, rolesOf } from './workflow';

/** Who signs a level. */
@Injectable({ providedIn: 'root' })
export class ValidatorsService {
  private api = inject(Api);
  private pickers = inject(Pickers);

  /** Somebody who may sign the level, and isn't asked to yet. */
  choose(step: WorkflowStep) {
    return this.pickers.employee(
      { role_range: rolesOf(step).role_ids },
      step.employees.map(({ id }) => id),
    );
  }

  addValidator(record: Path, level: number, employee_id: Id) {
    return this.api.post(`${record}/validators/` as Path, { level, employee_id });
  }
  removeValidator(record: Path, level: number, employee_id: Id) {
    return this.api.post(`${record}/validators_remove/` as Path, { level, employee_id });
  }
  /** Hands a level to a colleague; the record is named by its id, not by its code. */
  transfer(page_id: number, record_id: Id, level: number, transfer_to: Id) {
    return this.api.post(url`collaboration/workflow_transfer`, { page_id, record_id, transfer_to, level });
  }
}
