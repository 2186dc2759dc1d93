import { Injectable, inject } from '@angular/core';
import { WorkOrder } from '../../services/records/work-order';
import { Field } from '../../shared/form/form.component';
import { WorkOrderSettings } from '../work-order-settings';
import { sinceFailure } from './work-order-times';

/** What the customer's settings ask of a work order, wherever it is carried out. */
@Injectable({ providedIn: 'root' })
export class WorkOrderRules {
  private settings = inject(WorkOrderSettings);

  /** Whether the requester signs that the work is done. */
  mustBeAccepted({ type_type, type_code }: Pick<WorkOrder, 'type_type' | 'type_code'>): boolean {
    const { acceptedTypes, correctiveAccepted } = this.settings;
    if (type_type === 'CORR' && correctiveAccepted) return true;
    return acceptedTypes.includes(type_code) || (type_type === 'PREV' && acceptedTypes.join() === '1');
  }
  /** Why a work order can't be finished yet; nothing when it can. */
  finishRefusal(item: WorkOrder, feedback: number): string | undefined {
    if ((item.wo_status ?? 0) < 5) return 'WO_P.DIALOG.WO_NOT_STARTED_WANT_START';
    if (item.type_type !== 'CORR') return undefined;
    if (this.analysisRequired(item.type_code) && this.openSteps(item).length) return 'WO_P.DIALOG.FAILURE_ANALYSIS_NOT_FILLED';
    return this.settings.feedbackRequired && !feedback ? 'WO_P.DIALOG.PLEASE_INPUT_FEEDBACK_CM' : undefined;
  }
  private analysisRequired(type_code: string): boolean {
    const { analysisRequired } = this.settings;
    return analysisRequired === '1' || analysisRequired.split(',').includes(type_code);
  }
  private openSteps(item: WorkOrder) {
    const { wo_failure_mode_id, wo_failure_mechanism_subdivision_id, wo_failure_cause_subdivision_id, wo_maintenance_activity_id } = item;
    const ids = [wo_failure_mode_id, wo_failure_mechanism_subdivision_id, wo_failure_cause_subdivision_id, wo_maintenance_activity_id];
    return ids.filter((id, step) => this.settings.analysis[step] && !Number(id));
  }

  shownSteps<T>(fields: Field<T>[]): Field<T>[] {
    return fields.filter((_, step) => this.settings.analysis[step]);
  }

  /** Losses have a unit of their own, or are a time like the downtime. */
  lossFields(item: WorkOrder): Field<WorkOrder>[] {
    const { downtime, quantity, unit } = this.settings.losses;
    const between = sinceFailure(item);
    return [
      { key: 'wo_downtime', label: 'WO_P.DOWNTIME', kind: 'duration', between, hidden: !downtime },
      { key: 'wo_prod_losses', label: 'WO_P.PRODUCTION_LOSSES', kind: unit ? 'number' : 'duration', unit, between, hidden: !quantity },
    ];
  }
}
