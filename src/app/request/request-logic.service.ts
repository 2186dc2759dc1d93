/*
 * Answers, for the buttons of a request, whether the signed-in user may take each step. The
 * answers combine the status of the request, the user's workflow rights and the customer's
 * settings, and nothing is stored or changed here. The validation steps rest on one rule for
 * rights, which an override on the opened request can turn either way, while confirming and
 * scheduling look up rights of their own.
 */
import { Injectable, inject } from '@angular/core';
import { BasicService } from '../core/basic.service';
import { UserService } from '../core/user.service';
import { WorkOrderStatus } from '../services/records/work-order';
import { covers, isEmpty } from '../shared/values';
import { MaintenanceRequest, OpenRequest, RequestSchedule, RequestStatus } from './request';
import { RequestSettings } from './request-settings';

/** What the signed-in user may do with a request. */
@Injectable({ providedIn: 'root' })
export class RequestLogicService {
  private basic = inject(BasicService);
  private settings = inject(RequestSettings);
  private userService = inject(UserService);

  rightToValid({ override_valid }: OpenRequest): boolean {
    return this.right(override_valid, this.settings.workflows.validate);
  }
  rightToPrevalid({ override_prevalid }: OpenRequest): boolean {
    return this.right(override_prevalid, this.settings.workflows.preValidate);
  }
  /**
   * An override of 0 refuses even a user with the right, and 1 grants even one without it. With
   * any other value, undefined included, the workflow level decides.
   */
  private right(override: unknown, workflow: number): boolean {
    return override !== 0 && (override === 1 || this.userService.getWorkflow(workflow) > 0);
  }
  isRequester({ item }: OpenRequest): boolean {
    // Compared as text, so that 7 and '7' are the same user.
    return String(this.userService.getUserId()) === String(item.mr_requester_id);
  }

  showEditButton(open: OpenRequest): boolean {
    const { mr_status } = open.item;
    // The requester and the pre-validator may edit only until the first decision; a validator may
    // go on until the request is validated.
    if (mr_status === RequestStatus.created && (this.isRequester(open) || this.rightToPrevalid(open))) return true;
    return mr_status < RequestStatus.validated && this.rightToValid(open);
  }
  showValidButton(open: OpenRequest): boolean {
    const { mr_status } = open.item;
    // With two steps a request that is merely created isn't due for validation yet; with one step
    // it is due at once.
    const isDue = !this.settings.preValidates || mr_status === RequestStatus.preValidated;
    return this.rightToValid(open) && mr_status < RequestStatus.validated && isDue;
  }
  showPreValidButton(open: OpenRequest): boolean {
    return this.settings.preValidates && open.item.mr_status === RequestStatus.created && this.rightToPrevalid(open);
  }
  showDeclineButton(open: OpenRequest): boolean {
    // The requester may still withdraw after pre-validation, when editing is already closed to
    // him.
    const mayDecide = this.showValidButton(open) || this.showPreValidButton(open) || this.isRequester(open);
    return open.item.mr_status < RequestStatus.validated && mayDecide;
  }
  showPriority(open: OpenRequest): boolean {
    const validates = this.rightToValid(open) || this.rightToPrevalid(open);
    return this.settings.validatorGivesPriority && open.item.mr_status === RequestStatus.created && validates;
  }

  showScheduleButton({ mr_status, wo_status, ur }: MaintenanceRequest): boolean {
    const isOpen = mr_status === RequestStatus.validated && wo_status < WorkOrderStatus.finished;
    return isOpen && this.userService.getJsWorkflow(this.settings.steps.plan, ur) > 0;
  }
  /** 0: the server's work order has nobody yet. */
  canSchedule({ wo_responsible_id, wo_schedule_time, wo_target_time }: RequestSchedule): boolean {
    return wo_responsible_id !== 0 && !isEmpty(wo_schedule_time) && !isEmpty(wo_target_time);
  }

  /** Confirms that the work is done: its requester where the customer wants it, or who has the right for its class and type. */
  canConfirm(open: OpenRequest): boolean {
    const { mr_status, wo_status, type_type, type_code } = open.item;
    // `Number` lets a status that arrives as text, such as '6', match the enum.
    const isDone = [WorkOrderStatus.finished, WorkOrderStatus.confirmed].some((status) => status === Number(wo_status));
    if (Number(mr_status) !== RequestStatus.validated || !isDone) return false;
    // The requester's way ends here, so neither the workflow right nor the role's types are asked
    // for.
    if (this.isRequester(open) && covers(this.settings.requesterConfirms, type_code)) return true;
    // A class without a workflow passes this half of the test, but the type must still be allowed
    // for the role. The level must be exactly 1, unlike the validation rights, where anything
    // above 0 will do.
    const workflow = this.settings.workflows.confirm[type_type];
    return (!workflow || this.userService.getWorkflow(workflow) === 1) && this.basic.canConfirmByRoleType(type_code);
  }
}
