/*
 * Shows the options of one permit line in a dialog and hands the answer back on closing. For a
 * line of type `checkbox` the ticks gather in `ticked` and leave as a list of ids when the save
 * button is pressed; for other types a tap on an option closes the dialog at once with the whole
 * option object. Both come back as `line_result`, so the opener has to tell the two shapes apart.
 */
import { Component, Input, OnInit, inject } from '@angular/core';
import { IonModalToken } from '@ionic/angular/common';
import { Id } from '../../core/id';
import { UI } from '../../shared/ui';
import { PermitLine } from './permit';

interface Question extends Pick<PermitLine, 'line_name' | 'line_type'>, Partial<Pick<PermitLine, 'line_result'>> {
  /**
   * Singular here, though it holds the full list that a permit line keeps in `line_options`; the
   * opener has to rename it.
   */
  line_option: PermitLine['line_options'];
}

/** Answers a line of a work permit with one or several of its options. */
@Component({
  selector: 'app-work-order-permits-checkbox',
  imports: [UI],
  template: `
    <app-header [heading]="data.line_name" />
    <ion-content>
      @if (data.line_type === 'checkbox') {
        <div class="orb-card">
          @for (option of data.line_option; track option.line_option_id) {
            <ion-item>
              <ion-checkbox justify="space-between" [checked]="isTicked(option.line_option_id)" (ionChange)="toggle(option.line_option_id)">
                <span class="orb-wrap">{{ option.line_option_name }}</span>
              </ion-checkbox>
            </ion-item>
          }
        </div>
        <div class="orb-actions">
          <ion-button expand="block" (click)="dialog.dismiss({ line_result: ticked })">{{ 'SAVE' | translate }}</ion-button>
        </div>
      } @else {
        <div class="orb-card">
          @for (option of data.line_option; track option.line_option_id) {
            @let chosen = option.line_option_name === data.line_result;
            <ion-item button [detail]="false" [pressed]="chosen" (click)="dialog.dismiss({ line_result: option })">
              <ion-label class="ion-text-wrap">{{ option.line_option_name }}</ion-label>
              @if (chosen) {
                <ion-icon slot="end" name="checkmark-outline" color="primary" />
              }
            </ion-item>
          }
        </div>
      }
    </ion-content>
  `,
})
export class WorkOrderPermitsCheckboxPage implements OnInit {
  dialog = inject(IonModalToken);
  @Input({ required: true }) data!: Question;
  ticked: Id[] = [];

  ngOnInit() {
    // Only an array is an earlier set of ticks; a single option's name, or nothing, starts with no
    // box ticked.
    if (Array.isArray(this.data.line_result)) this.ticked = [...this.data.line_result];
  }
  isTicked(id: Id): boolean {
    // Compared as text, so that 7 and "7" are the same option.
    return this.ticked.some((other) => String(other) === String(id));
  }
  toggle(id: Id) {
    this.ticked = this.isTicked(id) ? this.ticked.filter((other) => String(other) !== String(id)) : [...this.ticked, id];
  }
}
