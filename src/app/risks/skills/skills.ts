/*
 * Describes an employee's skills as data for the shared record pages: one card of fields that
 * cannot be changed, and two related lists whose rows each give a text and a link. The links carry
 * the employee's code in the query, next to what the target page needs to find or show the line.
 */
import { inject } from '@angular/core';
import { Router } from '@angular/router';
import { words } from '../../core/labels';
import type { Field } from '../../shared/form/field';
import type { RecordKind } from '../../shared/records/record-kind';
import { rights } from '../rights';
import { HeldCertificate, Skill, SkillsService } from './skills.service';

/**
 * Used twice: as the form of the certificate page and as the list of values put into its address.
 * A field added here therefore travels in the query as well.
 */
export const certificateFields: Field<HeldCertificate>[] = [
  { key: 'certificate_name', label: 'NAME' },
  { key: 'certificate_number', label: 'CERTIFICATE_P.NUMBER' },
  { key: 'certificate_renewal_issue_date', label: 'CERTIFICATE_P.ISSUE_DATE' },
  { key: 'certificate_renewal_expiration_date', label: 'CERTIFICATE_P.EXPIRATION_DATE' },
  { key: 'certificate_renewal_review_date', label: 'CERTIFICATE_P.REVIEW_DATE' },
];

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
      // The id of the record is the employee's code here, hence the renaming. inject works only in
      // an injection context, so the caller has to run this function inside one.
      link: ({ employee_training_id }, { id: employee_code }) =>
        inject(Router).createUrlTree(['/risks/skills-trainings'], { queryParams: { employee_code, employee_training_id } }),
      folds: true,
      line: { key: 'employee_training_id' },
    },
    {
      title: 'CERTIFICATES',
      rows: 'certificates',
      text: ({ certificate_number, certificate_name }) => words(certificate_number, certificate_name),
      link(certificate, { id: employee_code }) {
        // Makes pairs of key and value, which become the query: number 31 gives
        // certificate_number=31. A certificate without a renewal has undefined dates, and the
        // router drops those from the address.
        const shown = certificateFields.map(({ key }) => [key, certificate[key]]);
        const queryParams = { employee_code, ...Object.fromEntries(shown) };
        return inject(Router).createUrlTree(['/risks/skills-certificates'], { queryParams });
      },
      folds: true,
    },
  ],
};
