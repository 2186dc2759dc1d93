/*
 * Main page of an asset: warnings first, then its attributes, its sections cut to three entries,
 * links to the related pages, and its disposal. One request brings the asset and the details that
 * feed the sections. What a user is offered depends on rights, workflows and settings. Disposal
 * moves from in use through submitted to disposed; its steps call the register service, while its
 * free fields are patched one at a time as they change.
 */
import { Component, inject } from '@angular/core';
import { Asset, AssetDetails, AssetExchange } from '../../services/records/asset';
import { RegisterService } from '../../services/records/register.service';
import { assetFields } from '../../shared/assets/asset-fields';
import { Field, FieldChange } from '../../shared/form/field';
import { freeFields } from '../../shared/form/free-fields';
import { Step } from '../../shared/page/steps.component';
import { RecordFrameComponent } from '../../shared/records/record-frame.component';
import { RecordKindPage } from '../../shared/records/record-kind-page';
import { UI } from '../../shared/ui';
import { rights } from '../rights';
import { AssetSettings } from '../asset-settings';
import { AssetSectionComponent } from './asset-section.component';
import { SectionType, assetSections } from './asset-sections';
import { ExchangeComponent } from './exchange.component';

/**
 * The order of the numbers matters, because the status is compared with < and >=. At 5 and 6 the
 * disposal data are shown; below 5 the asset can still be submitted.
 */
const DisposalStatus = { inUse: 0, submitted: 5, disposed: 6 } as const;

/** An asset as its technician needs it: what it is, what could hurt him, what was done to it and what it needs. */
@Component({
  selector: 'app-register',
  imports: [UI, AssetSectionComponent, RecordFrameComponent],
  template: `
    <app-record-frame [page]="this">
      @if (item; as asset) {
        @if (asset.asset_safety_instruction) {
          <div class="orb-card orb-warning ion-color-danger">
            <h2>{{ 'ASSET_P.SAFETY_INSTRUCTIONS' | translate }}</h2>
            <app-text [text]="asset.asset_safety_instruction" />
          </div>
        }
        @if (asset.asset_forbidden_action) {
          <div class="orb-card orb-warning ion-color-warning">
            <h2>{{ 'ASSET_P.FORBIDDEN_ACTIONS' | translate }}</h2>
            <app-text [text]="asset.asset_forbidden_action" />
          </div>
        }
        <div class="orb-card"><app-form [fields]="attributes" [item]="asset" [readonly]="true" /></div>

        @for (type of types; track type) {
          <app-asset-section [type]="type" [asset]="asset" [details]="sections.details" [limit]="3">
            @if (type === 'parameters') {
              <ion-button slot="end" fill="clear" [routerLink]="['/assets/register-parameters', asset.asset_code]">
                {{ 'ALL' | translate }}
              </ion-button>
            } @else if (newRecord[type]) {
              <ion-button
                slot="end"
                fill="clear"
                [routerLink]="newRecord[type]"
                [queryParams]="{ asset_id: asset.asset_id, asset: asset.asset_code + ' ' + asset.asset_name }"
              >
                {{ 'NEW' | translate }}
              </ion-button>
            }
          </app-asset-section>
        }

        <div class="orb-card">
          <ion-item [routerLink]="['/assets/register-fault-tree', asset.asset_code]">{{ 'WO_P.FAULT_TREE' | translate }}</ion-item>
          <ion-item routerLink="/assets/register-history" [queryParams]="{ assetCode: asset.asset_code, type: 'CORR' }">
            {{ 'WO_P.CORRECTIVE_HISTORY' | translate }}
          </ion-item>
          <ion-item routerLink="/assets/register-history" [queryParams]="{ assetCode: asset.asset_code, type: 'PREV' }">
            {{ 'WO_P.PREVENTIVE_HISTORY' | translate }}
          </ion-item>
          @if (settings.mayExchange) {
            <ion-item button [detail]="true" (click)="openExchange()">{{ '设备更换 · ASSET_P.REPLACEMENTS' | translate }}</ion-item>
          }
          @if (may(workflows.requestMovement) || may(workflows.decideMovement)) {
            <ion-item routerLink="/assets/register-movement" [queryParams]="{ asset_code: asset.asset_code, location: asset.location }">
              {{ 'MENU.MOVEMENTS' | translate }}
            </ion-item>
          }
          <ion-item routerLink="/assets/register-lifecycle" [queryParams]="{ asset_code: asset.asset_code }">
            {{ 'ASSET_P.LIFE_CYCLE' | translate }}
          </ion-item>
          @if (sections.details.calibrations && seesCalibrations) {
            <ion-item
              routerLink="/assets/register-calibrations"
              [queryParams]="{ asset_id: asset.asset_id, asset: asset.asset_code + ' ' + asset.asset_name }"
            >
              {{ 'CALIBRATIONS' | translate }}
            </ion-item>
          }
        </div>

        @if (settings.hasDisposal && (may(workflows.submitDisposal) || may(workflows.validateDisposal))) {
          <ion-item-divider>{{ 'ASSET_P.DISPOSAL' | translate }}</ion-item-divider>
          @if (disposalStatus >= DisposalStatus.submitted) {
            <div class="orb-card"><app-form [fields]="disposal" [item]="asset" [readonly]="true" /></div>
          }
          @if (disposal_freefields.length) {
            <div class="orb-card">
              <app-form [fields]="disposal_freefields" [item]="asset" (changed)="disposalFFChanged($event)" />
            </div>
          }
          <div class="orb-actions"><app-steps [page]="this" [steps]="disposalSteps" /></div>
        }
      }
    </app-record-frame>
  `,
})
export default class RegisterPage extends RecordKindPage<Asset, { details: AssetDetails }> {
  private registerService = inject(RegisterService);
  settings = inject(AssetSettings);
  /**
   * Has to stand after settings and before newRecord: fields are initialised from top to bottom,
   * and newRecord already calls may with one of these workflows.
   */
  workflows = this.settings.workflows;
  /**
   * A template sees the members of its class but not the constants of the module, so the constant
   * is made a member here.
   */
  DisposalStatus = DisposalStatus;
  /**
   * Any right above 0 is enough to see the link. The template also requires that the details
   * contain calibrations.
   */
  seesCalibrations = this.userService.getUserRight(rights.calibrations) > 0;

