import { Component, Input, inject } from '@angular/core';
import { Attachment } from '../../services/attachment';
import { AttachmentsComponent } from '../../shared/files/attachments.component';
import type { Field } from '../../shared/form/field';
import { LineFormComponent } from '../../shared/lines/line-form.component';
import { PartsLinePage } from '../../shared/parts-documents/parts-line-page';
import { rights } from '../rights';
import { StockSettings } from '../stock-settings';
import { AdjustmentService, OpenAdjustment, StockAdjustment, StockAdjustmentLine } from './adjustment.service';

/** One spare part of a stock count. */
@Component({
  selector: 'app-adjustment-details',
  imports: [AttachmentsComponent, LineFormComponent],
  template: `
    <app-line-form heading="SPARE_PARTS" [page]="this">
      @if (item && !isNew) {
        <app-attachments
          kind="adjustment_details"
          [item_id]="item.adjustment_details_id"
          [attachments]="files"
          [showGetPictureBtn]="settings.album"
          [readonly]="!canWrite"
          [page]="this"
        />
      }
    </app-line-form>
  `,
})
export default class AdjustmentDetailsPage extends PartsLinePage<StockAdjustment, StockAdjustmentLine> {
  settings = inject(StockSettings);
  readonly service = inject(AdjustmentService);
  protected override right = rights.adjustment;
  /** The document with this line, as the counting list has read it. */
  @Input() known?: OpenAdjustment;
  /** Taken now: the server doesn't tell of those taken before. */
  files: Attachment[] = [];

  fields = ({ sp_unit: unit }: StockAdjustmentLine): Field<StockAdjustmentLine>[] => [
    ...this.partFields({ label: 'SP_P.CODE', pick: () => this.pickPart() }),
    { key: 'sp_storage_bin', label: 'STORAGE_BIN', readonly: true },
    { key: 'adjustment_qty_expected', label: 'SP_P.CURRENT_QUANTITY', unit, readonly: true },
    { key: 'adjustment_qty_counted', label: 'ADJUSTMENT_P.COUNTED_QUANTITY', kind: 'number', min: 0, unit, required: 'marked' },
    { key: 'adjustment_details_remarks', label: 'REMARKS' },
  ];
  protected blank() {
    return new StockAdjustmentLine();
  }
  private async pickPart() {
    const part = await this.pickers.sparePart({ stock_id: this.document.adjustment_location_id!, page_type: 'adjustment' });
    return this.choose(part, { adjustment_qty_expected: part?.sp_current_quantity });
  }
  /** Whoever counts hundreds of parts waits for no reading. But with a remark alone, a colleague's count has to stay. */
  protected override async readDocument() {
    const { item, known } = this;
    if (!known) return super.readDocument();
    if (!item || 'adjustment_qty_counted' in this.edits()) return known;
    const { sp_code: q } = this.named(known.lines[0]); // he may have chosen another part since
    const query = { p: 1, itemsPerPage: 1000, q, order: 'sp_code', dir: 'ASC', counted: 0 };
    return { ...known, lines: (await this.service.browseDetails(known.item.adjustment_id!, query)).data.items };
  }
}
