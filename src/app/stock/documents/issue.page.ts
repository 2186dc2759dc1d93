import { Component, Input, inject } from '@angular/core';
import { BasicService } from '../../core/basic.service';
import { TranslationService } from '../../core/translation.service';
import { CodeReader } from '../../shared/inputs/code-reader';
import type { Field } from '../../shared/form/form.component';
import { PartsDocumentComponent } from '../../shared/parts-documents/parts-document.component';
import type { PickedItem } from '../../shared/pickers/picker.component';
import { workOrderField } from '../../shared/pickers/work-order-field';
import { UI } from '../../shared/ui';
import { isEmpty } from '../../shared/values';
import { DocumentDecisionComponent } from './document-decision.component';
import { IssueService, SignedSections, StockIssue, StockIssueLine } from './issue.service';
import { ScanCheckComponent } from './scan-check.component';
import { StockDocumentPage } from './stock-document-page';
import { StockDocumentPickers } from './stock-document-pickers';
import { rights } from '../rights';

const destinations = ['WORK_ORDER', 'OTHER_STOCK', 'SUPPLIER', 'ASSETS', 'CONTRACT', 'ISSUE_P.TO_OTHER'];

/** Spare parts leave a store for a work order, or for wherever else they are needed. */
@Component({
  selector: 'app-issue',
  imports: [UI, PartsDocumentComponent, DocumentDecisionComponent],
  template: `
    <app-parts-document title="ISSUE" linesTitle="ISSUE_P.ADD_SPARE_PART_ISSUE" [page]="this">
      <ng-template [rowOf]="sections.lines" let-line>
        <ion-label class="ion-text-wrap">
          <h2>{{ line.sp_code }} {{ line.sp_name }} {{ line.sp_specification }}</h2>
          @if (line.sp_storage_bin) {
            <p>{{ 'STORAGE_BIN' | translate }}: {{ line.sp_storage_bin }}</p>
          }
        </ion-label>
        <ion-note slot="end">{{ line.issue_qty }} {{ line.sp_unit }}</ion-note>
      </ng-template>
      @if (plansParts) {
        <div class="orb-actions">
          <ion-button fill="outline" [disabled]="changed" [routerLink]="changed ? null : [path, head.code, 'planned']">
            {{ 'SP_P.BROWSE_SP_WO' | translate }}
          </ion-button>
        </div>
      }
      <app-document-decision [page]="this" />
    </app-parts-document>
  `,
})
export default class IssuePage extends StockDocumentPage<StockIssue, StockIssueLine, SignedSections<StockIssueLine>> {
  private choices = inject(StockDocumentPickers);
  private translate = inject(TranslationService);
  readonly service = inject(IssueService);
  readonly path = '/stock/issue';
  readonly files = 'issue';
  readonly lineKey = 'issue_details_id';
  protected override right = rights.issue;
  protected readonly source = ['issue_location', 'issue_location_id'] as const;
  protected override readonly linked = [
    [
      ...['issue_destination', 'wo_id', 'wo_name', 'issue_to_stock_id', 'to_stock', 'issue_to_supplier_id', 'supplier'],
      ...['issue_to_asset_id', 'asset', 'issue_to_contract_id', 'contract', 'issue_to_other', 'issue_cost_center_id', 'cost_center'],
    ],
  ];
  protected readonly workflows = this.settings.workflows.issue;
  override freeFields = inject(BasicService).getFreefields('sp_issue');
  // A work order writes its own issue.
  @Input() wo_id?: string;
  @Input() wo_name?: string;
  @Input() cost_center?: string;
  @Input() issue_cost_center_id?: string;
  @Input() employee_id?: string;
  @Input() employee?: string;

  /** What was scanned stays marked, unless another part stands on the line. */
  private scanned = new CodeReader<StockIssueLine>({
    rows: () => this.sections.lines,
    by: ['sp_code'],
    key: ({ issue_details_id, sp_code }) => `${issue_details_id} ${sp_code}`,
    unknown: '您扫取的备件编码不在出库明细中\nISSUE_P.NOT_ON_LIST',
  });
  private scanAll = () => this.dialogCtrl.open(ScanCheckComponent, { reader: this.scanned, lines: () => this.sections.lines });
  protected override readonly otherwise = this.signedSteps((data_URI) => this.service.valid(this.item!, data_URI), {
    check: this.settings.scansIssue ? this.scanAll : undefined,
  });

  fields = (issue: StockIssue): Field<StockIssue>[] => {
    const destination = Number(issue.issue_destination);
    // One that is no longer offered stays on the issues that have it.
    const options = destinations
      .map((label, id) => ({ id, label: this.translate.instant(label) }))
      .filter(({ id }) => this.settings.destinations[id] || id === destination);
    const targets: Field<StockIssue>[] = [
      workOrderField(issue, 'wo_id', this.pickers),
      { key: 'to_stock', id: 'issue_to_stock_id', label: 'OTHER_STOCK', pick: this.pickers.stock },
      { key: 'supplier', id: 'issue_to_supplier_id', label: 'SUPPLIER', pick: this.pickers.supplier },
      { key: 'asset', id: 'issue_to_asset_id', label: 'ISSUE_P.TO_ASSET', pick: () => this.pickAsset() },
      { key: 'contract', id: 'issue_to_contract_id', label: 'ISSUE_P.TO_CONTRACT', pick: this.choices.contract },
      { key: 'issue_to_other', label: 'ISSUE_P.TO_OTHER' },
    ];
    return [
      this.stockField(),
      this.requesterField() as Field<any>,
      { key: 'issue_destination', label: 'ISSUE_P.DESTINATION', kind: 'select', options },
      ...targets.map((target, id) => ({ ...target, required: true, hidden: id !== destination })),
      {
        key: 'cost_center',
        id: 'issue_cost_center_id',
        label: 'COST_CENTER',
        hidden: !this.settings.issueCostCentre,
        pick: this.pickers.costCentre,
      },
      { key: 'issue_time', label: 'ISSUE_P.TIME', kind: 'date-time' },
      ...this.progress('ISSUE_P.SUBMIT_ISSUE_TO'),
    ];
  };
  /** Not every choice brings a cost centre: then the issue keeps its own. */
  private async pickAsset(): Promise<PickedItem | undefined> {
    const asset = await this.pickers.asset();
    if (!asset || isEmpty(asset.cc_id)) return asset;
    return { ...asset, brings: { issue_cost_center_id: asset.cc_id, cost_center: asset.cost_center } };
  }

  protected blank(): StockIssue {
    const { settings, userService } = this;
    const issue = new StockIssue({
      issue_time: this.time.convertToISO8601(),
      issue_destination: Math.max(0, settings.destinations.indexOf(true)),
    });
    if (settings.requester.isUser) {
      const { id: issue_location_id, label: issue_location } = settings.ownStock;
      Object.assign(issue, {
        employee_id: userService.getUserId(),
        employee: userService.getEmployee(),
        issue_location_id,
        issue_location,
      });
    }
    if (!this.wo_id) return issue;
    const { wo_id, wo_name, cost_center, issue_cost_center_id, employee_id, employee } = this;
    const given = Object.entries({ wo_id, wo_name, cost_center, issue_cost_center_id, employee_id, employee });
    return Object.assign(issue, { issue_destination: 0 }, Object.fromEntries(given.filter(([, value]) => value && value !== 'null')));
  }

  override get opensLines(): boolean {
    return this.head.status < 6;
  }
  /** The work order tells which parts it needs. */
  get plansParts(): boolean {
    return !!this.item && this.isOpen && !isEmpty(this.item.wo_id) && Number(this.item.issue_destination) === 0;
  }
}
