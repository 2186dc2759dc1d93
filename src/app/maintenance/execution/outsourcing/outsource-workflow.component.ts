/*
 * Leads a work order through the request for outside work. The fields are saved one by one into
 * the free fields, `applyForWorkflow` then has the approval steps made, `submitItem` starts the
 * approval, and `openWorkflowModal` shows its steps. No stage is remembered here: the getters
 * derive it from the store, so the buttons follow whatever the store holds after an action.
 */
import { Component, ViewChild, inject } from '@angular/core';
import { givenOption } from '../../../core/translation.service';
import { WorkOrderFreeFieldValues } from '../../../services/records/work-order';
import { WorkOrderService } from '../../../services/records/work-order.service';
import { Field, isUnfilled } from '../../../shared/form/field';
import { LineFieldsComponent, SaveField } from '../../../shared/lines/line-fields.component';
import { Pickers } from '../../../shared/pickers/pickers';
import { UI } from '../../../shared/ui';
import { ApprovalStatus, ApprovedRecord, LEVEL_WITHOUT_PEOPLE, everyStepHasValidators } from '../../../shared/workflow/workflow';
import { WorkflowComponent } from '../../../shared/workflow/workflow.component';
import { CopiedPipe } from '../copied.pipe';
import { WorkOrderStore } from '../work-order-store';
import { OutsourceService } from './outsource.service';

/** They are stored without their numbers. Two are written with signs of their own, which stay. */
const types = [
  '运输设备 · OUTSOURCING_P.VEHICLES',
  '机械设备 · OUTSOURCING_P.MACHINES',
  '计量设备 · OUTSOURCING_P.MEASURING',
  '信息化设备 · OUTSOURCING_P.IT',
  '动\u2F12设备 · OUTSOURCING_P.POWER',
  '家\u2F64设备-空调、冰箱 · OUTSOURCING_P.APPLIANCES',
  '电器设备 · OUTSOURCING_P.ELECTRICAL',
  '环保设备 · OUTSOURCING_P.ENVIRONMENTAL',
].map((type, i) => ({ ...givenOption(type), label: `${i}. ${type}` }));
/**
 * Unlike the types above, these keep the label from `givenOption` and get no number in front.
 */
const warranty = ['合同保修内 · OUTSOURCING_P.IN_WARRANTY', '合同保修外 · OUTSOURCING_P.OUT_OF_WARRANTY'].map(givenOption);

type Values = WorkOrderFreeFieldValues;

/** The request to give a work order to another firm, and its way through the approval. */
@Component({
  selector: 'app-outsource-workflow',
  imports: [UI, CopiedPipe, LineFieldsComponent],
  template: `
    <div class="orb-card">
      <ion-item button [detail]="false" [expanded]="isOpen" (click)="isOpen = !isOpen">
        <ion-icon slot="start" [name]="isOpen ? 'chevron-down-outline' : 'chevron-forward-outline'" />
        <ion-label>{{ '外协申请细节 · OUTSOURCING_P.REQUEST' | translate }}</ion-label>
      </ion-item>
      <div [hidden]="!isOpen">
        <app-line-fields
          [line]="store.data.wo_freefields | copied"
          [fields]="fields"
          [saveField]="patchFreefield"
          [readonly]="!store.canWrite || workflowStarted"
        />
        @if (haveWorkflow) {
          <ion-item button [detail]="true" (click)="openWorkflowModal()">
            <ion-label>{{ '审批流程 · WO_P.VALIDATION' | translate }}</ion-label>
          </ion-item>
        }
      </div>
    </div>
    @if (isOpen && store.canWrite) {
      <div class="orb-actions">
        @if (displaySubmitButton) {
          <ion-button (click)="submitItem()">{{ '发起审批 · SUBMIT' | translate }}</ion-button>
        } @else if (!haveWorkflow) {
          <ion-button [disabled]="!allFieldsFilled" (click)="applyForWorkflow()">{{
            '创建委外审批 · OUTSOURCING_P.CREATE' | translate
          }}</ion-button>
        }
      </div>
    }
  `,
})
export class OutsourceWorkflowComponent {
  private pickers = inject(Pickers);
  private service = inject(OutsourceService);
  private woService = inject(WorkOrderService);
  store = inject(WorkOrderStore);
  /**
   * The template hides the closed section with `[hidden]` and does not remove it, so the form and
   * anything typed into it survive closing, and this reference stays valid.
   */
  @ViewChild(LineFieldsComponent) private form?: LineFieldsComponent<Values>;
  isOpen = true;

