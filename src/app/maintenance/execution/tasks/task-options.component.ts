/*
 * Shows what the plan says of a task, as a read-only form or as a list of options when
 * mp_task_ff_clickable is set. The marks in the list come from `item`, a copy of the task that is
 * renewed whenever the input changes. Choosing marks the option in that copy first; patch then
 * runs the save, which sends the choice and afterwards updates the store.
 */
import { Component, Input, OnChanges, OnInit, SimpleChanges, inject } from '@angular/core';
import { BasicService } from '../../../core/basic.service';
import { WorkOrderTask } from '../../../services/records/work-order';
import { WorkOrderService } from '../../../services/records/work-order.service';
import type { Field } from '../../../shared/form/field';
import { freeFieldRows } from '../../../shared/form/free-fields';
import { RecordForm } from '../../../shared/page/record-form';
import { UI } from '../../../shared/ui';
import { isEmpty } from '../../../shared/values';
import { WorkOrderStore } from '../work-order-store';

/** What the plan says of a task: to be read, or to choose from. */
@Component({
  selector: 'app-task-options',
  imports: [UI],
  template: `
    @if (task.mp_task_ff_clickable) {
      @for (option of fields; track option.key) {
        <ion-item button [detail]="false" [pressed]="item!.wo_task_result === option.key" (click)="choose(option.key)">
          @if (sending === option.key) {
            <ion-spinner slot="start" aria-hidden="true" />
          } @else {
            <ion-icon slot="start" class="orb-mark" [name]="item!.wo_task_result === option.key ? 'checkbox' : 'square-outline'" />
          }
          <ion-label class="ion-text-wrap">{{ option.label }}: {{ shown(option) }}</ion-label>
        </ion-item>
      }
    } @else {
      <app-form [fields]="fields" [item]="task" [readonly]="true" />
    }
  `,
})
export class TaskOptionsComponent extends RecordForm<WorkOrderTask> implements OnChanges, OnInit {
  private basic = inject(BasicService);
  private woService = inject(WorkOrderService);
  @Input({ required: true }) store!: WorkOrderStore;
  @Input({ required: true }) task!: WorkOrderTask;
  fields: Field<any>[] = [];
  /** The option that was chosen last, while it is on its way. */
  sending = '';

  get canWrite(): boolean {
    return this.store.canWrite;
  }
  ngOnChanges({ task }: SimpleChanges) {
    // A copy, because choose writes its mark into the item before anything is stored; the row in
    // the store must not change that early.
    if (task) this.receive({ ...this.task });
  }
  ngOnInit() {
    // Needs the task, so it can't run in the constructor. Fields without a value in this task are
    // left out, in the list as well as in the form.
    this.fields = freeFieldRows(this.basic.getFreefields('eng_mp_task'), this.basic).filter((field) => !isEmpty(this.shown(field)));
  }
  shown({ key }: Field<any>): unknown {
    return (this.task as unknown as Record<string, unknown>)[key];
  }
  async choose(option: string) {
    const { store } = this;
    const { wo_task_id } = this.task;
    // The store follows only after the call has succeeded, so a choice that fails never reaches
    // the other views through it.
    const save = async () => {
      await this.woService.updateTasksFreefield(store.wo_id, wo_task_id!, option);
      store.setTask(wo_task_id!, { wo_task_result: option });
    };
    // Both are set before the wait: spinner and highlight move to the new option at once.
    this.sending = this.item!.wo_task_result = option;
    const fieldName = 'wo_task_result';
    await this.patch({ fieldName, fieldValue: option, fields: [fieldName], typed: false }, save, 'DIALOG.SUCCESSFULLY_SAVED');
    // If B is chosen while A is still on its way, the end of A finds 'B' here and leaves the
    // spinner alone; the end of B clears it.
    if (this.sending === option) this.sending = '';
  }
}
