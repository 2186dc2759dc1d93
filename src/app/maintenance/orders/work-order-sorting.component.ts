import { Component, EventEmitter, Input, Output } from '@angular/core';
import { IONIC } from '../../core/ionic';
import { WorkOrderSorting } from './work-order-lists';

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
    <ion-select interface="popover" [attr.aria-label]="'SORT_BY' | translate" [(ngModel)]="sorting.order" (ionChange)="changed.emit()">
      <ion-select-option value="wo_id">{{ 'WO_P.ID' | translate }}</ion-select-option>
      <ion-select-option value="wo_schedule_time">{{ 'WO_P.SCHEDULE_TIME' | translate }}</ion-select-option>
      <ion-select-option value="priority">{{ 'PRIORITY' | translate }}</ion-select-option>
    </ion-select>
    <ion-select interface="popover" [attr.aria-label]="'SORT_DIRECTION' | translate" [(ngModel)]="sorting.dir" (ionChange)="changed.emit()">
      <ion-select-option value="ASC">{{ 'TABLESORTER_CONFIG_P.ASCENDING' | translate }}</ion-select-option>
      <ion-select-option value="DESC">{{ 'TABLESORTER_CONFIG_P.DESCENDING' | translate }}</ion-select-option>
    </ion-select>
    <ion-select interface="popover" [attr.aria-label]="'TYPE' | translate" [(ngModel)]="sorting.type_type" (ionChange)="changed.emit()">
      <ion-select-option value="">{{ 'ALL' | translate }}</ion-select-option>
      <ion-select-option value="PREV">{{ 'PREVENTIVE' | translate }}</ion-select-option>
      <ion-select-option value="CORR">{{ 'CORRECTIVE' | translate }}</ion-select-option>
      <ion-select-option value="IMP">{{ 'IMPROVEMENT' | translate }}</ion-select-option>
    </ion-select>
  `,
})
export class WorkOrderSortingComponent {
  @Input({ required: true }) sorting!: WorkOrderSorting;
  @Output() changed = new EventEmitter<void>();
}
