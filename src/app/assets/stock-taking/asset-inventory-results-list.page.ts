/*
 * Lists the results of one stock-taking, filtered by kind of result, with the assets grouped under
 * foldable places. A place heading is drawn whenever a row's location differs from that of the row
 * before, so rows must arrive ordered by place, or a heading would repeat. The list's loader reads
 * the chosen kind and the id anew for each page. Opening or scanning an asset leads to its
 * register page, and users with the write right can edit the remark of a row.
 */
import { Component, Input, ViewChild, inject } from '@angular/core';
import { Router } from '@angular/router';
import { DialogService } from '../../core/dialog.service';
import { Id } from '../../core/id';
import { splitLabel } from '../../core/labels';
import { UserService } from '../../core/user.service';
import { ListComponent } from '../../shared/list/list.component';
import { PagedList } from '../../shared/list/paged-list';
import { UI } from '../../shared/ui';
import { rights } from '../rights';
import { ResultKind, StockTakingResult, StockTakingService, resultKinds } from './stock-taking.service';

/** What became of the assets of a stock-taking, place by place. */
@Component({
  selector: 'app-asset-inventory-results-list',
  imports: [UI],
  styles: `
    .place {
      font-weight: 600;
      --background: var(--ion-background-color);
    }
  `,
  template: `
    <app-header [heading]="resultKinds[kind].label" />
    <app-list [list]="list" scan="DIALOG.SCAN_QR_CODE_ASSET" (scanned)="openRegisterPage($event)">
      <app-segments [list]="list" [segments]="segments" [(value)]="kind" />
      <ng-template [rowOf]="list" let-row let-before="before">
        @if (!before || row.location_id !== before.location_id) {
          <ion-item button class="place" [detail]="false" [expanded]="!folded.has(row.location_id)" (click)="fold(row.location_id)">
            <ion-label class="ion-text-wrap">{{ row.location }}</ion-label>
            <ion-icon slot="end" [name]="folded.has(row.location_id) ? 'chevron-down-outline' : 'chevron-up-outline'" />
          </ion-item>
        }
        @if (!folded.has(row.location_id)) {
          <div class="orb-row">
            <ion-item button [detail]="true" (click)="openRegisterPage(codeOf(row))">
              <ion-label class="ion-text-wrap">
                <h2>{{ row.asset }}</h2>
                @if (row.remarks) {
                  <p>{{ row.remarks }}</p>
                }
              </ion-label>
            </ion-item>
            @if (canWrite) {
              <ion-button fill="clear" [attr.aria-label]="'REMARK' | translate" (click)="saveRemark(row)">
                <ion-icon slot="icon-only" name="create-outline" />
              </ion-button>
            }
          </div>
        }
      </ng-template>
    </app-list>
  `,
})
export default class AssetInventoryResultsListPage {
  private dialogCtrl = inject(DialogService);
  private router = inject(Router);
  private stockTakings = inject(StockTakingService);
  /**
   * Only the value 2 allows writing; with any other value the remark button is not drawn.
   */
  canWrite = inject(UserService).getUserRight(rights.stockTaking) === 2;
  @ViewChild(ListComponent) private rows!: ListComponent<StockTakingResult>;
  @Input() id = '';
  /**
   * Takes the kind from outside. A missing or unknown word falls back to 'notDone', so kind stays
   * usable as a key of resultKinds, which the heading and the loader depend on.
   */
  @Input() set type(word: string | undefined) {
    this.kind = word && word in resultKinds ? (word as ResultKind) : 'notDone';
  }

  resultKinds = resultKinds;
  segments = Object.entries(resultKinds).map(([value, { label, count }]) => ({ value: value as ResultKind, label, count }));
  /**
   * Set during construction, before the inputs, so a type that is passed in still overrides it.
   * The segments change it later through their two-way binding.
   */
  kind: ResultKind = 'notDone';
  /** Places whose assets don't show. */
  folded = new Set<Id>();

  /**
   * Rows and indicators come from two calls made side by side; if either fails, the page as a
   * whole fails.
   */
  list = new PagedList<StockTakingResult>(async (query) => {
    const [{ data }, { data: read }] = await Promise.all([
      this.stockTakings.browseResults(this.id, { ...query, result: resultKinds[this.kind].result }),
      this.stockTakings.read(this.id),
    ]);
    // The indicators are those of the stock-taking itself. Paging goes on after a short page too:
    // with 3 items haveMore is true, and the following empty page ends it.
    return { data: { ...data, indicators: read.indicators, haveMore: data.items.length > 0 } }; // only an empty page is the last
  });

  /** Shows or hides the assets of a place. What is left may not fill the screen any more: then the next page is read. */
  fold(place: Id) {
    // delete returns true if the place was folded, and has then unfolded it already; only
    // otherwise is it added.
    if (!this.folded.delete(place)) this.folded.add(place);
    // The timeout lets Angular redraw first, so that fill sees the list at its new height and not
    // the one before the fold.
    setTimeout(() => this.rows.fill());
  }
  codeOf({ asset }: StockTakingResult): string {
    // The row carries the asset as one label, and the register page is addressed by the code part
    // alone.
    return splitLabel(asset).code;
  }
  openRegisterPage(code: string) {
    return this.router.navigate(['/assets/register', code]);
  }
  /** Asks for a remark. If it can't be saved, the question comes again, with what was typed. */
  async saveRemark(row: StockTakingResult, remark = row.remarks ?? ''): Promise<void> {
    const entered = await this.dialogCtrl.stdPrompt('REMARK', '', 'SAVE', 'CANCEL', '', remark);
    // Only a dismissed prompt ends here. An emptied text still comes inside an answer, so a remark
    // can be cleared.
    if (!entered) return;
    const text = entered.inputted_text;
    const save = () => this.stockTakings.saveRemarks(this.id, row.id, text);
    if (!(await this.dialogCtrl.run(save, { toast: 'DIALOG.SUCCESSFULLY_SAVED' }))) return this.saveRemark(row, text);
    // Reached only after a successful save, so the row never shows a text the server refused, and
    // the list needn't be read again.
    row.remarks = text;
  }
}
