/*
 * Lists the accounts as tiles with picture and label. `PagedList` calls back with its query for
 * the rows it needs, a tap on a tile opens that account's card, and the list is given the address
 * of the form for accounts.
 */
import { Component, inject } from '@angular/core';
import { AccountsService } from '../services/records/accounts.service';
import { PictureComponent } from '../shared/files/picture.component';
import { PagedList } from '../shared/list/paged-list';
import { UI } from '../shared/ui';

interface EmployeeTile {
  code: string;
  label: string;
  base64: string;
}

/** All accounts. */
@Component({
  selector: 'app-accounts-list',
  imports: [UI, PictureComponent],
  template: `
    <app-header heading="EMPLOYEES" />
    <app-list [list]="list" form="/admin/accounts-create">
      <ng-template [rowOf]="list" let-row>
        <ion-item [routerLink]="['/admin/accounts', row.code]">
          <app-picture slot="start" icon="person-outline" [path]="row.base64" />
          <ion-label class="ion-text-wrap">{{ row.label }}</ion-label>
        </ion-item>
      </ng-template>
    </app-list>
  `,
})
export default class AccountsListPage {
  private accounts = inject(AccountsService);
  /**
   * The two fixed parameters come after the spread, so they win over fields of the same name in
   * the list's query.
   */
  list = new PagedList<EmployeeTile>((query) => this.accounts.browse({ ...query, with_base64: '', data_type: 'select' }));
}
