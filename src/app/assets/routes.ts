/*
 * Builds the route table of the assets area, from the routes of lists, from record kinds through
 * recordRoutes, and from entries written out for pages outside that pattern. The pages named here
 * are loaded by dynamic import, so their code is fetched when a route is first opened. An entry
 * may name the page above it, with placeholders such as :id for the record it belongs to. The
 * whole array passes through guarded before the router gets it.
 */
import { guarded } from '../shared/page/guarded';
import { recordRoutes } from '../shared/records/record-kind';
import { calibrations } from './calibrations/calibrations';
import { groups } from './groups/groups';
import { indicatorGroups } from './indicator-groups/indicator-groups';
import { lists } from './lists';
import { moulds } from './moulds/moulds';
import { parameters } from './parameters/parameters';
import { register } from './register/register';
import { repairables } from './repairables/repairable';
import { rights } from './rights';
import { instruments, itAssets } from './special/special-asset';

/**
 * Instruments and IT assets share this loader and thus one page class, so that page must cope with
 * the sections of both kinds.
 */
const specialAsset = () => import('./special/special-asset.page');

/**
 * The router takes the first route that matches, so order matters for paths that overlap. 'oee'
 * and 'oee/:id' don't, as they differ in their number of segments.
 */
export default guarded([
  ...lists,
  { path: 'register-list', loadComponent: () => import('./register/register-list.page') },
  ...recordRoutes(
    register,
    () => import('./register/register.page'),
    () => import('./register/register-create.page'),
  ),
  { path: 'register-details/:id', above: 'assets/register/:id', loadComponent: () => import('./register/register-details.page') },
  { path: 'register-movement', above: 'assets/register/:asset_code', loadComponent: () => import('./register/register-movement.page') },
  { path: 'register-fault-tree/:id', above: 'assets/register/:id', loadComponent: () => import('./register/register-fault-tree.page') },
  { path: 'register-history', above: 'assets/register/:assetCode', loadComponent: () => import('./register/register-history.page') },
  { path: 'register-parameters/:id', above: 'assets/register/:id', loadComponent: () => import('./register/register-parameters.page') },
  { path: 'register-calibrations', above: 'assets/register-list', loadComponent: () => import('./register/register-calibrations.page') },
  { path: 'register-lifecycle', above: 'assets/register/:asset_code', loadComponent: () => import('./register/register-lifecycle.page') },
  ...recordRoutes(groups),
  { path: 'asset-inventory/:id', above: 'assets/asset-inventory-list', loadComponent: () => import('./stock-taking/asset-inventory.page') },
  {
    path: 'asset-inventory-results-list/:id',
    above: 'assets/asset-inventory/:id',
    // The levels form a chain: these results sit above the stock-taking with the same id, and that
    // one sits above the list of stock-takings.
    loadComponent: () => import('./stock-taking/asset-inventory-results-list.page'),
  },
  ...recordRoutes(calibrations),
  {
    path: 'calibrations-detail',
    above: 'assets/calibrations/:calibration_id',
    // The path has no parameter of its own, so the value for :calibration_id in the page above
    // can't come from the path and must reach the route another way.
    loadComponent: () => import('./calibrations/calibrations-detail.page'),
  },
  ...recordRoutes(instruments, specialAsset),
  ...recordRoutes(itAssets, specialAsset),
  ...recordRoutes(
    moulds,
    () => import('./moulds/mould.page'),
    () => import('./moulds/mould-create.page'),
  ),
  { path: 'moulds-history/:id', above: 'assets/moulds/:id', loadComponent: () => import('./moulds/mould-history.page') },
  {
    path: 'moulds-detail',
    above: 'assets/moulds/:asset_code',
    right: rights.moulds,
    // This component is a named export, so it has to be picked out of the module. The other
    // imports here rely on the router taking a module's default export by itself.
    loadComponent: () => import('./moulds/mould-use.component').then((m) => m.MouldUseComponent),
  },
  { path: 'oee', above: 'assets/oee-list', right: rights.oee, loadComponent: () => import('./oee/oee.page') },
  { path: 'oee/:id', above: 'assets/oee-list', loadComponent: () => import('./oee/oee.page') },
  ...recordRoutes(repairables, () => import('./repairables/repairables.page')),
  ...recordRoutes(parameters, () => import('./parameters/parameter.page')),
  ...recordRoutes(indicatorGroups),
]);
