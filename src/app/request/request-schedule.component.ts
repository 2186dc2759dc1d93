import { AfterViewInit, Component, Input, OnChanges, inject } from '@angular/core';
import { BasicService } from '../core/basic.service';
import { words } from '../core/labels';
import { TimeService } from '../core/time.service';
import { UserService } from '../core/user.service';
import { WorkOrderEmployee } from '../services/records/work-order';
import { WorkOrderService } from '../services/records/work-order.service';
import { Field } from '../shared/form/field';
import { NewLines, sendEach } from '../shared/lines/sending';
import { RecordForm } from '../shared/page/record-form';
import type { RecordPage } from '../shared/page/record-page';
import { Pickers } from '../shared/pickers/pickers';
import { UI } from '../shared/ui';
import { MaintenanceRequest, RequestSchedule } from './request';
import { RequestLogicService } from './request-logic.service';
import { RequestSettings } from './request-settings';

/** The status of a work order that has a plan. */
const SCHEDULED = 3;

interface Technician {
  id: number | string;
  label: string;
}

/** Others talk of the work, and join it. */
const besides = /^wo_(feedback|technician\w*)$/;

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
        title="WO_P.ALLOCATE_TO"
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
  private newPeople = new NewLines<WorkOrderEmployee>({
    key: 'wo_employee_id',
    same: ['employee_id'],
    areMembers: true,
    shown: () => [], // whoever works on it already need not be added
    read: async () => (await this.woService.read(this.request.wo_id!)).data.employees,
  });
  show_allocate = false;
  mayOpen = this.userService.getUserRight(2) > 0 || this.userService.getUserRight(42) > 0;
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
    return this.request.wo_status < 6;
  }
  get canWrite(): boolean {
    return this.logic.showScheduleButton(this.request);
  }
  /** The page has read the request again: what the user plans stays, and the speciality, as no request tells that of its work order. */
  ngOnChanges() {
    const plan = this.planOf(this.request);
    const { mr_speciality_id = plan.mr_speciality_id, wo_speciality = plan.wo_speciality } = this.copy.values as Partial<RequestSchedule>;
    Object.assign(plan, { mr_speciality_id, wo_speciality });
    if (this.justValidated && this.request.wo_status < SCHEDULED) this.propose(plan);
    this.receive(plan);
  }
  /** The next step comes into view, once its rows have their height. */
  ngAfterViewInit() {
    const show = () => this.element.scrollIntoView({ behavior: 'smooth' });
    if (this.justValidated) requestAnimationFrame(() => requestAnimationFrame(show));
  }
  private planOf(item: MaintenanceRequest): RequestSchedule {
    const { wo_responsible_id = null, wo_responsible = '', wo_schedule_time = '', wo_target_time = '', wo_finish_time = '' } = item;
    const mr = new RequestSchedule({ wo_responsible_id, wo_responsible, wo_schedule_time, wo_target_time, wo_finish_time });
    const { mr_speciality_id, speciality_code, speciality_name, wo_technician_id, wo_technician_code, wo_technician_name } = item;
    if (mr_speciality_id && speciality_code && speciality_name) {
      Object.assign(mr, { mr_speciality_id, wo_speciality: words(speciality_code, speciality_name) });
    } else {
      const own = this.basic.basic_data.specialities.find(({ id }) => id === this.userService.user.speciality_id);
      if (own) Object.assign(mr, { mr_speciality_id: own.id, wo_speciality: words(own.code, own.name) });
    }
    if (wo_technician_code && wo_technician_name) {
      Object.assign(mr, { wo_technician_id, wo_technician: words(wo_technician_code, wo_technician_name) });
    }
    return mr;
  }
  private propose(plan: RequestSchedule) {
    const [responsible, start, target] = this.settings.proposed;
    const { userService } = this;
    if (responsible) Object.assign(plan, { wo_responsible_id: userService.getUserId(), wo_responsible: userService.getEmployee() });
    if (start) plan.wo_schedule_time = this.time.now();
    if (target) plan.wo_target_time = this.time.getCalculatedTime('add', 2, 'hour');
  }

  async scheduleWo() {
    const schedule = async () => {
      if (!('mr_speciality_id' in this.edits())) Object.assign(this.item!, await this.givenSpeciality());
      await this.saveAsPart(() => this.woService.scheduleWorkOrder(this.request.wo_id!, this.item!));
      this.justValidated = false; // from now on the server's plan counts
    };
    if (!(await this.page.act(schedule, { besides, blocked: () => !this.canWrite, toast: 'DIALOG.SUCCESSFULLY_SAVED' }))) return;
    this.show_allocate = this.settings.allocates;
    if (this.settings.plannerWorks) this.addTechnicians([{ id: this.userService.getUserId()!, label: this.userService.getEmployee() }]);
  }

  /** What somebody else has given the work order by now stays; where there is nothing, or the user may not read it, what shows here goes. */
  private async givenSpeciality(): Promise<Partial<RequestSchedule>> {
    const read = await this.woService.read(this.request.wo_id!).catch(() => undefined);
    const { wo_speciality_id: mr_speciality_id, speciality: wo_speciality } = read?.data.item ?? {};
    return mr_speciality_id ? { mr_speciality_id, wo_speciality } : {};
  }

  async openModalUserMul() {
    this.addTechnicians((await this.pickers.employees({ wo_id: this.request.wo_id, in_wo: true })) ?? []);
  }
  /** Nobody stands on the list twice. */
  private addTechnicians(people: Technician[]) {
    const isNew = ({ id }: Technician) => !this.technicians.some((listed) => listed.id === id);
    this.technicians.push(...people.filter(isNew).map(({ id, label }) => ({ id, label })));
  }
  deleteTechnician(person: Technician) {
    this.technicians = this.technicians.filter((listed) => listed !== person);
  }
  /** Who could not be added stays on the list. */
  allocateTechnicians() {
    const { technicians, woService } = this;
    const wo_id = this.request.wo_id!;
    const add = ({ id }: Technician) => this.newPeople.add({ employee_id: id }, () => woService.addEmployee(wo_id, { employee_id: id }));
    const action = { besides, blocked: () => !this.isOpen, toast: 'DIALOG.SUCCESSFULLY_SAVED', leaves: true };
    return this.page.act(() => sendEach(technicians, technicians, add), action);
  }
}
