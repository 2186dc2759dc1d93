/*
 * Makes the records about safety and qualification: permit types, certificates, legal tests,
 * trainings and exams. Dates are mostly offsets from today, so that some records are over and
 * others still lie ahead. The trainings of single employees are written straight into the person
 * objects, while the other lists are returned. The questions are made once and feed both the
 * returned list and the exams, which keeps their ids the same in both places.
 */
import { now, Row } from '../rows';
import type { Person } from './people';

const day = (days: number) => now(days).slice(0, 10);
/**
 * Stands as plain text, not as an id, wherever a record names who created, updated or saved it.
 */
const by = 'E002 Martin Keller';

/** Levels of a work permit, and the roles that may sign them. */
const SIGNERS = [
  [1, 2],
  [1, 3],
  [2, 5],
  [2, 2],
  [3, 2],
];
/**
 * Found by level minus one. A permit type with more than three levels gets an empty name for the
 * rest.
 */
const TITLES = ['Shift leader', 'Safety officer', 'Manager'];

/** Kinds of work permits, with the levels that sign them. The last two: one that nobody has changed yet, and a former one. */
const makePermitTypes = (): Row[] =>
  ['HOT:Hot work', 'HGT:Work at height', 'ELE:Electrical work', 'CON:Confined space', 'LOT:Lock-out', 'CR 1:Crane work', 'OLD:Diving'].map(
    (text, i) => {
      const [wp_code, wp_name] = text.split(':');
      // One number per code, in the order of the list above. The 10 gives ten levels, of which
      // only the first three have a title; the 0 gives no levels and no signers, and also sets
      // wp_status to 0.
      const wp_level = [1, 2, 3, 1, 2, 10, 0][i];
      const isNew = wp_code === 'CR 1';
      // Signers are those of all levels up to wp_level: a type with level 1 gets two, with level 2
      // four, with level 3 five. The new type is the exception and takes only the two entries of
      // level 2, although it has ten levels. wp_valid is counted after the filter, so it starts at
      // 1 in each type.
      return {
        wp_id: i + 1,
        wp_code,
        wp_name,
        wp_status: wp_level ? 1 : 0,
        wp_level,
        wp_description: '',
        wp_creation_time: '2024-01-15 09:00:00',
        wp_creator: by,
        wp_last_update_time: isNew ? null : '2024-01-15 09:00:00',
        wp_updater: isNew ? null : by,
        levels: Array.from({ length: wp_level }, (_, k) => ({ level: k + 1, name: TITLES[k] ?? '' })),
        valid: SIGNERS.filter(([level]) => (isNew ? level === 2 : level <= wp_level)).map(([wp_valid_sequence, wp_valid_role], k) => ({
          wp_valid: k + 1,
          wp_valid_sequence,
          wp_valid_role,
        })),
      };
    },
  );

/** Certificates and tests keep their renewals in the same way. */
const renewal = (kind: 'certificate' | 'test', id: number, issued: number, expires: number, issuer: string): Row =>
  Object.fromEntries(
    Object.entries({
      id: 1,
      issue_date: day(issued),
      expiration_date: day(expires),
      review_date: day(expires - 30),
      issuer,
      remarks: '',
      saved_by: by,
    }).map(([field, value]) => [`${kind}_renewal_${field}`, value]),
  );

/** Some run out soon, so that somebody has to renew them. The newest two: nobody's, and one that was never renewed. */
function makeCertificates(people: Person[]): Row[] {
  const names = ['Electrical work', 'Welding', 'Fork-lift driving', 'Work at height', 'First aid'];
  // The certificate points to the first of its renewals, so the current one has to come first.
  // Without renewals the id is null, and without a person the employee is null.
  const certificate = (i: number, person: Person | undefined, renewals: Row[]) => ({
    certificate_id: i + 1,
    certificate_renewal_id: renewals[0]?.certificate_renewal_id ?? null,
    certificate_number: `C-${2000 + i}`,
    certificate_name: names[i % 5],
    certificate_employee_id: person?.employee_id ?? null,
    certificate_type_id: 1 + (i % 5),
    certificate_creation_time: '2024-03-01 09:00:00',
    certificate_creator: by,
    certificate_last_update_time: '',
    certificate_updater: '',
    renewals,
  });
  // The first certificate expires in 30 days and each further one 25 days later, so the 18th has
  // 455 days left. As the review is due 30 days before expiry, the first review falls on today.
  const held = people
    .slice(0, 18)
    .map((person, i) =>
      certificate(i, person, [
        { ...renewal('certificate', i + 1, -700 + i * 10, 30 + i * 25, 'Training centre North'), certificate_renewal_ff_1: 'Dr. Sommer' },
      ]),
    );
  // The index goes on from 18, which gives the ids 19 and 20. The person at index 2 thus holds two
  // certificates, one with a renewal and one without.
  return [...held, certificate(18, people[2], []), certificate(19, undefined, [])];
}