  /** What the user enters for an exchange stays until he leaves this asset. */
  private exchange = new AssetExchange();
  /**
   * The order of the keys in assetSections is the order of the sections on the page.
   */
  types = Object.keys(assetSections) as SectionType[];
  /** Where the user may report or order something for the asset. */
  newRecord: Partial<Record<SectionType, string>> = {
    mrs: this.userService.getUserRight(rights.requests) === 2 ? '/request/request-create' : undefined,
    wos: this.may(this.workflows.createWorkOrder) ? '/maintenance/work-order-create' : undefined,
  };

  /**
   * Called once while the page is created; the function it returns then builds the rows for the
   * asset in hand.
   */
  private rows = assetFields();
  private own = freeFields('asset_register', { others: 'text' });
  /**
   * An arrow function, because the template hands it to the form by reference and it must still
   * find this page's rows. The shared rows come first, then the free fields, and the long
   * description last.
   */
  attributes = (asset: Asset): Field<Asset>[] => {
    const rows = this.rows(asset);
    return [
      rows.location,
      rows.class,
      rows.type,
      rows.function,
      rows.costCentre,
      rows.criticality,
      rows.responsible,
      rows.supplier,
      rows.manufacturer,
      rows.status,
      rows.model,
      rows.serialNumber,
      rows.alternativeCode,
      ...this.own,
      { key: 'asset_description', label: 'DESCRIPTION', kind: 'html' },
    ];
  };
  /**
   * Unlike the attributes, these stay editable on this page and report each change to
   * disposalFFChanged. Their card is left out when there are none.
   */
  disposal_freefields = freeFields('asset_disposal');
  /**
   * The two validation rows stay hidden until the status is 6, as a disposal that is merely
   * submitted has no validator to show yet.
   */
  disposal = (): Field<Asset>[] => [
    { key: 'disposal_submitted_to', label: 'ASSET_P.SUBMITTED_TO' },
    { key: 'asset_submit_disposal_by', label: '报废提交人 · ASSET_P.SUBMITTED_BY' },
    { key: 'asset_submit_disposal_time', label: '报废提交时间 · ASSET_P.SUBMITTED_ON' },
    { key: 'asset_disposal_by', label: '报废核准人 · VALIDATOR', hidden: this.disposalStatus !== DisposalStatus.disposed },
    { key: 'asset_disposal_time', label: '报废核准时间 · VALIDATION_TIME', hidden: this.disposalStatus !== DisposalStatus.disposed },
  ];
  /**
   * The page itself saves the disposal's free fields, without a separate form page, and so it
   * names itself here.
   */
  override get savingForms() {
    return [this];
  }
  /**
   * Turns a status that came as text into a number: "5" becomes 5, and null becomes 0, which is in
   * use. An undefined status becomes NaN, for which each comparison fails, so neither step is
   * shown. The item must be loaded before this is read.
   */
  get disposalStatus(): number {
    return Number(this.item!.asset_disposal_status);
  }
  /**
   * The conditions exclude each other: below 5 the asset can be submitted, at exactly 5 validated,
   * and at 6 no step is left. Both ask for a workflow value of exactly 1, which is stricter than
   * may, so a user can see the disposal part without being offered a step.
   */
  get disposalSteps(): Step[] {
    const { registerService, workflows, disposalStatus } = this;
    const { asset_code } = this.item!;
    const toast = 'DIALOG.SUCCESSFULLY_UPDATED';
    return [
      {
        label: 'SUBMIT',
        shown: disposalStatus < DisposalStatus.submitted && this.userService.getWorkflow(workflows.submitDisposal) === 1,
        person: { type: 'submit', workflow: workflows.validateDisposal },
        needsFields: true,
        // The person comes from the step's person setting, which names the validation workflow:
        // whoever submits chooses who is to decide.
        call: (person) => registerService.submitDisposal(asset_code, person),
        toast,
      },
      {
        label: 'ASSET_P.VALID',
        color: 'success',
        shown: disposalStatus === DisposalStatus.submitted && this.userService.getWorkflow(workflows.validateDisposal) === 1,
        needsFields: true,
        // Uses the asset's code alone, as the person was already given when the disposal was
        // submitted.
        call: () => registerService.validDisposal(asset_code),
        toast,
      },
    ];
  }

  /**
   * Accepts any value above 0, where disposalSteps insists on 1. It is also called while the
   * fields are being initialised, so it may rely just on what is ready by then.
   */
  may(workflow: number): boolean {
    return this.userService.getWorkflow(workflow) > 0;
  }
  /**
   * Returns the item and its details side by side; the template reads the latter as
   * sections.details. The id must be set by the time this runs.
   */
  protected override async load() {
    return (await this.registerService.readDetails(this.id!)).data;
  }

  /**
   * Goes to the disposal's own patch call and not to the one for the asset. The asset's code is
   * read when the request starts, and a single field is sent.
   */
  async disposalFFChanged(change: FieldChange) {
    const patch = () => this.registerService.patchDisposal(this.item!.asset_code, change.fieldName, change.fieldValue);
    await this.patch(change, patch, 'DIALOG.SUCCESSFULLY_UPDATED');
  }
  /**
   * The dialog gets the page's own exchange object and not a new one, so entries written into it
   * are there again at the next opening. The check for stale data waits for the dialog, so that a
   * change made there can show on this page.
   */
  async openExchange() {
    await this.dialogCtrl.open(ExchangeComponent, { asset: this.item, exchange: this.exchange });
    await this.reloadIfStale();
  }
}
