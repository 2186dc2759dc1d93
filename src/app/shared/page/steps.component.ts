import { Component, Input, inject } from '@angular/core';
import { DialogService } from '../../core/dialog.service';
import { Id } from '../../core/id';
import { IONIC } from '../../core/ionic';
import type { EmployeeQuery } from '../pickers/select-employee.component';
import type { RecordPage } from './record-page';

/** What moves a record on: submit, validate, decline … */
export interface Step {
  label: string;
  color?: 'success' | 'danger' | 'warning';
  /** By status and right; a step without it is always offered. */
  shown?: boolean;
  disabled?: boolean;
  /** Why it can't be taken yet: said instead of asking. */
  blocked?: () => string | false;
  /** What is asked first: a question, … */
  confirm?: string;
  /** … a reason, which may not be empty, … */
  reason?: { title: string; message: string; placeholder?: string };
  /** … a person, … */
  person?: EmployeeQuery;
  /** … or whatever a dialog of its own asks. */
  ask?: () => Promise<unknown>;
  /** Is handed the reason, the person's id, or what `ask` answers. */
  call: (answer: any) => Promise<unknown>;
  toast?: string;
  /** The record is gone from here: the page is left. */
  leaves?: boolean;
}

/** The steps that a record offers now. While the record itself holds unsaved changes there are none. */
@Component({
  selector: 'app-steps',
  imports: [IONIC],
  styles: `
    :host {
      display: contents;
    }
  `,
  template: `
    @if (!page.changed) {
      @for (step of steps; track step.label) {
        @if (step.shown !== false) {
          <ion-button
            [color]="step.color"
            [fill]="step.color === 'danger' ? 'outline' : 'solid'"
            [disabled]="step.disabled"
            (click)="take(step)"
          >
            {{ step.label | translate }}
          </ion-button>
        }
      }
    }
  `,
})
export class StepsComponent {
  private dialogCtrl = inject(DialogService);
  @Input({ required: true }) page!: Pick<RecordPage<object>, 'changed' | 'isStale' | 'reload' | 'act' | 'isAsShown'>;
  @Input({ required: true }) steps!: Step[];
  /** The reason typed for a step that was refused: it need not be typed again. */
  private given = '';

  async take(step: Step) {
    const { page, dialogCtrl } = this;
    if (step.blocked?.() && page.isStale && !(await dialogCtrl.run(() => page.reload()))) return;
    const blocked = step.blocked?.();
    if (blocked) return void dialogCtrl.alert(blocked);
    const { confirm, toast, leaves } = step;
    const answer = await this.ask(step);
    if (answer === undefined || (confirm && !(await dialogCtrl.stdConfirm('CONFIRM', confirm, 'OK', 'CANCEL')))) return;
    if (!(await page.isAsShown())) return; // a colleague may have decided while the user was asked
    if (await page.act(() => step.call(answer), { toast, leaves })) this.given = '';
  }
  /** Nothing when the user backs out. */
  private async ask({ reason, person, ask }: Step): Promise<unknown> {
    if (ask) return ask();
    if (person) {
      const { SelectUserModalComponent } = await import('../pickers/select-employee.component');
      return (await this.dialogCtrl.open<{ id: Id }>(SelectUserModalComponent, { query: person }))?.id;
    }
    if (!reason) return '';
    const answer = await this.dialogCtrl.stdPrompt(reason.title, reason.message, 'OK', 'DIALOG.CLOSE', reason.placeholder, this.given);
    if (answer) this.given = answer.inputted_text.trim();
    return (answer && this.given) || undefined;
  }
}
