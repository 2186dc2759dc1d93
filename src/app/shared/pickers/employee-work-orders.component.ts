/*
 * Modal that shows one employee's work orders below a divider for each day: the opener sets
 * `item`, whose label becomes the heading and whose code tells the service whom to read, and the
 * list renders the `wos` of each day row.
 */
import { Component, Input, inject } from '@angular/core';
import { IONIC } from '../../core/ionic';
import { EmployeeService } from '../../services/records/employee.service';
import { BadgeStatusComponent } from '../display/badge-status.component';
import { ConvertDatetimePipe } from '../display/convert-datetime.pipe';
import { ListComponent } from '../list/list.component';
import { PagedList } from '../list/paged-list';
import { RowDirective } from '../list/row.directive';
import { HeaderComponent } from '../page/header.component';

/** How busy somebody is: the work orders of one employee, day by day. */
@Component({
  selector: 'app-employee-work-orders-modal',
  imports: [IONIC, BadgeStatusComponent, ConvertDatetimePipe, HeaderComponent, ListComponent, RowDirective],
  template: `
    <app-header [heading]="item.label" />
    <app-list [list]="list" [searchable]="false">
      <ng-template [rowOf]="list" let-day>
        <ion-item-divider>{{ day.date ? (day.date | convertDatetime: 'date_s') : '#N/A' }}</ion-item-divider>
        @for (wo of day.wos; track wo.wo_id) {
          <ion-item>
            <ion-label class="ion-text-wrap">
              <h2>{{ wo.wo_id }} {{ wo.wo_name }}</h2>
              <p>
                {{ 'WO_P.ALLOCATED_TIME' | translate }}:
                {{ wo.wo_allocated_time ? (wo.wo_allocated_time | convertDatetime: 'date_time_s') : '#N/A' }}
              </p>
              <p>{{ 'WO_P.ALLOCATED_HOURS' | translate }}: {{ wo.wo_allocated_hour | convertDatetime: 'date_time_s' }}</p>
            </ion-label>
            <app-badge-status slot="end" [status]="wo.wo_status" />
          </ion-item>
        }
      </ng-template>
    </app-list>
  `,
})
export class EmployeeWorkOrdersModalComponent {
  private employees = inject(EmployeeService);
  @Input() item = { label: '', code: '' };
  /**
   * The function reads `item.code` when the list asks for rows, not when this field is set up: at
   * that moment `item` still holds its empty default, since Angular sets inputs after
   * construction. It takes no query, so a page number or search text would change nothing, which
   * fits the page size of Infinity and the template's `searchable` false.
   */
  list = new PagedList(() => this.employees.getEmployeeWorkOrders(this.item.code), Infinity);
}
