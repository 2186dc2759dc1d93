/*
 * Shows an exam and carries it through its three states. load() reads the record with its
 * questions, and exam_status decides the rest: a created exam can be started, one that is going on
 * can be answered and handed in, and a finished one shows its score with the expected answers
 * beside the given ones. Answers are written in a modal opened from a question's row. When that is
 * done the page reloads if it is out of date, so that the count and the badges follow the server.
 */
import { Component, Input, inject } from '@angular/core';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Field } from '../../shared/form/field';
import { freeFields } from '../../shared/form/free-fields';
import { RecordPage } from '../../shared/page/record-page';
import { Step } from '../../shared/page/steps.component';
import { UI } from '../../shared/ui';
import { displayAnswer, isAnswered, isRight } from './answers';
import { ExamsQuestionsPage } from './exams-questions.page';
import { Exam, ExamQuestion, ExamSections, ExamStatus, ExamsService } from './exams.service';

/** An exam: started, answered question by question, handed in, and what came of it. */
@Component({
  selector: 'app-exams',
  imports: [UI, IonFooter],
  styles: `
    .result {
      --min-height: 72px;
    }
    .result ion-icon {
      font-size: 40px;
    }
  `,
  template: `
    <app-header heading="MENU.EXAMS" />
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item) {
        @let isOver = item.exam_status === ExamStatus.finished;
        <div class="orb-card"><app-form [fields]="fields" [item]="item" [readonly]="true" /></div>
        @if (isOver) {
          @let passed = +item.exam_total_score! >= +item.exam_target_score;
          <ion-item lines="none" class="orb-card result">
            <ion-icon
              slot="start"
              [name]="passed ? 'checkmark-circle-outline' : 'close-circle-outline'"
              [color]="passed ? 'success' : 'danger'"
            />
            <ion-label class="ion-text-wrap">
              <h2>{{ 'RESULT' | translate }}: {{ (passed ? 'EXAM_P.PASS' : 'EXAM_P.FAILED') | translate }}</h2>
              <p>{{ 'EXAM_P.RESULT' | translate: { total_score: item.exam_total_score, target_score: item.exam_target_score } }} !</p>
            </ion-label>
          </ion-item>
        }
        @if (sections.questions.length) {
          <ion-item-divider>
            {{ 'TRAINING_P.QUESTIONS' | translate }}
            <span slot="end">{{ 'EXAM_P.DONE' | translate }}: {{ nb_done }}/{{ sections.questions.length }}</span>
          </ion-item-divider>
          <!-- Where no row can be tapped, keys could not scroll the page. -->
          <div class="orb-card" role="region" [attr.aria-label]="'TRAINING_P.QUESTIONS' | translate" [attr.tabindex]="canWrite ? null : 0">
            @for (question of sections.questions; track question.exam_question_id) {
              <ion-item [button]="canWrite" [detail]="canWrite" (click)="openQuestion($index)">
                <ion-label class="ion-text-wrap">
                  {{ question.question_name }}
                  @if (isOver) {
                    <p>
                      {{ 'EXAM_P.CORRECT_ANSWER' | translate }}: <b>{{ shown(question, question.question_answer_expected) }}</b>
                    </p>
                    <p>
                      {{ 'EXAM_P.YOUR_ANSWER' | translate }}: <b>{{ shown(question, question.question_answer_inputted) }}</b>
                    </p>
                  }
                </ion-label>
                @if (isOver) {
                  @let right = isRight(question);
                  <ion-icon
                    slot="end"
                    aria-hidden="false"
                    role="img"
                    [attr.aria-label]="(right ? 'EXAM_P.PASS' : 'EXAM_P.FAILED') | translate"
                    [name]="right ? 'checkbox' : 'close-circle'"
                    [color]="right ? 'success' : 'danger'"
                  />
                } @else if (isAnswered(question)) {
                  <span slot="end" class="orb-badge orb-badge-success">{{ 'FINISHED' | translate }}</span>
                }
              </ion-item>
            }
          </div>
        }
      }
    </ion-content>
    @if (item) {
      <ion-footer class="orb-actions"><app-steps [page]="this" [steps]="steps" /></ion-footer>
    }
  `,
})
export default class ExamsPage extends RecordPage<Exam, ExamSections> {
  private exams = inject(ExamsService);
  @Input() id = '';
  /**
   * Lets the template compare the status with a name instead of a bare number.
   */
  readonly ExamStatus = ExamStatus;
  isAnswered = isAnswered;
  isRight = isRight;
  /**
   * The template shows this form read-only in each state, so no field needs a readonly mark of its
   * own.
   */
  fields: Field<Exam>[] = [
    { key: 'exam_id', label: 'EXAM_P.ID' },
    { key: 'exam_name', label: 'NAME' },
    { key: 'training_responsible', label: 'RESPONSIBLE' },
    ...freeFields('risk_training', { others: 'text' }),
    { key: 'exam_status', label: 'STATUS', badge: 'exam' },
    { key: 'exam_target_date', label: 'EXAM_P.TARGET_DATE' },
  ];

