/*
 * Declares the shape of an exam and its questions and sends the requests for them. What exams have
 * in common with other records comes from Resource, which is told the path and the names of the
 * lists within a record. Answers are addressed by exam_question_id but options by question_id, so
 * the two ids of a question must not be swapped.
 */
import { Injectable } from '@angular/core';
import { url } from '../../services/api';
import { ListReply, Resource } from '../../services/resource';

export const ExamStatus = { created: 0, onGoing: 5, finished: 6 } as const;

export interface Exam {
  exam_id: number;
  exam_name: string;
  exam_status: number;
  exam_target_date: string;
  exam_target_score: number;
  /**
   * The exam's page reads it only once the exam is finished, and turns both scores into numbers
   * before comparing them.
   */
  exam_total_score: number | null;
  training_responsible: string;
}
export interface ExamQuestion {
  exam_question_id: number;
  question_id: number;
  question_name: string;
  question_type: 'text' | 'number' | 'select' | 'checkbox';
  question_answer_expected: string | number | null;
  /** Of a choice the option's id, of several their ids with commas between; null before there is an answer. */
  question_answer_inputted: string | number | null;
}
export interface ExamQuestionOption {
  question_option_id: number;
  question_option_name: string;
}
export interface ExamSections {
  questions: ExamQuestion[];
  answer_names: ExamQuestionOption[];
}

/** The user's own exams. */
@Injectable({ providedIn: 'root' })
export class ExamsService extends Resource<Exam, Exam, ExamSections> {
  protected path = url`risks/exams`;
  protected override recordLists = ['questions', 'answer_names'];

  answer({ exam_question_id, question_answer_inputted: value }: ExamQuestion) {
    return this.api.patch(url`risks/exams_questions/${exam_question_id}`, { field: 'question_answer_inputted', value });
  }
  getOptions(question_id: number): Promise<ListReply<ExamQuestionOption>> {
    return this.api.get(url`risks/trainings/${question_id}/questions_options/`);
  }
}
