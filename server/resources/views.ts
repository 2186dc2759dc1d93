/*
 * Turns stored rows into what the app shows, by looking up the rows that their ids point to and
 * adding codes, names and labels. Views spread the stored row first and lay the looked-up fields
 * over it, so a field of the same name is replaced in the copy and the stored row stays as it was.
 * `common` serves work orders and requests through a field prefix, and `requestView` builds on
 * `workOrderView` for the order that came of a request. Fields are read from the result of `pick`
 * without a guard, so a failed lookup must still give an object.
 */
import type { Factory } from '../factory';
import { specialities } from '../factory/people';
import { flat, label, pick, Row } from '../rows';
import type { Call } from '../store';

/** Records as the app reads them: the texts behind their ids are looked up anew each time. */

const person = (factory: Factory, id: unknown) => pick(factory.people, 'employee_id', id);
/**
 * The prefix tells `label` which fields to read, since people carry `employee_` before their field
 * names while code lists have none.
 */
const personLabel = (factory: Factory, id: unknown) => label(person(factory, id), 'employee_');

/**
 * The three lists are searched in this order and the first match wins. Ids are compared as text,
 * so "7" from a form finds 7. A type found in `prev` gets the `type_type` "PREV", and an unknown
 * id gives an empty row, for which `common` falls back to "CORR".
 */
const typeOf = ({ codes }: Factory, id: unknown): Row => {
  for (const kind of ['corr', 'prev', 'imp'] as const) {
    const type = codes.types[kind].find((t) => String(t.id) === String(id));
    if (type) return { ...type, type_type: kind.toUpperCase() };
  }
  return {};
};

/** Type, priority, speciality and asset, which requests and work orders show alike. */
function common(factory: Factory, record: Row, prefix: 'wo_' | 'mr_'): Row {
  // The prefix completes the field name: "wo_" reads `wo_type_id` and "mr_" reads `mr_type_id`. A
  // record must therefore name its type, priority, speciality and asset with the same endings.
  const type = typeOf(factory, record[`${prefix}type_id`]);
  const priority = pick(factory.codes.priorities, 'id', record[`${prefix}priority_id`]);
  const speciality = pick(specialities, 'id', record[`${prefix}speciality_id`]);
  const asset = pick(factory.assets, 'asset_id', record[`${prefix}asset_id`]);
  // The place comes from the asset and not from the record, so moving an asset changes the
  // location shown on its older orders and requests too.
  const place = pick(factory.locations, 'location_id', asset.location_id);
  return {
    asset: label(asset, 'asset_'),
    asset_code: asset.asset_code ?? '',
    asset_name: asset.asset_name ?? '',
    nature: asset.asset_nature === 1 ? 5 : (asset.asset_nature ?? 0),
    location: place.location ?? '',
    parent_location: pick(factory.locations, 'location_id', place.parent_id).location ?? '',
    type: label(type),
    type_code: type.code ?? '',
    type_name: type.name ?? '',
    type_type: type.type_type ?? 'CORR',
    type_nb_valid: type.type_nb_valid ?? 0,
    priority: label(priority),
    priority_code: priority.code ?? '',
    priority_name: priority.name ?? '',
    priority_color: priority.color ?? '',
    speciality: label(speciality),
    speciality_code: speciality.code ?? '',
    speciality_name: speciality.name ?? '',
  };
}

/**
 * The call may be left out, as `requestView` does. Then `is_finisher` is false, since no user can
 * match, and production losses are formatted as a duration because there is no `config` to ask.
 */