  /**
   * The id is read at each call, so a reload asks for the exam that the input names at that
   * moment.
   */
  protected async load() {
    return (await this.exams.read(this.id)).data;
  }
  /**
   * Serves the line above the questions as well as the check before handing in, so the two cannot
   * disagree. With three of five questions answered, the line reads 3/5 and handing in is blocked.
   */
  get nb_done(): number {
    return this.sections.questions.filter(isAnswered).length;
  }
  /** Answers are given between its start and its end. */
  protected override isLocked({ exam_status }: Exam): boolean {
    // Status 0 has not begun and 6 is over; 5 alone leaves the exam open for answers.
    return exam_status !== ExamStatus.onGoing;
  }
  /**
   * An answer to a choice is stored as option ids, so the names that came with the exam are passed
   * along. The expected and the given answer both go through here and are therefore shown in the
   * same form.
   */
  shown(question: ExamQuestion, answer: string | number | null): string {
    return displayAnswer(question, answer, this.sections.answer_names);
  }
  /**
   * Built at each read, so the buttons follow exam_status: a created exam offers the start, one
   * that is going on offers the handing in, a finished one neither. The footer is drawn only when
   * there is an item, and the assertion below relies on that.
   */
  get steps(): Step[] {
    const { exam_status } = this.item!;
    // Gives back a function, so that the patch goes out when the step is carried out and not while
    // this array is built. Only the status is sent, not the whole exam.
    const to = (status: number) => () => this.exams.patch(this.id, 'exam_status', status);
    // A function too: the answers are counted when it is asked, not when the steps are made.
    const isIncomplete = () => this.nb_done !== this.sections.questions.length;
    const confirm = 'DIALOG.ARE_YOU_SURE';
    return [
      { label: 'EXAM_P.START_EXAM', color: 'success', shown: exam_status === ExamStatus.created, confirm, call: to(ExamStatus.onGoing) },
      {
        label: 'EXAM_P.VALIDATION',
        color: 'warning',
        shown: exam_status === ExamStatus.onGoing,
        // Yields false when nothing stands in the way, otherwise the key of the message. An exam
        // without questions counts as complete, since 0 equals 0.
        blocked: () => isIncomplete() && 'EXAM_P.SOME_QUESTIONS_ARE_NOT_ANSWERED',
        confirm,
        call: to(ExamStatus.finished),
      },
    ];
  }
  async openQuestion(initialIndex: number) {
    // The rows keep their click handler even when they are not drawn as buttons, so a locked exam
    // has to be turned away here.
    if (!this.canWrite) return;
    // The modal gets this page's own array but edits copies of its entries, so an answer that was
    // not sent does not show up in the rows.
    await this.dialogCtrl.open(ExamsQuestionsPage, { questions: this.sections.questions, initialIndex });
    // The answers were sent by the modal and not through this page, so its own record may be
    // behind the server.
    await this.reloadIfStale();
  }
}
