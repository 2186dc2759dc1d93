/*
 * Describes the catalogue resources of the server as data: an entry ties a path to a list of the
 * factory, with the fields it is looked up by and small functions that shape it. In an entry, view
 * joins other lists into the record, row cuts it down to a list line, sections adds the tabs of
 * the detail page, and create supplies the first values of a new record. Some rows read fields
 * that view has added, such as a contract's contractor. Requests that do not fit this pattern are
 * handled under special, keyed by method and path. The factory's arrays are used directly, not
 * copied, so the handlers work on shared state.
 */
import { failureGroups } from '../basic-data';
import { Factory, label, pick } from '../factory';
import { Area, done, Entry, flat, matches, now, page, Row, Special } from '../store';
import { filesOf } from './files';
import { assetView, planView, sparePartView } from './views';

/** Spare parts, suppliers, contracts, plans, documents, meters, permits and the code lists. */
export default (factory: Factory): Area => {
  // Destructuring copies no list: the entries, the filters and the special routes below refer to
  // the same arrays, and a row changed through one of them is changed for the others.
  const {
    assets,
    codes,
    contracts,
    documents,
    errorMessages,
    locations,
    parameters,
    people,
    permitTypes,
    plans,
    spareParts,
    stocks,
    suppliers,
    workOrders,
  } = factory;
  // Meant to be spread into an entry, where it becomes that entry's create. The prefix goes into
  // the field names, so 'mp_' gives mp_creation_time and mp_creator. An entry with a create of its
  // own, such as spare parts or parameters, does not spread it, since the later of the two would
  // replace the earlier.
  const audit = (prefix: string): Pick<Entry, 'create'> => ({
    create: (_body, { user }) => ({ [`${prefix}creation_time`]: now(), [`${prefix}creator`]: label(user, 'employee_') }),
  });
  // Turns a supplier's id into its display label; the contracts use it for their contractor.
  const supplier = (id: unknown) => label(pick(suppliers, 'supplier_id', id), 'supplier_');

  const entries: Entry[] = [
    {
      path: 'stock/spare_parts',
      key: 'sp_code',
      id: 'sp_id',
      rows: spareParts,
      // The joined part is flattened after sparePartView has run, so what that view adds goes
      // through flat as well.
      view: (part) => flat(sparePartView(factory, part)),
      row: (part) => ({
        id: part.sp_id,
        code: part.sp_code,
        sp_code: part.sp_code,
        name: part.sp_name,
        label: label(part, 'sp_'),
        sp_specification: part.sp_specification,
        bin: part.sp_storage_bin,
        unit: part.sp_unit,
        qty: part.sp_current_quantity,
        sp_current_quantity: part.sp_current_quantity,
        sp_unit_price: part.sp_unit_price,
        base64: part.base64,
        has_pic: part.base64 ? 1 : 0,
      }),
      filter: {
        // Filter values arrive as text. Anything but '1' switches this filter off and lets the
        // part through.
        qty_over_0: (part, value) => value !== '1' || part.sp_current_quantity > 0,
        // '0' stands for no choice of store. Otherwise one stock line at that location is enough,
        // compared as text because location_id is stored as a number.
        stock_id: (part, value) => value === '0' || part.stocks.some((stock: Row) => String(stock.location_id) === value),
        // Leaves out parts that the work order already lists. With no sp lines the optional call
        // yields undefined, which the negation turns into true, so the part stays.
        not_in_wo_id: (part, value) => !pick(workOrders, 'wo_id', value).sp?.some((line: Row) => line.sp_id === part.sp_id),
        // the bill of materials of an asset
        asset_code: (part, value) => (part.sp_id + pick(assets, 'asset_code', value).asset_id) % 9 === 0,
      },
      // A new part has no transactions field, so the section falls back to an empty list; stocks
      // needs no fallback because create fills it.
      sections: (part) => ({
        stocks: part.stocks,
        attachments: filesOf(factory, 'spare_parts', part.sp_id),
        transactions: part.transactions ?? [],
      }),
      // A new part starts with one stock line of quantity 0 at the chosen location. The line has
      // to exist from the start, because the stock_id filter calls some on part.stocks without
      // checking for it. The total and the line both begin at 0 and so agree.
      create: ({ sp_location_id }) => ({
        sp_current_quantity: 0,
        stocks: [
          {
            location_id: Number(sp_location_id),
            location_code: pick(stocks, 'id', sp_location_id).code,
            location_name: pick(stocks, 'id', sp_location_id).name,
            stock_quantity: 0,
          },
        ],
      }),
    },
    {
      path: 'purchase/suppliers',
      key: 'supplier_code',
      id: 'supplier_id',
      rows: suppliers,
      row: (s) => ({ id: s.supplier_id, code: s.supplier_code, name: s.supplier_name, label: label(s, 'supplier_') }),
      filter: { manufacturer: (s, value) => value !== '1' || !!s.supplier_is_manufacturer },
      // The contacts are stored under one name and shown under another: details in the answer,
      // contacts in the record and in the lines setting below.
      sections: (s) => ({ details: s.contacts ?? [] }),
      lines: { contacts: 'supplier_contact_id' },
      ...audit('supplier_'),
    },
    {
      path: 'purchase/contracts',
      key: 'contract_code',
      id: 'contract_id',
      rows: contracts,
      // A contractor_id takes precedence, and supplier_id is read when the first is null or
      // undefined. The computed fields come after the spread, so they replace stored ones of the
      // same name.
      view: (c) => ({
        ...c,
        contractor: supplier(c.contractor_id ?? c.supplier_id),
        location: pick(locations, 'location_id', c.contract_location_id).location ?? '',
      }),
      // The contractor read here is the label that view puts on the record, not a stored field, so
      // the two functions must change together.
      row: (c) => ({
        id: c.contract_id,
        code: c.contract_code,
        name: c.contract_name,
        label: label(c, 'contract_'),
        contractor: c.contractor,
      }),
      ...audit('contract_'),
    },
    {
      path: 'engineering/maintenance_plans',
      key: 'mp_code',
      id: 'mp_id',
      rows: plans,
      view: (plan) => flat(planView(factory, plan)),
      row: (plan) => ({
        id: plan.mp_id,
        code: plan.mp_code,
        name: plan.mp_name,
        label: label(plan, 'mp_'),
        asset: plan.asset,
        mp_next_date: plan.mp_next_date,
      }),
      // Tasks are found by walking the task list, so they appear in that list's order and not in
      // the order of task_ids, and a repeated id shows once. A plan without task_ids gets no
      // tasks.
      sections: (plan) => ({
        mp_tasks: factory.tasks.filter((task) => plan.task_ids?.includes(task.task_id)),
        documents: documents.filter((d) => d.asset_id === plan.mp_asset_id),
        wos: workOrders.filter((wo) => wo.mp_id === plan.mp_id).map(flat),
      }),
      ...audit('mp_'),
    },
    {
      path: 'engineering/documents',
      key: 'document_code',
      id: 'document_id',
      rows: documents,
      // The document is spread last, so its own fields win over the short names before it.
      // Repairables and work permits do the opposite, and there the short names win.
      row: (d) => ({ id: d.document_id, code: d.document_code, name: d.document_name, label: label(d, 'document_'), ...d }),
      filter: { document_type: 'document_type' },
      // The types are gathered from the documents present at the time of the request, without
      // repeats and in order of first appearance, and are sent when get_type is given.
      extra: ({ query }) => (query.get_type ? { document_types: [...new Set(documents.map((d) => d.document_type))] } : {}),
    },
    {
      path: 'engineering/error_messages',
      key: 'error_message_id',
      id: 'error_message_id',
      rows: errorMessages,
      // An error message has no separate code, so the entry uses the same field as key and id.
      row: (m) => ({ id: m.error_message_id, label: m.error_message }),
    },
    {
      path: 'assets/parameters',
      key: 'parameter_code',
      id: 'parameter_id',
      rows: parameters,
      // Goes from the parameter to its asset and from the asset to its location, so the asset has
      // to be looked up first. A missing asset code or location becomes empty text.
      view(parameter) {
        const asset = pick(assets, 'asset_id', parameter.asset_id);
        const place = pick(locations, 'location_id', asset.location_id).location ?? '';
        return {
          ...flat(parameter),
          asset: label(asset, 'asset_'),
          asset_code: asset.asset_code ?? '',
          location: place,
          mp: label(pick(plans, 'mp_id', parameter.mp_id), 'mp_'),
        };
      },
      row: (p) => ({ id: p.parameter_id, code: p.parameter_code, label: label(p, 'parameter_') }),
      // Takes the readings apart from the limits and turns them into three parallel lists:
      // labels[2], values[2] and diffs[2] belong to the same reading. Filtering or sorting one of
      // them alone would break that match. Without readings the three lists are empty and the
      // limits are still sent.
      sections: ({ readings = [], ...parameter }) => ({
        chart: {
          alarm_high: parameter.parameter_alarm_high,
          alarm_low: parameter.parameter_alarm_low,
          warning_high: parameter.parameter_warning_high,
          warning_low: parameter.parameter_warning_low,
          labels: readings.map((r: Row) => r.time),
          values: readings.map((r: Row) => r.reading),
          diffs: readings.map((r: Row) => r.diff),
        },
      }),
      // The type may arrive as text and is stored as a number: '1' becomes 1, a missing one 0. The
      // empty readings and the null last value describe a parameter that has not been measured
      // yet.
      create: ({ parameter_type }) => ({
        parameter_type: Number(parameter_type ?? 0),
        parameter_last_value: null,
        parameter_creation_time: now(),
        readings: [],
      }),
    },
    {
      path: 'assets/repairables',
      key: 'asset_code',
      id: 'asset_id',
      rows: assets.filter((a) => [4, 5].includes(a.asset_class_id)),
      // The filter on rows runs once, when the area is built, but it keeps the same asset objects
      // as the full list, so a change to such an object is seen through both.
      view: (asset) => flat(assetView(factory, asset)),
      row: (asset) => ({ ...asset, id: asset.asset_id, code: asset.asset_code, name: asset.asset_name, label: label(asset, 'asset_') }),
      // The bill of materials is worked out, not stored: a part belongs when its id plus the
      // asset's id divides by 9. Asset 4 thus gets parts 5, 14 and 23. The asset_code filter of
      // the spare parts applies the same sum, and both must stay equal for the two screens to
      // agree.
      sections: (asset) => ({
        parameter: parameters.filter((p) => p.asset_id === asset.asset_id).map(flat),
        documents: documents.filter((d) => d.asset_id === asset.asset_id),
        bom: spareParts
          .filter((part) => (part.sp_id + asset.asset_id) % 9 === 0)
          .map(({ sp_id, sp_code, sp_name }) => ({ sp_id, sp_code, sp_name })),
      }),
    },
    {
      path: 'risks/work_permits',
      key: 'wp_code',
      id: 'wp_id',
      rows: permitTypes,
      view: flat,
      row: (wp) => ({ ...wp, id: wp.wp_id, code: wp.wp_code, name: wp.wp_name, label: label(wp, 'wp_') }),
      // These are the levels that the PUT route for a permit's level stores further down; a permit
      // type without them shows an empty list.
      sections: (wp) => ({ levels: wp.levels ?? [] }),
      lines: { valid: 'wp_valid' },
      ...audit('wp_'),
    },
  ];

  const list = (rows: Row[]) => ({ data: { items: rows } });
  // The keys are the words that may stand for :list in the tags route, so renaming one changes an
  // address that is served.
  const tags: Record<string, Row[]> = {
    asset_status: codes.assetStatus,
    criticality: codes.criticality,
    function: codes.functions,
    cost_center: codes.costCenters,
    task_family: codes.taskFamilies,
    certificate_type: codes.certificateTypes,
    test_type: codes.testTypes,
  };
  // Worked out once when the area is built, and shared by the routes for modes, mechanisms, causes
  // and activities.
  const groups = failureGroups(factory);
  /** Categories, classes and types stand in three lists; what is chosen in one narrows the next. */
  const classified = (categories: Row[], classes: Row[], types: Row[], prefix: string): Special => {
    const category = (id: unknown) => ({ [`${prefix}_category_id`]: id, category: label(pick(categories, 'id', id)) });
    const found = (rows: Row[], q: string) => list(rows.filter((row) => matches(row, q)));
    // The route names are built from the prefix: 'asset' gives asset_categories, asset_classes and
    // asset_types, and 'sp' gives the same three for spare parts. This lets both results be spread
    // into one object without clashing.
    return {
      [`GET admin/${prefix}_categories`]: ({ query }) =>
        found(
          categories.map(({ id }) => category(id)),
          query.q,
        ),
      // The category may be given as an id, a code or a label that begins with either, because
      // just the part before the first space is compared. 'PMP Pumps' is cut to 'PMP'. A code with
      // a space in it would therefore not match.
      [`GET admin/${prefix}_classes`]: ({ query: { q, category_code } }) =>
        found(
          classes
            .filter(
              (c) =>
                !category_code ||
                [c.category_id, pick(categories, 'id', c.category_id).code].map(String).includes(category_code.split(' ')[0]),
            )
            .map((c) => ({ ...c, ...category(c.category_id) })),
          q,
        ),
      // A class_id that is missing, '0' or not a number counts as no choice and keeps the types of
      // every class; '7' keeps those of class 7.
      [`GET admin/${prefix}_types`]: ({ query: { q, class_id } }) =>
        found(
          types
            .filter((t) => !Number(class_id) || String(t.class_id) === class_id)
            .map((t) => ({ ...t, [`${prefix}_type_id`]: t.id, type: label(t) })),
          q,
        ),
    };
  };
  /** The lists in which a code must be unique, by the field that holds it. */
  const coded: Record<string, Row[]> = {
    asset_code: assets,
    employee_code: people,
    sp_code: spareParts,
    parameter_code: parameters,
    wp_code: permitTypes,
    article_code: spareParts,
  };

  return {
    entries,
    special: {
      'GET admin/tags/:list': ({ args: [name], query }) => {
        // A name that is not among the tags yields an empty list instead of an error.
        const rows = (tags[name] ?? []).filter((row) => matches(row, query.q));
        // Paging happens when the request carries p; otherwise the whole list is sent.
        return query.p ? { data: page(rows, query) } : list(rows);
      },
      'GET admin/tags/register/collections': () => ({
        data: { criticalities: codes.criticality, functions: codes.functions, cost_centers: codes.costCenters },
      }),
      ...classified(codes.categories, codes.classes, codes.assetTypes, 'asset'),
      ...classified(codes.spCategories, codes.spClasses, codes.spTypes, 'sp'),
      'GET admin/failure_modes'({ query }) {
        // The groups are copied before their modes are narrowed, since groups is shared between
        // requests. When grouped is set, groups left with no mode are dropped; otherwise the
        // remaining modes are joined into one list.
        const found = groups.failure_modes.map((group) => ({ ...group, fm: group.fm.filter((mode) => matches(mode, query.q)) }));
        return list(query.grouped ? found.filter(({ fm }) => fm.length) : found.flatMap(({ fm }) => fm));
      },
      'GET admin/failure_mechanisms': () => list(groups.failure_mechanisms),
      'GET admin/failure_causes': () => list(groups.failure_causes),
      'GET admin/maintenance_activities': () => list(groups.maintenance_activities),
      'GET stock/list': () => list(stocks.map(({ id, code, name }) => ({ location_id: id, location_code: code, location_name: name }))),
      'POST admin/codes'({ body: { field, code } }) {
        const text = String(code).trim();
        // Codes are compared without regard to case, so 'p-101' is taken once 'P-101' exists. A
        // field that is not in coded has no list to search and counts as not taken.
        const taken = coded[field]?.some((row) => String(row[field]).toLowerCase() === text.toLowerCase());
        // The order of the tests decides the answer: 2 for a taken code, then 3 for a character
        // outside letters, digits, underscore, hyphen, dot, slash and space, then 4 for more than
        // 30 characters, and 1 otherwise. A free 'P#1' gives 3, and so does one that is also too
        // long.
        const status = taken ? 2 : /[^\w\-./ ]/.test(text) ? 3 : text.length > 30 ? 4 : 1;
        return { data: { status } };
      },
      // the connection test of the server settings, and the newest package of the app
      'GET engineering/mp': () => list([]),
      'GET customized_24069/24069_apk_version': () => ({ data: { version: '3.3.9', url: '' } }),

      'GET risks/work_permits/:code/levels/:level'({ args: [code, level] }) {
        // Levels and sequences are compared as text because the path delivers text. A level that
        // was never stored is answered with its number and an empty name.
        const type = pick(permitTypes, 'wp_code', code);
        return {
          data: {
            item: type.levels?.find((l: Row) => String(l.level) === level) ?? { level: Number(level), name: '' },
            details: (type.valid ?? []).filter((v: Row) => String(v.wp_valid_sequence) === level),
          },
        };
      },
      'PUT risks/work_permits/:code/levels/:level'(call) {
        const type = pick(permitTypes, 'wp_code', call.args[0]);
        // Any stored entry of that level is removed before the new one is appended, so a level
        // occurs once and the latest edit stands last. The number from the path overrides one in
        // the body.
        type.levels = [
          ...(type.levels ?? []).filter((l: Row) => String(l.level) !== call.args[1]),
          { ...call.body, level: Number(call.args[1]) },
        ];
        return { data: done(call) };
      },
      'POST risks/work_permits_valid/:code'(call) {
        const type = pick(permitTypes, 'wp_code', call.args[0]);
        const wp_valid = 1 + Math.max(0, ...(type.valid ??= []).map((v: Row) => v.wp_valid));
        type.valid.push({ ...call.body, wp_valid });
        return { data: done(call, { id: wp_valid }) };
      },
    },
  };
};
