import { documentRoutes } from '../shared/life-cycle/document-routes';
import { guarded } from '../shared/page/guarded';
import { arrival } from './arrival';
import { project } from './project';
import { purchase } from './purchase';

export default guarded([
  ...documentRoutes('projects', project),
  ...documentRoutes('purchases', purchase),
  ...documentRoutes('arrivals', arrival),
]);