export function workOrderView(factory: Factory, wo: Row, { user, config }: Partial<Call> = {}): Row {
  const { codes, requests, contracts, plans, errorMessages, assets, defects } = factory;
  const responsible = person(factory, wo.wo_responsible_id);
  const request = pick(requests, 'mr_id', wo.mr_id);
  const requester = person(factory, request.mr_requester_id);
  const contract = pick(contracts, 'contract_id', wo.wo_contract_id);
  const asset = pick(assets, 'asset_id', wo.wo_asset_id);
  // Looks up one of the order's own id fields in a code list. Callers add `|| null`, so an empty
  // label reaches the app as null.
  const failure = (list: Row[], field: string) => label(pick(list, 'id', wo[field]));
  const mode = failure(codes.failureModes, 'wo_failure_mode_id');
  // improvements and incidents have that of their asset
  const wo_cost_center_id = [248, 250].includes(wo.ur) ? asset.asset_cost_center_id : wo.wo_cost_center_id;
  // One text goes out under two names, `wo_error_message` and `error_message`, so a change here
  // reaches both.
  const message = pick(errorMessages, 'error_message_id', wo.wo_error_message_id).error_message ?? '';
  return {
    ...wo,
    ...common(factory, wo, 'wo_'),
    responsible: label(responsible, 'employee_'),
    wo_responsible: responsible.employee_name ?? '',
    wo_responsible_phone: responsible.employee_phone ?? null,
    wo_creator: personLabel(factory, wo.wo_creator_id),
    wo_finisher: personLabel(factory, wo.wo_finisher_id),
    is_finisher: !!wo.wo_finisher_id && wo.wo_finisher_id === user?.employee_id,
    wo_downtime: duration(wo.wo_downtime),
    // a number when it is counted in a unit of its own
    wo_prod_losses: config?.(8) ? wo.wo_prod_losses : duration(wo.wo_prod_losses),
    mr_requester: requester.employee_id ? label(requester, 'employee_') : null,
    mr_requester_phone: requester.employee_phone ?? null,
    mr_request_time: request.mr_request_time ?? '',
    mr_name: request.mr_name ?? '',
    wo_failure_mode_label: mode || null,
    failure_mode: mode || null,
    failure_mechanism: failure(codes.failureMechanisms, 'wo_failure_mechanism_subdivision_id') || null,
    failure_cause: failure(codes.failureCauses, 'wo_failure_cause_subdivision_id') || null,
    maintenance_activity: failure(codes.activities, 'wo_maintenance_activity_id') || null,
    wo_error_message: message,
    error_message: message,
    defect: pick(defects, 'id', wo.defect_id).label ?? '',
    wo_cost_center_id,
    cost_center: label(pick(codes.costCenters, 'id', wo_cost_center_id)),
    contract_code: contract.contract_code ?? '',
    contract_name: contract.contract_name ?? '',
    contract: label(contract, 'contract_'),
    mp_code: pick(plans, 'mp_id', wo.mp_id).mp_code ?? '',
    asset_authorisation_required: asset.asset_authorisation_required ?? 0,
    asset_safety_instruction: asset.asset_safety_instruction ?? '',
    asset_forbidden_action: asset.asset_forbidden_action ?? '',
    asset_sop_id: plans.find((p) => p.mp_asset_id === asset.asset_id && p.asset_sop_after_wo !== null)?.mp_id ?? '',
  };
}

export function certificateView(factory: Factory, certificate: Row): Row {
  // The defaults keep both fields present as empty text when the certificate's person is not
  // found.
  const { employee_code = '', employee_name = '' } = person(factory, certificate.certificate_employee_id);
  const certificate_type = label(pick(factory.codes.certificateTypes, 'id', certificate.certificate_type_id));
  const employee = personLabel(factory, certificate.certificate_employee_id);
  return { ...flat(certificate), certificate_type, employee, employee_code, employee_name };
}

/** The permits of a work order, or all, with the names that others show. */
export const permitsOf = ({ permits, permitTypes, people, workOrders, archive }: Factory, wo_id?: unknown): Row[] =>
  permits
    .filter((permit) => !wo_id || permit.wo_id === wo_id)
    .map((permit) => {
      const type = pick(permitTypes, 'wp_id', permit.wp_id);
      // The archive is searched as well, so a permit still shows the name and status of an order
      // that has moved there.
      const { wo_name, wo_status } = pick([...workOrders, ...archive], 'wo_id', permit.wo_id);
      const creator = pick(people, 'employee_id', permit.permit_creator_id).employee_name;
      return {
        ...flat(permit),
        wp_code: type.wp_code,
        wp_name: type.wp_name,
        permit_wp_name: type.wp_name,
        wp_level: type.wp_level,
        wo_name,
        wo_status,
        permit_creator: creator,
      };
    });

/** Durations travel as seconds and are read as "HH:MM". */
const duration = (value: unknown) => {
  const seconds = Number(value);
  // `Number(null)` and `Number('')` are both 0, so these two must be caught here or they would
  // read "00:00". Undefined comes back as null, and text that is no number is returned unchanged.
  if (value === null || value === '' || Number.isNaN(seconds)) return value ?? null;
  // Rounding to whole minutes before splitting keeps the minutes below 60: 3599 seconds give 60
  // minutes and "01:00", not "00:60". Hours do not wrap at a day, so 90000 seconds read "25:00".
  const minutes = Math.round(seconds / 60);
  return [Math.floor(minutes / 60), minutes % 60].map((n) => String(n).padStart(2, '0')).join(':');
};

/**
 * Joins a request with the progress of its work order. The order's own fields are read from the
 * stored row `wo`, while texts that need a lookup, such as the responsible person's label, come
 * from `work`. Without an order every one of these fields still gets a default.
 */
