/*
 * Lists work orders in one of four views and closes the dialog with the tapped one. The segment
 * writes `page_type` and starts the list over; the request function reads the field when it runs,
 * so the next request is for the view now chosen.
 */
import { Component, inject } from '@angular/core';
import { DialogService } from '../../core/dialog.service';
import { IONIC } from '../../core/ionic';
import { Api } from '../../services/api';
import { WorkOrderService } from '../../services/records/work-order.service';
import { ListComponent } from '../list/list.component';
import { PagedList } from '../list/paged-list';
import { RowDirective } from '../list/row.directive';
import { HeaderComponent } from '../page/header.component';

/**
 * What the dialog is closed with: `name` carries the row's `label`, unchanged.
 */
export interface PickedWorkOrder {
  id: number | string;
  name: string;
}

@Component({
  selector: 'app-search-work-order-modal',
  imports: [IONIC, HeaderComponent, ListComponent, RowDirective],
  template: `
    <app-header title="WORK_ORDER" [modal]="true" />
    <app-list [list]="list">
      <ion-segment [scrollable]="true" [(ngModel)]="page_type" (ionChange)="list.initializeList()">
        <ion-segment-button value="i_created">{{ 'WO_P.I_CREATED' | translate }}</ion-segment-button>
        <ion-segment-button value="execute">{{ 'WO_P.TO_EXECUTE' | translate }}</ion-segment-button>
        <ion-segment-button value="responsible">{{ 'WO_P.MY_RESPONSIBLE' | translate }}</ion-segment-button>
        <ion-segment-button value="all">{{ 'ALL' | translate }}</ion-segment-button>
      </ion-segment>
      <ng-template [rowOf]="list" let-row>
        <ion-item button [detail]="false" (click)="dialogCtrl.close({ id: row.id, name: row.label })">
          <ion-label class="ion-text-wrap">{{ row.label }}</ion-label>
        </ion-item>
      </ng-template>
    </app-list>
  `,
})
export class SearchWorkOrderModalComponent {
  dialogCtrl = inject(DialogService);
  private woService = inject(WorkOrderService);
  page_type = 'all';
  list = new PagedList((query) => this.woService.browse({ ...query, data_type: 'select', page_type: this.page_type }));

  /**
   * Clears the cache once for each instance of the modal; switching the view later doesn't clear
   * it again. `inject` may be called here because a constructor runs in an injection context,
   * which a click handler doesn't.
   */
  constructor() {
    inject(Api).clearCache(); // the newest work orders are the likeliest
  }
}
