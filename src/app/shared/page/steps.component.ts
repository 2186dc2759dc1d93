import { Component, Input, OnDestroy, inject } from '@angular/core';
import { DialogService } from '../../core/dialog.service';
import { Id } from '../../core/id';
import { IONIC } from '../../core/ionic';
import type { EmployeeQuery } from '../pickers/select-employee.component';
import type { Action, RecordPage } from './record-page';

/** What moves a record on: submit, validate, decline … */
export interface Step
  extends Pick<Action, 'asksMuch' | 'besides' | 'confirm' | 'leaves' | 'toast' | 'vouches'>, Partial<Pick<Action, 'blocked'>> {
  label: string;
  color?: 'success' | 'danger' | 'warning';
  /** By status and right; a step without it is always offered. */
  shown?: boolean;
  disabled?: boolean;
  /** What is asked first, besides a question: a reason, which may not be empty, … */
  reason?: { title: string; message: string; placeholder?: string };
  /** … a person, … */
  person?: EmployeeQuery;
  /** … or whatever a dialog of its own asks. */
  ask?: () => Promise<unknown>;
  /** Is handed the reason, the person's id, or what `ask` answers. */
  call: (answer: any) => Promise<unknown>;
  /** `call` only opens the dialog that sends it (`actIn`). */
  opens?: boolean;
}

/** The steps that a record offers now. While the record itself holds unsaved changes there are none, unless these save themselves. */
@Component({
  selector: 'app-steps',
  imports: [IONIC],
  styles: `
    :host {
      display: contents;
    }
  `,
  template: `
    @if (!page.changed || page.formsBefore({}).length) {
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
export class StepsComponent implements OnDestroy {
  private dialogCtrl = inject(DialogService);
  @Input({ required: true }) page!: Pick<RecordPage<object>, 'changed' | 'act' | 'isGone' | 'formsBefore'>;
  @Input({ required: true }) steps!: Step[];
  /** The reason typed for a step that was refused: it need not be typed again. */
  private given = '';

  /** They went with the part of the page that offers them: so none is offered any more. */
  ngOnDestroy() {
    this.steps = [];
  }

  async take(step: Step) {
    if (step.opens) return void (await step.call(undefined));
    const call = (answer: unknown) => (this.asOffered(step) ?? step).call(answer); // it knows the record as it was read since
    const isDone = await this.page.act(call, { ...step, ask: () => this.ask(step), blocked: () => this.blocked(step) });
    const isOffered = !this.page.isGone && !!this.asOffered(step);
    if (!isDone && !isOffered && this.given) await this.dialogCtrl.tellLost([this.given]);
    if (isDone || !isOffered) this.given = '';
  }
  /** As it is by now. */
  private asOffered({ label }: Step): Step | undefined {
    return this.steps.find((step) => step.label === label && step.shown !== false);
  }
  private blocked(taken: Step): ReturnType<Action['blocked']> {
    const step = this.asOffered(taken);
    return !step || step.disabled || step.blocked?.();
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
    if (!answer) return undefined;
    this.given = answer.inputted_text.trim();
    if (!this.given) this.dialogCtrl.alert('DIALOG.SORRY_NO_REASON');
    return this.given || undefined;
  }
}
