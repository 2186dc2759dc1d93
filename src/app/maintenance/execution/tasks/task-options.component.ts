import { Component, Input, OnInit, inject } from '@angular/core';
import { BasicService, FreeFieldDefinition } from '../../../core/basic.service';
import { DialogService } from '../../../core/dialog.service';
import { Notice } from '../../../core/failure';
import { asText } from '../../../core/same';
import { WorkOrderTask } from '../../../services/records/work-order';
import { WorkOrderService } from '../../../services/records/work-order.service';
import { UI } from '../../../shared/ui';
import { isEmpty } from '../../../shared/values';
import { WorkOrderStore } from '../work-order-store';
import { placeOf } from './task-rules';

/** What the plan says of a task: to be read, or to choose from. */
@Component({
  selector: 'app-task-options',
  imports: [UI],
  template: `
    @if (task.mp_task_ff_clickable) {
      @for (option of fields; track option.name) {
        <ion-item button [detail]="false" [pressed]="task.wo_task_result === option.name" (click)="choose(option.name)">
          @if (saving === option.name) {
            <ion-spinner slot="start" aria-hidden="true" />
          } @else {
            <ion-icon slot="start" class="orb-mark" [name]="task.wo_task_result === option.name ? 'checkbox' : 'square-outline'" />
          }
          <ion-label class="ion-text-wrap">{{ option.description }}: {{ valueOf(option) }}</ion-label>
        </ion-item>
      }
    } @else {
      <app-freefields type="eng_mp_task" [freeFields]="fields" [item]="task" [readonly]="true" />
    }
  `,
})
export class TaskOptionsComponent implements OnInit {
  private basic = inject(BasicService);
  private dialogCtrl = inject(DialogService);
  private woService = inject(WorkOrderService);
  @Input({ required: true }) store!: WorkOrderStore;
  @Input({ required: true }) task!: WorkOrderTask;
  fields: FreeFieldDefinition[] = [];
  saving = '';

  ngOnInit() {
    this.fields = this.basic.getFreefields('eng_mp_task').filter((field) => !isEmpty(this.valueOf(field)));
  }
  valueOf({ name, field = name }: FreeFieldDefinition): unknown {
    return (this.task as unknown as Record<string, unknown>)[field];
  }
  /** The last tap counts: whoever is saving the one before saves it, too. */
  async choose(option: string) {
    const isSaving = !!this.saving;
    this.saving = option;
    if (isSaving) return;
    const { store } = this;
    const { wo_task_id, wo_task_result } = this.task;
    const known: unknown[] = [wo_task_result];
    const save = async (): Promise<void> => {
      await store.mustBeOpen();
      const now = placeOf(store.data.item, store.data.tasks, wo_task_id!)?.task.wo_task_result;
      if (!known.some((one) => asText(one) === asText(now))) throw new Notice('DIALOG.LOOK_AGAIN');
      const last = this.saving;
      known.push(last);
      try {
        await this.woService.updateTasksFreefield(store.wo_id, wo_task_id!, last);
        store.setTask(wo_task_id!, { wo_task_result: last });
      } catch (e) {
        if (last === this.saving) throw e;
      }
      if (last !== this.saving) await save();
    };
    await this.dialogCtrl.run(save, { overlay: false, toast: 'DIALOG.SUCCESSFULLY_SAVED' });
    this.saving = '';
  }
}