/** What must be tested by law. */
const makeTests = (assets: Row[]): Row[] =>
  ['P 101', 'L1-FIL', 'TRF-1', 'L1-CV2'].map((code, i) => ({
    test_id: i + 1,
    test_name: ['Tightness of the casing', 'Guards and switches', 'Earthing', 'Emergency stop'][i],
    test_number: i === 2 ? null : `T-${310 + i}`,
    test_asset_id: assets.find(({ asset_code }) => asset_code === code)!.asset_id,
    test_type_id: 1 + (i % 3),
    test_creation_time: '2024-03-04 10:15:00',
    test_creator: by,
    test_last_update_time: i ? '' : '2024-05-02 08:30:00',
    test_updater: i ? '' : by,
    renewals: i === 3 ? [] : [renewal('test', i + 1, -300 + i * 40, 65 + i * 40, 'Inspection office')],
  }));

/** What single employees have learned, or are to learn. */
const makeEmployeeTrainings = (people: Person[]) => {
  // The sign of start decides whether a training is over. With -90 it was planned from day -90 to
  // -86, really ended on day -85, and has a result. With 12 or 20 the actual start is an empty
  // string, the actual end null and the result empty.
  const training = (employee_training_id: number, employee_training_type_id: number, employee_training_name: string, start: number) => ({
    employee_training_id,
    employee_training_type_id,
    employee_training_name,
    employee_training_estimated_start_date: day(start),
    employee_training_estimated_end_date: day(start + 4),
    employee_training_actual_start_date: start < 0 ? day(start) : '',
    employee_training_actual_end_date: start < 0 ? day(start + 5) : null,
    employee_training_trainer: 'Nils Berg',
    employee_training_current_situation: 'Has helped an electrician for a year.',
    employee_training_objective: 'Works on 400 V without supervision.',
    employee_training_result: start < 0 ? 'Passed' : '',
  });
  // Sets the property on the shared person object, replacing any trainings it had; nothing is
  // returned.
  people[2].trainings = [training(1, 1, 'Switching operations', -90), training(2, 4, 'Rescue from heights', 20)];
  people[4].trainings = [training(1, 2, 'Welding of pipes', 12)];
};

/** "text|What …?|right answer|score", and the options of those that have some. */
const QUESTIONS: [question: string, ...options: string[]][] = [
  ['text|What do you say before you switch on?|Attention|20'],
  ['number|How many metres of distance does 110 kV need?|1.5|20'],
  ['select|Who may remove a lock?|2|30', 'The shift leader', 'Whoever has put it on', 'Everybody'],
  ['checkbox|What belongs to the five safety rules?|4,6|30', 'Disconnect', 'Whistle', 'Earth and short-circuit'],
];
function makeQuestions(): Row[] {
  // Counts on across all questions, so the select question has the options 1 to 3 and the checkbox
  // question 4 to 6. The expected answers "2" and "4,6" are these ids: adding or moving an option
  // means adapting them.
  let option = 0;
  return QUESTIONS.map(([text, ...names], i) => {
    // The four fields are found by position, so a question or an answer must not contain the
    // separator itself.
    const [question_type, question_name, question_answer_expected, score] = text.split('|');
    const options = names.map((question_option_name) => ({ question_option_id: ++option, question_option_name }));
    return { question_id: i + 1, question_type, question_name, question_answer_expected, question_score: Number(score), options };
  });
}

