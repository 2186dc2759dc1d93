/*
 * Sets up two lists on the factory's shared arrays, and the special calls that change a permit or
 * tell who may sign it. These calls look the record up through `permit` first, so a refusal comes
 * before anything is written. For a signature, `awaits` asks `turnOf` for the level whose turn it
 * is, and only then does `decide` run. The history has no array of its own: it is gathered from
 * live and archived work orders whenever it is read.
 */
import type { Factory } from '../factory';
import { assign, decide, newPermit } from '../factory/permits';
import { flat, label, matches, nextId, now, pick, Row } from '../rows';
import { Area, Call, done, Entry, find, page, Refused } from '../store';
import { filesOf } from './files';
import { permitsOf, workOrderView } from './views';

/** Permits for work, and the history of finished work orders. */
export default (factory: Factory): Area => {
  const { permits, permitTypes, people, workOrders, archive } = factory;
  const key = { rows: permits, key: 'permit_id', id: 'permit_id' };
  // Reading is possible in any state, but other methods stop at a status above 5: a permit with
  // status 5 can still be changed, one with 6 answers 412. Calls that write should get their
  // record here and not straight from `permits`, or this rule is lost.
  const permit = ({ args, method }: Call) => {
    const record = find(key, args[0]);
    if (method !== 'GET' && record.permit_status > 5) throw new Refused(412, { message: 'This permit is closed.' });
    return record;
  };
  // Sequences count from 1 and the array from 0, so a next sequence of 2 reads `details[1]`. In
  // any status but 5, or past the last level, the result is an empty object, which lets callers
  // read `validators` or `level` without a check.
  const turnOf = (record: Row): Row => (record.permit_status === 5 ? record.details[record.permit_wp_next_sequence - 1] : undefined) ?? {};
  const awaits = (record: Row, { user }: Call) =>
    !!turnOf(record).validators?.some((v: Row) => v.validator_employee_id === user.employee_id);

  const workPermits: Entry = {
    ...key,
    path: 'maintenance/permits',
    besides: ['from', 'permit_wp_id'],
    // The record holds only ids, so the names come from the permits of its work order and from the
    // work order itself. That one may have been archived since, hence the search in both lists.
    // The texts of the levels are added under numbered keys: level 2 gives `permit_wp_label_2` and
    // `permit_wp_description_2`.
    view(record) {
      const shown = permitsOf(factory, record.wo_id).find(({ permit_id }) => permit_id === record.permit_id)!;
      const { asset, location } = workOrderView(factory, pick([...workOrders, ...archive], 'wo_id', record.wo_id));
      const { levels } = pick(permitTypes, 'wp_id', record.wp_id);
      const texts = levels.flatMap(({ level, name }: Row) => [
        [`permit_wp_label_${level}`, name],
        [`permit_wp_description_${level}`, `Looks at the place himself.\nSigns only for what he has seen.`],
      ]);
      return { ...shown, asset, location, ...Object.fromEntries(texts) };
    },
    row: ({ permit_id, wp_name, wo_id, wo_name, permit_creation_time: time, permit_status }) => ({
      permit_id,
      wp_name,
      wo: `${wo_id} ${wo_name}`,
      time,
      permit_status,
    }),
    filter: { permit_status: 'permit_status', page_type: (record, type, call) => type !== '1' || awaits(record, call) },
    sections: ({ permit_id, details }) => ({ attachments: filesOf(factory, 'permit', permit_id), details }),
    // The fields after the spread win over those that `newPermit` sets. The creator is taken from
    // the call's user, not from the body.
    create: ({ permit_wp_id, wo_id }, { user }) => ({
      ...newPermit(nextId(permits, 'permit_id'), pick(permitTypes, 'wp_id', permit_wp_id)),
      wo_id: Number(wo_id),
      permit_creation_time: now(),
      permit_creator_id: user.employee_id,
    }),
  };

  /** The newest first, with what has been archived since the server began. */
  const ended = () => [...workOrders.filter((wo) => wo.wo_status > 7), ...archive];
  const history: Entry = {
    path: 'maintenance/history',
    key: 'wo_id',
    id: 'wo_id',
    // A getter, so that the list is put together at each reading. As a plain property it would
    // keep the state at the start and miss work orders that pass status 7 later.
    get rows() {
      return ended();
    },
    view(record, call) {
      const wo = workOrderView(factory, record, call);
      // A work order can be ended more than once, so the last entry above 7 counts; this needs a
      // history in order of time. Without such an entry, archiver and time are empty texts.
      const end = record.history.findLast(({ value }: Row) => value > 7) ?? {};
      return {
        ...flat(wo),
        asset_id: wo.wo_asset_id,
        wo_type: wo.type,
        wo_priority: wo.priority,
        wo_speciality: wo.speciality,
        wo_archiver: end.user ?? '',
        wo_archive_time: end.time ?? '',
        failiure_mechanism: wo.failure_mechanism,
        wo_feedback: record.wo_feedback.map(({ feedback }: Row) => `<p>${feedback}</p>`).join(''),
      };
    },
    row: ({ wo_id, wo_name, asset_code, asset_name, wo_schedule_time: time, wo_status: status }) => ({
      wo_id,
      wo_name,
      asset_code,
      asset_name,
      time,
      status,
    }),
    filter: {
      types: 'wo_type_id',
      priorities: 'wo_priority_id',
      specialities: 'wo_speciality_id',
      filter_status: 'wo_status',
      // Dates are compared as texts. A creation time such as 2024-03-05T08:00 is longer than the
      // value 2024-03-05 and so sorts after it, which keeps the first day in.
      from_creation_time: (record, value) => record.wo_creation_time >= value,
      // The time is cut to the length of the value to keep the whole last day: 2024-03-05T08:00
      // becomes 2024-03-05 and passes. Uncut, it would sort after the value and drop out.
      to_creation_time: (record, value) => record.wo_creation_time.slice(0, value.length) <= value,
      // `type_type` is read from the view and not from the record, so the view is built for each
      // record that is tested.
      type_type: (record, value, call) => workOrderView(factory, record, call).type_type === value,
      mp_code_exact: (record, value) => pick(factory.plans, 'mp_id', record.mp_id).mp_code === value,
      project_code_exact: (record, value) => pick(factory.engineeringProjects, 'project_id', record.wo_project_id).project_code === value,
      repairables_code_exact: (record, value) => pick(factory.assets, 'asset_id', record.wo_asset_id).asset_code === value,
    },
    // For spare parts the work order's own line is spread last, so its values win over those of
    // the general part where names are equal. The free fields are one object or nothing, but are
    // sent as a list of one or none.
    sections: ({ wo_id, tasks, employees, sp, wo_freefields }) => ({
      tasks,
      permits: permitsOf(factory, wo_id),
      employees: employees.map((employee: Row) => {
        const speciality = pick(factory.specialities, 'id', employee.wo_employee_speciality_id);
        return {
          ...employee,
          employee_speciality_code: speciality.code ?? '',
          employee_speciality_name: speciality.name ?? '',
          wo_worked_hour: employee.wo_worked_hour && `${employee.wo_worked_hour}:00`,
        };
      }),
      sp: sp.map((part: Row) => ({ ...pick(factory.spareParts, 'sp_id', part.sp_id), ...part })),
      attachments: filesOf(factory, 'wo', wo_id),
      wo_freefields: wo_freefields ? [wo_freefields] : [],
    }),
  };

  return {
    entries: [workPermits, history],
    special: {
      'PATCH maintenance/permits/:id'(call) {
        const { field, value } = call.body;
        permit(call)[field] = value;
        return { data: done(call, { value }) };
      },
      'PATCH maintenance/permits/:id/lines/:line'(call) {
        // Lines are sought across all levels, so their ids must be unique within a permit.
        // `flatMap` gathers the line objects themselves and no copies; levels without lines add
        // nothing.
        const lines = permit(call).details.flatMap((level: Row) => level.lines ?? []);
        const line = find({ rows: lines, key: 'line_permit_id', id: 'line_permit_id' }, call.args[1]);
        line[call.body.field] = call.body.value;
        return { data: done(call) };
      },
      'GET maintenance/permits_validators/:id'(call) {
        // The sequence counts from 1, so `sequence=1` reads the first level. Its `valids` are
        // roles, and people with one of them are offered. The search text is applied before
        // paging, so that the pages count matches only.
        const { valids } = permit(call).details[Number(call.query.sequence) - 1];
        const offered = people.filter(({ employee_role }) => valids.includes(employee_role));
        const rows = offered.map((person) => ({ id: person.employee_id, code: person.employee_code, name: person.employee_name }));
        return {
          data: page(
            rows.filter((row) => matches(row, call.query.q)),
            call.query,
          ),
        };
      },
      'POST maintenance/permits_validators/:id'(call) {
        const { validator_sequence, validator_employee_id } = call.body;
        assign(permit(call), validator_sequence, pick(people, 'employee_id', validator_employee_id));
        return { data: done(call) };
      },
      'DELETE maintenance/permits/:id/validators/:validator'(call) {
        // The validator is taken out of every level, not just the current one. Ids are turned to
        // text because the argument from the path is text.
        for (const level of permit(call).details)
          level.validators = level.validators.filter((v: Row) => String(v.validator_id) !== call.args[1]);
        return { data: done(call) };
      },
      'POST maintenance/permits_signatures/:id'(call) {
        const record = permit(call);
        const { signature_sequence, signature_result, signature_remarks, data_URI } = call.body;
        // Both must hold: the user is among the validators of the level whose turn it is, and the
        // signature names that very level. The second test stops a form opened for level 1 from
        // signing level 2. The comparison is strict, so the sequence must come as the same type as
        // `level`.
        if (!awaits(record, call) || turnOf(record).level !== signature_sequence)
          throw new Refused(412, { message: 'It is not your turn to sign.' });
        // Status and sequence in the answer are read from the record after this call, so they tell
        // where the permit stands once the decision is made.
        const { signature_id: id, signature_time: time } = decide(record, call.user, signature_result, signature_remarks, now());
        record.signed_with = data_URI;
        return {
          data: {
            id,
            result: signature_result,
            user: label(call.user, 'employee_'),
            time,
            status: record.permit_status,
            sequence: record.permit_wp_next_sequence,
          },
        };
      },
    },
  };
};
