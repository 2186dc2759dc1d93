import { guarded } from '../shared/page/guarded';

export default guarded([
  { path: 'notification', loadComponent: () => import('./notification.page') },
  { path: 'chat-discussion/:id', loadComponent: () => import('./chat-discussion.page') },
  { path: 'chat-create', loadComponent: () => import('./chat-create.page') },
  { path: 'chat-group/:id', loadComponent: () => import('./chat-group.page') },
  { path: 'chat-report', loadComponent: () => import('./chat-report.page').then((m) => m.ChatReportPage) },
]);
