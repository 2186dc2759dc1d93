/*
 * Two buttons show the current result of a task by colour, fill and aria-pressed, and emit the
 * result that is pressed. The component stores nothing itself: the look changes only when the
 * parent passes a new task_result_code. Clicks end at the host element, so a clickable row around
 * it doesn't react as well.
 */
import { Component, EventEmitter, Input, Output } from '@angular/core';
import { IONIC } from '../../core/ionic';
import { TaskResult, TaskResultCode } from '../../services/records/work-order';

/**
 * The task result code is the index: 0 and 1 share 'primary', 3 gives 'danger'. A new code needs
 * an entry here, or its button gets no colour.
 */
const colors = ['primary', 'primary', 'warning', 'danger', 'dark'];

/** Gives the result of a task out of the list: a problem found, or done. The row below opens the task itself. */
@Component({
  selector: 'app-task-button',
  imports: [IONIC],
  host: { '(click)': '$event.stopPropagation()' },
  styles: `
    :host {
      display: flex;
      flex: none;
      gap: var(--orb-2);
    }
    ion-button {
      margin: 0;
    }
  `,
  template: `
    <ion-button
      [color]="colors[task_result_code]"
      [fill]="task_result_code > TaskResult.done ? 'solid' : 'outline'"
      [attr.aria-label]="'TASK_P.PROBLEM_FOUND' | translate"
      [attr.aria-pressed]="task_result_code === TaskResult.problemFound"
      (click)="taskResultChanged.emit(TaskResult.problemFound)"
    >
      <ion-icon slot="icon-only" name="close" />
    </ion-button>
    <ion-button
      [color]="task_result_code === TaskResult.done ? 'success' : undefined"
      [fill]="task_result_code === TaskResult.done ? 'solid' : 'outline'"
      [attr.aria-label]="'TASK_P.ACTION_DONE' | translate"
      [attr.aria-pressed]="task_result_code === TaskResult.done"
      (click)="taskResultChanged.emit(TaskResult.done)"
    >
      <ion-icon slot="icon-only" name="checkmark-outline" />
    </ion-button>
  `,
})
export class TaskButtonComponent {
  @Input() task_result_code: TaskResultCode = 0;
  @Output() taskResultChanged = new EventEmitter<1 | 3>();
  /**
   * A template reaches only members of its class, so the imported enum is repeated as a field,
   * like the constant below.
   */
  TaskResult = TaskResult;
  colors = colors;
}
