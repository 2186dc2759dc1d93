import type { Route } from '@angular/router';
import { dialogAddress } from '../shared/page/dialog-address';
import { guarded } from '../shared/page/guarded';
import type { PageRoute } from '../shared/page/page-route';
import { recordRoutes } from '../shared/records/record-kind';
import { lists } from './lists';
import { RenewableKind, certificates, tests } from './renewable/kinds';
import { workPermits } from './work-permits/work-permit-type';

/** A page that writes a new record when its address names none. */
const withAndWithoutId = (path: string, above: string, loadComponent: Route['loadComponent'], data = {}, writes?: number): PageRoute[] => [
  { path, above, writes, data, loadComponent },
  { path: `${path}/:id`, above, data, loadComponent },
];
const renewable = (kind: RenewableKind) => [
  ...withAndWithoutId(kind.path, `risks/${kind.path}-list`, () => import('./renewable/record.page'), { kind }, kind.right),
  ...withAndWithoutId(`${kind.path}-detail`, `risks/${kind.path}/:${kind.prefix}_id`, () => import('./renewable/renewal.page'), { kind }),
];

export default guarded([
  ...lists,
  ...renewable(certificates),
  ...renewable(tests),
  { path: 'skills/:id', above: 'risks/skills-list', loadComponent: () => import('./skills/skills.page') },
  ...withAndWithoutId('skills-trainings', 'risks/skills/:employee_code', () => import('./skills/skills-trainings.page')),
  { path: 'skills-certificates', above: 'risks/skills/:employee_code', loadComponent: () => import('./skills/skills-certificates.page') },
  { path: 'trainings-list', loadComponent: () => import('./trainings/trainings-list.page') },
  { path: 'trainings/:id', above: 'risks/trainings-list', loadComponent: () => import('./trainings/trainings.page') },
  { path: 'exams/:id', above: 'risks/exams-list', loadComponent: () => import('./exams/exams.page') },
  ...recordRoutes(workPermits, () => import('./work-permits/work-permits.page')),
  ...withAndWithoutId('work-permits-detail', 'risks/work-permits/:wp_code', () => import('./work-permits/work-permits-detail.page')),
  // Dialogs that also have an address of their own.
  dialogAddress('certificate-type', ({ pickers }) => pickers.certificateType()),
  dialogAddress('tests-type', ({ pickers }) => pickers.testType()),
  {
    path: 'exams-questions',
    above: 'risks/exams-list',
    data: { questions: [] },
    loadComponent: () => import('./exams/exams-questions.page').then((m) => m.ExamsQuestionsPage),
  },
]);
