/*
 * Maps this area's addresses to pages, each fetched by its own `import()` when the route asks for
 * it; the report's file is imported the same way, but its class goes to `dialogCtrl.open`.
 */
import { dialogAddress } from '../shared/page/dialog-address';
import { guarded } from '../shared/page/guarded';

export default guarded([
  { path: 'notification', above: 'tabs', loadComponent: () => import('./notification.page') },
  { path: 'chat-discussion/:id', above: 'collaboration/notification', loadComponent: () => import('./chat-discussion.page') },
  { path: 'chat-create', above: 'collaboration/notification', loadComponent: () => import('./chat-create.page') },
  { path: 'chat-group/:id', above: 'collaboration/chat-discussion/:id', loadComponent: () => import('./chat-group.page') },
  dialogAddress('chat-report', async ({ dialogCtrl }) => dialogCtrl.open((await import('./chat-report.page')).ChatReportPage)),
]);
