/*
 * Shows the plan of a request's work order, saves it and then hands the work to technicians.
 * Whenever the inputs change, a plan is built afresh from the request, completed with the
 * speciality last saved and perhaps a proposal, and passed to the form through `receive`. Saving
 * and allocating both run as actions of the surrounding page, which is given the condition that
 * blocks them. The list of technicians opens only after a plan was saved here and the settings
 * allow allocation, and it lives in this component until it is sent.
 */
import { AfterViewInit, Component, Input, OnChanges, inject } from '@angular/core';
import { BasicService } from '../core/basic.service';
import { words } from '../core/labels';
import { TimeService } from '../core/time.service';
import { UserService } from '../core/user.service';
import { WorkOrderStatus } from '../services/records/work-order';
import { WorkOrderService } from '../services/records/work-order.service';
import { Field } from '../shared/form/field';
import { RecordForm } from '../shared/page/record-form';
import type { RecordPage } from '../shared/page/record-page';
import { Pickers } from '../shared/pickers/pickers';
import { holds, sendEach } from '../shared/sending';
import { UI } from '../shared/ui';
import { MaintenanceRequest, RequestSchedule } from './request';
import { RequestLogicService } from './request-logic.service';
import { RequestSettings } from './request-settings';
import { rights } from './rights';

interface Technician {
  id: number | string;
  label: string;
}

/** Plans the work order of a validated request and hands it to people. */
@Component({
  selector: 'app-request-schedule',
  imports: [UI],
  template: `
    <ion-item-divider>
      <ion-label>{{ (isOpen ? 'WO_P.SCHEDULE' : 'WORK_ORDER') | translate }} [{{ request.wo_id }}]</ion-label>
      @if (mayOpen) {
        <ion-button
          slot="end"
          fill="clear"
          [attr.aria-label]="'WORK_ORDER' | translate"
          [routerLink]="['/maintenance/work-order-execute', request.wo_id]"
        >
          <ion-icon slot="icon-only" name="chevron-forward-outline" />
        </ion-button>
      }
    </ion-item-divider>
    <div class="orb-card">
      <app-form [fields]="fields" [item]="item!" [readonly]="!canWrite" />
    </div>
    @if (canWrite) {
      <div class="orb-actions">
        <ion-button [disabled]="!logic.canSchedule(item!)" (click)="scheduleWo()">{{ 'WO_P.SCHEDULE' | translate }}</ion-button>
      </div>
    }
    @if (show_allocate && isOpen) {
      <app-lines
        heading="WO_P.ALLOCATE_TO"
        [rows]="technicians"
        [canEdit]="true"
        (add)="openModalUserMul()"
        (remove)="deleteTechnician($event)"
      >
        <ng-template [rowOf]="technicians" let-row>
          <ion-label>{{ row.label }}</ion-label>
        </ng-template>
      </app-lines>
      <div class="orb-actions">
        <ion-button [disabled]="!technicians.length" (click)="allocateTechnicians()">{{ 'WO_P.ALLOCATE' | translate }}</ion-button>
      </div>
    }
  `,
})
export class RequestScheduleComponent extends RecordForm<RequestSchedule> implements AfterViewInit, OnChanges {
  private basic = inject(BasicService);
  private settings = inject(RequestSettings);
  private pickers = inject(Pickers);
  private time = inject(TimeService);
  private userService = inject(UserService);
  private woService = inject(WorkOrderService);
  logic = inject(RequestLogicService);
  @Input({ required: true }) request!: MaintenanceRequest;
  /** Reads the request, and runs what is done here. */
  @Input({ required: true }) page!: RecordPage<MaintenanceRequest>;
  /** Its work order was made a moment ago: a plan is proposed. */
  @Input() justValidated = false;

