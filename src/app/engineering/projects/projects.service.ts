/*
 * Defines the project record with its sections and the service that reads and changes it on the
 * server. Reading and general updates come from Resource; closing and cancelling are added here.
 * The pages use isOver to decide what is still open to change.
 */
import { Injectable } from '@angular/core';
import type { Id } from '../../core/id';
import type { Attachment } from '../../services/attachment';
import { url } from '../../services/api';
import { Resource } from '../../services/resource';

/**
 * The order of the numbers matters, because isOver compares with "at least closed": 6 and 9 are
 * over, 5 is not, and a null status counts as 0 and is not over either.
 */
export const PROJECT_STATUS = { submitted: 1, onGoing: 5, closed: 6 };

/** The maintenance work for one piece of engineering. */
export class EngineeringProject {
  [freeField: `project_ff_${number}`]: string;
  project_id: Id | null = null;
  project_code = '';
  project_name = '';
  project_status: number | null = null;
  project_status_id: Id | null = null;
  project_manager_id: Id | null = null;
  project_manager = '';
  project_budget = '';
  project_start_date = '';
  project_planned_end_date = '';
  project_adjusted_end_date = '';
  project_closure_date = '';
  project_description = '';
  project_location_id: Id | null = null;
  location = '';
  project_feedback = '';
  feedback = '';
  project_creation_time = '';
  project_creator = '';
  project_last_update_time = '';
  project_updater = '';
  project_validator = '';
  project_validation_time = '';

  constructor() {
    // Gives a new project the keys project_ff_1 to project_ff_10, each an empty string.
    for (let i = 1; i <= 10; i++) this[`project_ff_${i}`] = '';
  }
}
/** Closed or cancelled. */
export const isOver = ({ project_status }: EngineeringProject): boolean => Number(project_status) >= PROJECT_STATUS.closed;

interface ProjectTile {
  code: string;
  name: string;
  status: number;
}
/** What the project's work has cost on one asset. */
export interface ProjectAssetCosts {
  asset_code: string;
  asset_name: string;
  /**
   * Costs can be null and are not certain to be numbers, so convert them before adding.
   */
  wo_external_cost: Id | null;
  wo_manpower_cost: Id | null;
  wo_spare_part_cost: Id | null;
}
export interface ProjectDocument {
  document_release_id: Id;
  document_code: string;
  document_name: string;
  /** The file's name with its extension. */
  document_basename: string;
  document_release: Id;
  document_upload_time: string;
  document_uploader: string;
}
export interface ProjectSections {
  work_orders: { wo_id: Id; wo_name: string; asset: string; wo_status: number }[];
  attachments: Attachment[];
  costs: ProjectAssetCosts[];
  documents: ProjectDocument[];
}

@Injectable({ providedIn: 'root' })
export class ProjectsService extends Resource<EngineeringProject, ProjectTile, ProjectSections> {
  protected path = url`engineering/projects`;
  /**
   * These names must match the keys of ProjectSections.
   */
  protected override recordLists = ['work_orders', 'attachments', 'costs', 'documents'];

  close(code: string) {
    // Closing patches a single value, the status 6, whereas cancelling is a request of its own
    // without a body.
    return this.patch(code, 'closure', PROJECT_STATUS.closed);
  }
  cancel(code: string) {
    return this.api.post(this.at(code, 'cancel'));
  }
}
