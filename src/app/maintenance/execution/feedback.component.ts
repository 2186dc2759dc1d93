/*
 * Draws the entries and, if writing is allowed, a text field with a button. It changes nothing
 * itself: typing goes out through `textChange`, the parent hands the new text back in, and `save`
 * tells it to store what it holds. Without entries and without the right to write, not even the
 * heading appears.
 */
import { Component, EventEmitter, Input, Output } from '@angular/core';
import { WorkOrderFeedback } from '../../services/records/work-order';
import { UI } from '../../shared/ui';

/** What was said about the work, and a field to say more. The page keeps the text that is being typed. */
@Component({
  selector: 'app-feedback',
  imports: [UI],
  styles: `
    ion-textarea {
      margin-block: var(--orb-3);
    }
    ion-label p {
      margin-bottom: var(--orb-1);
    }
  `,
  template: `
    @if (entries.length || canWrite) {
      <ion-item-divider>{{ heading | translate }}</ion-item-divider>
      <div class="orb-card">
        @for (entry of entries; track $index) {
          <ion-item>
            <ion-label class="ion-text-wrap">
              <p>{{ entry.feedback_saved_by }} {{ entry.feedback_saved_time | convertDatetime }}</p>
              <app-text [text]="entry.feedback" />
            </ion-label>
          </ion-item>
        }
        @if (canWrite) {
          <div class="orb-row">
            <ion-item>
              <ion-textarea
                [autoGrow]="true"
                [attr.aria-label]="'FEEDBACK' | translate"
                [placeholder]="(placeholder | translate) + '...'"
                [ngModel]="text"
                (ngModelChange)="textChange.emit($event)"
              />
            </ion-item>
            <ion-button fill="outline" (click)="save.emit()">{{ saveText | translate }}</ion-button>
          </div>
        }
      </div>
    }
  `,
})
export class FeedbackComponent {
  /**
   * Tracked by position in the template, so entries need no id.
   */
  @Input({ required: true }) entries!: readonly WorkOrderFeedback[];
  @Input() heading = 'FEEDBACK';
  @Input() saveText = 'SAVE';
  @Input() canWrite = false;
  @Input() placeholder = 'WO_P.INPUT_FEEDBACK';
  /**
   * Together with `textChange` this allows `[(text)]`. The component never assigns it, so emptying
   * the field after saving is up to the parent.
   */
  @Input() text = '';
  @Output() textChange = new EventEmitter<string>();
  /**
   * Carries no text, because the parent has already received it through `textChange`.
   */
  @Output() save = new EventEmitter<void>();
}
