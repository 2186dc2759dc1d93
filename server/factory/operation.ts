/*
 * Builds change, scrap and disposal documents for assets, each with lines and an approval, and the
 * page layout for disposals. The shared makers supply heads, order and approvals; the functions
 * here pick a status and a run of assets by index and turn each asset into a line. Two exported
 * helpers at the end describe an asset as it stands now, one for changes and one for disposals.
 * They are constants, so the default export can run only once the module has loaded.
 */
import type { Documents } from '../documents';
import { label, now, pick, Row } from '../rows';
import type { Codes } from './codes';
import { documentMakers, layout } from './document-makers';
import { Person, roles } from './people';

const CHANGES = 'MOV:Moved to another place,LEN:Lent to another plant,OUT:Taken out of service,BCK:Back in service';
/**
 * Picked by index; scraps start two places further on, so the same index differs between kinds: at
 * 1 a change has 5 and a scrap has 1.
 */
const STATUS = [0, 5, 6, 1, 2, 5, 9, 6];
const REASONS = [
  'The gearbox is worn out, and the manufacturer has not had any spare parts since last year; a repair would cost more than a new machine.',
  'Too small for the new bottles',
];

const head = layout(
  'added_by:Requested by:text:locked,department:Department,added_time:Requested on:text:locked,validated_time:Sold on,type:Kind:text:required',
  { tabs: [{ id: 22, name: 'detail', description: 'Assets', status: 1 }] },
);
/**
 * The tab id must equal that of the tab in head, which ties these fields to it.
 */
const lineFields = layout(
  'asset_id:Asset:text:required,model:Model:text:locked,cur_user_id:Used by:text:required,cur_project_id:Project,is_fixed_asset:Fixed asset,' +
    'book_value:Book value:number:required,start_date:In use since:date,scrap_desciption:Remark,finance_code:Number in the books:text:hidden,photo:Photo:picture',
).fields.map((field) => ({ ...field, tab_id: 22 }));

