/*
 * Serves movements, profiles and the repairables themselves, and lets a movement take effect when
 * it is finished. The PUT call writes the body into the movement and, on the change to status 6,
 * hands it to `finish`. That either adds a repairable to both `assets` and `repairables` or sets
 * the new place of a known one. The views look up names by id when they are read, so they follow
 * such changes.
 */
import type { Factory } from '../factory';
import { NATURE } from '../factory/assets';
import { flat, label, nextId, now, pick, Row } from '../rows';
import { Area, done, Entry, find } from '../store';
import { assetView } from './views';

/** Repairables, the profiles after which they are made, and their movements. */
export default (factory: Factory): Area => {
  const { assets, codes, documents, parameters, profiles, repairables, repairableMovements, spareParts, stocks, suppliers, workOrders } =
    factory;
  // `kind` names the result and `prefix` the source: 'fl' with 'asset_' gives `fl_code` from
  // `asset_code`. An empty prefix reads plain `code` and `name`. Missing values become empty
  // texts.
  const codeAndName = (kind: string, record: Row, prefix: string) => ({
    [`${kind}_code`]: record[`${prefix}code`] ?? '',
    [`${kind}_name`]: record[`${prefix}name`] ?? '',
  });
  const supplier = (kind: string, id: unknown) => codeAndName(kind, pick(suppliers, 'supplier_id', id), 'supplier_');
  const store = (id: unknown) => label(pick(stocks, 'id', id));

  const movements: Entry = {
    path: 'stock/movements',
    key: 'movement_id',
    id: 'movement_id',
    rows: repairableMovements,
    filter: { movement_status: 'movement_status' },
    // The ids stay in the result beside the names found through them. `repairable_id` is looked up
    // among all assets, as is the functional location.
    view: (movement) => ({
      ...movement,
      ...codeAndName('profile', pick(profiles, 'profile_id', movement.profile_id), 'asset_'),
      ...codeAndName('repairable', pick(assets, 'asset_id', movement.repairable_id), 'asset_'),
      ...supplier('supplier', movement.supplier_id),
      ...codeAndName('fl', pick(assets, 'asset_id', movement.movement_to_fl_id), 'asset_'),
      ...codeAndName('stock', pick(stocks, 'id', movement.movement_to_stock_id), ''),
      wo_name: pick(workOrders, 'wo_id', movement.wo_id).wo_name ?? '',
      movement_location: store(movement.movement_location_id),
    }),
    create: () => ({ movement_creation_time: now() }),
  };
  /** What a finished movement changes: a new repairable is there, or one is elsewhere. */
  const finish = (movement: Row) => {
    // Type 0 brings a new repairable into being, made after the profile; any other type moves an
    // existing one. The type is converted first, as it may come from a body as text.
    if (Number(movement.movement_type) === 0) {
      const profile = pick(profiles, 'profile_id', movement.profile_id);
      const repairable = {
        asset_id: nextId(assets, 'asset_id'),
        asset_code: movement.new_repairable_code,
        asset_name: profile.asset_name ?? '',
        asset_nature: NATURE.repairable,
        asset_serial_number: movement.repairable_sn,
        profile_id: movement.profile_id,
        in_organization: 1,
      };
      // The same object goes into both lists, so a later change made through one shows in the
      // other. A copy would let them drift apart.
      assets.push(repairable);
      repairables.push(repairable);
      return;
    }
    const place = movement.movement_to;
    // All three fields are set each time, so the former place is cleared. A move to 'supplier'
    // gives `in_organization` 0, `at_fl_id` null and the id of the supplier; a move to
    // 'to_workshop' gives 2 and two nulls.
    Object.assign(pick(assets, 'asset_id', movement.repairable_id), {
      in_organization: ({ to_warehouse: 1, to_workshop: 2 } as Row)[place] ?? 0,
      at_fl_id: place === 'to_functional_location' ? movement.movement_to_fl_id : null,
      at_supplier_id: place === 'supplier' ? movement.supplier_id : null,
    });
  };

  return {
    entries: [
      movements,
      {
        path: 'stock/profiles',
        key: 'asset_code',
        id: 'profile_id',
        rows: profiles,
        view: (profile) => {
          // Builds both field names from the kind: 'class' reads `asset_class_id` and gives
          // `asset_class_code` and `asset_class_name`.
          const of = (kind: string, list: Row[]) => codeAndName(`asset_${kind}`, pick(list, 'id', profile[`asset_${kind}_id`]), '');
          return {
            ...profile,
            ...supplier('manufacturer', profile.manufacturer_id),
            ...of('category', codes.categories),
            ...of('class', codes.classes),
            ...of('type', codes.assetTypes),
            category: label(pick(codes.categories, 'id', profile.asset_category_id)),
            class: label(pick(codes.classes, 'id', profile.asset_class_id)),
            type: label(pick(codes.assetTypes, 'id', profile.asset_type_id)),
            stock_location: store(profile.location_id),
          };
        },
        // A choice list needs an id and a label, the ordinary table only code and name.
        row: (profile, { query }) =>
          query.data_type === 'select'
            ? { id: profile.profile_id, label: label(profile, 'asset_') }
            : { asset_code: profile.asset_code, asset_name: profile.asset_name },
        sections: ({ profile_id }) => ({
          repairables: repairables
            .filter((r) => r.profile_id === profile_id)
            .map(({ asset_code, asset_serial_number }) => ({ asset_code, asset_serial_number })),
        }),
        create: (_body, { user }) => ({ asset_creation_time: now(), asset_creator: label(user, 'employee_') }),
      },
      {
        path: 'assets/repairables',
        key: 'asset_code',
        id: 'asset_id',
        rows: repairables,
        view(asset) {
          // `class` is a reserved word and can't be a variable, hence the new name. The three are
          // taken out of `record` so that they appear only under their `asset_` names.
          const { category, class: asset_class, type, ...record } = flat(assetView(factory, asset));
          // An asset that stands at no functional location gets null for code and name.
          const place = pick(assets, 'asset_id', asset.at_fl_id);
          return {
            ...record,
            asset_category: category,
            asset_class,
            asset_type: type,
            fl_code: place.asset_code ?? null,
            fl_name: place.asset_name ?? null,
          };
        },
        row: (asset) => {
          return {
            ...asset,
            id: asset.asset_id,
            code: asset.asset_code,
            name: asset.asset_name,
            label: label(asset, 'asset_'),
            at_supplier: label(pick(suppliers, 'supplier_id', asset.at_supplier_id), 'supplier_') || null,
          };
        },
        // The bill of materials is worked out, not stored: a part belongs to it when both ids add
        // up to a multiple of 9. Asset 14 gets parts 4, 13 and 22, if they exist, with quantities
        // 1, 2 and 3 in the order of the list. The same ids thus give the same list each time.
        sections: (asset) => ({
          parameter: parameters.filter((p) => p.asset_id === asset.asset_id).map(flat),
          documents: documents.filter((d) => d.asset_id === asset.asset_id),
          bom: spareParts
            .filter((part) => (part.sp_id + asset.asset_id) % 9 === 0)
            .map(({ sp_id, sp_code, sp_name }, i) => ({ sp_id, sp_code, sp_name, bom_detail_qty: i + 1 })),
        }),
      },
    ],
    special: {
      'PUT stock/movements/:id'(call) {
        const movement = find(movements, call.args[0]);
        // This must be worked out before the body is written, since afterwards the old status is
        // gone. Going from 5 to 6 finishes the movement; sending 6 again does not, so no second
        // repairable is made. A body without a status gives NaN and finishes nothing.
        const isFinished = Number(movement.movement_status) !== 6 && Number(call.body.movement_status) === 6;
        Object.assign(movement, call.body);
        // Runs after the assignment, so that it sees values that came with the same body, such as
        // the code of the new repairable.
        if (isFinished) finish(movement);
        return { data: done(call) };
      },
    },
  };
};
