/*
 * Lists the tests and leads from each row to its record under /risks/tests. PagedList asks for
 * rows through the callback it is given, which hands the query on to TestService.browse. The
 * button for a new test goes to the same address without an id.
 */
import { Component, inject } from '@angular/core';
import { UserService } from '../../core/user.service';
import { PagedList } from '../../shared/list/paged-list';
import { UI } from '../../shared/ui';
import { rights } from '../rights';
import { TestService } from './renewable.service';

interface TestTile {
  test_id: number;
  test_name: string;
  test_number: string | null;
  test_type: string;
  asset: string;
}

/** What is tested on which asset. */
@Component({
  selector: 'app-tests-list',
  imports: [UI],
  template: `
    <app-header title="MENU.TESTS" />
    <app-list [list]="list">
      @if (canWrite) {
        <ion-buttons slot="end">
          <ion-button [attr.aria-label]="'ADD' | translate" routerLink="/risks/tests">
            <ion-icon slot="icon-only" name="add" />
          </ion-button>
        </ion-buttons>
      }
      <ng-template [rowOf]="list" let-row>
        <ion-item [routerLink]="['/risks/tests', row.test_id]">
          <ion-label class="ion-text-wrap">
            <h2>{{ row.test_id }} {{ row.test_name }}</h2>
            <p>{{ 'ASSET' | translate }}: {{ row.asset }}</p>
            <p>{{ 'TEST_P.TEST_NUMBER' | translate }}: {{ row.test_number }}</p>
            <p>{{ 'TEST_P.TEST_TYPE' | translate }}: {{ row.test_type }}</p>
          </ion-label>
        </ion-item>
      </ng-template>
    </app-list>
  `,
})
export default class TestsListPage {
  private tests = inject(TestService);
  /**
   * Read once, when the page is built. The comparison is strict, so a right of 1 hides the button
   * just as a missing right does.
   */
  canWrite = inject(UserService).getUserRight(rights.tests) === 2;
  /**
   * data_type stands after the spread, so it wins over a data_type in the query.
   */
  list = new PagedList<TestTile>((query) => this.tests.browse({ ...query, data_type: 'tablesorter' }));
}