/** One for all employees with everything that a training can hold, one with nothing, and enough for a list. */
function makeTrainings(people: Person[], documents: Row[]): Row[] {
  const description =
    '<h3>Five rules</h3><ol><li><b>Disconnect</b></li><li>Secure against switching on</li><li>Prove that it is dead</li></ol><p>Bring your own gloves.</p>';
  // Shared by all trainings, so that participants have ids of their own throughout: 1 to 4 in the
  // first training, 5 and 6 in the second, 7 to 9 in the third.
  let training_employee_id = 0;
  // Each mark belongs to the person at the same place in the list, so four marks enrol the first
  // four people. The extra fields are spread last and replace the empty description and document
  // list.
  const training = (training_id: number, name: string, type: string, marks: (number | null)[], more: Row = {}): Row => ({
    training_id,
    training_code: `TR-${String(training_id).padStart(2, '0')}`,
    training_name: name,
    training_type: type,
    training_description: '',
    document_ids: [],
    employees: marks.map((training_completed, i) => ({
      training_employee_id: ++training_employee_id,
      employee_id: people[i].employee_id,
      training_completed,
    })),
    ...more,
  });
  return [
    training(1, 'Safe work on electrical equipment', 'Electrical work', [1, 0, 0, null], {
      training_description: description,
      document_ids: documents.slice(0, 2).map(({ document_id }) => document_id),
    }),
    training(2, 'Fire drill', '', [0, 1]),
    training(3, 'Fork-lift refresher', 'Fork-lift driving', [1, 1, 0]),
  ];
}

/** In every status; those that are over were passed, failed, or just passed. */
function makeExams([, martin, tina, , tom]: Person[], questions: Row[]): Row[] {
  const right = questions.map(({ question_answer_expected }) => question_answer_expected);
  // Scores are written in by hand and must fit the answers, for nothing is calculated here. In the
  // seventh exam the first answer (20) and the last (30) are right, which makes 50, below the
  // target of 70. The empty list of the house rules is kept, because the default questions step in
  // only for undefined.
  const exams: [person: Person, name: string, status: number, answers: (string | null)[], score: number | null, questions?: Row[]][] = [
    [tina, 'Electrical work, basics', 0, [], null],
    [tina, 'Electrical work, refresher', 5, ['Attention', '2'], null],
    [tina, 'Switching operations', 6, right, 100],
    [tina, 'Work near live parts', 6, ['', '1.50', '2', '6,4'], 50],
    [tina, 'Rescue from heights', 6, ['Stop', '1.5', '2', '6,4'], 70],
    [tina, 'House rules', 5, [], null, []],
    [martin, 'Electrical work, basics', 6, ['Attention', '3', '1', '4,6'], 50],
    [martin, 'Leading a shift', 0, [], null],
    [tom, 'Electrical work, basics', 5, [], null],
  ];
  // Options are taken out of the copied questions. A question without an answer gets null, while
  // an answer left empty stays an empty string. The id is ten times the exam number plus the
  // place, so the second exam has 20 to 23; more than ten questions would run into the next exam.
  return exams.map(([person, exam_name, exam_status, answers, exam_total_score, asked = questions], i) => ({
    exam_id: i + 1,
    employee_id: person.employee_id,
    exam_name,
    exam_status,
    exam_target_date: day(14 - i),
    exam_target_score: 70,
    exam_total_score,
    exam_training_period: 12,
    training_id: 1,
    training_code: 'TR-01',
    training_type: 'Electrical work',
    training_responsible: by,
    training_ff_1: 'Room 4',
    questions: asked.map(({ options: _options, ...question }, k) => ({
      ...question,
      exam_id: i + 1,
      exam_question_id: (i + 1) * 10 + k,
      question_answer_inputted: answers[k] ?? null,
    })),
  }));
}

type Before = Record<'assets' | 'documents', Row[]> & { people: Person[] };

export default ({ people, assets, documents }: Before) => {
  makeEmployeeTrainings(people);
  // Kept in a variable because the exams copy ids, texts and scores from the very list that is
  // returned.
  const questions = makeQuestions();
  return {
    permitTypes: makePermitTypes(),
    certificates: makeCertificates(people),
    tests: makeTests(assets),
    trainings: makeTrainings(people, documents),
    questions,
    exams: makeExams(people, questions),
  };
};
