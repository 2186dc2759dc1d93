/*
 * Lists the documents that wait for approval and opens the page of the one tapped. The table of
 * kinds drives both: it gives a row its label and its target, and a type not in it is still
 * listed, but leads nowhere.
 */
import { Component, inject } from '@angular/core';
import { Router } from '@angular/router';
import { PagedList } from '../shared/list/paged-list';
import { UI } from '../shared/ui';
import { HomeService } from './home.service';

/** A document that waits for the user's approval. */
interface OaApproval {
  /**
   * Key into kinds, which decides the label, the arrow and the target of the row.
   */
  type: string;
  record_code: string;
  record_name: string;
  time: string;
  record_status: number;
}

/** The types of documents: what they are called, and the page that shows one. */
const kinds: Record<string, { label: string; page: string }> = {
  asset_movement: { label: 'ASSET_P.MOVEMENTS', page: '/assets/register-movement' },
  asset_disposal: { label: 'ASSET_P.DISPOSAL', page: '/assets/register' },
  pur_requisition: { label: 'MENU.REQUISITIONS', page: '/purchase/requisition' },
  pur_order: { label: 'MENU.PURCHASE_ORDERS', page: '/purchase/purchase-order' },
  sp_receipt: { label: 'MENU.RECEIPT', page: '/stock/receipt' },
  sp_issue: { label: 'MENU.ISSUE', page: '/stock/issue' },
  sp_return: { label: 'MENU.RETURN', page: '/stock/return' },
  sp_adjustment: { label: 'MENU.ADJUSTMENT', page: '/stock/adjustment' },
};

@Component({
  selector: 'app-oa-approvals',
  imports: [UI],
  template: `
    <app-header heading="OA审批 · WORKFLOW_P.TO_VALIDATE" />
    <app-list [list]="list" [searchable]="false">
      <ng-template [rowOf]="list" let-row>
        <ion-item button [detail]="!!kinds[row.type]" (click)="openOA(row)">
          <ion-label class="ion-text-wrap">
            <h2>{{ getKey(row) | translate }}</h2>
            <p>{{ row.record_code }} {{ row.record_name }}</p>
            <p>{{ row.time | convertDatetime: 'date_time_s' }}</p>
          </ion-label>
          <app-badge-status slot="end" type="stock" [status]="row.record_status" />
        </ion-item>
      </ng-template>
    </app-list>
  `,
})
export default class OaApprovalsPage {
  private home = inject(HomeService);
  private router = inject(Router);
  readonly kinds = kinds;
  list = new PagedList<OaApproval>(() => this.home.getApprovalData(), Infinity);

  /**
   * An unlisted type is shown by its raw name instead of leaving the heading empty.
   */
  getKey({ type }: OaApproval): string {
    return kinds[type]?.label ?? type;
  }
  openOA({ type, record_code }: OaApproval) {
    // The movement page takes the code as the query parameter asset_code, the others as the last
    // part of the path: a pur_order with code A7 opens /purchase/purchase-order/A7. An unlisted
    // type matches neither branch, so the tap does nothing.
    if (type === 'asset_movement') this.router.navigate([kinds[type].page], { queryParams: { asset_code: record_code } });
    else if (kinds[type]) this.router.navigate([kinds[type].page, record_code]);
  }
}
