import { Injectable, inject } from '@angular/core';
import { BasicService } from '../../core/basic.service';
import { TranslationService } from '../../core/translation.service';
import { UserService } from '../../core/user.service';
import { StatusCatalog, taskResults } from '../records/status';
import { WorkOrder, WorkOrderStatus } from '../records/work-order';
import { Entry, workOf } from './entries';

/** What a work order and its people call their fields; free fields have names of their own. */
const labels: Record<string, string> = {
  wo_type_id: 'TYPE',
  wo_priority_id: 'PRIORITY',
  wo_failure_time: 'WO_P.FAILURE_TIME',
  wo_schedule_time: 'WO_P.SCHEDULE_TIME',
  wo_target_time: 'WO_P.TARGET_TIME',
  wo_description: 'DESCRIPTION',
  wo_impact_function: 'WO_P.FAILURE_IMPACT',
  wo_error_message_id: 'ERROR_MESSAGE',
  wo_failure_mode_id: 'WO_P.FAILURE_MODE',
  wo_failure_mode_comment: 'WO_P.FAILURE_MODE_COMMENTS',
  wo_failure_mechanism_subdivision_id: 'WO_P.FAILURE_MECHANISM',
  wo_failure_mechanism_comment: 'WO_P.FAILURE_MECHANISM_COMMENTS',
  wo_failure_cause_subdivision_id: 'WO_P.FAILURE_CAUSE',
  wo_failure_cause_comment: 'WO_P.FAILURE_CAUSE_COMMENTS',
  wo_maintenance_activity_id: 'WO_P.SOLUTION_MA',
  wo_maintenance_activity_comment: 'WO_P.SOLUTION_MA_COMMENTS',
  wo_downtime: 'WO_P.DOWNTIME',
  wo_prod_losses: 'WO_P.PRODUCTION_LOSSES',
  employee: 'EMPLOYEE',
  speciality: 'SPECIALITY',
  employee_ff_4: '部门',
  helpers: '配合人员',
  tasks: '任务详情',
  wo_allocated_time: 'WO_P.ALLOCATED_TIME',
  wo_allocated_hour: 'WO_P.ALLOCATED_HOURS',
  wo_worked_time: 'WO_P.WORKED_TIME',
  wo_worked_hour: 'WO_P.WORKED_HOURS',
};

/** What waits, as its maker knows it. */
@Injectable({ providedIn: 'root' })
export class EntryTexts {
  private basic = inject(BasicService);
  private translate = inject(TranslationService);
  private userService = inject(UserService);

  /** All of it, to be read and copied. */
  of(entry: Entry): string {
    return [this.nameOf(entry), this.textOf(entry)].filter(Boolean).join(': ');
  }
  /** A work order on the server, to be told from others like it. */
  ofStored({ wo_id, wo_name, wo_creation_time, wo_status }: WorkOrder): string {
    return [wo_id, wo_name, this.userService.display(wo_creation_time), this.statusOf(wo_status!)].join(' · ');
  }
  private statusOf(status: WorkOrderStatus): string {
    return `${status}. ${this.translate.instant(StatusCatalog['wo'][status].name)}`;
  }
  /** The record, as the user knows it. */
  nameOf(entry: Entry): string {
    if (entry.queue === 'sync_new_wo') return entry.wo_name.trim();
    return 'name' in entry ? entry.name : `${this.translate.instant('WORK_ORDERS_SHORT')} ${workOf(entry)}`;
  }
  textOf(entry: Entry): string {
    const { translate } = this;
    switch (entry.queue) {
      case 'sync_new_wo':
        return entry.asset;
      case 'sync_status':
        return [this.statusOf(entry.s), this.userService.display(entry.t)].join(' · ');
      case 'sync_task':
        return [translate.instant(taskResults[entry.c]), entry.r].filter(Boolean).join('\n');
      case 'sync_reading':
        return String(entry.v);
      case 'sync_feedback':
        return entry.f;
      case 'sync_acceptance':
        return [translate.instant('ACCEPTED_BY'), this.userService.display(entry.t)].filter(Boolean).join(' · ');
      case 'sync_fa':
        return entry.type === 'emp' ? this.rowText(entry.item) : this.fieldText(entry.item.field, entry.item.value, entry.shown);
      default:
        return '';
    }
  }
  private rowText(changed: object): string {
    return Object.entries(changed)
      .filter(([field]) => field in labels) // the others are ids
      .map(([field, value]) => this.fieldText(field, value))
      .join('\n');
  }
  /** `shown`: what stands for it on the screen, where that isn't the value itself. */
  private fieldText(field: string, value: unknown, shown: object = {}): string {
    const { basic_data } = this.basic;
    const label = this.basic.getFreefields('wo').find(({ name }) => name === field)?.description ?? labels[field];
    const impact = field === 'wo_impact_function' && basic_data.f_impacts.find(({ id }) => id === value)?.name;
    const text = impact || Object.values(shown).find((one) => one && typeof one === 'string') || value;
    return [...(label ? [this.translate.instant(label)] : []), this.userService.display(text)].join(': ');
  }
}
