import { Id } from '../../core/id';
import { givenOption } from '../../core/translation.service';
import { WorkOrder, WorkOrderStatus } from '../../services/records/work-order';
import type { WorkOrderData } from '../execution/work-order-data';

type Times = Record<'wo_failure_time' | 'wo_schedule_time' | 'wo_target_time' | 'wo_start_time' | 'wo_finish_time', string | null>;

/** A proposal how something is done better, or an incident: a work order, of which a new one has only some fields. */
export interface Improvement extends Omit<Partial<WorkOrder>, keyof Times>, Times {
  wo_name: string;
  wo_status: WorkOrderStatus;
  wo_updater: string;
  wo_last_update_time: string;
  wo_speciality?: string;
  /** Incidents only: whether a defect has caused it, "是" or "不", and which. */
  wo_ff_10?: string;
  defect_id?: Id | null;
  defect?: string;
}
export interface ImprovementSections extends Pick<WorkOrderData, 'attachments' | 'wo_feedback' | 'employees' | 'sp'> {
  /** Incidents only. */
  cooperations: Cooperation[];
}
/** The speciality of all proposals, unless another is chosen. */
export const production = givenOption('PRO 生产部门 · PRODUCTION');
/** Who carries out a proposal, and when. */
export class Approval {
  responsible = '';
  wo_responsible_id: Id | null = null;
  wo_speciality = production.id;
  wo_speciality_id: Id = 3;
  wo_schedule_time: string | null = null;
  wo_target_time: string | null = null;
}
/** What another department does about an incident. */
export class Cooperation {
  id: Id | null = null;
  responsible = '';
  responsible_id: Id | null = null;
  description = '';
}

const blank: Improvement = {
  wo_id: null,
  wo_name: '',
  wo_asset_id: null,
  wo_priority_id: 2,
  wo_speciality_id: 3,
  wo_responsible_id: null,
  wo_failure_time: null,
  wo_schedule_time: null,
  wo_target_time: null,
  wo_start_time: null,
  wo_finish_time: null,
  wo_status: WorkOrderStatus.created,
  wo_description: '',
  wo_feedback: '',
  responsible: '',
  asset: '',
  asset_code: '',
  asset_name: '',
  nature: 0,
  wo_confirmation: 0,
  wo_creator: '',
  wo_creation_time: '',
  wo_finisher: '',
  wo_updater: '',
  wo_last_update_time: '',
  wo_confirmor: '',
  wo_confirmation_time: '',
};

/** What it means when a proposal has the status of work that waits for spare parts. */
const SUBMITTED = WorkOrderStatus.waitingForParts;

/** In what improvements and incidents differ. */
export interface ImprovementKind {
  /** The id of its user right. */
  page_id: number;
  jsPage: 'wo_improvement' | 'wo_issue';
  path: 'wo-improvement' | 'wo-issue';
  title: string;
  /** Of its lists. */
  lists: Partial<Record<string, string>>;
  labels: { name: string; description: string; feedback: string };
  /** The table of its statuses. */
  badge: string;
  /** It is submitted and approved before it is carried out. */
  isProposed: boolean;
  /** From which status on it is carried out, and can be finished. */
  startsFrom: WorkOrderStatus;
  finishesFrom: WorkOrderStatus;
  create(now: string): Improvement;
}

export const improvements: ImprovementKind = {
  page_id: 248,
  jsPage: 'wo_improvement',
  path: 'wo-improvement',
  title: '改善管理 · IMPROVEMENT',
  lists: {
    all: '所有改善管理 · IMPROVEMENT_P.IMPROVEMENTS',
    i_created: '我创建的改善管理 · WO_P.I_CREATED',
    execute: '我执行的改善管理 · WO_P.TO_EXECUTE',
    responsible: '我负责的改善管理 · WO_P.MY_RESPONSIBLE',
    confirm: '待确认的改善管理 · WO_P.TO_CONFIRM',
  },
  labels: { name: '改善名称 · NAME', description: '提案描述 · DESCRIPTION', feedback: 'FEEDBACK' },
  badge: 'wo_improvement',
  isProposed: true,
  startsFrom: WorkOrderStatus.scheduled,
  finishesFrom: WorkOrderStatus.scheduled,
  create: (wo_failure_time) => ({
    ...blank,
    wo_type_id: 7,
    type_type: 'IMP',
    type_code: 'IMP',
    wo_speciality: production.id,
    wo_failure_time,
  }),
};
export const incidents: ImprovementKind = {
  page_id: 250,
  jsPage: 'wo_issue',
  path: 'wo-issue',
  title: '事项管理 · IMPROVEMENT_P.INCIDENT',
  lists: {
    all: '所有事项 · IMPROVEMENT_P.INCIDENTS',
    i_created: '我创建的事项 · WO_P.I_CREATED',
    execute: '我执行的事项 · WO_P.TO_EXECUTE',
    responsible: '我负责的事项 · WO_P.MY_RESPONSIBLE',
    confirm: '待确认的事项 · WO_P.TO_CONFIRM',
  },
  labels: { name: '事项名称 · NAME', description: '事项描述 · DESCRIPTION', feedback: '事项跟踪 · FEEDBACK' },
  badge: 'wo',
  isProposed: false,
  startsFrom: WorkOrderStatus.created,
  finishesFrom: WorkOrderStatus.onGoing,
  create: (wo_schedule_time) => ({
    ...blank,
    wo_type_id: 10,
    type_type: 'CORR',
    type_code: 'INC',
    defect: '',
    defect_id: null,
    wo_ff_10: '',
    wo_schedule_time,
  }),
};

/** What the user may do with one that the server has. `isEditable` was settled when he opened it: what he finishes he can archive. */
export const offered = ({ isProposed, startsFrom, finishesFrom }: ImprovementKind, status: WorkOrderStatus, isEditable: boolean) => ({
  submit: isEditable && isProposed && status === WorkOrderStatus.created,
  approve: isEditable && isProposed && status === SUBMITTED,
  start: isEditable && status >= startsFrom && status < WorkOrderStatus.finished,
  finish: isEditable && status >= finishesFrom && status < WorkOrderStatus.finished,
  archive: isEditable && (status === WorkOrderStatus.finished || status === WorkOrderStatus.confirmed),
  cancel: isEditable && status < WorkOrderStatus.archived,
});
/** Whether a page on which it is opened may change it. */
export const isEditable = (right: number, status: WorkOrderStatus): boolean => right === 2 && status < WorkOrderStatus.finished;
