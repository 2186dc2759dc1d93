/*
 * Shows the transactions of a spare part, which arrive as a section of the part itself. For each
 * one, values() chooses the quantities worth showing and page() the document to open. An empty
 * list of transactions counts as no result only once the item has loaded; before that the state is
 * null.
 */
import { Component, Input, inject } from '@angular/core';
import { SpService, SparePart, SparePartSections, SparePartTransaction } from '../../services/records/spare-part.service';
import { writtenNumber } from '../../core/number';
import { RecordPage } from '../../shared/page/record-page';
import { UI } from '../../shared/ui';
import { isEmpty } from '../../shared/values';

/**
 * The types that have a page of their own under /stock. Each name is also the last part of that
 * path, so it can't be changed alone.
 */
const documents = ['receipt', 'issue', 'return', 'adjustment'];
/**
 * False for empty values, 0 and '0'. Text that isn't a number gives NaN, which differs from 0, so
 * it counts as present.
 */
const isAny = (value: unknown) => !isEmpty(value) && Number(value) !== 0;
/**
 * Puts a dash where writtenNumber gives an empty text, so neither side of an adjustment is left
 * blank.
 */
const told = (quantity: unknown) => writtenNumber(quantity) || '–';

/** What came, went and was counted of a spare part, each with its document. */
@Component({
  selector: 'app-spare-parts-transaction',
  imports: [UI],
  template: `
    <app-header heading="SP_P.TRANSACTIONS" />
    <ion-content>
      <app-loading-status
        [loading_status]="loading_status"
        [noResult]="item ? !sections.transactions.length : null"
        (clickRetry)="reload()"
      />
      <ion-list>
        @for (transaction of sections.transactions; track $index) {
          <ion-item [routerLink]="page(transaction)">
            <ion-label class="ion-text-wrap">
              @for (value of values(transaction); track value.label) {
                <h2>{{ value.label | translate }}: {{ value.text }}</h2>
              }
              <p>{{ transaction.transaction_time | convertDatetime: 'date_time_s' }}</p>
            </ion-label>
          </ion-item>
        }
      </ion-list>
    </ion-content>
  `,
})
export default class SparePartsTransactionPage extends RecordPage<SparePart, SparePartSections> {
  private spService = inject(SpService);
  @Input() id = '';

  protected async load() {
    // Both the item and its sections come from this one reply.
    return (await this.spService.read(this.id, {}, { cache: 600 })).data; // at once, when it comes from the part's page
  }
  /**
   * Builds all candidates and then keeps those marked as shown, in this order. The labels are
   * distinct, which the template needs because it tracks by them.
   */
  values(transaction: SparePartTransaction) {
    const { wo_id, receipt_qty, issue_qty, return_qty, adjustment_qty_expected: expected, adjustment_qty_counted: counted } = transaction;
    // An adjustment appears if either side isn't zero: expected 5 and counted 0 is shown, 0 and 0
    // is not.
    return [
      { label: 'WORK_ORDER', text: wo_id, shown: isAny(wo_id) },
      { label: 'SP_P.RECEIVED_QUANTITY', text: told(receipt_qty), shown: isAny(receipt_qty) },
      { label: 'ISSUED_QUANTITY', text: told(issue_qty), shown: isAny(issue_qty) },
      { label: 'RETURN_P.QUANTITY', text: told(return_qty), shown: isAny(return_qty) },
      { label: 'ADJUSTMENTS', text: `${told(expected)} => ${told(counted)}`, shown: isAny(expected) || isAny(counted) },
    ].filter(({ shown }) => shown);
  }
  page({ type, code }: SparePartTransaction): string[] | null {
    // Type 'receipt' with code '12' gives ['/stock/receipt', '12']. For other types routerLink
    // gets null, which leaves the row without a link.
    return documents.includes(type) ? [`/stock/${type}`, code] : null;
  }
}
