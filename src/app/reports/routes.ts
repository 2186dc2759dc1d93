/*
 * Leads the paths of all report types to one page, told apart by the `type` in the route's data.
 */
import { guarded } from '../shared/page/guarded';
import type { ReportType } from './report.service';

/**
 * Only a path with a parameter, here that of a customised report, names the list as the page above
 * it.
 */
const report = (path: string, type: ReportType) => ({
  path,
  above: path.includes(':') ? 'reports/report-customized-list' : undefined,
  data: { type },
  loadComponent: () => import('./report.page'),
});

export default guarded([
  report('report-dashboard', 'dashboard'),
  report('report-monthly-digest', 'monthly_digest'),
  report('report-costs', 'costs'),
  report('report-preventive-maintenance', 'preventive_maintenance'),
  report('report-failure-analysis', 'failure_analysis'),
  report('report-customized-details/:id', 'customized'),
  { path: 'report-customized-list', loadComponent: () => import('./report-customized-list.page') },
]);
