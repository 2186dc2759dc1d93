import { isAnswered, isRight } from './answers';
import type { ExamQuestion } from './exams.service';

it.each([
  ['text', 'Stop', 'stop', false],
  ['number', '1.5', '1.50', true],
  ['number', '0', null, false],
  ['select', '2', 2, true],
  ['checkbox', '4,6', '6,4', false],
] as const)('%s: %s expected, %s given: right %s', (question_type, question_answer_expected, question_answer_inputted, right) => {
  expect(isRight({ question_type, question_answer_expected, question_answer_inputted } as ExamQuestion)).toBe(right);
});

it.each([
  [0, true],
  ['', true],
  [null, false],
])('an answer of %j is given: %s', (question_answer_inputted, given) => {
  expect(isAnswered({ question_answer_inputted } as ExamQuestion)).toBe(given);
});
