/*
 * Puts together the form rows for one person on a work order: first what is planned, or the help
 * that is described instead, then what was worked. `of` is the way in and joins the two groups.
 * Which rows are required or read-only comes from the settings and the user's role, looked up at
 * each call.
 */
import { Injectable, inject } from '@angular/core';
import { UserService } from '../../core/user.service';
import { WorkOrder, WorkOrderEmployee } from '../../services/records/work-order';
import { Field } from '../../shared/form/field';
import { Pickers } from '../../shared/pickers/pickers';
import { WorkOrderSettings } from '../work-order-settings';
import { allocated } from './work-order-times';

/**
 * The `page_id` for which `of` shows the `help` rows in place of the planned ones.
 */
const INCIDENTS = 250;

/** What somebody is to do on a work order, and what he has worked, as rows of a form. */
@Injectable({ providedIn: 'root' })
export class EmployeeFields {
  private pickers = inject(Pickers);
  private settings = inject(WorkOrderSettings);
  private userService = inject(UserService);

  /** `page_id` tells the kind of work order. */
  of(row: WorkOrderEmployee, page_id: number, wo?: WorkOrder): Field<WorkOrderEmployee>[] {
    return [...(page_id === INCIDENTS ? this.help : this.planned(row, wo)), ...this.worked(row)];
  }
  /**
   * These rows depend on neither the person nor the settings, so one array serves all calls.
   */
  private help: Field<WorkOrderEmployee>[] = [
    { key: 'employee_ff_4', label: '部门 · DEPARTMENT' },
    { key: 'helpers', label: '配合人员 · IMPROVEMENT_P.HELPERS' },
    { key: 'tasks', label: '任务详情 · DESCRIPTION' },
  ];
  private planned(row: WorkOrderEmployee, wo?: WorkOrder): Field<WorkOrderEmployee>[] {
    // The order in `requiredTimes` matters: planned time, planned hours, worked time, worked
    // hours. Here the first two are taken, in `worked` the next two.
    const [time, hours] = this.settings.requiredTimes;
    const between = allocated(row, wo);
    return [
      { key: 'speciality', id: 'wo_employee_speciality_id', label: 'SPECIALITY', pick: this.pickers.speciality },
      { key: 'wo_allocated_time', label: 'WO_P.ALLOCATED_TIME', kind: 'date-time', required: time },
      { key: 'wo_allocated_hour', label: 'WO_P.ALLOCATED_HOURS', kind: 'duration', required: hours, between },
    ];
  }
  private worked({ wo_worked_time }: WorkOrderEmployee): Field<WorkOrderEmployee>[] {
    const [, , time, hours] = this.settings.requiredTimes;
    const readonly = !this.settings.mayChangeWorkedTimes(this.userService.getEmployeeRole());
    // A range with a start and no end: the hours are given the begin of the work as their one
    // limit, which is null as long as nobody has started.
    const between: [string | null] = [wo_worked_time];
    // A required start is passed on as 'marked', while the hours below take their flag as it is.
    // If the flag is false, `&&` leaves it false.
    return [
      { key: 'wo_worked_time', label: 'WO_P.WORKED_TIME', kind: 'date-time', required: time && 'marked', readonly },
      { key: 'wo_worked_hour', label: 'WO_P.WORKED_HOURS', kind: 'duration', required: hours, readonly, between },
    ];
  }
}
