/*
 * Builds the rows in which a failure is explained. `steps` makes the chain from failure mode to
 * maintenance activity, and `analysis` puts impact and error message before it and a comment after
 * each step. Settings and rules decide what is hidden or required. Forms that need less can take
 * `impact` or `steps` alone.
 */
import { Injectable, inject } from '@angular/core';
import { BasicService } from '../../core/basic.service';
import { WorkOrder, WorkOrderFreeFieldValues } from '../../services/records/work-order';
import { Field } from '../../shared/form/field';
import { FailureAnalysisPickers } from '../../shared/pickers/failure-analysis';
import { Pickers } from '../../shared/pickers/pickers';
import { WorkOrderSettings } from '../work-order-settings';
import { COMMENTS, WorkOrderRules } from './work-order-rules';

type Failure = WorkOrder & WorkOrderFreeFieldValues;

/** Why something failed, as rows of a form: the same wherever a work order is carried out. */
@Injectable({ providedIn: 'root' })
export class FailureFields {
  private basic = inject(BasicService);
  private failures = inject(FailureAnalysisPickers);
  private pickers = inject(Pickers);
  private rules = inject(WorkOrderRules);
  private settings = inject(WorkOrderSettings);

  /**
   * The options are read from the basic data at each call. With `numbered`, id 2 and name Leak
   * give "2 Leak", otherwise "Leak".
   */
  impact = (label: string, numbered = false): Field<WorkOrder> => ({
    key: 'wo_impact_function',
    label,
    kind: 'select',
    options: this.basic.basic_data.f_impacts.map(({ id, name }) => ({ id, label: numbered ? `${id} ${name}` : name })),
  });

  /** The four steps of the analysis, each narrowed by the one before. */
  steps = (wo: WorkOrder, mode: 'failure_mode' | 'wo_failure_mode_label' = 'failure_mode'): Field<WorkOrder>[] => {
    // `mode` changes only the property that holds the text of the first step. Its id goes to
    // `wo_failure_mode_id` either way, which the next step depends on.
    const { failures } = this;
    const rows: Field<WorkOrder>[] = [
      { key: mode, id: 'wo_failure_mode_id', label: 'WO_P.FAILURE_MODE', pick: () => failures.failureMode(wo.wo_asset_id) },
      {
        key: 'failure_mechanism',
        id: 'wo_failure_mechanism_subdivision_id',
        label: 'WO_P.FAILURE_MECHANISM',
        // Read from `wo` when the picker opens, not when the rows are built, so a choice made in
        // the step before counts at once. This needs `wo` to be the object that the form edits.
        pick: () => failures.failureMechanism(wo.wo_failure_mode_id),
      },
      {
        key: 'failure_cause',
        id: 'wo_failure_cause_subdivision_id',
        label: 'WO_P.FAILURE_CAUSE',
        pick: () => failures.failureCause(wo.wo_failure_mechanism_subdivision_id),
      },
      {
        key: 'maintenance_activity',
        id: 'wo_maintenance_activity_id',
        label: 'WO_P.SOLUTION_MA',
        pick: () => failures.maintenanceActivity(wo.wo_failure_cause_subdivision_id),
      },
    ];
    // The position of a row is its index in `settings.analysis`, so the order above must match the
    // settings. Steps that are switched off stay in the array as hidden rows, which keeps the
    // positions that `analysis` uses to pair them with comments.
    return rows.map((row, step) => ({ ...row, hidden: !this.settings.analysis[step] }));
  };

  /** All that is told of a failure: its impact, the machine's message, and each step with a comment. */
  analysis = (wo: Failure): Field<Failure>[] => {
    const { asksImpact, asksErrorMessage, analysisComments } = this.settings;
    const required = this.rules.analysisRequired(wo.type_code) ? 'marked' : undefined;
    // The entries of `COMMENTS` must stand in the order of the steps, as the position selects the
    // setting. A setting of 0 hides the comment, 1 shows it as optional, and 2 shows it as
    // required.
    const comments = Object.entries(COMMENTS).map(([key, label], step): Field<Failure> => ({
      key,
      label,
      kind: 'area',
      required: analysisComments[step] === 2 && 'marked',
      hidden: !analysisComments[step],
    }));
    const message: Field<WorkOrder> = {
      key: 'error_message',
      id: 'wo_error_message_id',
      label: 'ERROR_MESSAGE',
      hidden: !asksErrorMessage,
      pick: this.pickers.errorMessage,
    };
    // The rows alternate: first step, its comment, second step, its comment, and so on. `required`
    // is set on a copy of each step and leaves its `hidden` untouched.
    return [
      { ...this.impact('WO_P.FAILURE_IMPACT', true), hidden: !asksImpact },
      message,
      ...this.steps(wo).flatMap((step, i): Field<Failure>[] => [{ ...step, required }, comments[i]]),
    ];
  };
}
