/*
 * Offers a button that passes an approval level on to a colleague. The service lets the user pick
 * somebody with a fitting role who isn't a validator of the level yet, and then sends the
 * transfer. The workflow dialog runs both steps and shows the button only where a transfer is
 * possible.
 */
import { Component, Input, inject } from '@angular/core';
import { Id } from '../../core/id';
import { IONIC } from '../../core/ionic';
import type { PickedItem } from '../pickers/picker.component';
import { ValidatorsService } from './validators.service';
import type { WorkflowStep } from './workflow';
import type { WorkflowComponent } from './workflow.component';

/** Hands a level to a colleague. */
@Component({
  selector: 'app-workflow-change',
  imports: [IONIC],
  styles: `
    :host {
      display: block;
      padding: 0 var(--orb-2);
    }
  `,
  template: `
    <ion-button fill="clear" (click)="transfer()">
      <ion-icon slot="start" name="swap-horizontal-outline" />
      {{ '转审 · WORKFLOW_P.HAND_OVER' | translate }}
    </ion-button>
  `,
})
export class WorkflowChangeComponent {
  private service = inject(ValidatorsService);
  @Input({ required: true }) page!: Pick<WorkflowComponent, 'change' | 'canTransfer'>;
  @Input({ required: true }) page_id!: number;
  @Input({ required: true }) record_id!: Id;
  @Input({ required: true }) step!: WorkflowStep;

  transfer() {
    const { level } = this.step;
    // Runs with the person picked through `ask` below; the level is the one at the time of the
    // click.
    const transfer = ({ id }: PickedItem) => this.service.transfer(this.page_id, this.record_id, level, id);
    // A function, so the right to transfer is judged when the action asks for it, not at the
    // click.
    const blocked = () => !this.page.canTransfer(level);
    return this.page.change(transfer, { ask: () => this.service.choose(this.step), blocked, toast: 'DIALOG.SUCCESSFULLY_SAVED' });
  }
}
