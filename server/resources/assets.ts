/*
 * Answers calls about assets, asset groups and locations from the factory's shared rows. Reads
 * derive their views on each call and writes change the rows in place, so the next read shows
 * them. Three entries describe the lists with their lookups, filters and steps, and the special
 * handlers take the calls that need logic of their own.
 */
import { ask } from '../approval';
import type { Factory } from '../factory';
import { NATURE } from '../factory/assets';
import { flat, label, matches, nextId, pick, Row } from '../rows';
import { Area, Call, done, Entry, find, page, Refused, Special } from '../store';
import { filesOf } from './files';
import { assetView } from './views';

/**
 * These lists are taken once and then shared by reference, so handlers must change them in place;
 * a new array put on the factory would go unseen. Lists read as factory.declined or
 * factory.exchanges are looked up at each call.
 */
export default (factory: Factory): Area => {
  const { assets, locations, parameters, plans, requests, workOrders, spareParts, documents, codes } = factory;
  const key = { rows: assets, key: 'asset_code', id: 'asset_id' };
  const asset = ({ args }: Call) => find(key, args[0]);
  const view = (record: Row) => flat(assetView(factory, record));
  const idAndCode = (record: Row) => ({ asset_id: record.asset_id, asset_code: record.asset_code, asset_name: record.asset_name });

  const tile = (record: Row): Row => ({
    id: record.asset_id,
    code: record.asset_code,
    name: record.asset_name,
    label: label(record, 'asset_'),
    nature: record.asset_nature,
    base64: record.base64,
    has_pic: record.base64 ? 1 : 0,
    pic_v: 0,
    location_id: record.location_id,
    location: record.location,
    cc_id: record.asset_cost_center_id,
    cost_center: record.cost_center,
    category: record.category,
  });

  const workOrdersOf = (record: Row) => workOrders.filter((wo) => wo.wo_asset_id === record.asset_id);
  /** What the record page shows below the asset. */
  const details = (record: Row): Row => ({
    characteristic: record.characteristics ?? [],
    parameter: parameters.filter((p) => p.asset_id === record.asset_id).map(flat),
    document: documents.filter((d) => d.asset_id === record.asset_id),
    attachment: filesOf(factory, 'asset', record.asset_id),
    bom: spareParts
      .filter((part) => (part.sp_id + record.asset_id) % 9 === 0)
      .map(({ sp_id, sp_code, sp_name }) => ({ sp_id, sp_code, sp_name })),
    mp: plans.filter((p) => p.mp_asset_id === record.asset_id).map(flat),
    mr: [...requests, ...factory.declined].filter((r) => r.mr_asset_id === record.asset_id).map(flat),
    wo: workOrdersOf(record).map(flat),
    calibrations: record.asset_nature === NATURE.instrument ? 1 : 0,
  });

  // The filter value '5' stands for NATURE.location, other values for their own number: '1'
  // matches nature 1. The comparison is strict, which is why create turns asset_nature into a
  // number too.
  const ofNature = (record: Row, value: string) => record.asset_nature === (value === '5' ? NATURE.location : Number(value));
  const register: Entry = {
    ...key,
    path: 'assets/register',
    view,
    row: tile,
    filter: { asset_nature: ofNature },
    sections: (record, { query }) => (query.with_details ? { details: details(record) } : {}),
    create: ({ asset_nature }) => ({ asset_nature: Number(asset_nature ?? 0), asset_disposal_status: 0 }),
    steps: {
      // done comes first because its user and time are stamped on the record. The record keeps the
      // approver as a label, while ask gets the id as sent.
      disposal_submit(record, { submit_to }, call) {
        const submitted = done(call);
        const approver = label(pick(factory.people, 'employee_id', submit_to), 'employee_');
        Object.assign(record, {
          asset_disposal_status: 5,
          asset_submit_disposal_by: submitted.user,
          asset_submit_disposal_time: submitted.time,
          disposal_submitted_to: approver,
        });
        ask(call, { type: 'asset_disposal', record_code: record.asset_code, record_name: record.asset_name }, submit_to);
        return submitted;
      },
      // Two statuses move here: the disposal goes to 6, while the asset itself goes to 5, which is
      // also what the reply tells. ask gets no person this time.
      disposal(record, _body, call) {
        const disposed = done(call, { status: 5 });
        Object.assign(record, {
          asset_disposal_status: 6,
          asset_status: 5,
          asset_disposal_by: disposed.user,
          asset_disposal_time: disposed.time,
        });
        ask(call, { type: 'asset_disposal', record_code: record.asset_code });
        return disposed;
      },
      tasks_collected(record, body, call) {
        (record.tasks_collected ??= []).push(body);
        return done(call);
      },
    },
    lines: { movements: 'movement_id' },
  };

  /** A group looks like an asset, but for its members. */
  const group: Entry = {
    path: 'assets/group',
    key: 'asset_code',
    id: 'asset_id',
    rows: factory.assetGroups,
    view: ({ members: _, ...record }) => ({
      ...record,
      location: pick(locations, 'location_id', record.location_id).location ?? '',
      cost_center: label(pick(codes.costCenters, 'id', record.asset_cost_center_id)),
    }),
    // The empty list must be there from the start: sections and the calls that add or remove
    // members use it without a check.
    create: () => ({ members: [] }),
    // Plans are always present, even as an empty list, but details and history are left out when
    // empty, since spreading 0 adds no field. History takes orders from status 6 up.
    sections({ members }: Row) {
      const belongs = (asset_id: unknown) => members.some((member: Row) => member.asset_id === asset_id);
      const finished = workOrders.filter((wo) => wo.wo_status >= 6 && belongs(wo.wo_asset_id));
      return {
        plans: plans.filter((p) => belongs(p.mp_asset_id)).map(({ mp_code, mp_name }) => ({ mp_code, mp_name })),
        ...(members.length && {
          details: members.map((member: Row) => ({ ...member, asset: label(pick(assets, 'asset_id', member.asset_id), 'asset_') })),
        }),
        ...(finished.length && { history: finished.map(({ wo_id, wo_name }) => ({ wo_id, wo_name })) }),
      };
    },
  };

  const special: Special = {
    'GET assets/register_epc_rfid/:tag'({ args: [tag] }) {
      const found = assets.find((a) => String(a.asset_epc_rfid).toLowerCase() === tag.toLowerCase());
      if (!found) throw new Refused(404);
      return { data: { item: view(found) } };
    },
    'GET assets/register/:code/details/:section'(call) {
      const record = asset(call);
      const [, section] = call.args;
      if (section === 'exchange') return { data: { items: factory.exchanges.filter((e) => e.source_id === record.asset_id) } };
      // Other sections are read from details by their name there, such as bom or wo; a name
      // without an entry gives an empty list.
      if (section !== 'sop') return { data: { items: details(record)[section] ?? [] } };
      const sops = plans.filter((p) => p.mp_asset_id === record.asset_id && p.asset_sop_after_wo === Number(call.query.after_sop ?? 0));
      return { data: { items: sops.map(flat) } };
    },
    'GET assets/register/:code/history'(call) {
      const corrective = call.query.type_type !== 'PREV';
      // Without type_type=PREV only orders without a plan are kept. The negation binds first:
      // mp_id null gives true === true and stays, mp_id 12 gives false === true and goes; PREV
      // turns both round.
      const rows = workOrdersOf(asset(call)).filter((wo) => wo.wo_status >= 6 && !wo.mp_id === corrective);
      const items = rows.map((wo) => ({ id: wo.wo_id, name: wo.wo_name, time: wo.wo_finish_time ?? wo.wo_schedule_time }));
      return {
        data: page(
          items.filter((row) => matches(row, call.query.q)),
          call.query,
        ),
      };
    },
    'GET assets/register/:code/parameters'(call) {
      const record = asset(call);
      const state = ({ parameter_last_value: value, ...parameter }: Row) => {
        // Alarms are tried before warnings, so the graver state wins: at 95, with a warning limit
        // of 80 and an alarm limit of 90, the state is alarm_high. A value equal to its limit
        // counts as beyond, and a null limit is skipped.
        const beyond = ['alarm_high', 'alarm_low', 'warning_high', 'warning_low'].find((name) => {
          const limit = parameter[`parameter_${name}`];
          return limit !== null && (name.endsWith('high') ? value >= limit : value <= limit);
        });
        return beyond ?? 'normal';
      };
      const items = parameters
        .filter((p) => p.asset_id === record.asset_id)
        .map((p) => ({
          item: { ...flat(p), status: state(p), status_message: `${p.parameter_last_value} ${p.parameter_unit}` },
          readings: { values: p.readings.map((r: Row) => r.reading), time: p.readings.map((r: Row) => r.time) },
        }));
      return { data: { items } };
    },
    'GET assets/register/:code/calibrations'(call) {
      const { asset_id } = asset(call);
      return { data: { items: factory.calibrations.filter((c) => c.calibration_asset_id === asset_id).map(flat) } };
    },
    'GET assets/register/:code/fault_tree_advanced'(call) {
      const { f_mode, f_mec, f_cause, sol, model, class: kind, type } = call.query;
      const record = asset(call);
      const isAlike = (other: Row) =>
        other.asset_id === record.asset_id || other.asset_model === model || other.class === kind || other.type === type;
      const alike = factory.archive.filter((wo) => !wo.mp_id && isAlike(view(pick(assets, 'asset_id', wo.wo_asset_id))));
      if (!alike.length) return { data: { items: [] } };
      if (sol)
        return {
          data: {
            items: alike.map((wo) => ({
              id: wo.wo_id,
              name: wo.wo_name,
              ...idAndCode(pick(assets, 'asset_id', wo.wo_asset_id)),
              time: wo.wo_schedule_time,
            })),
          },
        };
      // The deepest choice is tested first, because a call for a deeper level may carry the
      // choices above it. f_mode alone gives mechanisms, f_mode with f_mec gives causes.
      const level = f_cause ? codes.activities : f_mec ? codes.failureCauses : f_mode ? codes.failureMechanisms : codes.failureModes;
      // nb is not counted per code but falls from the number of similar orders to 1: three orders
      // and five codes give 3, 2, 1, 1, 1.
      return { data: { items: level.map(({ code, name }, i) => ({ code, name, nb: Math.max(1, alike.length - i) })) } };
    },
    'PATCH assets/register/:code/disposal': (call) => ({
      data: (Object.assign(asset(call), { [call.body.field]: call.body.value }), done(call)),
    }),
    'GET assets/register/:code/movements'(call) {
      const record = asset(call);
      return { data: { item: record.movements?.at(-1) ?? null, items: record.movements ?? [] } };
    },

    'PUT assets/register/:code/movements/:id'(call) {
      const record = asset(call);
      const movement = find({ rows: record.movements ?? [], key: 'movement_id', id: 'movement_id' }, call.args[1]);
      Object.assign(movement, call.body);
      // The status is read after the merge, so a body without one acts on the stored status. At 6
      // the asset itself moves to the target location; Number allows for a status sent as text.
      if (Number(movement.movement_status) === 6) record.location_id = movement.movement_to_location_id;
      if (Number(movement.movement_status)) ask(call, { type: 'asset_movement', record_code: record.asset_code });
      return { data: done(call) };
    },

    'POST assets/group_assets/:code'(call) {
      const { members } = find(group, call.args[0]);
      // Ids are counted over the members of all groups, so a membership id is unique beyond its
      // own group.
      const id = nextId(
        factory.assetGroups.flatMap((g) => g.members),
        'group_id',
      );
      members.push({ group_id: id, asset_id: call.body.element_asset_id });
      return { data: done(call, { id }) };
    },
    'DELETE assets/group/:code/assets/:membership'(call) {
      const { members } = find(group, call.args[0]);
      // The path names the membership's group_id, not the asset. indexOf goes by identity, so find
      // has to return the row itself; at -1 splice would take the last member instead.
      members.splice(members.indexOf(find({ rows: members, key: 'group_id', id: 'group_id' }, call.args[1])), 1);
      return { data: done(call) };
    },

    'POST assets/register_exchanges'(call) {
      const id = nextId(factory.exchanges, 'id');
      factory.exchanges.unshift({ ...call.body, id, status: 0 });
      return { data: done(call, { id }) };
    },
    'POST assets/register_exchanges/:id/:step'(call) {
      const [id, step] = call.args;
      const exchange = find({ rows: factory.exchanges, key: 'id', id: 'id' }, id);
      // The step 'valid' sets 6, any other step sets 9.
      exchange.status = step === 'valid' ? 6 : 9;
      return { data: done(call) };
    },

    'GET assets/structure_lazy/:id'({ args, query }) {
      const parent = pick(locations, 'location_id', args[0]);
      // Locations form a nested set: whatever lies below a parent has its lft and rgt between the
      // parent's. For a parent 1 to 10 and from_level 1, a location 2 to 5 on level 2 is listed,
      // but 3 to 4 on level 3 is not.
      const level = Number(query.from_level ?? 0) + 1;
      // the top comes with the level below it
      const inside = (l: Row) => (parent.lft ? l.level === level && l.lft > parent.lft && l.rgt < parent.rgt : l.level <= level + 1);
      const items = locations
        .filter((l) => query.q || inside(l))
        .map((l) => ({
          id: l.location_id,
          code: l.location_code,
          name: l.location_name,
          level: l.level,
          lft: l.lft,
          rgt: l.rgt,
          has_children: l.has_children,
          class: `depth_${l.level}`,
        }));
      return { data: { items: items.filter((l) => matches({ code: l.code, name: l.name }, query.q)) } };
    },
    'GET assets/structure_lazy/:id/assets'({ args, query }) {
      const place = pick(locations, 'location_id', args[0]);
      // lft alone decides, as nested ranges never overlap in part, and both ends count: for a
      // place 4 to 9, assets at the place itself and at 5 to 6 belong, those at 10 to 11 do not.
      const inside = assets.filter((a) => {
        const { lft } = pick(locations, 'location_id', a.location_id);
        return a.asset_nature !== NATURE.location && lft >= place.lft && lft <= place.rgt;
      });
      const partsOf = ({ asset_id }: Row) => assets.filter((a) => a.asset_parent_id === asset_id).map(tile);
      // childrens holds direct parts only. A part that is itself located here is also a row of its
      // own.
      const rows = inside.map((a) => ({ ...tile(view(a)), childrens: partsOf(a) }));
      return {
        data: page(
          rows.filter((row) => matches(row, query.q)),
          query,
          100,
        ),
      };
    },
  };

  // The label is the ready location text, not one composed here, and the entity filter keeps only
  // levels below 3.
  const locationEntry: Entry = {
    path: 'assets/locations',
    key: 'location_code',
    id: 'location_id',
    rows: locations,
    row: (l) => ({ id: l.location_id, code: l.location_code, name: l.location_name, label: l.location }),
    filter: { entity: (l) => l.level < 3 },
  };
  return { entries: [register, group, locationEntry], special };
};