export function requestView(factory: Factory, request: Row): Row {
  const { codes, workOrders, errorMessages } = factory;
  const requester = person(factory, request.mr_requester_id);
  const wo = pick(workOrders, 'wo_id', request.wo_id);
  const mode = label(pick(codes.failureModes, 'id', request.mr_failure_mode_id));
  const message = pick(errorMessages, 'error_message_id', request.mr_error_message_id).error_message ?? '';
  // A missing order is told by its absent `wo_id`. The empty object then lets the defaults below
  // apply, instead of a view computed from an empty row.
  const work: Row = wo.wo_id ? workOrderView(factory, wo) : {};
  // The first employee on the order stands for the technician. An order without employees gives a
  // null id and empty texts.
  const technician = wo.employees?.[0] ?? {};
  return {
    ...request,
    ...common(factory, request, 'mr_'),
    impact_name: pick(codes.impacts, 'id', request.mr_impact_function).name ?? '',
    mr_failure_mode_label: mode,
    failure_mode: mode,
    mr_error_message_label: message,
    error_message: message,
    mr_requester: label(requester, 'employee_'),
    employee_phone: requester.employee_phone ?? null,
    mr_canceller: personLabel(factory, request.mr_canceller_id),
    is_validated: request.mr_status === 6,
    wo_status: wo.wo_status ?? 0,
    wo_confirmation: wo.wo_confirmation ?? 0,
    wo_confirmation_time: wo.wo_confirmation_time ?? '',
    wo_confirmor: wo.wo_confirmor ?? '',
    is_evaluated: wo.is_evaluated ?? false,
    wo_error_message: work.wo_error_message ?? '',
    wo_feedback: (wo.wo_feedback ?? []).map((f: Row) => f.feedback).join('\n'),
    wo_responsible_id: wo.wo_responsible_id ?? 0,
    wo_responsible: work.responsible ?? '',
    wo_schedule_time: wo.wo_schedule_time ?? '',
    wo_target_time: wo.wo_target_time ?? '',
    wo_finish_time: wo.wo_finish_time ?? '',
    wo_technician_id: technician.employee_id ?? null,
    wo_technician_code: technician.employee_code ?? '',
    wo_technician_name: technician.employee_name ?? '',
  };
}

/**
 * The labels replace any stored fields of the same name, such as `location` or `status`, while the
 * ids they come from stay in the row. The tools area takes this result and puts a location from
 * the stocks in place of the one found here.
 */
export function assetView(factory: Factory, asset: Row): Row {
  const { codes, locations, suppliers } = factory;
  const code = (list: Row[], id: unknown) => label(pick(list, 'id', id));
  return {
    ...asset,
    location: pick(locations, 'location_id', asset.location_id).location ?? '',
    responsible: personLabel(factory, asset.asset_responsible_id),
    cost_center: code(codes.costCenters, asset.asset_cost_center_id),
    supplier: label(pick(suppliers, 'supplier_id', asset.supplier_id), 'supplier_'),
    manufacturer: label(pick(suppliers, 'supplier_id', asset.manufacturer_id), 'supplier_'),
    category: code(codes.categories, asset.asset_category_id),
    class: code(codes.classes, asset.asset_class_id),
    type: code(codes.assetTypes, asset.asset_type_id),
    function: code(codes.functions, asset.function_id),
    criticality: code(codes.criticality, asset.criticality_id),
    status: code(codes.assetStatus, asset.asset_status),
    asset_status_name: '',
  };
}

export function sparePartView(factory: Factory, part: Row): Row {
  const { codes, stocks } = factory;
  // `sp_location_id` points into the stocks and not into the locations that assets use.
  const code = (list: Row[], id: unknown) => label(pick(list, 'id', id));
  return {
    ...part,
    sp_location: code(stocks, part.sp_location_id),
    sp_category: code(codes.spCategories, part.sp_category_id),
    sp_class: code(codes.spClasses, part.sp_class_id),
    sp_type: code(codes.spTypes, part.sp_type_id),
  };
}

/**
 * Repeats part of what `common` gives, because plans name their fields with `mp_`, which `common`
 * does not accept, and hold a cost centre and a responsible person of their own.
 */
export function planView(factory: Factory, plan: Row): Row {
  const { codes, assets } = factory;
  const asset = pick(assets, 'asset_id', plan.mp_asset_id);
  const type = typeOf(factory, plan.mp_type_id);
  const priority = pick(codes.priorities, 'id', plan.mp_priority_id);
  const speciality = pick(specialities, 'id', plan.mp_speciality_id);
  return {
    ...plan,
    asset: label(asset, 'asset_'),
    asset_code: asset.asset_code ?? '',
    asset_name: asset.asset_name ?? '',
    type_code: type.code ?? '',
    type_name: type.name ?? '',
    priority_code: priority.code ?? '',
    priority_name: priority.name ?? '',
    speciality_code: speciality.code ?? '',
    speciality_name: speciality.name ?? '',
    employee_name: person(factory, plan.mp_responsible_id).employee_name ?? '',
    cost_center: label(pick(codes.costCenters, 'id', plan.mp_cost_center_id)),
  };
}
