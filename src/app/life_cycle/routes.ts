/*
 * Builds the route table of the life cycle area by spreading what the shared helpers return for a
 * kind of document into one array, which then passes through `guarded` as a whole. The last two
 * entries come from `documentList`, whose result is put in as a single element and therefore not
 * spread.
 */
import { configuredRoutes, documentList, documentRoutes } from '../shared/approved-documents/document-routes';
import { guarded } from '../shared/page/guarded';
import { acceptance, acceptanceList } from './acceptance';
import { arrival } from './arrival';
import { installation } from './installation';
import { preAcceptance } from './pre-acceptance';
import { preliminaryAcc } from './preliminary-acc';
import { project } from './project';
import { purchase } from './purchase';
import { unpacks } from './unpack';

export default guarded([
  ...documentRoutes('projects', project),
  ...documentRoutes('purchases', purchase),
  ...documentRoutes('arrivals', arrival),
  ...documentRoutes('installations', installation),
  ...documentRoutes('acceptances', acceptance),
  ...configuredRoutes('pre-acceptance-list', 'pre-acceptance', preAcceptance),
  ...configuredRoutes('preliminary-acc-list', 'preliminary-acc', preliminaryAcc),
  documentList('acceptance-list', acceptanceList),
  documentList('unpack-list', unpacks),
]);
