/*
 * Builds the route table of the maintenance area and passes it through `guarded`. Page routes name
 * in `above` the page that their way back leads to, and some carry a `right`, given as a number or
 * as a function of the user. Improvements and incidents share their two pages and differ by the
 * `kind` in the route's data. Pages and dialogs are imported only when their address is opened.
 */
import { inject } from '@angular/core';
import type { Params } from '@angular/router';
import type { UserService } from '../core/user.service';
import { dialogAddress } from '../shared/page/dialog-address';
import { guarded } from '../shared/page/guarded';
import type { PageRoute } from '../shared/page/page-route';
import { ImprovementKind, improvements, incidents } from './improvements/improvement';
import { levelOnWork, rights } from './rights';
import { WorkOrderSettings } from './work-order-settings';

/** Who may open the form: who has a grant, and who follows up an alarming reading of a work order that he works on. */
const createsWork = (user: UserService, { wo_previous_wo_id }: Params) => {
  // `inject` throws outside an injection context, so this function must be called within one and
  // can't fetch the settings after an `await`.
  const { steps, workflows } = inject(WorkOrderSettings);
  // Either grant is enough: a level above 0 in the follow-up workflow, or an entry for the
  // creating step on whatever page. Both numbers are 5, but one counts workflows and the other
  // steps.
  const isGranted = user.getWorkflow(workflows.followUp) > 0 || user.user.jsWorflows.some(({ valid_id }) => valid_id === steps.create);
  // Without a grant, a previous work order must be named and the higher of the two work rights
  // must be exactly 2. Rights 1 and 2 open the form; rights 1 and 1 don't, nor does 2 without the
  // parameter.
  return isGranted || (!!wo_previous_wo_id && levelOnWork(user) === 2);
};

/** Routes whose way back leads to the same page. */
const below = (above: string, routes: PageRoute[]): PageRoute[] => routes.map((route) => ({ above, ...route }));

/**
 * A function, so that the import waits until a route asks for the page; the three list addresses
 * share it.
 */
const listed = () => import('./improvements/improvement-list.page');
const opened = () => import('./improvements/improvement.page');
const ofKind = (kind: ImprovementKind): PageRoute[] => {
  // Asks for the grant on this kind's own page, so a user may create incidents without being able
  // to create improvements. It uses `inject` and needs an injection context, like `createsWork`.
  const right = (user: UserService) => user.getJsWorkflow(inject(WorkOrderSettings).steps.create, kind.page_id) === 1;
  // Gives six routes for a kind: three lists that lead back to the tabs, and three record
  // addresses that lead back to the list. `main/create` has to stay before `main/:code`, because
  // the router takes the first match and would read "create" as a code. Only the two routes
  // without a code ask for the right.
  return [
    ...below('tabs', [
      { path: kind.path, loadComponent: listed },
      { path: `${kind.path}/list`, loadComponent: listed },
      { path: `${kind.path}/list/:type`, loadComponent: listed },
    ]),
    ...below(`maintenance/${kind.path}/list`, [
      { path: `${kind.path}/main`, right, loadComponent: opened },
      { path: `${kind.path}/main/create`, right, loadComponent: opened },
      { path: `${kind.path}/main/:code`, loadComponent: opened },
    ]),
  ].map((route) => ({ ...route, data: { kind } }));
};

/**
 * Paths are relative to this area, while `above` holds an address from the root, such as
 * `maintenance/history-list`. Renaming a path therefore means changing the `above` of the routes
 * that lead back to it as well.
 */
export default guarded([
  ...below('tabs', [
    { path: 'work-order-list', loadComponent: () => import('./orders/work-order-list.page') },
    { path: 'work-order-list/:id', loadComponent: () => import('./orders/work-order-list.page') },
    { path: 'permits-list', loadComponent: () => import('./permits/permits-list.page') },
    { path: 'history-list', loadComponent: () => import('./history/history-list.page') },
  ]),
  ...below('maintenance/work-order-list', [
    { path: 'work-order-create', right: createsWork, loadComponent: () => import('./orders/work-order-create.page') },
    { path: 'work-order-not-synced', loadComponent: () => import('./orders/work-order-not-synced.page') },
    { path: 'work-order-not-synced/:id', loadComponent: () => import('./orders/work-order-not-synced.page') },
    { path: 'work-order-execute', loadComponent: () => import('./execution/work-order-execute.page') },
    { path: 'work-order-execute/:id', loadComponent: () => import('./execution/work-order-execute.page') },
  ]),
  ...below('maintenance/permits-list', [
    { path: 'permits-create', right: rights.permits, loadComponent: () => import('./permits/permits-create.page') },
    {
      path: 'permits-create/:permit_id',
      above: 'maintenance/permits/:permit_id',
      right: rights.permits,
      // The same page as for a new permit, but its way back is the permit instead of the list:
      // `below` spreads the route after its default, so the route's own `above` wins.
      loadComponent: () => import('./permits/permits-create.page'),
    },
    { path: 'permits/:id', loadComponent: () => import('./permits/permits.page') },
  ]),
  { path: 'history/:wo_id', above: 'maintenance/history-list', loadComponent: () => import('./history/history.page') },
  {
    path: 'history/:wo_id/:kind/:code',
    above: 'maintenance/history/:wo_id',
    loadComponent: () => import('./history/history-line.page'),
  },
  ...ofKind(improvements),
  ...ofKind(incidents),
  // Dialogs that also have an address of their own.
  dialogAddress('work-order-filter', async ({ dialogCtrl }) =>
    dialogCtrl.open((await import('./orders/work-order-filter.page')).WorkOrderFilterPage, { page: 'wo' }),
  ),
  dialogAddress('work-order-freetables', async ({ dialogCtrl }) =>
    dialogCtrl.open((await import('./execution/work-order-freetables.page')).WorkOrderFreetablesPage, { data: { title: '' } }),
  ),
  dialogAddress('work-order-freetables-form', async ({ dialogCtrl }) =>
    dialogCtrl.open((await import('./execution/work-order-freetables-form.page')).WorkOrderFreetablesFormPage),
  ),
  dialogAddress('work-order-asset-sop', async ({ dialogCtrl }) =>
    dialogCtrl.open((await import('./execution/work-order-asset-sop.page')).WorkOrderAssetSopPage),
  ),
  dialogAddress('work-order-permits-checkbox', async ({ dialogCtrl }) =>
    dialogCtrl.open((await import('./permits/work-order-permits-checkbox.page')).WorkOrderPermitsCheckboxPage, {
      data: { line_name: '', line_option: [] },
    }),
  ),
  dialogAddress('work-order-confirm-multi', async ({ dialogCtrl }) =>
    dialogCtrl.open((await import('./orders/work-order-confirm-multi.page')).WorkOrderConfirmMultiPage),
  ),
  dialogAddress('collect-task-modal', async ({ dialogCtrl }) =>
    dialogCtrl.open((await import('./execution/collect-task-modal.page')).CollectTaskModelPage),
  ),
  dialogAddress('work-order-reassignment', async ({ dialogCtrl }) =>
    dialogCtrl.open((await import('./execution/work-order-reassignment.page')).WorkOrderReassignmentPage),
  ),
  dialogAddress('work-order-evaluation', async ({ dialogCtrl }) =>
    dialogCtrl.open((await import('../shared/work-order/work-order-evaluation.page')).WorkOrderEvaluationPage),
  ),
]);
