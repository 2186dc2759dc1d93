/*
 * Lists the addresses for changes, scraps and disposals, all wrapped in one call of `guarded`. The
 * first two kinds get their routes from `documentRoutes`, disposals from `configuredRoutes` plus
 * two entries for their lines.
 */
import { configuredRoutes, documentRoutes } from '../shared/approved-documents/document-routes';
import { SelectsService } from '../shared/approved-documents/selects.service';
import { dialogAddress } from '../shared/page/dialog-address';
import { guarded } from '../shared/page/guarded';
import type { Picker } from '../shared/pickers/picker.component';
import { change } from './change';
import { disposal } from './disposal';
import { scrap } from './scrap';

const departments = (selects: SelectsService): Picker => ({
  title: '选择部门 · DEPARTMENT',
  browse: selects.browse('lf_departments'),
  // Passes on just these six properties of the chosen row; whatever else the server sent is
  // dropped here.
  result: ({ id, code, label, status, director_id, director }) => ({ id, code, label, status, director_id, director }),
});

/**
 * Both detail addresses of a disposal load the same page, once with a `:line` and once without,
 * and both name the disposal itself as the page above them.
 */
export default guarded([
  ...documentRoutes('changes', change),
  ...documentRoutes('scraps', scrap),
  ...configuredRoutes('disposal-list', 'disposal', disposal),
  { path: 'disposal/:code/details', above: 'operation/disposal/:code', loadComponent: () => import('./disposal-lines.page') },
  { path: 'disposal/:code/details/:line', above: 'operation/disposal/:code', loadComponent: () => import('./disposal-lines.page') },
  // Dialogs that also have an address of their own.
  dialogAddress('op-asset-select-modal', ({ pickers }) => pickers.operationAssets({ list_type: '', filter_status: null })),
  dialogAddress('department-select-modal', ({ injector, pickers }) => pickers.pick(departments(injector.get(SelectsService)))),
]);
