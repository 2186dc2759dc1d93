/*
 * Turns the customer's numbered settings into answers about a work order: whether the requester
 * must accept it, why it can't be finished yet, and which analysis steps and loss fields a form
 * shows. Settings are read again at each call, so no result is kept here. The finishing check and
 * the shown fields both go by the positions in `steps`.
 */
import { Injectable, inject } from '@angular/core';
import { BasicService } from '../core/basic.service';
import { WorkOrder } from '../services/work-order';
import { Field } from '../shared/form.component';

/** What the customer's settings ask of a work order, wherever it is carried out. */
@Injectable({ providedIn: 'root' })
export class WorkOrderRules {
  private basic = inject(BasicService);

  /** Whether the requester signs that the work is done. */
  mustBeAccepted({ type_type, type_code }: Pick<WorkOrder, 'type_type' | 'type_code'>): boolean {
    const types = this.basic.getConfigStringArray(1, ['CM', 'PM', 'INSP', 'MI', 'IC']);
    if (type_type === 'CORR' && this.basic.getConfigInt(89, 1) === 1) return true;
    // A list of just "1" means all preventive orders. With "CM" and "PM" instead, the joined text
    // is "CM,PM", so only those two codes count.
    return types.includes(type_code) || (type_type === 'PREV' && types.join() === '1');
  }
  /** Why a work order can't be finished yet; nothing when it can. */
  finishRefusal(item: WorkOrder, feedback: number): string | undefined {
    // A missing status counts as 0, thus as not started.
    if ((item.wo_status ?? 0) < 5) return 'WO_P.DIALOG.WO_NOT_STARTED_WANT_START';
    if (item.type_type !== 'CORR') return undefined;
    // Comes before the feedback check, so when both are missing the analysis is the reason given.
    if (this.analysisRequired(item.type_code) && this.openSteps(item).length) return 'WO_P.DIALOG.FAILURE_ANALYSIS_NOT_FILLED';
    return this.basic.getConfigInt(6) === 1 && !feedback ? 'WO_P.DIALOG.PLEASE_INPUT_FEEDBACK_CM' : undefined;
  }
  private analysisRequired(type_code: string): boolean {
    const value = this.basic.getConfig(21);
    if (value === undefined || value === '1') return true;
    return value.split(',').includes(type_code);
  }
  private openSteps(item: WorkOrder) {
    const { wo_failure_mode_id, wo_failure_mechanism_subdivision_id, wo_failure_cause_subdivision_id, wo_maintenance_activity_id } = item;
    const ids = [wo_failure_mode_id, wo_failure_mechanism_subdivision_id, wo_failure_cause_subdivision_id, wo_maintenance_activity_id];
    // Counts a step only if its setting is above 0 and its id is empty, null or 0. With settings
    // 1, 0, 1, 1 and only the mode filled in, cause and solution stay open.
    return ids.filter((id, step) => this.steps[step] > 0 && !Number(id));
  }

  /** Failure mode, mechanism, cause, solution: 0 hides the step. */
  private get steps(): number[] {
    return this.basic.getConfigIntArray(11, [1, 1, 1, 1]);
  }
  shownSteps<T>(fields: Field<T>[]): Field<T>[] {
    // Goes by position, so the fields must come in the order of the steps: settings 1, 0, 1, 1
    // drop the second.
    return fields.filter((_, step) => this.steps[step] !== 0);
  }

  lossFields<T extends WorkOrder>(): Field<T>[] {
    const [hidden] = this.basic.getConfigIntArray(7, [0, 0]);
    const unit = this.basic.getConfigString(8);
    const times = ({ type_type, wo_creation_time, wo_failure_time, wo_schedule_time, wo_start_time, wo_last_start_time }: WorkOrder) => ({
      wo_type: type_type,
      wo_creation_time,
      wo_failure_time,
      wo_schedule_time,
      wo_start_time,
      wo_last_start_time,
    });
    const downtime: Field<T> = {
      key: 'wo_downtime',
      label: 'WO_P.DOWNTIME',
      kind: 'duration',
      times: (item) => ({ ...times(item), field: 'wo_downtime' }),
    };
    // With a unit the losses are entered as a quantity, without one as a duration.
    const losses: Field<T> = unit
      ? { key: 'wo_prod_losses', label: 'WO_P.PRODUCTION_LOSSES', kind: 'number', unit }
      : {
          key: 'wo_prod_losses',
          label: 'WO_P.PRODUCTION_LOSSES',
          kind: 'duration',
          times: (item) => ({ ...times(item), field: 'wo_prod_losses' }),
        };
    // The first value of setting 7 hides the downtime (1), the losses (2) or both (3); with 0 both
    // fields are returned, downtime first.
    return [...(hidden === 1 || hidden === 3 ? [] : [downtime]), ...(hidden === 2 || hidden === 3 ? [] : [losses])];
  }
}
