import { Injectable, inject } from '@angular/core';
import { BasicService, FreeFieldDefinition } from '../../core/basic.service';
import { Id } from '../../core/id';
import { UserService } from '../../core/user.service';
import { WorkOrder, WorkOrderEmployee, WorkOrderFreeFieldValues, WorkOrderStatus, isOpenPermit } from '../../services/records/work-order';
import { Field } from '../../shared/form/field';
import { covers, isBlank, isEmpty } from '../../shared/values';
import { PermitStatus } from '../permits/permit';
import { WorkOrderSettings } from '../work-order-settings';
import { isRunning } from './clock';
import { WorkOrderData, hasStarted } from './work-order-data';
import { sinceFailure } from './work-order-times';

/** Why a work order can't be finished yet. */
export interface Obstacle {
  message: string;
  /** The user may go on all the same. */
  asks?: boolean;
  /** The empty one that stands in the way. */
  field?: Field<any>;
}
export const NOT_STARTED = 'WO_P.DIALOG.WO_NOT_STARTED_WANT_START';
/** Comments on the steps of a failure's analysis, with their labels. */
export const COMMENTS = {
  wo_failure_mode_comment: 'WO_P.FAILURE_MODE_COMMENTS',
  wo_failure_mechanism_comment: 'WO_P.FAILURE_MECHANISM_COMMENTS',
  wo_failure_cause_comment: 'WO_P.FAILURE_CAUSE_COMMENTS',
  wo_maintenance_activity_comment: 'WO_P.SOLUTION_MA_COMMENTS',
};

/** What the customer's settings and the user's rights ask of a work order, wherever it is carried out. */
@Injectable({ providedIn: 'root' })
export class WorkOrderRules {
  private basic = inject(BasicService);
  private settings = inject(WorkOrderSettings);
  private userService = inject(UserService);

  // ---------- start and pause ----------

  /** Where a colleague has started the work, the user's own clock may still stand. */
  mayStart({ item, employees }: Pick<WorkOrderData, 'item' | 'employees'>): boolean {
    const own = employees.filter((row) => this.isOwn(row));
    return !hasStarted(item) || (item.wo_status === WorkOrderStatus.onGoing && own.length > 0 && !own.some(isRunning));
  }
  /** Where a colleague has paused the work, the user's own clock may still run. */
  mayPause({ item: { wo_status }, employees }: Pick<WorkOrderData, 'item' | 'employees'>): boolean {
    return wo_status !== WorkOrderStatus.onHold || employees.some((row) => this.isOwn(row) && isRunning(row));
  }
  /** Why work may not start, or not yet; nothing when it may. */
  startRefusal(data: Pick<WorkOrderData, 'item' | 'sop_wos' | 'authorization' | 'permits'>): string | undefined {
    if (hasStarted(data.item)) return 'DIALOG.LOOK_AGAIN';
    const needed = Number(data.item.asset_authorisation_required);
    const someOpen = data.permits.some(isOpenPermit);
    const someFinished = data.permits.some(({ permit_status }) => permit_status === PermitStatus.finished);
    if (this.awaitsSop(data)) return 'MP_P.SOP_NOT_FINISHED';
    if (needed === 2 && !data.authorization.uploader) return 'WO_P.DIALOG.NOT_AUTHORIZED_YET';
    if (needed === 3 && (someOpen || !someFinished)) return 'WO_P.DIALOG.NO_PERMIT_FINISHED_YET';
    return someOpen ? 'WO_P.DIALOG.SOME_PERMITS_ARE_STILL_OPEN' : undefined;
  }
  /** The asset has a standard procedure, and one that belongs to this work is not done. */
  private awaitsSop({ item, sop_wos }: Pick<WorkOrderData, 'item' | 'sop_wos'>): boolean {
    return !!item.asset_sop_id && sop_wos.some(({ rate }) => Number(rate) !== 100);
  }

  // ---------- finish ----------

