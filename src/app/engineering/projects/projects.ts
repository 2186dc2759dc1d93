/*
 * Describes projects to the shared list and record pages: titles, routes, rights, service and form
 * fields. The fields depend on the project shown, since a new one hides some and one that is over
 * makes the main card read-only.
 */
import { inject } from '@angular/core';
import type { Field } from '../../shared/form/field';
import { Pickers } from '../../shared/pickers/pickers';
import { freeFields } from '../../shared/form/free-fields';
import type { RecordKind } from '../../shared/records/record-kind';
import { rights } from '../rights';
import { EngineeringProject, ProjectsService, isOver } from './projects.service';

export const projects: RecordKind<EngineeringProject> = {
  title: 'PROJECTS',
  titleWithCode: true,
  page: '/engineering/projects',
  inPlace: true,
  right: rights.projects,
  service: ProjectsService,
  blank: () => new EngineeringProject(),
  // Calls inject, so it must run in an injection context; the functions it returns only use the
  // pickers found here.
  cards: () => {
    const pickers = inject(Pickers);
    // The code can be entered only for a new project. Closure date and status are hidden there, as
    // it has neither yet.
    const rows = (isNew: boolean): Field<EngineeringProject>[] => [
      { key: 'project_code', label: 'CODE', placeholder: 'OPTIONAL', unique: 'project_code', readonly: !isNew },
      { key: 'project_name', label: 'NAME', required: true },
      { key: 'location', id: 'project_location_id', label: 'ENTITY', required: 'marked', pick: pickers.entityLocation },
      { key: 'project_manager', id: 'project_manager_id', label: 'PROJECT_P.PROJECT_MANAGER', pick: () => pickers.employee() },
      { key: 'project_budget', label: 'PROJECT_P.BUDGET' },
      { key: 'project_start_date', label: 'PROJECT_P.START_DATE', kind: 'date' },
      { key: 'project_planned_end_date', label: 'END_DATE', kind: 'date' },
      { key: 'project_adjusted_end_date', label: 'PROJECT_P.ADJUSTED_END_DATE', kind: 'date' },
      { key: 'project_closure_date', label: 'PROJECT_P.CLOSURE_DATE', kind: 'date', readonly: true, hidden: isNew },
      { key: 'project_status', label: 'MR_P.STATUS', badge: 'project', readonly: true, hidden: isNew },
      { key: 'project_description', label: 'DESCRIPTION', kind: 'area', placeholder: 'DIALOG.INPUT_DESCRIPTION' },
    ];
    // A null project_id marks a new project. Once a project is over, each row is copied with
    // readonly set, which overrides the row's own setting.
    return [
      (project) => rows(project.project_id === null).map((row) => (isOver(project) ? { ...row, readonly: true } : row)),
      { title: 'MENU.FREEFIELD/FREE_TABLE', fields: freeFields('eng_project', { others: 'text' }) }, // they stay open to a writer
    ];
  },
  canCancel: true,
};
