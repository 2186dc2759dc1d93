/*
 * Lists the spare parts of the work order in the store, each with issued and planned quantity: 2
 * issued and nothing planned reads "2.00 / 0.00". Rows can be changed or deleted while
 * itemEditable is true; adding also needs rules.mayAddSpareParts. Both adding and changing go
 * through the WorkOrderSparePartComponent dialog, while deleting runs through the store's page.
 * The links to requisitions and issues depend on the user's rights and not on itemEditable.
 */
import { DecimalPipe } from '@angular/common';
import { Component, Input, inject } from '@angular/core';
import { DialogService } from '../../core/dialog.service';
import { UserService } from '../../core/user.service';
import { WorkOrderSparePart } from '../../services/records/work-order';
import { WorkOrderService } from '../../services/records/work-order.service';
import { UI } from '../../shared/ui';
import { rights } from '../rights';
import { WorkOrderSettings } from '../work-order-settings';
import { WorkOrderRules } from './work-order-rules';
import { WorkOrderSparePartComponent } from './work-order-spare-part.component';
import { WorkOrderStore } from './work-order-store';

/** The spare parts of the open work order, planned and issued, and the ways to their documents. */
@Component({
  selector: 'app-wo-spare-parts',
  imports: [UI, DecimalPipe],
  template: `
    @let wo = store.data.item;
    <div class="orb-actions">
      @if (requisitions >= 1) {
        <ion-button fill="outline" routerLink="/purchase/requisition-list" [queryParams]="{ work_order: wo.wo_id }">
          {{ 'REQUISITIONS' | translate }}
        </ion-button>
      }
      @if (requisitions === 2) {
        <ion-button fill="outline" [routerLink]="['/purchase/requisition', { wo_id: wo.wo_id, wo_name: wo.wo_name }]">
          {{ 'PR_P.CREATE' | translate }}
        </ion-button>
      }
      @if (issues >= 1) {
        <ion-button fill="outline" routerLink="/stock/issue-list" [queryParams]="{ work_order: wo.wo_id }">
          {{ 'ISSUES' | translate }}
        </ion-button>
      }
      @if (issues === 2) {
        <ion-button fill="outline" routerLink="/stock/issue" [queryParams]="newIssue">{{ 'ISSUE_P.CREATE' | translate }}</ion-button>
      }
      @if (itemEditable && rules.mayAddSpareParts) {
        <ion-button fill="outline" (click)="openSpModal()">
          <ion-icon slot="start" name="add" />
          {{ 'ADD' | translate }}
        </ion-button>
      }
    </div>
    @if (store.data.sp.length) {
      <div class="orb-card">
        @for (line of store.data.sp; track line.wo_spare_part_id) {
          <div class="orb-row">
            <ion-item [button]="itemEditable" [detail]="itemEditable" (click)="itemEditable && openSpModal(line)">
              <ion-label class="ion-text-wrap">{{ line.sp }}</ion-label>
              <ion-badge slot="end">
                {{ line.total_issue_qty || 0 | number: '1.2-2' }} / {{ line.wo_sp_planned_quantity || 0 | number: '1.2-2' }}
              </ion-badge>
            </ion-item>
            @if (itemEditable) {
              <ion-button fill="clear" [attr.aria-label]="'DELETE' | translate" (click)="deleteSp(line)">
                <ion-icon slot="icon-only" name="trash-outline" />
              </ion-button>
            }
          </div>
        }
      </div>
    }
  `,
})
export class WorkOrderSparePartsComponent {
  private dialogCtrl = inject(DialogService);
  /**
   * Must stay above issues and requisitions: field initialisers run in order, and both read it.
   */
  private userService = inject(UserService);
  private woService = inject(WorkOrderService);
  rules = inject(WorkOrderRules);
  store = inject(WorkOrderStore);
  /**
   * Without a value from the parent the list is read-only.
   */
  @Input() itemEditable = false;
  /** Levels of the user's rights on stock issues and purchase requisitions. */
  issues = this.userService.getUserRight(rights.issues);
  /**
   * Level 1 shows the link to the list, level 2 also the one that creates a document. Where the
   * settings switch requisitions off, the level is 0 and both disappear, whatever the user's
   * right. It is worked out once, when the component is created.
   */
  requisitions = inject(WorkOrderSettings).requisitions ? this.userService.getUserRight(rights.requisitions) : 0;

  /**
   * Query parameters that prefill a new stock issue: the work order, its cost center, and the
   * current user as employee. The cost center's id changes its name on the way, from
   * wo_cost_center_id to issue_cost_center_id.
   */
  get newIssue() {
    const { wo_id, wo_name, cost_center, wo_cost_center_id: issue_cost_center_id } = this.store.data.item;
    const employee = { employee_id: this.userService.getUserId(), employee: this.userService.getEmployee() };
    return { wo_id, wo_name, cost_center, issue_cost_center_id, ...employee };
  }
  async openSpModal(line?: WorkOrderSparePart) {
    // Only the row's id is handed over; the dialog finds the row in the store by itself. Called
    // without a row, the id is undefined and the dialog adds a new line.
    const inputs = { work: this.store, line: line?.wo_spare_part_id };
    await this.dialogCtrl.open(WorkOrderSparePartComponent, inputs);
    // Runs after the dialog has closed, however it was closed, since its result isn't looked at;
    // whether anything is read again is left to the page.
    await this.store.page.reloadIfStale();
  }
  deleteSp({ sp, wo_spare_part_id }: WorkOrderSparePart) {
    // Wrapped in a function so that nothing is sent until act decides to call it.
    const remove = () => this.woService.deleteSp(this.store.wo_id, wo_spare_part_id!);
    // The condition is a function as well, so it gives the state of itemEditable at the moment act
    // asks, not at the moment of the tap.
    return this.store.page.act(remove, { blocked: () => !this.itemEditable, deletes: sp });
  }
}
