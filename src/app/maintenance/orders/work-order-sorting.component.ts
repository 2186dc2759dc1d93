/*
 * Draws one select for each entry of a fixed table and binds it to the matching key of the sorting
 * object that the parent hands in. That object is changed in place and never replaced, so parent
 * and row share one state. `changed` carries no payload: a listener reads the new values from its
 * own object.
 */
import { Component, EventEmitter, Input, Output } from '@angular/core';
import { IONIC } from '../../core/ionic';
import { WorkOrderSorting } from './work-order-lists';

/**
 * The keys of `options` are what gets stored, the values are translation keys: picking the option
 * shown as `PREVENTIVE` stores `PREV`. Options appear in the order written here, since
 * `Object.entries` keeps that order for keys that don't look like integers.
 */
const choices: { field: keyof WorkOrderSorting; label: string; options: Record<string, string> }[] = [
  { field: 'order', label: 'SORT_BY', options: { wo_id: 'WO_P.ID', wo_schedule_time: 'WO_P.SCHEDULE_TIME', priority: 'PRIORITY' } },
  { field: 'dir', label: 'SORT_DIRECTION', options: { ASC: 'TABLESORTER_CONFIG_P.ASCENDING', DESC: 'TABLESORTER_CONFIG_P.DESCENDING' } },
  { field: 'type_type', label: 'TYPE', options: { '': 'ALL', PREV: 'PREVENTIVE', CORR: 'CORRECTIVE', IMP: 'IMPROVEMENT' } },
];

/** The row above a list of work orders: what stands inside, then how the list is sorted and which kind it shows. */
@Component({
  selector: 'app-work-order-sorting',
  host: { class: 'orb-scroll' },
  imports: [IONIC],
  styles: `
    :host {
      display: flex;
      gap: var(--orb-2);
      overflow-x: auto;
      padding: var(--orb-1) var(--orb-3);
      scrollbar-width: none;
    }
    ion-select {
      flex: none;
      width: auto;
      min-height: 44px;
      margin: 0;
      font-size: var(--orb-note);
    }
  `,
  template: `
    <ng-content />
    @for (choice of choices; track choice.field) {
      <ion-select
        [attr.aria-label]="choice.label | translate"
        [interfaceOptions]="{ header: choice.label | translate }"
        [okText]="'OK' | translate"
        [cancelText]="'CANCEL' | translate"
        [(ngModel)]="sorting[choice.field]"
        (ionChange)="changed.emit()"
      >
        @for (option of optionsOf(choice.options); track option[0]) {
          <ion-select-option [value]="option[0]">{{ option[1] | translate }}</ion-select-option>
        }
      </ion-select>
    }
  `,
})
export class WorkOrderSortingComponent {
  choices = choices;
  /**
   * Templates can't reach the global `Object`, so the function is passed on as a member. It turns
   * `{ ASC: 'x' }` into `[['ASC', 'x']]`, which is why the template reads index 0 as value and 1
   * as label.
   */
  optionsOf = Object.entries;
  @Input({ required: true }) sorting!: WorkOrderSorting;
  @Output() changed = new EventEmitter<void>();
}
