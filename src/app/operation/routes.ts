import { inject } from '@angular/core';
import { configuredRoutes, documentRoutes } from '../shared/approved-documents/document-routes';
import { SelectsService } from '../shared/approved-documents/selects.service';
import { guarded } from '../shared/page/guarded';
import type { Picker } from '../shared/pickers/picker.component';
import { change } from './change';
import { disposal } from './disposal';
import { scrap } from './scrap';

const departments = (selects: SelectsService): Picker => ({
  title: '选择部门',
  browse: selects.browse('lf_departments'),
  result: ({ id, code, label, status, director_id, director }) => ({ id, code, label, status, director_id, director }),
});

export default guarded([
  ...documentRoutes('changes', change),
  ...documentRoutes('scraps', scrap),
  ...configuredRoutes('disposal-list', 'disposal', disposal),
  { path: 'disposal/:code/details', above: 'operation/disposal/:code', loadComponent: () => import('./disposal-lines.page') },
  { path: 'disposal/:code/details/:line', above: 'operation/disposal/:code', loadComponent: () => import('./disposal-lines.page') },
  // Dialogs that also have an address of their own; `data` stands in for what their callers hand them.
  {
    path: 'op-asset-select-modal',
    above: 'tabs',
    data: { select_type: 'multi', list_type: '', filter_status: null },
    loadComponent: () => import('../shared/pickers/search-operation-asset.component').then((m) => m.OpAssetSelectModalPage),
  },
  {
    path: 'department-select-modal',
    above: 'tabs',
    resolve: { picker: () => departments(inject(SelectsService)) },
    loadComponent: () => import('../shared/pickers/picker.component').then((m) => m.PickerComponent),
  },
]);
