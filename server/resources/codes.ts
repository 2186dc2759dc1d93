/*
 * Serves the code lists that forms choose from and tells whether a new code can be used. The lists
 * come from the factory and are filtered by the search text on each request, while the failure
 * groups are worked out once when the area is built. Categories, classes and types share one
 * builder, which runs for assets and again for spare parts. The area has no entries, just special
 * routes.
 */
import { failureGroups } from '../basic-data';
import type { Factory } from '../factory';
import { label, matches, pick, Row } from '../rows';
import { Area, page, Special } from '../store';

/** The code lists, and whether a new code is free. */
export default (factory: Factory): Area => {
  const { codes } = factory;
  const list = (rows: Row[]) => ({ data: { items: rows } });
  const tags: Record<string, Row[]> = {
    asset_status: codes.assetStatus,
    criticality: codes.criticality,
    function: codes.functions,
    cost_center: codes.costCenters,
    task_family: codes.taskFamilies,
    certificate_type: codes.certificateTypes,
    test_type: codes.testTypes,
  };
  const groups = failureGroups(factory);
  /** Categories, classes and types stand in three lists; what is chosen in one narrows the next. */
  const classified = (categories: Row[], classes: Row[], types: Row[], prefix: string): Special => {
    // Produces the fields that identify a category under the given prefix. The class route reuses
    // it, so a class carries the same category fields as the category list.
    const category = (id: unknown) => ({ [`${prefix}_category_id`]: id, category: label(pick(categories, 'id', id)) });
    const found = (rows: Row[], q: string) => list(rows.filter((row) => matches(row, q)));
    return {
      [`GET admin/${prefix}_categories`]: ({ query }) =>
        found(
          categories.map(({ id }) => category(id)),
          query.q,
        ),
      // The chosen category is matched by id or code before the labels are added, and the text
      // search runs last, so it also sees the added class and category labels.
      [`GET admin/${prefix}_classes`]: ({ query: { q, category_code } }) =>
        found(
          classes
            .filter(
              (c) =>
                !category_code ||
                [c.category_id, pick(categories, 'id', c.category_id).code].map(String).includes(category_code.split(' ')[0]),
            )
            .map((c) => ({ ...c, class: label(c), ...category(c.category_id) })),
          q,
        ),
      [`GET admin/${prefix}_types`]: ({ query: { q, class_id } }) =>
        found(
          types
            .filter((t) => !Number(class_id) || String(t.class_id) === class_id)
            .map((t) => ({ ...t, [`${prefix}_type_id`]: t.id, type: label(t) })),
          q,
        ),
    };
  };
  return {
    special: {
      'GET admin/tags/:list': ({ args: [name], query }) => {
        const rows = (tags[name] ?? []).filter((row) => matches(row, query.q));
        return query.p ? { data: page(rows, query) } : list(rows);
      },
      'GET admin/tags/register/collections': () => ({
        data: {
          criticalities: codes.criticality,
          functions: codes.functions,
          cost_centers: codes.costCenters,
          asset_status: codes.assetStatus,
          calibration_types: codes.calibrationTypes,
        },
      }),
      ...classified(codes.categories, codes.classes, codes.assetTypes, 'asset'),
      ...classified(codes.spCategories, codes.spClasses, codes.spTypes, 'sp'),
      'GET admin/failure_modes'({ query }) {
        const found = groups.failure_modes.map((group) => ({ ...group, fm: group.fm.filter((mode) => matches(mode, query.q)) }));
        return list(query.grouped ? found.filter(({ fm }) => fm.length) : found.flatMap(({ fm }) => fm));
      },
      'GET admin/failure_mechanisms': () => list(groups.failure_mechanisms),
      'GET admin/failure_causes': () => list(groups.failure_causes),
      'GET admin/maintenance_activities': () => list(groups.maintenance_activities),
      'POST admin/codes'({ body: { field, code } }) {
        const text = String(code).trim();
        // Flattens the factory by one level, so the rows of its lists are searched together. The
        // codes object counts as a single record, and its inner lists are not looked into. The in
        // test below needs objects here, not plain values.
        const records: Row[] = Object.values(factory).flat();
        // Records without the field are skipped first; otherwise a missing value would be compared
        // as the text 'undefined'.
        const taken = records.some((record) => field in record && String(record[field]).toLowerCase() === text.toLowerCase());
        const status = taken ? 2 : /[^\w\-./ ]/.test(text) ? 3 : text.length > 30 ? 4 : 1;
        return { data: { status } };
      },
    },
  };
};
