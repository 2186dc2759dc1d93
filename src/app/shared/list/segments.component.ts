import { Component, EventEmitter, Input, Output } from '@angular/core';
import { IONIC } from '../../core/ionic';
import { PagedList } from './paged-list';

/** One choice above a list. */
export interface Segment<Value extends string = string> {
  value: Value;
  label: string;
  /** What the server calls the number of such rows, where it counts them. */
  count?: string;
}

/** Narrows a list to one of several kinds of rows. */
@Component({
  selector: 'app-segments',
  imports: [IONIC],
  template: `
    <ion-segment [scrollable]="true" [ngModel]="value" (ngModelChange)="valueChange.emit($event)" (ionChange)="list.initializeList()">
      @for (segment of segments; track segment.value) {
        <ion-segment-button [value]="segment.value">
          <ion-label>
            {{ segment.label | translate }}
            @if (list.extra['indicators']?.[segment.count ?? '']; as count) {
              <span class="orb-count">({{ count }})</span>
            }
          </ion-label>
        </ion-segment-button>
      }
    </ion-segment>
  `,
})
export class SegmentsComponent<Value extends string> {
  @Input({ required: true }) list!: PagedList;
  @Input({ required: true }) segments!: readonly Segment<Value>[];
  @Input({ required: true }) value!: Value;
  @Output() valueChange = new EventEmitter<Value>();
}
