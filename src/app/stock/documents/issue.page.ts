/*
 * Shows one issue and prepares a new one, either empty or from what a work order passes in the
 * address. The destination steers the form: of the six targets only the chosen one is visible. The
 * lines, the steps and the saving come from `StockDocumentPage`, while this class adds the
 * signature, the scan check and the way to the planned parts. A new issue passes through `blank`
 * first, and `fields` then reads the destination that was set there.
 */
import { Component, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { TranslationService } from '../../core/translation.service';
import { ContractService } from '../../services/records/contract.service';
import type { Field } from '../../shared/form/field';
import { DocumentStatus } from '../../shared/parts-documents/document-status';
import { PartsDocumentComponent } from '../../shared/parts-documents/parts-document.component';
import type { PickedItem } from '../../shared/pickers/picker.component';
import { workOrderField } from '../../shared/pickers/work-order-field';
import { UI } from '../../shared/ui';
import { DocumentDecisionComponent } from './document-decision.component';
import { IssueDestination, IssueService, SignedSections, StockIssue, StockIssueLine } from './issue.service';
import { ScanCheckComponent } from './scan-check.component';
import { StockDocumentPage } from './stock-document-page';

/**
 * The position is the value of `IssueDestination`, so the order has to match it, and that of
 * `targets` and of the settings' `destinations` as well.
 */
const destinations = ['WORK_ORDER', 'OTHER_STOCK', 'SUPPLIER', 'ASSETS', 'CONTRACT', 'ISSUE_P.TO_OTHER'];
/** What a work order tells that writes its own issue. */
const told = ['wo_id', 'wo_name', 'cost_center', 'issue_cost_center_id', 'employee_id', 'employee'];

/** Spare parts leave a store for a work order, or for wherever else they are needed. */
@Component({
  selector: 'app-issue',
  imports: [UI, PartsDocumentComponent, DocumentDecisionComponent],
  template: `
    <app-parts-document heading="ISSUE" linesTitle="ISSUE_P.ADD_SPARE_PART_ISSUE" [page]="this">
      <ng-template [rowOf]="sections.lines" let-line>
        <ion-label class="ion-text-wrap">
          <h2>{{ line.sp_code }} {{ line.sp_name }} {{ line.sp_specification }}</h2>
          @if (line.sp_storage_bin) {
            <p>{{ 'STORAGE_BIN' | translate }}: {{ line.sp_storage_bin }}</p>
          }
        </ion-label>
        <ion-note slot="end">{{ line.issue_qty | quantity }} {{ line.sp_unit }}</ion-note>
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
  private contracts = inject(ContractService);
  private translate = inject(TranslationService);
  readonly service = inject(IssueService);
  readonly files = 'issue';
  protected readonly source = ['issue_location', 'issue_location_id'] as const;
  /**
   * A snapshot, read once when the page is created; later changes of the address aren't followed.
   */
  private given = inject(ActivatedRoute).snapshot.queryParams;

  /**
   * Kept on the page, so the dialog gets the same set each time it is opened.
   */
  private scanned = new Set<string | null>();
  /**
   * The lines are looked up when the function runs, so the dialog gets those that are there at
   * that moment.
   */
  private scanAll = () => this.dialogCtrl.open(ScanCheckComponent, { lines: this.sections.lines, scanned: this.scanned });
  /**
   * Has to come after `scanAll`, which would still be undefined if this field were set up first.
   * Without the setting no `ask` is passed.
   */
  protected override readonly otherwise = this.signedSteps(this.settings.scansIssue ? { ask: this.scanAll } : {});

  fields = (issue: StockIssue): Field<StockIssue>[] => {
    // The destination may be a number or a text. It must be a number here, or the strict
    // comparisons with the index below would fail.
    const destination = Number(issue.issue_destination);
    // One that is no longer offered stays on the issues that have it.
    const options = destinations
      .map((label, id) => ({ id, label: this.translate.instant(label) }))
      .filter(({ id }) => this.settings.destinations[id] || id === destination);
    // One target for each destination, in the same order: with destination 2 the supplier is shown
    // and the other five are hidden.
    const targets: Field<StockIssue>[] = [
      workOrderField(issue, 'wo_id', this.pickers),
      { key: 'to_stock', id: 'issue_to_stock_id', label: 'OTHER_STOCK', pick: this.pickers.stock },
      { key: 'supplier', id: 'issue_to_supplier_id', label: 'SUPPLIER', pick: this.pickers.supplier },
      { key: 'asset', id: 'issue_to_asset_id', label: 'ISSUE_P.TO_ASSET', pick: () => this.pickAsset() },
      { key: 'contract', id: 'issue_to_contract_id', label: 'ISSUE_P.TO_CONTRACT', pick: () => this.pickContract() },
      { key: 'issue_to_other', label: 'ISSUE_P.TO_OTHER' },
    ];
    return [
      this.stockField(),
      this.requesterField(),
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
  private pickContract() {
    return this.pickers.pick({ title: 'CONTRACT', browse: (q) => this.contracts.browse({ ...q, data_type: 'select' }) });
  }
  /** Not every choice brings a cost centre: then the issue keeps its own. */
  private async pickAsset(): Promise<PickedItem | undefined> {
    const asset = await this.pickers.asset();
    // Nothing was picked, or the asset has no cost centre: `brings` isn't added.
    if (!asset?.cc_id) return asset;
    // `brings` holds further fields of the issue that the choice fills in, both the id and the
    // name, so that the two stay together.
    return { ...asset, brings: { issue_cost_center_id: asset.cc_id, cost_center: asset.cost_center } };
  }

  /**
   * Values are laid down in steps, and later ones win: first the defaults, then the user and the
   * own store if the settings make the requester a user, and last what the work order passed.
   */
  protected blank(): StockIssue {
    const { given, settings } = this;
    const { id: issue_location_id, label: issue_location } = settings.ownStock;
    // Starts with the first destination that is switched on: [false, true, true] gives 1. If none
    // is, `indexOf` gives -1 and `Math.max` turns it into 0.
    const issue = new StockIssue({
      issue_time: this.time.convertToISO8601(),
      issue_destination: Math.max(0, settings.destinations.indexOf(true)),
      ...(settings.requester.isUser && { ...this.requester, issue_location_id, issue_location }),
    });
    // Without a work order the other parameters are ignored.
    if (!given['wo_id']) return issue;
    // Only the fields in `told` are taken over, so the address can't set others. A missing value
    // can arrive as the text 'null', which is truthy and needs its own test.
    const known = Object.entries(given).filter(([field, value]) => told.includes(field) && value && value !== 'null');
    // The destination becomes the work order even where the settings don't offer it; `fields`
    // keeps it in the list because it is the chosen one.
    return Object.assign(issue, { issue_destination: IssueDestination.workOrder }, Object.fromEntries(known));
  }

  /**
   * Goes by the status alone: the lines open until the issue is validated.
   */
  override get opensLines(): boolean {
    return this.head.status < DocumentStatus.validated;
  }
  /** The work order tells which parts it needs. */
  get plansParts(): boolean {
    // All three must hold. The destination is checked as well because `wo_id` alone doesn't say
    // that the issue still goes to that work order.
    return !!this.item?.wo_id && this.isOpen && Number(this.item.issue_destination) === IssueDestination.workOrder;
  }
}
