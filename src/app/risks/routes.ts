/*
 * Builds the routes of the risks area as one array and passes it through guarded. Kinds of records
 * get their routes from recordRoutes, pages that read their query go through byQuery, and the
 * others are written out or come from lists. The pages named here are loaded by dynamic import, so
 * their code is fetched when needed.
 */
import type { Route } from '@angular/router';
import { dialogAddress } from '../shared/page/dialog-address';
import { guarded } from '../shared/page/guarded';
import type { PageRoute } from '../shared/page/page-route';
import { recordRoutes } from '../shared/records/record-kind';
import { lists } from './lists';
import { certificates, tests } from './renewable/kinds';
import { skills } from './skills/skills';
import { workPermits } from './work-permits/work-permit-type';

/** Pages that go by their query. Some addresses carry an id as well, which means nothing. */
const byQuery = (path: string, above: string, loadComponent: Route['loadComponent'], data = {}): PageRoute[] =>
  [path, `${path}/:id`].map((address) => ({ path: address, above, data, loadComponent }));

/**
 * The Angular router takes the first route that matches, so the place of a group in this array
 * counts. byQuery turns 'tests-detail' into two routes, 'tests-detail' and 'tests-detail/:id',
 * with the same page and data. Certificates and tests share renewal.page, and the kind in data
 * tells it which of the two it serves.
 */
export default guarded([
  ...lists,
  ...recordRoutes(certificates),
  ...byQuery('certificate-detail', 'risks/certificate/:certificate_id', () => import('./renewable/renewal.page'), { kind: certificates }),
  ...recordRoutes(tests),
  ...byQuery('tests-detail', 'risks/tests/:test_id', () => import('./renewable/renewal.page'), { kind: tests }),
  ...recordRoutes(skills),
  ...byQuery('skills-trainings', 'risks/skills/:employee_code', () => import('./skills/skills-trainings.page')),
  { path: 'skills-certificates', above: 'risks/skills/:employee_code', loadComponent: () => import('./skills/skills-certificates.page') },
  { path: 'trainings-list', loadComponent: () => import('./trainings/trainings-list.page') },
  { path: 'trainings/:id', above: 'risks/trainings-list', loadComponent: () => import('./trainings/trainings.page') },
  { path: 'exams/:id', above: 'risks/exams-list', loadComponent: () => import('./exams/exams.page') },
  ...recordRoutes(workPermits, () => import('./work-permits/work-permits.page')),
  ...byQuery('work-permits-detail', 'risks/work-permits/:wp_code', () => import('./work-permits/work-permits-detail.page')),
  // Dialogs that also have an address of their own.
  dialogAddress('certificate-type', ({ pickers }) => pickers.certificateType()),
  dialogAddress('tests-type', ({ pickers }) => pickers.testType()),
  dialogAddress('exams-questions', async ({ dialogCtrl }) =>
    dialogCtrl.open((await import('./exams/exams-questions.page')).ExamsQuestionsPage, { questions: [] }),
  ),
]);
