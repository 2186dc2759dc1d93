import { ExamQuestion, ExamQuestionOption } from './exams.service';

type Answer = ExamQuestion['question_answer_inputted'];

/** The chosen options, in the order in which they were ticked. */
export const chosenIds = (answer: Answer): number[] => (answer === null || answer === '' ? [] : String(answer).split(',').map(Number));

export const isAnswered = ({ question_answer_inputted }: ExamQuestion): boolean => question_answer_inputted !== null;

/** Options ticked in another order than expected count as wrong. */
export function isRight({ question_type, question_answer_expected: expected, question_answer_inputted: given }: ExamQuestion): boolean {
  if (question_type === 'number' && given !== null && expected !== null) return Number(given) === Number(expected);
  return String(given) === String(expected);
}

/** An answer in words. */
export function displayAnswer({ question_type }: ExamQuestion, answer: Answer, options: ExamQuestionOption[]): string {
  if (question_type === 'text' || question_type === 'number') return String(answer ?? '');
  return chosenIds(answer)
    .flatMap((id) => options.filter(({ question_option_id }) => question_option_id === id))
    .map(({ question_option_name }) => question_option_name)
    .join(', ');
}
