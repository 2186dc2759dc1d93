import { Component, EventEmitter, Input, Output } from '@angular/core';
import { IONIC } from '../../core/ionic';

/** A part of a form that folds up to its heading and what was chosen in it. */
@Component({
  selector: 'app-form-group',
  imports: [IONIC],
  host: { class: 'orb-card' },
  template: `
    <ion-item button [detail]="false" [expanded]="open" (click)="tapped.emit()">
      <ion-label class="ion-text-wrap">
        @if (value) {
          <p>{{ heading | translate }}</p>
          {{ value }}
        } @else {
          <span [class.orb-text-error]="missing">
            {{ heading | translate }}
            @if (missing) {
              · {{ 'REQUIRED' | translate }}
            }
          </span>
        }
      </ion-label>
      <ion-icon slot="end" [name]="open ? 'chevron-up-outline' : 'chevron-down-outline'" />
    </ion-item>
    <div [hidden]="!open"><ng-content /></div>
  `,
})
export class FormGroupComponent {
  @Input({ required: true }) heading!: string;
  @Input() value = '';
  /** Something required in it is empty. */
  @Input() missing = false;
  @Input() open = false;
  @Output() tapped = new EventEmitter<void>();
}
