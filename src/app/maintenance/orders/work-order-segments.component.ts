/*
 * Shows a bar of five time segments over a list of work orders, with the count of each where there
 * is one. A new choice goes to the parent through `valueChange`, and `initializeList()` then
 * starts the list anew. The component passes no segment to the list, so the parent's loader has to
 * read the value that it binds here.
 */
import { Component, EventEmitter, Input, Output } from '@angular/core';
import { IONIC } from '../../core/ionic';
import { WorkOrderIndicators } from '../../services/records/work-order';
import { PagedList } from '../../shared/list/paged-list';

/**
 * `as const` keeps the values as literals, so `WorkOrderSegment` is derived from this table and a
 * new entry widens the type by itself.
 */
const segments = [
  { value: 'backlog', label: 'BACKLOG' },
  { value: 'delayed', label: 'DELAYED' },
  { value: 'today', label: 'TODAY' },
  { value: 'later', label: 'LATER' },
  { value: 'all', label: 'ALL' },
] as const;
/** Work orders by the time for which they are planned. */
export type WorkOrderSegment = (typeof segments)[number]['value'];

/** Narrows a list of work orders to those of one time, and tells how many there are of each. */
@Component({
  selector: 'app-work-order-segments',
  imports: [IONIC],
  template: `
    <ion-segment [scrollable]="true" [ngModel]="value" (ngModelChange)="valueChange.emit($event)" (ionChange)="list.initializeList()">
      @for (segment of segments; track segment.value) {
        <ion-segment-button [value]="segment.value">
          <ion-label>
            {{ segment.label | translate }}
            @if (indicators[segment.value]) {
              <span class="orb-count">({{ indicators[segment.value] }})</span>
            }
          </ion-label>
        </ion-segment-button>
      }
    </ion-segment>
  `,
})
export class WorkOrderSegmentsComponent {
  @Input({ required: true }) list!: PagedList;
  @Input({ required: true }) value!: WorkOrderSegment;
  @Output() valueChange = new EventEmitter<WorkOrderSegment>();
  segments = segments;

  get indicators(): Partial<WorkOrderIndicators> {
    // Empty until the list has received counts. With `{ backlog: 3, today: 0 }` the first segment
    // shows (3) and the others no number, since 0 is treated like a missing count.
    return this.list.extra['indicators'] ?? {};
  }
}