  /**
   * The `map` at the end marks all of these as required. The status row is pushed later, in the
   * constructor, and so stays out of the check in `allFieldsFilled`.
   */
  fields: Field<Values>[] = [
    { key: 'wo_ff_15', label: '申请名称 · NAME' },
    { key: 'wo_ff_16', label: '申请人 · REQUESTER', pick: () => this.requester() },
    { key: 'wo_ff_17', label: '资产类型 · LIFE_CYCLE_P.ASSET_CATEGORY', kind: 'select', options: types },
    { key: 'wo_ff_18', label: '描述 · DESCRIPTION' },
    { key: 'wo_ff_19', label: '维护性质 · OUTSOURCING_P.WARRANTY', kind: 'select', options: warranty },
    { key: 'wo_ff_20', label: '维护金额 · COSTS', kind: 'number', unit: '元 · YUAN' },
  ].map((field) => ({ ...field, required: 'marked' }) as Field<Values>);

  constructor() {
    const options = [givenOption('已批准 · VALIDATED')];
    this.fields.push({ key: 'wo_ff_14', label: 'OA审批状态 · STATUS', kind: 'select', options, readonly: true });
    // Passed as a function because the view does not exist yet during construction. `form` is
    // looked up when the store calls it.
    this.store.join(() => this.form);
  }
  get allFieldsFilled(): boolean {
    // Looks at the stored values, not at what is being typed, so the button becomes available once
    // `patchFreefield` has put the last missing value into the store.
    return !this.fields.some((field) => field.required && isUnfilled(field, this.store.data.wo_freefields));
  }
  get haveWorkflow(): boolean {
    // A missing workflow and one with no steps both count as none.
    return !!this.store.data.workflow?.steps.length;
  }
  private get status(): number {
    // A work order without a status counts as 0.
    return this.store.data.wo_freefields.outsource_status ?? 0;
  }
  get displaySubmitButton(): boolean {
    // Needs both: steps to go through, and a status still below `inApproval`. Without steps the
    // template offers to create them instead.
    return this.haveWorkflow && this.status < ApprovalStatus.inApproval;
  }
  get workflowStarted(): boolean {
    return this.status === ApprovalStatus.inApproval;
  }

  /** Only the text is stored. */
  private async requester() {
    // The label serves as id too, so the field gets the name whichever of the two is read. An
    // empty result of the picker is returned unchanged.
    const person = await this.pickers.employee();
    return person && { id: person.label, label: person.label };
  }
  /**
   * An arrow function, as the template hands it to the line fields as a value and a method would
   * lose its `this`.
   */
  patchFreefield: SaveField<Values> = async (values, field) => {
    const { store } = this;
    const value = values[field];
    // The server comes first: if it fails, the store keeps the old value. The other free fields
    // are read after the wait, so one that was saved in the meantime is not overwritten by an
    // older copy.
    await this.woService.patchFreefield(store.wo_id, field, value);
    store.show({ wo_freefields: { ...store.data.wo_freefields, [field]: value } });
  };

  applyForWorkflow() {
    // A function and not a value, so the state is judged when the store calls it. Existing steps
    // block the action, which keeps a second set from being requested.
    const blocked = () => !this.store.canWrite || this.haveWorkflow;
    const action = { blocked, needsFields: true, toast: 'DIALOG.SUCCESSFULLY_SAVED' };
    return this.store.act(() => this.service.applyForWorkflow(this.store.wo_id), action);
  }
  submitItem() {
    // Gives one of three answers: true when submitting is not possible at all,
    // `LEVEL_WITHOUT_PEOPLE` as the reason when a step has no validators, and false when nothing
    // stands in the way.
    const blocked = () => {
      if (!this.store.canWrite || !this.displaySubmitButton) return true;
      return !everyStepHasValidators(this.store.data.workflow) && LEVEL_WITHOUT_PEOPLE;
    };
    const asked = { blocked, needsFields: true, confirm: 'DIALOG.ARE_YOU_SURE', toast: 'DIALOG.SUCCESSFULLY_SAVED' };
    return this.store.act(() => this.service.submitItem(this.store.wo_id), asked);
  }
  openWorkflowModal() {
    const { page, wo_id } = this.store;
    // Reads the store at each call, so status and steps are current after somebody has signed. The
    // work order has no separate code here, and its id fills both places.
    const record = (): ApprovedRecord => {
      const { item, workflow } = this.store.data;
      return { id: wo_id, code: wo_id, status: this.status, added_by_id: item.wo_creator_id!, workflow };
    };
    // `signs` returns the stored values of all rows, including the status that was pushed in the
    // constructor.
    return page.actIn(
      WorkflowComponent,
      { page, record, approval: this.service.approval(wo_id) },
      { blocked: () => !this.haveWorkflow, signs: () => this.fields.map(({ key }) => this.store.data.wo_freefields[key]) },
    );
  }
}
