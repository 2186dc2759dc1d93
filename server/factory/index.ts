import { now, type Row } from '../store';
import { makeThreads } from './chat';
import { makeCodes } from './codes';
import { makePeople, specialities } from './people';
import { picture } from './pictures';
import { makeAssets, makeLocations, makeParameters } from './plant';
import { makeCertificates, makePermits, makePermitTypes } from './safety';
import { makeContracts, makeSpareParts, makeStocks, makeSuppliers } from './stock';
import { makeDocuments, makeErrorMessages, makePlans, makeRequests, makeTasks, makeWorkOrders } from './work';

export type { Person } from './people';

/** One factory: all records, referring to each other by their ids. Each server has its own. */
export function makeFactory() {
  const codes = makeCodes();
  const people = makePeople();
  const locations = makeLocations();
  const suppliers = makeSuppliers();
  const contracts = makeContracts(suppliers, locations);
  const stocks = makeStocks();
  const spareParts = makeSpareParts(suppliers, stocks);
  const assets = makeAssets(locations, codes, people, suppliers);
  const parameters = makeParameters(assets);
  const tasks = makeTasks();
  const plans = makePlans(assets, tasks);
  const workOrders = makeWorkOrders({ assets, people, codes, tasks, plans, parameters, spareParts });
  const { requests, declined } = makeRequests({ assets, people }, workOrders);
  const notifications: Row[] = [];
  const errorMessages = makeErrorMessages();
  const documents = makeDocuments(assets);
  const permitTypes = makePermitTypes();
  const permits = makePermits(workOrders, permitTypes);
  const certificates = makeCertificates(people);
  const approvals = makeApprovals(assets);
  const threads = makeThreads(people);
  /** Uploaded ones, each with the kind and the id of its record. */
  const files = makeFiles(workOrders, requests);
  const exchanges: Row[] = [];
  return {
    codes,
    people,
    locations,
    suppliers,
    contracts,
    stocks,
    spareParts,
    assets,
    parameters,
    tasks,
    plans,
    errorMessages,
    documents,
    permitTypes,
    permits,
    certificates,
    approvals,
    threads,
    files,
    exchanges,
    specialities,
    workOrders,
    requests,
    declined,
    notifications,
  };
}

export type Factory = ReturnType<typeof makeFactory>;

/** Documents that wait for the manager. */
const makeApprovals = (assets: Row[]): Row[] =>
  [assets[12], assets[40]].map((asset, i) => ({
    employee_id: 2,
    type: i ? 'asset_disposal' : 'asset_movement',
    record_code: asset.asset_code,
    record_name: asset.asset_name,
    record_status: 5,
    time: now(-1 - i, '10:20:00'),
  }));

/** Photos that were taken when the failure was reported. */
const makeFiles = (workOrders: Row[], requests: Row[]): Row[] => {
  const photo = (kind: string, owner: number) => ({ kind, owner, name: 'machine.jpg', ext: 'jpg', base64: picture('machine').address });
  const reported = requests.filter((_, i) => i % 4 === 1);
  return [
    ...reported.map((r) => photo('request', r.mr_id)),
    ...reported.filter((r) => r.wo_id).map((r) => photo('wo', r.wo_id)),
    photo('wo', workOrders[0].wo_id),
  ].map((file, i) => ({
    id: i + 1,
    ...file,
  }));
};

/** The record with an id; an empty one when there is none. */
export const pick = (rows: Row[], field: string, id: unknown): Row =>
  (id ? rows.find((row) => String(row[field]) === String(id)) : undefined) ?? {};

/** Code and name, as labels show a record. */
export const label = (row: Row, prefix = ''): string => [row[`${prefix}code`], row[`${prefix}name`]].filter(Boolean).join(' ');
