/*
 * Shows a special asset with the sections its kind brings, using one template for instruments and
 * IT assets. It doesn't ask for the kind: a block appears when its data is there, so
 * characteristics, calibration history and settings depend on what the service's read delivered.
 * An instrument's details hold characteristics alone, which keeps the document sections away from
 * it. Calibration settings are drawn as read-only forms, whose fields settingFields works out for
 * each setting.
 */
import { Component, inject } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import type { Field } from '../../shared/form/field';
import { RecordFrameComponent } from '../../shared/records/record-frame.component';
import { RecordKindPage } from '../../shared/records/record-kind-page';
import { UI } from '../../shared/ui';
import { AssetSectionComponent } from '../register/asset-section.component';
import { CalibrationSetting, InstrumentService, SpecialAsset, SpecialAssetSections, numbered } from './special-asset';

/**
 * Keyed by string, as the release status arrives as one. A value not listed here yields undefined,
 * which settingFields turns into an empty text.
 */
const states: Record<string, string> = { '0': 'INACTIVE', '1': 'ACTIVE' };

/** An instrument or a computer: what it is, and whether it can be relied on. */
@Component({
  selector: 'app-special-asset',
  imports: [UI, AssetSectionComponent, RecordFrameComponent],
  template: `
    <app-record-frame [page]="this">
      @if (item; as asset) {
        @if (sections.details.characteristic) {
          <app-asset-section type="characteristics" [asset]="asset" [details]="sections.details" [limit]="all" />
        }
        @if (sections.history?.length) {
          <app-lines
            heading="ASSET_P.CALIBRATION_HISTORY"
            [rows]="sections.history!"
            (open)="nav.navigateForward(['/assets/calibrations', $event.calibration_id])"
          >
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
              <ion-item>
                <ion-label class="ion-text-wrap">
                  <h2>{{ setting.calibration_name }}</h2>
                </ion-label>
              </ion-item>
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
    </app-record-frame>
  `,
})
export default class SpecialAssetPage extends RecordKindPage<SpecialAsset, SpecialAssetSections> {
  /**
   * The same root instance that reads the instruments, so the code lists it has fetched can be
   * used here for names.
   */
  private instruments = inject(InstrumentService);
  nav = inject(NavController);
  /**
   * A template can't reach the global Infinity, so the page offers it as a member; passed as the
   * limit, it sets no upper bound on the rows.
   */
  all = Infinity;
  /**
   * The const assertion keeps the literal names, which a plain array would widen to string, so the
   * section type is still checked in the template.
   */
  itSections = ['documents', 'attachments', 'wos'] as const;

  /**
   * An arrow function, because the form receives it as a value and calls it itself; a normal
   * method would lose its this on the way.
   */
  settingFields = (setting: CalibrationSetting): Field<CalibrationSetting>[] => {
    const { calibration_type_id: type } = setting;
    const state = states[setting.calibration_release_status];
    // The type shows today's name from the code lists, or the name stored in the setting while the
    // lists are missing or lack the code. With type 3 and the name 'Internal' the text is
    // "3.Internal". The release status is put together likewise, from '1' and the translated
    // label.
    return [
      {
        key: 'calibration_type_id',
        label: 'CALIBRATION_P.TYPE',
        text: numbered(type, this.instruments.nameOf('calibration_types', type) ?? setting.calibration_type_name),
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
}
