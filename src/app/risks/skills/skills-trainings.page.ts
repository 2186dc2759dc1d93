/*
 * Edits one training of an employee or takes in a new one, on top of LinePage. employee_code and
 * employee_training_id come in as inputs; load makes the item from them, and fields builds the
 * form to suit that item. add and update then send it through SkillsService. The template hands
 * the page itself to the line form, which works through its members.
 */
import { Component, Input, inject } from '@angular/core';
import { Field } from '../../shared/form/field';
import { LineFormComponent } from '../../shared/lines/line-form.component';
import { LinePage } from '../../shared/lines/line-page';
import { Pickers } from '../../shared/pickers/pickers';
import { rights } from '../rights';
import { EmployeeTraining, SkillsService } from './skills.service';

/** One training of one employee: planned, followed, and what came of it. */
@Component({
  selector: 'app-skills-trainings',
  imports: [LineFormComponent],
  template: `<app-line-form heading="SKILL_P.TRAININGS" [page]="this" />`,
})
export default class SkillsTrainingsPage extends LinePage<EmployeeTraining> {
  private pickers = inject(Pickers);
  private skills = inject(SkillsService);
  protected override right = rights.skills;
  @Input() employee_code = '';
  /** The training to change; without one a new one is written. */
  @Input() employee_training_id?: string;
  key = 'employee_training_id' as const;

  fields = ({ employee_training_id }: EmployeeTraining): Field<EmployeeTraining>[] => {
    // A new training has the id null, so its type and name can be filled in. For a stored one, say
    // with id 12, both are locked and the dates and texts below stay open.
    const readonly = employee_training_id !== null;
    return [
      { key: 'type', id: 'employee_training_type_id', label: 'TYPE', pick: this.pickers.certificateType, readonly },
      { key: 'employee_training_name', label: 'NAME', readonly },
      { key: 'employee_training_estimated_start_date', label: 'SKILL_P.ESTIMATED_START_DATE', kind: 'date' },
      { key: 'employee_training_estimated_end_date', label: 'SKILL_P.ESTIMATED_END_DATE', kind: 'date' },
      { key: 'employee_training_actual_start_date', label: 'SKILL_P.ACTUAL_START_DATE', kind: 'date' },
      { key: 'employee_training_actual_end_date', label: 'SKILL_P.ACTUAL_END_DATE', kind: 'date' },
      { key: 'employee_training_trainer', label: 'SKILL_P.TRAINER', kind: 'area' },
      { key: 'employee_training_current_situation', label: 'SKILL_P.CURRENT_SITUATION', kind: 'area' },
      { key: 'employee_training_objective', label: 'SKILL_P.OBJECTIVE', kind: 'area' },
      { key: 'employee_training_result', label: 'RESULT', kind: 'area' },
    ];
  };
  /**
   * Only a change makes the page ready; no field is checked for content here.
   */
  override get ready(): boolean {
    return this.changed;
  }

  protected async load() {
    const { employee_code, employee_training_id } = this;
    // The training is taken from the employee's whole record, which brings the other trainings
    // along as lines.
    const lines = (await this.skills.read(employee_code, {}, { cache: 60 })).data.trainings;
    // A missing or empty id leads to a blank training, any other to the line with that id.
    const item = employee_training_id ? this.copyOf(lines, employee_training_id) : new EmployeeTraining();
    // employee_code is written last, so the input replaces the code in the line, also the empty
    // one of a blank training.
    return { item: { ...item, employee_code }, lines };
  }
  protected isLocked(): boolean {
    return false;
  }
  protected add(training: EmployeeTraining) {
    return this.skills.addLine(this.employee_code, training);
  }
  protected update(training: EmployeeTraining) {
    // The id must be set by now: the ! only satisfies the type checker, and a null would be passed
    // on as it is.
    return this.skills.updateLine(this.employee_code, training, training.employee_training_id!);
  }
}
