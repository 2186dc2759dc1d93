import { Component, EventEmitter, Input, Output, inject } from '@angular/core';
import { DialogService } from '../../core/dialog.service';
import { IONIC } from '../../core/ionic';
import { WorkOrderChoices } from './work-order-choices';
import { WorkOrderFilterPage } from './work-order-filter.page';

/** Opens the filter of a list of work orders, and shows whether it leaves anything out. */
@Component({
  selector: 'app-work-order-filter-button',
  imports: [IONIC],
  template: `
    <ion-button [color]="choices.active ? 'primary' : undefined" [attr.aria-label]="'WO_P.FILTER' | translate" (click)="open()">
      <ion-icon slot="icon-only" [name]="choices.active ? 'funnel' : 'funnel-outline'" />
    </ion-button>
  `,
})
export class WorkOrderFilterButtonComponent {
  private dialogCtrl = inject(DialogService);
  @Input() page: 'wo' | 'history' = 'wo';
  @Input({ required: true }) choices!: WorkOrderChoices;
  @Output() saved = new EventEmitter<void>();

  async open() {
    if (await this.dialogCtrl.open(WorkOrderFilterPage, { page: this.page })) this.saved.emit();
  }
}
