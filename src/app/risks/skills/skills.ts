import { inject } from '@angular/core';
import { Router } from '@angular/router';
import { words } from '../../core/labels';
import type { RecordKind } from '../../shared/records/record-kind';
import { rights } from '../rights';
import { Skill, SkillsService } from './skills.service';

/** What one employee has learned and may do. */
export const skills: RecordKind<Skill> = {
  title: 'MENU.SKILLS',
  page: '/risks/skills',
  inPlace: true,
  right: rights.skills,
  service: SkillsService,
  cards: () => [
    [
      { key: 'employee_code', label: 'CODE', readonly: true },
      { key: 'employee_name', label: 'NAME', readonly: true },
      { key: 'employee_creation_time', label: 'CREATION_TIME', kind: 'date-time', readonly: true },
      { key: 'employee_created_by', label: 'CREATOR', readonly: true },
    ],
  ],
  related: [
    {
      title: 'SKILL_P.TRAININGS',
      rows: 'trainings',
      text: ({ type, employee_training_name }) => words(type, employee_training_name),
      link: ({ employee_training_id }, { id: employee_code }) =>
        inject(Router).createUrlTree(['/risks/skills-trainings'], { queryParams: { employee_code, employee_training_id } }),
      folds: true,
      line: { key: 'employee_training_id' },
    },
    {
      title: 'CERTIFICATES',
      rows: 'certificates',
      text: ({ certificate_number, certificate_name }) => words(certificate_number, certificate_name),
      link: ({ certificate_id }, { id: employee_code }) =>
        inject(Router).createUrlTree(['/risks/skills-certificates'], { queryParams: { employee_code, certificate_id } }),
      folds: true,
    },
  ],
};
