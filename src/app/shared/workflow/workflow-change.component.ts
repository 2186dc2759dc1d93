import { Component, Input, inject } from '@angular/core';
import { Id } from '../../core/id';
import { IONIC } from '../../core/ionic';
import type { RecordPage } from '../page/record-page';
import { ValidatorsService } from './validators.service';
import type { WorkflowStep } from './workflow';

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
      转审
    </ion-button>
  `,
})
export class WorkflowChangeComponent {
  private service = inject(ValidatorsService);
  @Input({ required: true }) page!: Pick<RecordPage<object>, 'act'>;
  @Input({ required: true }) page_id!: number;
  @Input({ required: true }) record_id!: Id;
  @Input({ required: true }) step!: WorkflowStep;

  async transfer() {
    const employee = await this.service.choose(this.step);
    if (!employee) return;
    const transfer = () => this.service.transfer(this.page_id, this.record_id, this.step.level, employee.id);
    await this.page.act(transfer, { toast: 'DIALOG.SUCCESSFULLY_SAVED' });
  }
}
