/*
 * Lists the movements by status and leads to a single one. The segments write movement_status, and
 * the list's query function reads it whenever it runs, so there is no second copy of the filter.
 * Adding first asks for the type, then opens the movement page with that type as a query
 * parameter, because the form there depends on it from the start.
 */
import { Component, inject } from '@angular/core';
import { Router } from '@angular/router';
import { DialogService } from '../../core/dialog.service';
import { TranslationService } from '../../core/translation.service';
import { UserService } from '../../core/user.service';
import { PagedList } from '../../shared/list/paged-list';
import { UI } from '../../shared/ui';
import { isEmpty } from '../../shared/values';
import { rights } from '../rights';
import { MovementsService, RepairableMovement, movementTypes } from './movements.service';

/** What came into the stores or went elsewhere for repair. */
@Component({
  selector: 'app-movements-list',
  imports: [UI],
  template: `
    <app-header heading="MENU.MOVEMENTS" />
    <app-list [list]="list">
      @if (canWrite) {
        <ion-buttons slot="end">
          <ion-button [attr.aria-label]="'ADD' | translate" (click)="add()"><ion-icon slot="icon-only" name="add" /></ion-button>
        </ion-buttons>
      }
      <app-segments [list]="list" [segments]="statuses" [(value)]="movement_status" />
      <ng-template [rowOf]="list" let-row>
        <ion-item [routerLink]="['/stock/movements', row.movement_id]">
          <ion-label class="ion-text-wrap">
            <h2>{{ row.movement_id }}</h2>
            <p>{{ 'TYPE' | translate }}: {{ row.movement_type }}. {{ types[+row.movement_type] | translate }}</p>
            @if (!isEmpty(row.movement_time)) {
              <p>{{ 'MENU.MOVEMENTS' | translate }} {{ 'DATE' | translate }}: {{ row.movement_time | convertDatetime: 'date_time_s' }}</p>
            }
            <div class="orb-badges"><app-badge-status type="repairable_movement" [status]="row.movement_status" /></div>
          </ion-label>
        </ion-item>
      </ng-template>
    </app-list>
  `,
})
export default class MovementsListPage {
  private dialogCtrl = inject(DialogService);
  private movementsService = inject(MovementsService);
  private router = inject(Router);
  private translate = inject(TranslationService);
  /**
   * Any value other than 2 hides the add button.
   */
  canWrite = inject(UserService).getUserRight(rights.movements) === 2;
  /**
   * Indexed in the template by the row's type, which the unary plus turns into a number first: '1'
   * selects the second label.
   */
  types = movementTypes;
  isEmpty = isEmpty;
  /**
   * The values are text and go into the query as they are. '6' has to agree with FINISHED, and the
   * empty one sets no particular status.
   */
  statuses = [
    { value: '0', label: 'CREATED' },
    { value: '6', label: 'FINISHED' },
    { value: '', label: 'ALL' },
  ];
  movement_status = '';
  /**
   * The status is read inside the function, not when the list is created, so a query uses the
   * segment chosen at that time.
   */
  list = new PagedList<RepairableMovement>((query) =>
    this.movementsService.browse({ ...query, movement_status: this.movement_status, data_type: '' }),
  );

  /** The type decides what a new movement asks for. */
  async add() {
    // Relies on movementTypes having two entries in this order, receipt first. The index goes in
    // front of the label, so the choices start with '0. ' and '1. '.
    const [receipt, movement] = movementTypes.map((label, type) => `${type}. ${this.translate.instant(label)}`);
    const chosen = await this.dialogCtrl.stdSelections('', '', receipt, movement, 'DIALOG.CLOSE');
    // Closing the dialog without a choice leaves the user on the list.
    if (!chosen) return;
    // The first button means type 0, and any other answer counts as type 1. The number ends up as
    // text in the address and is converted back on the other side.
    await this.router.navigate(['/stock/movements'], { queryParams: { movement_type: chosen === 'selection1' ? 0 : 1 } });
  }
}
