import { Component, Input, inject } from '@angular/core';
import { DialogService } from '../../core/dialog.service';
import { PagedList } from '../../shared/list/paged-list';
import { UI } from '../../shared/ui';
import AdjustmentDetailsPage from './adjustment-line.page';
import { AdjustmentService, OpenAdjustment, StockAdjustmentLine } from './adjustment.service';
import { CountComponent } from './count.component';

/**
 * Where only those parts show that nobody has counted, a counted one keeps its row, but leaves the server's pages. The others move up there:
 * so the next page is read with all those before it.
 */
class CountingList extends PagedList<StockAdjustmentLine> {
  /** 1: only what nobody has counted yet. */
  counted = 0;
  override async infiniteList() {
    await super.infiniteList(this.counted ? 1 : undefined);
    // Rows that stand there stay: one may be open, or just counted.
    const ids = this.items.map(({ adjustment_details_id }) => adjustment_details_id);
    this.items = this.items.filter((_, at) => !ids[at] || ids.indexOf(ids[at]) === at);
  }
}

/** The lines of a large stock count. Whoever stands at the shelf scans a part, or goes from bin to bin. */
@Component({
  selector: 'app-adjustment-spare-parts',
  imports: [UI, CountComponent],
  styles: `
    .sort {
      display: flex;
      flex-wrap: wrap;
    }
    ion-segment {
      flex: 1 0 max-content;
      width: auto;
    }
  `,
  template: `
    <app-header heading="SPARE_PARTS" />
    <app-list [list]="list" scan="DIALOG.SCAN_QR_CODE_SP">
      <ion-buttons slot="end">
        <button type="button" class="orb-chip" [attr.aria-pressed]="list.counted === 1" (click)="isCounted()">
          {{ 'TASK_P.NOT_DONE' | translate }}
        </button>
      </ion-buttons>
      <div class="sort">
        <ion-segment [(ngModel)]="order" (ionChange)="list.initializeList()">
          <ion-segment-button value="sp_code">{{ 'CODE' | translate }}</ion-segment-button>
          <ion-segment-button value="sp_storage_bin">{{ 'STORAGE_BIN' | translate }}</ion-segment-button>
        </ion-segment>
        <ion-segment [(ngModel)]="dir" (ionChange)="list.initializeList()">
          <ion-segment-button value="DESC">{{ 'TABLESORTER_CONFIG_P.DESCENDING' | translate }}</ion-segment-button>
          <ion-segment-button value="ASC">{{ 'TABLESORTER_CONFIG_P.ASCENDING' | translate }}</ion-segment-button>
        </ion-segment>
      </div>
      <ng-template [rowOf]="list" let-line>
        <ion-item button [detail]="true" (click)="selectItem(line)"
          ><ion-label class="ion-text-wrap"><app-count [line]="line" /></ion-label
        ></ion-item>
      </ng-template>
    </app-list>
  `,
})
export default class AdjustmentSparePartsPage {
  private adjustments = inject(AdjustmentService);
  private dialogCtrl = inject(DialogService);
  /** The document's code. */
  @Input() id = '';
  private adjustment?: OpenAdjustment;
  order = 'sp_code';
  dir = 'DESC';
  list: CountingList = new CountingList(async (query) => {
    const { order, dir } = this;
    const { counted } = this.list;
    this.adjustment ??= await this.adjustments.open(this.id, { cache: 60 });
    return this.adjustments.browseDetails(this.adjustment.item.adjustment_id!, { ...query, order, dir, counted });
  });

  isCounted() {
    this.list.counted = 1 - this.list.counted;
    this.list.initializeList();
  }
  async selectItem(line: StockAdjustmentLine) {
    if (!line.adjustment_details_id) return this.dialogCtrl.presentToast('DIALOG.METHOD_NOT_ALLOWED');
    const inputs = { id: this.id, line: line.adjustment_details_id, known: { ...this.adjustment, lines: [line] } };
    const saved = await this.dialogCtrl.open<StockAdjustmentLine>(AdjustmentDetailsPage, inputs);
    if (saved) Object.assign(line, saved);
  }
}
