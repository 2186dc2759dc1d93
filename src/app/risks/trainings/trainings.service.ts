/*
 * Reads trainings with their attachments and documents, and records whether a person has completed
 * one. The list works with TrainingTile, which adds the person's part to the training itself.
 */
import { Injectable } from '@angular/core';
import { url } from '../../services/api';
import { Attachment } from '../../services/attachment';
import { Resource } from '../../services/resource';

export interface Training {
  training_code: string;
  training_name: string;
  training_type: string;
  training_description: string;
}
/** A training that one person follows. */
export interface TrainingTile extends Training {
  training_employee_id: number;
  /**
   * With null the list shows no box to tick.
   */
  training_completed: 0 | 1 | null;
}
export interface TrainingDocument {
  document_code: string;
  document_basename: string;
  document_extension: string;
}
export interface TrainingSections {
  attachments: Attachment[];
  documents: TrainingDocument[];
}

@Injectable({ providedIn: 'root' })
export class TrainingsService extends Resource<Training, TrainingTile, TrainingSections> {
  protected path = url`risks/trainings`;
  protected override recordLists = ['attachments', 'documents'];

  /**
   * The address names the training and then the person's entry in it, for example T4, employees,
   * 9. The body names the one field to change, so the rest of the entry is not sent.
   */
  mark({ training_code, training_employee_id }: TrainingTile, value: 0 | 1) {
    return this.api.patch(this.at(training_code, 'employees', training_employee_id), { field: 'training_completed', value });
  }
}
