/*
 * Leads through an exam's questions in a modal. ask() sets up a question: it puts a copy into the
 * form, builds the input field and makes a fresh list of options. The inputs, choose() and tick()
 * then write only into that copy. confirmAnswer() sends the copy if it was changed and goes on to
 * the next question, or closes the modal after the last. The position moves only when the sending
 * reports success, so a failure leaves the user at the same question.
 */
import { Component, Input, OnInit, inject } from '@angular/core';
import { IonModalToken } from '@ionic/angular/common';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonRadio } from '@ionic/angular/ion-radio';
import { IonRadioGroup } from '@ionic/angular/ion-radio-group';
import { Field, isComplete } from '../../shared/form/field';
import { PagedList } from '../../shared/list/paged-list';
import { RecordForm } from '../../shared/page/record-form';
import { UI } from '../../shared/ui';
import { chosenIds } from './answers';
import { ExamQuestion, ExamQuestionOption, ExamsService } from './exams.service';

/**
 * Translation keys for the badge above a question, looked up by its question_type.
 */
const types = {
  text: 'TRAINING_P.TEXT',
  number: 'TRAINING_P.NUMBER',
  select: 'TRAINING_P.SELECT',
  checkbox: 'TRAINING_P.CHECKBOX',
};

/** Asks one question after the other. An answer is given when the server has taken it; until then it stands only here. */
@Component({
  selector: 'app-exams-questions',
  imports: [UI, IonFooter, IonRadio, IonRadioGroup],
  styles: `
    .question {
      padding: var(--orb-4) var(--orb-4) 0;
    }
    h2 {
      margin: var(--orb-2) 0 0;
      font-size: var(--orb-heading);
    }
  `,
  template: `
    <app-header [heading]="('TRAINING_P.QUESTIONS' | translate) + ' ' + (position + 1) + '/' + questions.length" />
    <ion-content>
      <!-- Each question has inputs of its own: nothing typed stays in them. -->
      @for (question of item ? [item] : []; track question.exam_question_id) {
        <div class="question">
          <span class="orb-badge orb-badge-primary">{{ types[question.question_type] | translate }}</span>
          <h2>{{ question.question_name }}</h2>
        </div>
        @switch (question.question_type) {
          @case ('select') {
            <app-loading-status [loading_status]="options.loading_status" (clickRetry)="options.initializeList()" />
            <ion-radio-group
              class="orb-card"
              [attr.aria-label]="question.question_name"
              [value]="chosen[0]"
              (ionChange)="choose($event.detail.value)"
            >
              @for (option of options.items; track option.question_option_id) {
                <ion-item>
                  <ion-radio justify="start" labelPlacement="end" [value]="option.question_option_id">
                    <span class="orb-wrap">{{ option.question_option_name }}</span>
                  </ion-radio>
                </ion-item>
              }
            </ion-radio-group>
          }
          @case ('checkbox') {
            <app-loading-status [loading_status]="options.loading_status" (clickRetry)="options.initializeList()" />
            <div class="orb-card">
              @for (option of options.items; track option.question_option_id) {
                <ion-item>
                  <ion-checkbox
                    justify="start"
                    labelPlacement="end"
                    [checked]="chosen.includes(option.question_option_id)"
                    (ionChange)="tick(option.question_option_id)"
                  >
                    <span class="orb-wrap">{{ option.question_option_name }}</span>
                  </ion-checkbox>
                </ion-item>
              }
            </div>
          }
          @default {
            <div class="orb-card"><app-form [fields]="fields" [item]="question" /></div>
          }
        }
      }
    </ion-content>
    <!-- Each question has a button of its own: the second half of a double tap passes over none. -->
    @for (question of item ? [item] : []; track question.exam_question_id) {
      <ion-footer class="orb-actions">
        <ion-button expand="block" [disabled]="!isComplete(fields, question)" (click)="confirmAnswer()">{{
          'EXAM_P.NEXT_QUESTION' | translate
        }}</ion-button>
      </ion-footer>
    }
  `,
})
export class ExamsQuestionsPage extends RecordForm<ExamQuestion> implements OnInit {
  /**
   * The modal that this page stands in; confirmAnswer() closes it after the last question.
   */
  private dialog = inject(IonModalToken);
  private exams = inject(ExamsService);
  @Input({ required: true }) questions!: ExamQuestion[];
  /** The one that is asked first. */
  @Input() initialIndex = 0;
  /**
   * A template reaches only members of its class, so the constant and the function below are
   * handed on as fields.
   */
  types = types;
  isComplete = isComplete;
  /**
   * The exam's page opens this modal only when it can itself be written, so nothing is left to
   * decide here.
   */
  readonly canWrite = true;
  /**
   * Counts from 0; the heading adds 1, so that the third of five questions reads 3/5.
   */
  position = 0;
  fields: Field<ExamQuestion>[] = [];
  /** What can be chosen. Each question has a list of its own, so that a late reply never shows below the next one. */
  options!: PagedList<ExamQuestionOption>;

