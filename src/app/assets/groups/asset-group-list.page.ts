/*
 * Lists the asset groups; a row opens its group, and users who may write also get a button for a
 * new one.
 */
import { Component, inject } from '@angular/core';
import { UserService } from '../../core/user.service';
import { PagedList } from '../../shared/list/paged-list';
import { UI } from '../../shared/ui';
import { rights } from '../rights';
import { AgService } from './group.service';

@Component({
  selector: 'app-asset-group-list',
  imports: [UI],
  template: `
    <app-header title="MENU.GROUPS" />
    <app-list [list]="list">
      @if (canWrite) {
        <ion-buttons slot="end">
          <ion-button [attr.aria-label]="'ADD' | translate" routerLink="/assets/asset-group-create">
            <ion-icon slot="icon-only" name="add" />
          </ion-button>
        </ion-buttons>
      }
      <ng-template [rowOf]="list" let-row>
        <ion-item [routerLink]="['/assets/asset-group', row.asset_code]">
          <ion-label class="ion-text-wrap">{{ row.asset_code }} {{ row.asset_name }}</ion-label>
        </ion-item>
      </ng-template>
    </app-list>
  `,
})
export default class AssetGroupListPage {
  private agService = inject(AgService);
  /**
   * Read once when the page is created. Any level other than 2 leaves the list readable but hides
   * the button.
   */
  canWrite = inject(UserService).getUserRight(rights.groups) === 2;
  /**
   * The list supplies the query. data_type stands after the spread, so it wins over a value of the
   * same name.
   */
  list = new PagedList((query) => this.agService.browse({ ...query, data_type: 'tablesorter' }));
}
