import { Component, Input, OnChanges, inject } from '@angular/core';
import { Attachment } from '../../services/attachment';
import { FileTransferService } from '../../services/device/file-transfer';
import { Asset, AssetDetails } from '../../services/records/asset';
import { UI } from '../../shared/ui';
import { SectionRow, SectionType, isDeclined, sectionOf } from './asset-sections';

/** One section of an asset: its first rows with a title, where buttons that stand inside show too, or all of it. */
@Component({
  selector: 'app-asset-section',
  imports: [UI],
  template: `
    @if (type === 'attachments') {
      <app-attachments kind="asset" [item_id]="asset.asset_id" [attachments]="files" [readonly]="true">
        <ng-container *ngTemplateOutlet="more" />
      </app-attachments>
    } @else if (rows.length || section.always || always) {
      @if (limit) {
        <ion-item-divider>
          {{ section.title | translate }}
          <ng-content />
          <ng-container *ngTemplateOutlet="more" />
        </ion-item-divider>
      }
      @if (rows.length) {
        <div class="orb-card">
          @for (row of rows; track $index) {
            @let opens = !!(row.link || row.document);
            <ion-item [button]="opens" [detail]="opens" [routerLink]="row.link" (click)="open(row)">
              <ion-label class="ion-text-wrap">
                <ng-container *ngTemplateOutlet="text; context: { $implicit: records[$index] }" />
              </ion-label>
            </ion-item>
          }
        </div>
      }
    }
    <ng-template #text [rowOf]="records" let-record>
      @let row = section.row(record);
      @if (row.label) {
        <p>{{ row.label }}</p>
      }
      {{ row.text }}
      @if (row.time !== undefined) {
        <p>{{ row.time | convertDatetime }}</p>
      }
      @if (section.badge && hasBadge(row)) {
        <div class="orb-badges"><app-badge-status [type]="section.badge" [status]="row.status!" /></div>
      }
    </ng-template>
    <ng-template #more>
      @if (isCut) {
        <ion-button slot="end" fill="clear" [routerLink]="['/assets/register-details', asset.asset_code]" [queryParams]="{ type }">
          {{ 'MORE' | translate }}
        </ion-button>
      }
    </ng-template>
  `,
})
export class AssetSectionComponent implements OnChanges {
  private fileTransferService = inject(FileTransferService);
  @Input({ required: true }) type!: SectionType;
  @Input({ required: true }) asset!: Asset;
  @Input({ required: true }) details!: Partial<AssetDetails>;
  /** How many rows show, with a way to the others; by default all of them. */
  @Input() limit?: number;
  /** The title shows also without rows. */
  @Input() always = false;
  records: readonly object[] = [];
  rows: SectionRow[] = [];
  files: Attachment[] = [];
  isCut = false;

  get section() {
    return sectionOf(this.type)!;
  }
  ngOnChanges() {
    const { details, limit = Infinity } = this;
    const { list, row } = this.section;
    this.records = details[list] ?? [];
    this.rows = this.records.slice(0, limit).map(row);
    this.files = details.attachment?.slice(0, limit) ?? [];
    this.isCut = this.records.length > limit;
  }
  /** Declined requests have a badge on the page of the asset, but none in the whole list. */
  hasBadge({ status }: SectionRow): boolean {
    return status !== undefined && (!!this.limit || this.type !== 'mrs' || !isDeclined(status));
  }
  async open({ document }: SectionRow) {
    if (document) await this.fileTransferService.downloadDocument(document.code, document.ext);
  }
}
