/*
 * Shows a funnel button, filled while `active` is true, and opens the filter dialog for the
 * choices that `page` names. The dialog writes the choices itself; `saved` carries no data and
 * fires when the dialog gives back a truthy result, so the parent knows when to read them again.
 */
import { Component, EventEmitter, Input, Output, inject } from '@angular/core';
import { DialogService } from '../../core/dialog.service';
import { IONIC } from '../../core/ionic';
import { WorkOrderFilterPage } from './work-order-filter.page';

/** Opens the filter of a list of work orders. */
@Component({
  selector: 'app-work-order-filter-button',
  imports: [IONIC],
  template: `
    <ion-button [color]="active ? 'primary' : undefined" [attr.aria-label]="'WO_P.FILTER' | translate" (click)="open()">
      <ion-icon slot="icon-only" [name]="active ? 'funnel' : 'funnel-outline'" />
    </ion-button>
  `,
})
export class WorkOrderFilterButtonComponent {
  private dialogCtrl = inject(DialogService);
  @Input() page: 'wo' | 'history' = 'wo';
  /** Something is left out. */
  @Input({ required: true }) active!: boolean;
  @Output() saved = new EventEmitter<void>();

  async open() {
    if (await this.dialogCtrl.open(WorkOrderFilterPage, { page: this.page })) this.saved.emit();
  }
}
