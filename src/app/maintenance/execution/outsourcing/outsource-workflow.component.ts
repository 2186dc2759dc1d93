import { Component, ViewChild, inject } from '@angular/core';
import { WorkOrderFreeFieldValues } from '../../../services/records/work-order';
import { WorkOrderService } from '../../../services/records/work-order.service';
import { Field } from '../../../shared/form/field';
import { LineFieldsComponent, SaveField } from '../../../shared/lines/line-fields.component';
import { Pickers } from '../../../shared/pickers/pickers';
import { UI } from '../../../shared/ui';
import { isBlank } from '../../../shared/values';
import { ApprovalStatus, ApprovedRecord, LEVEL_WITHOUT_PEOPLE, everyStepHasValidators } from '../../../shared/workflow/workflow';
import { WorkflowComponent } from '../../../shared/workflow/workflow.component';
import { CopiedPipe } from '../copied.pipe';
import { WorkOrderStore } from '../work-order-store';
import { OutsourceService } from './outsource.service';

/** As the lists show them; without their numbers they are stored. Two are written with signs of their own, which stay. */
const types = ['运输设备', '机械设备', '计量设备', '信息化设备', '动\u2F12设备', '家\u2F64设备-空调、冰箱', '电器设备', '环保设备'].map(
  (id, i) => ({ id, label: `${i}. ${id}` }),
);
const warranty = ['合同保修内', '合同保修外'].map((id) => ({ id, label: id }));

type Values = WorkOrderFreeFieldValues;

/** The request to give a work order to another firm, and its way through the approval. */
@Component({
  selector: 'app-outsource-workflow',
  imports: [UI, CopiedPipe, LineFieldsComponent],
  template: `
    <div class="orb-card">
      <ion-item button [detail]="false" [expanded]="isOpen" (click)="isOpen = !isOpen">
        <ion-icon slot="start" [name]="isOpen ? 'chevron-down-outline' : 'chevron-forward-outline'" />
        <ion-label>外协申请细节</ion-label>
      </ion-item>
      <div [hidden]="!isOpen">
        <app-line-fields
          [line]="store.data.wo_freefields | copied"
          [fields]="fields"
          [saveField]="patchFreefield"
          [readonly]="!store.canWrite || workflowStarted"
        />
        @if (haveWorkflow) {
          <ion-item button [detail]="true" (click)="openWorkflowModal()"><ion-label>审批流程</ion-label></ion-item>
        }
      </div>
    </div>
    @if (isOpen && store.canWrite) {
      <div class="orb-actions">
        @if (displaySubmitButton) {
          <ion-button (click)="submitItem()">{{ '发起审批 · SUBMIT' | translate }}</ion-button>
        } @else if (!haveWorkflow) {
          <ion-button [disabled]="!allFieldsFilled" (click)="applyForWorkflow()">{{ '创建委外审批 · CREATE' | translate }}</ion-button>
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
  @ViewChild(LineFieldsComponent) private form?: LineFieldsComponent<Values>;
  isOpen = true;

  fields: Field<Values>[] = [
    { key: 'wo_ff_15', label: '申请名称' },
    { key: 'wo_ff_16', label: '申请人', pick: () => this.requester() },
    { key: 'wo_ff_17', label: '资产类型', kind: 'select', options: types },
    { key: 'wo_ff_18', label: '描述' },
    { key: 'wo_ff_19', label: '维护性质', kind: 'select', options: warranty },
    { key: 'wo_ff_20', label: '维护金额', kind: 'number', unit: '元' },
  ].map((field) => ({ ...field, named: true, required: 'marked' }) as Field<Values>);

  constructor() {
    this.fields.push({ key: 'wo_ff_14', label: 'OA审批状态', named: true, readonly: true });
    this.store.join(() => this.form);
  }
  get allFieldsFilled(): boolean {
    return [15, 16, 17, 18, 19, 20].every((field) => !isBlank(this.store.data.wo_freefields[`wo_ff_${field}`]));
  }
  get haveWorkflow(): boolean {
    return !!this.store.data.workflow?.steps.length;
  }
  private get status(): number {
    return this.store.data.wo_freefields.outsource_status ?? 0;
  }
  get displaySubmitButton(): boolean {
    return this.haveWorkflow && this.status < ApprovalStatus.inApproval;
  }
  get workflowStarted(): boolean {
    return this.status === ApprovalStatus.inApproval;
  }

  /** Only the text is stored. */
  private async requester() {
    const person = await this.pickers.employee();
    return person && { id: person.label, label: person.label };
  }
  patchFreefield: SaveField<Values> = async (values, field) => {
    const { store } = this;
    const value = values[field];
    await this.woService.patchFreefield(store.wo_id, field, value);
    store.show({ wo_freefields: { ...store.data.wo_freefields, [field]: value } });
  };

  applyForWorkflow() {
    const blocked = () => !this.store.canWrite || this.haveWorkflow;
    const action = { blocked, needsFields: true, toast: 'DIALOG.SUCCESSFULLY_SAVED' };
    return this.store.act(() => this.service.applyForWorkflow(this.store.wo_id), action);
  }
  submitItem() {
    const blocked = () => {
      if (!this.store.canWrite || !this.displaySubmitButton) return true;
      return !everyStepHasValidators(this.store.data.workflow) && LEVEL_WITHOUT_PEOPLE;
    };
    const asked = { blocked, needsFields: true, confirm: 'DIALOG.ARE_YOU_SURE', toast: 'DIALOG.SUCCESSFULLY_SAVED' };
    return this.store.act(() => this.service.submitItem(this.store.wo_id), asked);
  }
  openWorkflowModal() {
    const { page, wo_id } = this.store;
    const record = (): ApprovedRecord => {
      const { item, workflow } = this.store.data;
      return { id: wo_id, code: wo_id, status: this.status, added_by_id: item.wo_creator_id!, workflow };
    };
    return page.actIn(
      WorkflowComponent,
      { page, record, approval: this.service.approval(wo_id) },
      { blocked: () => !this.haveWorkflow, signs: () => this.fields.map(({ key }) => this.store.data.wo_freefields[key]) },
    );
  }
}