  /** Whether the requester signs that the work is done. */
  mustBeAccepted({ type_type, type_code }: Pick<WorkOrder, 'type_type' | 'type_code'>): boolean {
    const { acceptedTypes, correctiveAccepted } = this.settings;
    if (type_type === 'CORR' && correctiveAccepted) return true;
    return acceptedTypes.includes(type_code) || (type_type === 'PREV' && acceptedTypes.join() === '1');
  }
  /** What keeps a work order from being finished, in the order in which the user hears of it. What it doesn't have yet is not asked for. */
  finishObstacles({
    item,
    wo_feedback,
    wo_freefields: fields,
    tasks = [],
    employees,
    attachments,
  }: Partial<WorkOrderData> & Pick<WorkOrderData, 'item' | 'wo_feedback'>): Obstacle[] {
    const { type_type, type_code } = item;
    const { settings } = this;
    const repair = type_type === 'CORR';
    const people = covers(settings.timedTypes, type_code) ? employees : undefined;
    const isTimed = ({ wo_worked_time, wo_worked_hour }: WorkOrderEmployee) => !isEmpty(wo_worked_time) && !isEmpty(wo_worked_hour);
    const emptyField = fields && this.emptyField(fields, type_code);
    const unknownLoss = fields && this.lossFields(item).find(({ key, required }) => required && isEmpty(item[key]));
    const obstacles: [exists: boolean | undefined, message: string, more?: Partial<Obstacle>][] = [
      [
        fields && type_code === 'OUT' && isBlank(fields['wo_ff_14']),
        '尚未完成外协申请审批，无法完成工单\nWO_P.DIALOG.OUTSOURCING_NOT_APPROVED',
      ],
      [repair && (this.lacksAnalysis(item) || this.lacksComment(fields)), 'WO_P.DIALOG.FAILURE_ANALYSIS_NOT_FILLED'],
      [
        type_type === 'PREV' && settings.tasksRequired && tasks.some(({ rows }) => rows.some((task) => !task.task_result_code)),
        'WO_P.DIALOG.TASKS_NOT_FILLED',
      ],
      [repair && settings.feedbackRequired && !wo_feedback.length, 'WO_P.DIALOG.PLEASE_INPUT_FEEDBACK_CM'],
      [!!emptyField, 'DIALOG.MANDATORY_FIELD_EMPTY', { field: emptyField }],
      [!!unknownLoss, 'DIALOG.A_REQUIRED_FIELD_IS_EMPTY', { field: unknownLoss }],
      [people && !people.some(isTimed), 'WO_P.DIALOG.NO_EMPLOYEE_FILLED'],
      [people && !people.every(isTimed), 'WO_P.DIALOG.PEOPLE_WORK_HOUR_NOT_FILLED', { asks: true }],
      [attachments && settings.attachedTypes.includes(type_code) && !attachments.length, 'DIALOG.PICTURE_REQUIRED'],
    ];
    return obstacles.filter(([exists]) => exists).map(([, message, more]) => ({ message, ...more }));
  }
  /** The customer wants the failure of this type analysed. */
  analysisRequired(type_code: string): boolean {
    return covers(this.settings.analysisRequired, type_code);
  }
  private lacksAnalysis(item: WorkOrder): boolean {
    const { wo_failure_mode_id, wo_failure_mechanism_subdivision_id, wo_failure_cause_subdivision_id, wo_maintenance_activity_id } = item;
    const ids = [wo_failure_mode_id, wo_failure_mechanism_subdivision_id, wo_failure_cause_subdivision_id, wo_maintenance_activity_id];
    return this.analysisRequired(item.type_code) && ids.some((id, step) => this.settings.analysis[step] && !Number(id));
  }
  private lacksComment(fields?: WorkOrderFreeFieldValues): boolean {
    return !!fields && Object.keys(COMMENTS).some((field, step) => this.settings.analysisComments[step] === 2 && isBlank(fields[field]));
  }
  private emptyField(fields: WorkOrderFreeFieldValues, type_code: string): Obstacle['field'] {
    const isMissing = ({ name, status, required }: FreeFieldDefinition) =>
      covers(status, type_code) && covers(required, type_code) && isBlank(fields[name]);
    const missing = this.basic.getFreefields('wo').find(isMissing);
    return missing && { key: missing.name, label: missing.description, named: true };
  }

  /** Losses have a unit of their own, or are a time like the downtime. */
  lossFields(item: WorkOrder): Field<WorkOrder>[] {
    const { losses, lossesRequired } = this.settings;
    const { downtime, quantity, unit } = losses;
    const required = (needed: boolean) => needed && item.type_type === 'CORR' && 'marked';
    const between = sinceFailure(item);
    return [
      {
        key: 'wo_downtime',
        label: 'WO_P.DOWNTIME',
        kind: 'duration',
        required: required(lossesRequired.downtime),
        between,
        hidden: !downtime,
      },
      {
        key: 'wo_prod_losses',
        label: 'WO_P.PRODUCTION_LOSSES',
        kind: unit ? 'number' : 'duration',
        required: required(lossesRequired.quantity),
        unit,
        between,
        hidden: !quantity,
      },
    ];
  }

  // ---------- the end ----------

  /** Why it can't be confirmed, or not yet. */
  confirmRefusal(data: Pick<WorkOrderData, 'item' | 'sop_wos' | 'wo_freefields' | 'isCopy'>): string | undefined {
    if (!this.mayConfirm(data)) return 'DIALOG.LOOK_AGAIN';
    if (this.awaitsSop(data)) return 'MP_P.SOP_NOT_FINISHED';
    if (this.settings.confirmedByOthers && data.item.is_finisher) {
      return '对不起，不可对本人完成的工单进行反馈确认\nWO_P.DIALOG.OWN_WORK_NOT_CONFIRMED';
    }
    return this.isValidated(data) ? undefined : 'WO_P.VALID.NOT_FULLY_VALIDATED';
  }
  /** Every level that its type asks for has been signed; there are four at most. */
  isValidated({ item: { type_nb_valid: levels }, wo_freefields }: Pick<WorkOrderData, 'item' | 'wo_freefields'>): boolean {
    return levels > 4 || [1, 2, 3, 4].slice(0, levels ?? 0).every((level) => !isEmpty(wo_freefields[`wo_valid${level}_by`]));
  }
  /** On a copy no workflow grants anything. */
  mayConfirm({ item: { wo_status, type_code }, isCopy }: Pick<WorkOrderData, 'item' | 'isCopy'>): boolean {
    const granted = !isCopy && this.userService.getWorkFlowByCode(this.settings.workflows.confirm, type_code) === 1;
    const { finished, confirmed } = WorkOrderStatus;
    return (wo_status === finished || wo_status === confirmed) && (granted || this.basic.canConfirmByRoleType(type_code));
  }

  // ---------- people and spare parts ----------

  isOwn({ employee_id }: WorkOrderEmployee): boolean {
    return String(employee_id) === String(this.userService.getUserId());
  }
  mayEdit(row: WorkOrderEmployee): boolean {
    const { own, others } = this.settings.roles;
    return this.isAmong(this.isOwn(row) ? own : others);
  }
  get mayAddSpareParts(): boolean {
    return this.isAmong(this.settings.roles.spareParts);
  }
  /** No role named: all. */
  private isAmong(roles: Id[]): boolean {
    return !roles.length || roles.includes(Number(this.userService.getEmployeeRole()));
  }
}
