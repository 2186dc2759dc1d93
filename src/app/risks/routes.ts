import type { Route } from '@angular/router';
import { dialogAddress } from '../shared/page/dialog-address';
import { guarded } from '../shared/page/guarded';
import { RenewableKind, certificates, tests } from './renewable/kinds';

/** A page that writes a new record when its address names none. */
const withAndWithoutId = (path: string, loadComponent: Route['loadComponent'], data = {}) =>
  [path, `${path}/:id`].map((path) => ({ path, data, loadComponent }));
const renewable = (kind: RenewableKind) => [
  ...withAndWithoutId(kind.path, () => import('./renewable/record.page'), { kind }),
  ...withAndWithoutId(`${kind.path}-detail`, () => import('./renewable/renewal.page'), { kind }),
];

export default guarded([
  { path: 'certificate-list', loadComponent: () => import('./renewable/certificate-list.page') },
  { path: 'tests-list', loadComponent: () => import('./renewable/tests-list.page') },
  ...renewable(certificates),
  ...renewable(tests),
  { path: 'skills-list', loadComponent: () => import('./skills/skills-list.page') },
  { path: 'skills/:id', loadComponent: () => import('./skills/skills.page') },
  ...withAndWithoutId('skills-trainings', () => import('./skills/skills-trainings.page')),
  { path: 'skills-certificates', loadComponent: () => import('./skills/skills-certificates.page') },
  { path: 'trainings-list', loadComponent: () => import('./trainings/trainings-list.page') },
  { path: 'trainings/:id', loadComponent: () => import('./trainings/trainings.page') },
  { path: 'exams-list', loadComponent: () => import('./exams/exams-list.page') },
  { path: 'exams/:id', loadComponent: () => import('./exams/exams.page') },
  { path: 'work-permits-list', loadComponent: () => import('./work-permits/work-permits-list.page') },
  ...withAndWithoutId('work-permits', () => import('./work-permits/work-permits.page')),
  ...withAndWithoutId('work-permits-detail', () => import('./work-permits/work-permits-detail.page')),
  // Dialogs that also have an address of their own.
  dialogAddress('certificate-type', ({ pickers }) => pickers.certificateType()),
  dialogAddress('tests-type', ({ pickers }) => pickers.testType()),
  {
    path: 'exams-questions',
    data: { questions: [] },
    loadComponent: () => import('./exams/exams-questions.page').then((m) => m.ExamsQuestionsPage),
  },
]);
