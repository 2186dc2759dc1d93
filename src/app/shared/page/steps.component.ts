import { Component, Input, OnDestroy, inject } from '@angular/core';
import { DialogService } from '../../core/dialog.service';
import { Id } from '../../core/id';
import { IONIC } from '../../core/ionic';
import type { EmployeeQuery } from '../pickers/select-employee.component';
import type { Action, RecordPage } from './record-page';

/** What moves a record on, like submitting or declining it. */
export interface Step
  extends Pick<Action, 'confirm' | 'deletes' | 'leaves' | 'needsFields' | 'signs' | 'toast'>, Partial<Pick<Action, 'blocked'>> {
  label: string;
  color?: 'success' | 'danger' | 'warning';
  /** By status and right; a step without it is always offered. */
  shown?: boolean;
  disabled?: boolean;
  /** Asks for a reason first, which may not be empty. */
  reason?: { title: string; message: string; placeholder?: string };
  /** Asks for a person first. */
  person?: EmployeeQuery;
  /** Asks for something else first, in a dialog of its own. */
  ask?: () => Promise<unknown>;
  /** Is handed the reason, the person's id, or what `ask` answers. */
  call: (answer: any) => Promise<unknown>;
  /** `call` only opens the dialog that sends it (`actIn`). */
  opens?: boolean;
}

/** The steps that a record offers now. */
@Component({
  selector: 'app-steps',
  imports: [IONIC],
  styles: `
    :host {
      display: contents;
    }
  `,
  template: `
    @if (areOffered) {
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
  @Input({ required: true }) page!: Pick<RecordPage<object>, 'act' | 'canWrite' | 'changed' | 'savingForms'>;
  @Input({ required: true }) steps!: Step[];
  /** The reason typed for a step that was refused: it need not be typed again. */
  private given = '';

  /** When the part of the page that offers the steps goes, none of them is possible any more, not even one under way. */
  ngOnDestroy() {
    this.steps = [];
  }

  /** None while the record itself holds changes that can still be saved, unless these save themselves: it would go on as it is stored. */
  get areOffered(): boolean {
    const { page } = this;
    return !page.changed || !page.canWrite || (page.savingForms as unknown[]).includes(page);
  }
  async take(step: Step) {
    if (step.opens) return void (await step.call(undefined));
    const call = (answer: unknown) => this.asOffered(step)!.call(answer); // it knows the record as it was read since
    const blocked = () => {
      const now = this.asOffered(step);
      return !now || now.disabled || now.blocked?.();
    };
    if (await this.page.act(call, { ...step, ask: () => this.ask(step), blocked })) this.given = '';
  }
  private asOffered({ label }: Step): Step | undefined {
    return this.steps.find((step) => step.label === label && step.shown !== false);
  }
  /** Nothing when the user backs out. */
  private async ask({ reason, person, ask }: Step): Promise<unknown> {
    if (ask) return ask();
    if (person) {
      const { SelectUserModalComponent } = await this.dialogCtrl.load(import('../pickers/select-employee.component'));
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
