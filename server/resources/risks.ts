import type { Factory } from '../factory';
import { flat, label, matches, nextId, pick, Row } from '../rows';
import { Area, audit, Call, choose, done, Entry, find, page, Refused, Special } from '../store';
import { filesOf } from './files';
import { certificateView } from './views';

/** Work permits and who signs them, what people may do and have learned, exams, and tests that the law asks for. */
export default (factory: Factory): Area => {
  const { assets, certificates, codes, documents, exams, people, permitTypes, questions, tests, trainings } = factory;

  /** Who has changed a record last, and when. */
  const changes = ({ path, ...key }: Pick<Entry, 'path' | 'rows' | 'key' | 'id'>, prefix: string): Special => ({
    [`PUT ${path}/:id`](call) {
      const saved = done(call);
      const values = { ...flat(call.body), [`${prefix}last_update_time`]: saved.time, [`${prefix}updater`]: saved.user };
      Object.assign(find(key, call.args[0]), values);
      return { data: saved };
    },
  });

  const workPermits: Entry = {
    path: 'risks/work_permits',
    key: 'wp_code',
    id: 'wp_id',
    rows: permitTypes,
    view: flat,
    row: (wp) => ({ ...wp, id: wp.wp_id, code: wp.wp_code, name: wp.wp_name, label: label(wp, 'wp_') }),
    sections: ({ wp_level, valid = [] }) => ({
      levels: Array.from({ length: wp_level }, (_, i) => ({ sequence: i + 1, details: signers(valid, i + 1) })).filter(
        ({ details }) => details.length,
      ),
    }),
    lines: { valid: 'wp_valid' },
    ...audit('wp_'),
  };
  const signers = (valid: Row[], level: unknown) => valid.filter(({ wp_valid_sequence }) => String(wp_valid_sequence) === String(level));
  const levels: Special = {
    'GET risks/work_permits/:code/levels/:level'({ args: [code, level] }) {
      const { wp_code, levels = [], valid = [] } = find(workPermits, code);
      const { name = '', description = '' } = pick(levels, 'level', level);
      return {
        data: { item: { wp_code, level: Number(level), wp_label: name, wp_description: description }, details: signers(valid, level) },
      };
    },
    'PUT risks/work_permits/:code/levels/:level'(call) {
      const type = find(workPermits, call.args[0]);
      const level = Number(call.args[1]);
      const others = (type.levels ?? []).filter((other: Row) => other.level !== level);
      type.levels = [...others, { level, name: call.body.wp_label, description: call.body.wp_description }];
      return { data: done(call) };
    },
    'POST risks/work_permits_valid/:code'(call) {
      const valid = (find(workPermits, call.args[0]).valid ??= []);
      const wp_valid = nextId(valid, 'wp_valid');
      valid.push({ ...call.body, wp_valid });
      return { data: done(call, { id: wp_valid }) };
    },
  };

  /** Certificates and tests: records with renewals and files. New renewals of certificates come with short names. */
  const renewable = (
    kind: 'certificate' | 'test',
    rows: Row[],
    view: Entry['view'],
    renewals: string,
  ): { entry: Entry; special: Special } => {
    const id = `${kind}_id`;
    const line = `${kind}_renewal_id`;
    const entry: Entry = {
      path: `risks/${kind}s`,
      key: id,
      id,
      rows,
      view,
      filter: { employee_name: (record, code) => pick(people, 'employee_id', record.certificate_employee_id).employee_code === code },
      sections: (record) => ({ [renewals]: record.renewals, attachments: filesOf(factory, `${kind}s`, record[id]) }),
      lines: { renewals: line },
      create: (body, call) => ({ ...audit(`${kind}_`).create!(body, call), renewals: [] }),
    };
    const named = (body: Row) =>
      Object.fromEntries(
        Object.entries(body).map(([field, value]) => [field.startsWith(kind) ? field : `${kind}_renewal_${field}`, value]),
      );
    const savedBy = (call: Call) => ({ [`${kind}_renewal_saved_by`]: label(call.user, 'employee_') });
    return {
      entry,
      special: {
        ...changes(entry, `${kind}_`),
        [`POST risks/${kind}s_renewals/:id`](call) {
          const record = find(entry, call.args[0]);
          const renewal = { ...named(call.body), ...savedBy(call), [line]: nextId(record.renewals, line) };
          record.renewals.push(renewal);
          return { data: { user: done(call).user } };
        },
        [`PUT risks/${kind}s/:id/renewals/:line`](call) {
          const { renewals } = find(entry, call.args[0]);
          Object.assign(find({ rows: renewals, key: line, id: line }, call.args[1]), flat(call.body), savedBy(call));
          return { data: { user: done(call).user } };
        },
      },
    };
  };
  const held = renewable('certificate', certificates, (certificate) => certificateView(factory, certificate), 'details');
  const tested = renewable(
    'test',
    tests,
    (test) => ({
      ...flat(test),
      asset: label(pick(assets, 'asset_id', test.test_asset_id), 'asset_'),
      test_type: label(pick(codes.testTypes, 'id', test.test_type_id)),
    }),
    'renewals',
  );

  const skills: Entry = {
    path: 'risks/skills',
    key: 'employee_code',
    id: 'employee_id',
    rows: people,
    view: ({ employee_id, employee_code, employee_name, employee_creation_time }) => ({
      employee_id,
      employee_code,
      employee_name,
      employee_creation_time,
      employee_created_by: label(people[1], 'employee_'),
    }),
    sections: ({ employee_id, trainings = [] }) => ({
      trainings: trainings.map((training: Row) => ({
        ...training,
        type: label(pick(codes.certificateTypes, 'id', training.employee_training_type_id)),
      })),
      certificates: certificates
        .filter(({ certificate_employee_id }) => certificate_employee_id === employee_id)
        .map((certificate) => ({ ...certificate.renewals.at(-1), ...certificateView(factory, certificate) })),
    }),
    lines: { trainings: 'employee_training_id' },
  };

  const courses: Entry = {
    path: 'risks/trainings',
    key: 'training_code',
    id: 'training_id',
    rows: trainings,
    view: flat,
    sections: ({ training_id, document_ids }) => ({
      attachments: filesOf(factory, 'trainings', training_id),
      documents: document_ids.map((id: number) => pick(documents, 'document_id', id)),
    }),
  };

  /** Lists whose rows are no records of their own, or the user's only. */
  const listed = (rows: Row[], status: string, call: Call) => {
    const found = choose({ rows, filter: { [status]: status } }, call).filter((row) => matches(row, call.query.q));
    return { data: page(found, call.query) };
  };
  const own = ({ user }: Call) => exams.filter(({ employee_id }) => employee_id === user.employee_id);
  const examinations: Entry = {
    path: 'risks/exams',
    key: 'exam_id',
    id: 'exam_id',
    rows: exams,
    view(exam, call) {
      if (!own(call).includes(exam)) throw new Refused(404);
      return flat(exam);
    },
    sections: (exam) => ({ questions: exam.questions, answer_names: questions.flatMap(({ options }) => options) }),
  };
  const isRight = ({ question_type, question_answer_expected: right, question_answer_inputted: given }: Row) =>
    question_type === 'number' ? Number(right) === Number(given) : String(right) === String(given);
  const asked: Special = {
    'GET risks/exams': (call) => listed(own(call).map(flat), 'exam_status', call),
    'PATCH risks/exams/:id'(call) {
      const exam = find({ ...examinations, rows: own(call) }, call.args[0]);
      const { field, value } = call.body;
      if (value === 6) {
        if (exam.questions.some((question: Row) => question.question_answer_inputted === null))
          throw new Refused(412, { message: 'Some answers are missing.' });
        const score = (sum: number, question: Row) => sum + (isRight(question) ? question.question_score : 0);
        exam.exam_total_score = exam.questions.reduce(score, 0);
      }
      exam[field] = value;
      return { data: done(call, value === 6 ? { total_score: exam.exam_total_score } : {}) };
    },
    'PATCH risks/exams_questions/:id'(call) {
      const open = own(call).filter(({ exam_status }) => exam_status === 5);
      const rows = open.flatMap((exam) => exam.questions);
      find({ rows, key: 'exam_question_id', id: 'exam_question_id' }, call.args[0])[call.body.field] = call.body.value;
      return { data: done(call) };
    },
    'GET risks/trainings/:question/questions_options': ({ args }) => ({
      data: { items: pick(questions, 'question_id', args[0]).options },
    }),
  };

  return {
    entries: [workPermits, held.entry, tested.entry, skills, courses, examinations],
    special: {
      ...changes(workPermits, 'wp_'),
      ...levels,
      ...held.special,
      ...tested.special,
      ...asked,
      'POST risks/skills_trainings/:code'(call) {
        const { training_type_id, training_name, training_trainer, ...others } = call.body;
        const trainings = (find(skills, call.args[0]).trainings ??= []);
        const named = Object.entries({ type_id: training_type_id, name: training_name, trainer: training_trainer, ...others });
        const employee_training_id = nextId(trainings, 'employee_training_id');
        trainings.push({
          ...Object.fromEntries(named.map(([field, value]) => [`employee_training_${field}`, value])),
          employee_training_id,
        });
        return { data: done(call, { id: employee_training_id }) };
      },
      // One row for each person in a training.
      'GET risks/trainings'(call) {
        const rows = trainings.flatMap((training) => training.employees.map((employee: Row) => ({ ...flat(training), ...employee })));
        return listed(rows, 'training_completed', call);
      },
      'PATCH risks/trainings/:code/employees/:id'(call) {
        const rows = find(courses, call.args[0]).employees;
        const key = 'training_employee_id';
        find({ rows, key, id: key }, call.args[1])[call.body.field] = call.body.value;
        return { data: done(call) };
      },
    },
  };
};