/** Changes, scraps and disposals of equipment in use. */
export default ({
  people,
  locations,
  assets,
  codes,
  configurations,
}: { people: Person[]; codes: Codes; configurations: Record<string, Record<string, Row[]>> } & Record<'locations' | 'assets', Row[]>) => {
  const [rosa, martin, tina] = people;
  const [operator, manager, technician] = roles;
  const documents = documentMakers(people, locations);
  const { day, newestFirst } = documents;
  const approval = documents.approvals([
    ['Using department', operator, rosa],
    ['Maintenance', technician, tina],
    ['Plant management', manager, martin],
  ]);
  // The second argument stays within 1 to 3, and three steps are listed above.
  const decided = (i: number, status: number) => ({ approval: approval.at(status, 1 + (i % 3)) });
  /** None on new documents, one on most, a dozen on one. */
  const chosen = (i: number, status: number) => assets.slice(i * 4, i * 4 + (i === 3 ? 12 : status && 1 + (i % 2)));
  const asset_type = { asset_type_id: 1, asset_type: label(codes.categories[0]) };
  // Ids follow the order of the text, from 1 to 4, so putting a new kind in the middle would
  // renumber those after it.
  const changeTypes = CHANGES.split(',').map((text, i) => {
    const [code, name] = text.split(':');
    return { id: i + 1, code, name };
  });

  // Assets are taken from position i * 4 on. Index 3 takes twelve, positions 12 to 23, and so
  // shares some with the documents after it; status 0 otherwise takes none. Line ids leave room
  // for 20 lines to a document, which twelve do not exceed.
  const changes = newestFirst(8, (i) => {
    const status = STATUS[i % STATUS.length];
    const type = changeTypes[i % 4];
    return {
      ...documents.head(i, `CH-26-${String(i).padStart(3, '0')}`, '', status),
      ...{ type_id: type.id, type: label(type), ...asset_type, promote_date: day(i - 30) },
      details: chosen(i, status).map((asset, n) => ({
        id: i * 20 + n,
        asset_id: asset.asset_id,
        asset: asset.asset_name,
        change_reason: 'The hall is rebuilt',
        ...inUse(asset, { locations, codes }),
        after_location_id: locations[7].location_id,
        after_location: locations[7].location,
        after_status_id: 2,
        after_status: label(codes.assetStatus[1]),
      })),
      ...decided(i, status),
    };
  });
  const scraps = newestFirst(8, (i) => {
    const status = STATUS[(i + 2) % STATUS.length];
    return {
      ...documents.head(i, `SC-26-${String(i).padStart(3, '0')}`, ['Old fillers', 'After the fire in the warehouse'][i % 2], status),
      ...{ ...asset_type, promote_date: day(i - 30) },
      details: chosen(i, status).map((asset, n) => ({
        id: i * 20 + n,
        asset_id: asset.asset_id,
        asset: asset.asset_name,
        scrap_reason: REASONS[n % 2],
        more_scrap_reason: '',
        used_years: n % 3 ? 12 : 0,
        asset_model: asset.asset_model,
      })),
      ...decided(i, status),
    };
  });
  // scraps and disposals share their page: no id may stand for both
  const disposals = newestFirst(8, (i) => {
    const status = STATUS[i % STATUS.length];
    // The id in the second spread has to come after the head to replace its id. In the lines, too,
    // the later fields win: book_value becomes 0 where the helper leaves null.
    return {
      ...documents.head(i, `DI-26-${String(i).padStart(3, '0')}`, '', status),
      ...{ id: 100 + i, department_id: 2, department: locations[1].location, validated_time: i % 2 ? now(i, '10:00:00') : null, type: 1 },
      details: chosen(i, status).map((asset, n) => ({ ...disposed(asset, { people, locations }), id: i * 20 + n, book_value: 0 })),
      ...decided(i, status),
    };
  });

  const operation = {
    changes: { page_id: 112, rows: changes, approval: approval.blank },
    scraps: { page_id: 113, rows: scraps, approval: approval.blank },
    disposals: { page_id: 113, rows: disposals, approval: approval.blank },
  } satisfies Record<string, Documents>;
  // Head and line fields form one list, while the tabs come from head. The configurations are
  // copied, so the object handed in keeps its own entry for 113.
  const disposal = { ...head, fields: [...head.fields, ...lineFields] };
  return { operation, changeTypes, configurations: { ...configurations, 113: disposal } };
};

/** Where an asset is, and how. */
export const inUse = (asset: Row, { locations, codes }: { locations: Row[]; codes: Codes }): Row => ({
  pre_location_id: asset.location_id,
  pre_location: pick(locations, 'location_id', asset.location_id).location,
  pre_status_id: asset.asset_status,
  pre_status: label(pick(codes.assetStatus, 'id', asset.asset_status)),
  asset_model: asset.asset_model,
});

/** A line of a disposal, as the register fills it. Some assets have neither user nor project. */
export const disposed = (asset: Row, { people, locations }: { people: Person[]; locations: Row[] }): Row => {
  // An id divisible by 3 gets an empty user: asset 6 has null as cur_user_id, asset 7 the person
  // responsible for it.
  const user = asset.asset_id % 3 ? pick(people, 'employee_id', asset.asset_responsible_id) : {};
  return {
    ...{ asset_id: asset.asset_id, code: asset.asset_code, name: asset.asset_name, model: asset.asset_model },
    ...{ is_fixed_asset: 'Y', start_date: asset.asset_service_start_date, scrap_desciption: '', book_value: null },
    ...{ cur_user_id: user.employee_id ?? null, cur_user: label(user, 'employee_'), cur_project_id: null, cur_project: '' },
    ...{ cur_location_id: asset.location_id, cur_location: pick(locations, 'location_id', asset.location_id).location },
  };
};
