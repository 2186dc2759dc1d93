import { Component, Injector, Input, OnInit, inject } from '@angular/core';
import { Router } from '@angular/router';
import { BasicService } from '../../core/basic.service';
import { Id } from '../../core/id';
import { TranslationService } from '../../core/translation.service';
import { assetFields } from '../../shared/assets/asset-fields';
import { Field } from '../../shared/form/form.component';
import { RecordPage } from '../../shared/page/record-page';
import { UI } from '../../shared/ui';
import { isEmpty } from '../../shared/values';
import { AssetSettings } from '../asset-settings';
import { AssetSectionComponent } from '../register/asset-section.component';
import {
  CalibrationSetting,
  SpecialAsset,
  SpecialAssetRows,
  SpecialAssetSections,
  SpecialAssetType,
  specialAssetType,
  specialAssets,
  withAssetFields,
} from './special-asset';

const states: Record<string, string> = { '0': 'INACTIVE', '1': 'ACTIVE' };
/** As far as both are known. */
const numbered = (id: Id | null, name?: string): string => [id, name].filter((part) => !isEmpty(part)).join('.');

/** An instrument or a computer: what it is, and whether it can be relied on. */
@Component({
  selector: 'app-special-asset',
  imports: [UI, AssetSectionComponent],
  template: `
    <app-header [title]="type.title">
      @if (item && canWrite) {
        <ion-button [attr.aria-label]="'EDIT' | translate" [routerLink]="[type.form, item.asset_code]">
          <ion-icon slot="icon-only" name="create-outline" />
        </ion-button>
      }
    </app-header>
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item; as asset) {
        @for (card of cards; track $index) {
          <div class="orb-card"><app-form [fields]="card" [item]="asset" [readonly]="true" /></div>
        }
        @if (sections.details.characteristic) {
          <app-asset-section type="characteristics" [asset]="asset" [details]="sections.details" [limit]="all" />
        }
        @if (sections.history?.length) {
          <app-lines title="ASSET_P.CALIBRATION_HISTORY" [rows]="sections.history!" (open)="openCalibration($event.calibration_id)">
            <ng-template [rowOf]="sections.history!" let-calibration>
              <ion-label class="ion-text-wrap">
                {{ calibration.calibration_id }} {{ asset.asset_code }} {{ asset.asset_name }}
                <div class="orb-badges"><app-badge-status type="calibration" [status]="+calibration.calibration_status" /></div>
              </ion-label>
            </ng-template>
          </app-lines>
        }
        @if (sections.settings?.length) {
          <ion-item-divider>{{ 'MENU.CALIBRATIONS' | translate }}</ion-item-divider>
          @for (setting of sections.settings; track $index) {
            <div class="orb-card">
              <ion-item
                ><ion-label class="ion-text-wrap"
                  ><h2>{{ setting.calibration_name }}</h2></ion-label
                ></ion-item
              >
              <app-form [fields]="settingFields" [item]="setting" [readonly]="true" />
            </div>
          }
        }
        @if (sections.details.document) {
          @for (section of itSections; track section) {
            <app-asset-section [type]="section" [asset]="asset" [details]="sections.details" [limit]="all" [always]="true" />
          }
        }
      }
    </ion-content>
  `,
})
export default class SpecialAssetPage extends RecordPage<SpecialAsset, SpecialAssetSections> implements OnInit {
  private basic = inject(BasicService);
  private injector = inject(Injector);
  private router = inject(Router);
  private settings = inject(AssetSettings);
  private translate = inject(TranslationService);
  private rows = assetFields();
  /** The kind, from the route. */
  @Input({ required: true, transform: specialAssetType }) type!: SpecialAssetType;
  /** The asset's code. */
  @Input() id = '';
  all = Infinity;
  itSections = ['documents', 'attachments', 'wos'] as const;
  cards: ((asset: SpecialAsset) => Field<SpecialAsset>[])[] = [];

  settingFields = (setting: CalibrationSetting): Field<CalibrationSetting>[] => {
    const state = states[setting.calibration_release_status];
    return [
      {
        key: 'calibration_type_id',
        label: 'CALIBRATION_P.TYPE',
        text: numbered(setting.calibration_type_id, setting.calibration_type_name),
      },
      { key: 'calibration_period', label: 'CALIBRATION_P.PERIOD', unit: this.translate.instant('CALIBRATION_P.MONTHS') },
      { key: 'calibration_preparation', label: 'CALIBRATION_P.PREPARATION', unit: this.translate.instant('DAYS') },
      { key: 'calibration_next_date', label: 'CALIBRATION_P.NEXT_DATE' },
      { key: 'calibration_certificate_date', label: 'CALIBRATION_P.CERTIFICATE_DATE' },
      { key: 'calibration_certificate_number', label: 'CALIBRATION_P.CERTIFICATE_NUMBER' },
      {
        key: 'calibration_release_status',
        label: 'CALIBRATION_P.STATUS',
        text: state ? numbered(setting.calibration_release_status, this.translate.instant(state)) : '',
      },
      { key: 'supplier', label: 'CALIBRATION_P.COMPANY' },
    ];
  };

  ngOnInit() {
    const { type, settings } = this;
    this.right = type.right;
    const freeFields = type.freeFields ? settings.freeFieldRows(withAssetFields(this.basic.getFreefields(type.freeFields))) : [];
    const description: Field<SpecialAsset> = { key: 'asset_description', label: 'DESCRIPTION', kind: 'html' };
    this.cards = type.cards.map((names, i) => (asset) => {
      const rows: SpecialAssetRows = this.rows(asset);
      const { asset_status, asset_status_name } = asset;
      // An instrument's status is shown with the name that it has now.
      if (type === specialAssets.instruments && asset_status_name)
        rows.status = { ...rows.status, text: numbered(asset_status, asset_status_name) };
      return [...names.map((name) => rows[name]), ...(i === type.cards.length - 1 ? [...freeFields, description] : [])];
    });
  }
  protected load() {
    return this.injector.get(this.type.service).open(this.id);
  }
  openCalibration(id: string | number) {
    return this.router.navigate(['/assets/calibrations', id]);
  }
}