  technicians: Technician[] = [];
  /**
   * Stays false until `scheduleWo` succeeds, so a work order that was planned earlier shows no
   * list until it is saved again.
   */
  show_allocate = false;
  /**
   * Either right is enough to open the work order.
   */
  mayOpen = [rights.workOrders, rights.execution].some((right) => this.userService.getUserRight(right) > 0);
  /**
   * A function and not a fixed array, because `hidden` depends on the state of the current
   * request: the finish time appears once the work is finished.
   */
  fields = (): Field<RequestSchedule>[] => [
    {
      key: 'wo_responsible',
      id: 'wo_responsible_id',
      label: 'RESPONSIBLE',
      required: 'marked',
      pick: () => this.pickers.employee({ resp: true, in_wo: false, wo_id: this.request.wo_id }),
    },
    { key: 'wo_speciality', id: 'mr_speciality_id', label: 'SPECIALITY', pick: this.pickers.speciality },
    { key: 'wo_schedule_time', label: 'WO_P.SCHEDULE_TIME', kind: 'date-time', required: true },
    { key: 'wo_target_time', label: 'WO_P.TARGET_TIME', kind: 'date-time', required: true },
    { key: 'wo_finish_time', label: 'WO_P.FINISH_TIME', kind: 'date-time', readonly: true, hidden: this.isOpen },
  ];

  /** The work isn't finished. */
  get isOpen(): boolean {
    return this.request.wo_status < WorkOrderStatus.finished;
  }
  get canWrite(): boolean {
    return this.logic.showScheduleButton(this.request);
  }
  /** As it was saved last: no request tells that of its work order. */
  private speciality?: Pick<RequestSchedule, 'mr_speciality_id' | 'wo_speciality'>;
  /** The page has read the request again: what the user plans stays. */
  ngOnChanges() {
    const plan = this.planOf(this.request);
    // Before the first save `speciality` is undefined, and `Object.assign` then changes nothing.
    Object.assign(plan, this.speciality);
    // A proposal overwrites the values read from the request, so it is made only while the work
    // order isn't scheduled yet. It must precede `receive`, which hands the finished plan to the
    // form.
    if (this.justValidated && this.canWrite && this.request.wo_status < WorkOrderStatus.scheduled) this.propose(plan);
    this.receive(plan);
  }
  /** The next step comes into view, once its rows have their height. */
  ngAfterViewInit() {
    const show = () => this.element.scrollIntoView({ behavior: 'smooth' });
    // The callback of the first frame still runs before that frame is laid out; the one nested in
    // it runs after, when the heights are known.
    if (this.justValidated) requestAnimationFrame(() => requestAnimationFrame(show));
  }
  private planOf(item: MaintenanceRequest): RequestSchedule {
    // The defaults stand in for undefined only; a null from the server passes through as null.
    const { wo_responsible_id = null, wo_responsible = '', wo_schedule_time = '', wo_target_time = '', wo_finish_time = '' } = item;
    const mr = new RequestSchedule({ wo_responsible_id, wo_responsible, wo_schedule_time, wo_target_time, wo_finish_time });
    const { mr_speciality_id, speciality_code, speciality_name, wo_technician_id, wo_technician_code, wo_technician_name } = item;
    // The request's speciality counts only when id, code and name are all there. Otherwise a user
    // who can plan gets his own as a suggestion, and one who can only look sees the field empty.
    if (mr_speciality_id && speciality_code && speciality_name) {
      Object.assign(mr, { mr_speciality_id, wo_speciality: words(speciality_code, speciality_name) });
    } else if (this.canWrite) {
      const own = this.basic.basic_data.specialities.find(({ id }) => id === this.userService.user.speciality_id);
      if (own) Object.assign(mr, { mr_speciality_id: own.id, wo_speciality: words(own.code, own.name) });
    }
    if (wo_technician_code && wo_technician_name) {
      Object.assign(mr, { wo_technician_id, wo_technician: words(wo_technician_code, wo_technician_name) });
    }
    return mr;
  }
  private propose(plan: RequestSchedule) {
    // The three flags work independently; where one is off, the value read from the request stays
    // in the plan.
    const [responsible, start, target] = this.settings.proposed;
    const { userService } = this;
    if (responsible) Object.assign(plan, { wo_responsible_id: userService.getUserId(), wo_responsible: userService.getEmployee() });
    if (start) plan.wo_schedule_time = this.time.now();
    if (target) plan.wo_target_time = this.time.getCalculatedTime('add', 2, 'hour');
  }

