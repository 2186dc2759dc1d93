/*
 * Reads employees with what they have learned and writes their trainings. SkillsService builds on
 * Resource and supplies what is particular here: the base path, the names of the lists in a record
 * and the address of the lines. Adding a training departs from that pattern, with another address
 * and other field names.
 */
import { Injectable } from '@angular/core';
import { Id } from '../../core/id';
import { url } from '../../services/api';
import { Resource } from '../../services/resource';

/** An employee, as the record of his skills names him. */
export interface Skill {
  employee_id: number;
  employee_code: string;
  employee_name: string;
  employee_creation_time: string;
  employee_created_by: string;
}

/**
 * A class and not an interface, because new EmployeeTraining() serves as the blank form. Ids start
 * as null and texts as empty strings. A null employee_training_id marks a training that is not
 * stored yet, and the training page unlocks type and name by it.
 */
export class EmployeeTraining {
  employee_training_id: Id | null = null;
  employee_training_type_id: Id | null = null;
  employee_training_name = '';
  employee_training_estimated_start_date = '';
  employee_training_estimated_end_date = '';
  employee_training_actual_start_date = '';
  employee_training_actual_end_date = '';
  employee_training_trainer = '';
  employee_training_current_situation = '';
  employee_training_objective = '';
  employee_training_result = '';
  type = '';
  employee_code = '';
}

/** A certificate with the dates of its last renewal. */
export interface HeldCertificate {
  certificate_id: number;
  certificate_name: string;
  certificate_number: string;
  certificate_renewal_issue_date?: string;
  certificate_renewal_expiration_date?: string;
  certificate_renewal_review_date?: string;
}

/**
 * The keys also end the addresses that the skills page opens, such as /risks/skills-trainings.
 */
interface SkillSections {
  trainings: EmployeeTraining[];
  certificates: HeldCertificate[];
}

/** What employees have learned, by their code. */
@Injectable({ providedIn: 'root' })
export class SkillsService extends Resource<Skill, Skill, SkillSections> {
  protected path = url`risks/skills`;
  /**
   * The same names as the keys of SkillSections, under which the pages find the lists.
   */
  protected override recordLists = ['trainings', 'certificates'];

  protected override linesAt(code: Id) {
    return this.at(code, 'trainings');
  }
  /** The server wants the fields of a new training without their prefix. */
  override addLine(code: Id, training: EmployeeTraining) {
    // The address differs from that of linesAt. The names do not all lose the whole prefix:
    // employee_training_name becomes training_name, while employee_training_result becomes result.
    // type is left out of the body, and so is employee_code, since the employee stands in the
    // address.
    return this.api.post(url`risks/skills_trainings/${code}`, {
      training_type_id: training.employee_training_type_id,
      training_name: training.employee_training_name,
      estimated_start_date: training.employee_training_estimated_start_date,
      estimated_end_date: training.employee_training_estimated_end_date,
      actual_start_date: training.employee_training_actual_start_date,
      actual_end_date: training.employee_training_actual_end_date,
      training_trainer: training.employee_training_trainer,
      current_situation: training.employee_training_current_situation,
      objective: training.employee_training_objective,
      result: training.employee_training_result,
    });
  }
}
