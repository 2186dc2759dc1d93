/*
 * Shows the possible outcomes of a work order as radio buttons and reports the one picked. The
 * texts depend on the type of work, while the values stay the same. The choice itself belongs to
 * the parent, which binds `value` both ways.
 */
import { Component, EventEmitter, Input, Output } from '@angular/core';
import { IonRadio } from '@ionic/angular/ion-radio';
import { IonRadioGroup } from '@ionic/angular/ion-radio-group';
import { IONIC } from '../../core/ionic';

/**
 * Shown in this order, best first. Value 2 reads as "not completely fixed" for a corrective order
 * and as "partially executed" for another; both send 2.
 */
export const confirmationResults = [
  { value: 3, icon: 'checkmark-circle', color: 'success', corrective: 'WO_P.FAILURE_COMPLETELY_REPAIRED', other: 'WO_P.FULLY_EXECUTED' },
  { value: 2, icon: 'alert-circle', color: 'warning', corrective: 'WO_P.FAILURE_NOT_COMPLETELY_FIXED', other: 'WO_P.PARTIALLY_EXECUTED' },
  { value: 1, icon: 'close-circle', color: 'danger', corrective: 'WO_P.FAILURE_NOT_FIXED', other: 'WO_P.NOT_EXECUTED' },
];

/** How well the work was done: 3 wholly, 2 in part, 1 not. */
@Component({
  selector: 'app-confirmation-result',
  imports: [IONIC, IonRadio, IonRadioGroup],
  template: `
    <ion-radio-group
      class="orb-card"
      [attr.aria-label]="'WO_P.CONFIRMATION' | translate"
      [value]="value"
      (ionChange)="valueChange.emit($event.detail.value)"
    >
      @for (result of results; track result.value) {
        <ion-item>
          <ion-icon slot="start" [name]="result.icon" [color]="result.color" />
          <ion-radio justify="space-between" [value]="result.value">
            <span class="orb-wrap">{{ (type_type === 'CORR' ? result.corrective : result.other) | translate }}</span>
          </ion-radio>
        </ion-item>
      }
    </ion-radio-group>
  `,
})
export class ConfirmationResultComponent {
  @Input() type_type = 'CORR';
  /**
   * Null matches no radio button, so nothing is chosen at first.
   */
  @Input() value: number | null = null;
  /**
   * `value` isn't changed in here: without a binding back, the parent keeps its old result.
   */
  @Output() valueChange = new EventEmitter<number>();
  results = confirmationResults;
}