  ngOnInit() {
    // Inputs have their values from here on, not yet in the field initializers.
    this.ask(this.initialIndex);
  }

  private ask(position: number) {
    const question = this.questions[position];
    // An index outside the array changes nothing: the question, its fields and its options stay as
    // they were.
    if (!question) return;
    const { question_id, question_type } = question;
    this.position = position;
    this.copy.read({ ...question }); // a copy: the exam's page goes on showing the answers that the server has
    // Shown for text and number questions only, but built for each type, since the button passes
    // the fields to isComplete() whatever the question is.
    this.fields = [
      {
        key: 'question_answer_inputted',
        label: 'EXAM_P.YOUR_ANSWER',
        placeholder: 'EXAM_P.YOUR_ANSWER',
        kind: question_type === 'number' ? 'number' : 'text',
        signed: true,
      },
    ];
    // The id is taken out beforehand, so a retry for this list asks for the same question even if
    // the page has moved on.
    this.options = new PagedList(() => this.exams.getOptions(question_id), Infinity);
    // Text and number questions have no options, so their list is made but never filled.
    if (question_type === 'select' || question_type === 'checkbox') this.options.initializeList();
  }

  /**
   * Worked out from the answer at each read, so there is no second state to keep in step with it.
   * It needs an item, which ask() has set before the template draws any option.
   */
  get chosen(): number[] {
    return chosenIds(this.item!.question_answer_inputted);
  }
  /**
   * Replaces the former choice and stores the id as a number, whereas tick() stores a string.
   */
  choose(id: number) {
    this.item!.question_answer_inputted = id;
  }
  /** The ids stand in the order in which they were ticked. */
  tick(id: number) {
    // With 3 and 7 chosen, ticking 5 gives '3,7,5', and a further tap on 3 gives '7,5'. A new
    // array is made each time, and the answer changes only with the assignment at the end.
    const { chosen } = this;
    const ids = chosen.includes(id) ? chosen.filter((other) => other !== id) : [...chosen, id];
    this.item!.question_answer_inputted = ids.join(',');
  }

  async confirmAnswer() {
    const { questions, position } = this;
    // The request carries this snapshot, so what the user changes while it is under way does not
    // alter what is sent.
    const answered = { ...this.item! };
    const send = async () => {
      // An untouched question costs no request, so the user can pass over answers that were given
      // earlier.
      if (!this.isFormDirty()) return;
      await this.copy.send(() => this.exams.answer(answered), answered);
    };
    if (!(await this.dialogCtrl.run(send)) || this.isFormDirty()) return; // the user may have changed his answer meanwhile
    // Of three questions, positions 0 and 1 lead on and position 2 closes the modal.
    if (position + 1 < questions.length) this.ask(position + 1);
    else await this.dialog.dismiss();
  }
}