  async scheduleWo() {
    // Only defined here: `page.act` is handed the function together with its `blocked` check.
    const schedule = async () => {
      // The whole item is sent, speciality included. If the user didn't touch that field, the work
      // order's present one is fetched first, as the value on the form may be older than a
      // colleague's change.
      if (!('mr_speciality_id' in this.edits())) Object.assign(this.item!, await this.givenSpeciality());
      await this.copy.send(() => this.woService.scheduleWorkOrder(this.request.wo_id!, this.item!));
      const { mr_speciality_id, wo_speciality } = this.item!;
      // `ngOnChanges` lays this over the next plan it builds; without it the form would fall back
      // to the request's speciality after saving.
      this.speciality = { mr_speciality_id, wo_speciality };
      this.justValidated = false; // from now on the server's plan counts
    };
    // When the action didn't succeed the list stays as it was, so nobody is allocated on the
    // strength of a plan that wasn't saved.
    if (!(await this.page.act(schedule, { blocked: () => !this.canWrite, toast: 'DIALOG.SUCCESSFULLY_SAVED' }))) return;
    this.show_allocate = this.settings.allocates;
    // Saving a second time doesn't list the planner again, since `addTechnicians` skips an id
    // already there.
    if (this.settings.plannerWorks) this.addTechnicians([{ id: this.userService.getUserId()!, label: this.userService.getEmployee() }]);
  }

  /** What somebody else has given the work order by now stays; where there is nothing, or the user may not read it, what shows here goes. */
  private async givenSpeciality(): Promise<Partial<RequestSchedule>> {
    // The work order's `wo_speciality_id` and `speciality` are renamed to the keys of the form. An
    // empty result leaves the item untouched when it is merged in.
    const { wo_speciality_id: mr_speciality_id, speciality: wo_speciality } = (await this.readWork())?.item ?? {};
    return mr_speciality_id ? { mr_speciality_id, wo_speciality } : {};
  }
  /** Not everybody who plans it may read it. */
  private async readWork() {
    // A failed read becomes undefined instead of an error, so both callers must manage without
    // data and neither scheduling nor allocating stops because of it.
    return (await this.woService.read(this.request.wo_id!).catch(() => undefined))?.data;
  }

  /** The planner himself stands on the list unasked. */
  override isFormDirty(): boolean {
    // Ids are compared as text because a technician's may be a number or a string. A list holding
    // just the planner isn't an unsaved change, but one more person makes it one.
    const planner = String(this.userService.getUserId());
    return super.isFormDirty() || this.technicians.some(({ id }) => String(id) !== planner);
  }
  async openModalUserMul() {
    // No result from the picker counts as an empty choice and leaves the list alone.
    this.addTechnicians((await this.pickers.employees({ wo_id: this.request.wo_id, in_wo: true })) ?? []);
  }
  /** Nobody stands on the list twice. */
  private addTechnicians(people: Technician[]) {
    const isNew = ({ id }: Technician) => !this.technicians.some((listed) => listed.id === id);
    // Only id and label are copied, into new objects, so the list doesn't share entries with the
    // picker.
    this.technicians.push(...people.filter(isNew).map(({ id, label }) => ({ id, label })));
  }
  deleteTechnician(person: Technician) {
    // Compares the objects themselves, so `person` must be a row of this very list and not an
    // equal copy.
    this.technicians = this.technicians.filter((listed) => listed !== person);
  }
  /** Who could not be added stays on the list; who works on it already need not be added. */
  allocateTechnicians() {
    const { technicians, woService } = this;
    const allocate = async () => {
      // If the work order can't be read, nobody counts as working on it and everyone listed is
      // sent.
      const employees = (await this.readWork())?.employees ?? [];
      // When `holds` finds the person, `||` stops there with true and no request is made for him.
      const add = async ({ id: employee_id }: Technician) =>
        holds(employees, 'employee_id', employee_id) || woService.addEmployee(this.request.wo_id!, { employee_id });
      await sendEach(technicians, technicians, add);
    };
    // Allocating asks only that the work isn't finished, whereas scheduling also needs the right
    // to plan.
    return this.page.act(allocate, { blocked: () => !this.isOpen, toast: 'DIALOG.SUCCESSFULLY_SAVED', leaves: true });
  }
}
