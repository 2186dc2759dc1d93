/*
 * Lists the uses of one mould page by page, each with its machine, its start and end, the remarks
 * and the quantity. The rows come straight from the mould service; nothing can be changed here.
 */
import { Component, Input, inject } from '@angular/core';
import { MouldService } from '../../services/records/mould.service';
import { PagedList } from '../../shared/list/paged-list';
import { UI } from '../../shared/ui';

/** In which machines a mould has been, and when. */
@Component({
  selector: 'app-moulds-history',
  imports: [UI],
  template: `
    <app-header [heading]="('HISTORY' | translate) + ' ' + id" />
    <app-list [list]="list">
      <ng-template [rowOf]="list" let-use>
        <ion-item>
          <ion-label class="ion-text-wrap">
            <h2>{{ use.to_asset_code }} {{ use.to_asset_name }}</h2>
            <p>{{ use.use_start_time | convertDatetime: 'date_time_s' }} - {{ use.use_end_time | convertDatetime: 'date_time_s' }}</p>
            <p>{{ use.use_remarks }}</p>
          </ion-label>
          <ion-badge slot="end" color="primary">{{ use.use_quantity }}</ion-badge>
        </ion-item>
      </ng-template>
    </app-list>
  `,
})
export default class MouldHistoryPage {
  private moulds = inject(MouldService);
  /** The mould's code. */
  @Input() id = '';
  /**
   * The function reads `id` on each request, so the list can be built before the input has been
   * set.
   */
  list = new PagedList((query) => this.moulds.browseHistory(this.id, query));
}
