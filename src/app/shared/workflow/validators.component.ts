/*
 * Lists the validators of one approval level and lets the user add or remove them. The workflow
 * dialog decides whether that is allowed and runs the change; the service picks the person and
 * makes the request. Content put inside, such as the signature form, is shown within the same
 * foldable section.
 */
import { Component, EventEmitter, Input, Output, inject } from '@angular/core';
import { IONIC } from '../../core/ionic';
import type { Path } from '../../services/api';
import { LinesComponent } from '../lines/lines.component';
import { RowDirective } from '../list/row.directive';
import type { PickedItem } from '../pickers/picker.component';
import { holds } from '../sending';
import { ValidatorsService } from './validators.service';
import type { WorkflowStep } from './workflow';
import type { WorkflowComponent } from './workflow.component';

/** One level of an approval with its validators; what stands inside folds with them. */
@Component({
  selector: 'app-validators',
  imports: [IONIC, LinesComponent, RowDirective],
  template: `
    <app-lines
      [heading]="step.name"
      [rows]="step.employees"
      [canEdit]="page.canChoose(step)"
      [section]="open ? step.name : ''"
      (sectionChange)="openChange.emit(!open)"
      (add)="addValidator()"
      (remove)="removeValidator($event)"
    >
      <ng-template [rowOf]="step.employees" let-row>
        <ion-label class="ion-text-wrap">{{ row.label }}</ion-label>
      </ng-template>
      <ng-content />
    </app-lines>
  `,
})
export class ValidatorsComponent {
  private service = inject(ValidatorsService);
  @Input({ required: true }) page!: Pick<WorkflowComponent, 'canChoose' | 'change' | 'stepOf'>;
  @Input({ required: true }) record!: Path;
  @Input({ required: true }) step!: WorkflowStep;
  /**
   * Not changed in here: a click emits the opposite, and the parent has to pass it back.
   */
  @Input() open = true;
  @Output() openChange = new EventEmitter<boolean>();

  addValidator() {
    const { level } = this.step;
    // Looks the level up again by its number, as the record may have been read anew while the
    // picker was open. Somebody who is listed by then isn't added twice.
    const add = async ({ id }: PickedItem) =>
      holds(this.page.stepOf(level)?.employees ?? [], 'id', id) || this.service.addValidator(this.record, level, id);
    return this.page.change(add, { ask: () => this.service.choose(this.step), blocked: this.isClosed, toast: 'DIALOG.SUCCESSFULLY_SAVED' });
  }
  /**
   * `label` is passed on as the name of what gets deleted.
   */
  removeValidator({ id, label }: WorkflowStep['employees'][number]) {
    const remove = () => this.service.removeValidator(this.record, this.step.level, id);
    return this.page.change(remove, { blocked: this.isClosed, deletes: label });
  }
  /**
   * A function, so that the right is judged at the moment it is asked. As an arrow function it
   * keeps `this` when handed over.
   */
  private isClosed = () => !this.page.canChoose(this.step);
}
