/*
 * Lists the work orders an asset has had, of the one kind given by the type input, and links them
 * to their history pages. Asset code and type arrive as inputs; the list component's query is
 * passed on to the register service with the type added.
 */
import { Component, Input, inject } from '@angular/core';
import { Id } from '../../core/id';
import { RegisterService } from '../../services/records/register.service';
import { PagedList } from '../../shared/list/paged-list';
import { UI } from '../../shared/ui';

/** The corrective or preventive work orders that an asset has had. */
@Component({
  selector: 'app-register-history',
  imports: [UI],
  template: `
    <app-header [heading]="('MENU.HISTORY' | translate) + ' ' + assetCode" />
    <app-list [list]="list">
      <ng-template [rowOf]="list" let-row>
        <ion-item [routerLink]="['/maintenance/history', row.id]">
          <ion-label class="ion-text-wrap">
            <h2>{{ row.id }} {{ row.name }}</h2>
            <p>{{ row.time | convertDatetime }}</p>
          </ion-label>
        </ion-item>
      </ng-template>
    </app-list>
  `,
})
export default class RegisterHistoryPage {
  private registerService = inject(RegisterService);
  @Input() assetCode = '';
  /** CORR or PREV */
  @Input() type = '';
  /**
   * The inputs are read when the list asks for rows, not when the field is created. The two added
   * keys come after the spread, so they win over keys of the same name in the query.
   */
  list = new PagedList<{ id: Id; name: string; time: string }>((query) =>
    this.registerService.browseWoHistory(this.assetCode, { ...query, type_type: this.type, data_type: 'select' }),
  );
}
