/*
 * Shows one calibration with its fields, measured points and attachments, and offers the steps
 * that close it. One read brings the record and its lists. Edited fields are sent together by
 * saveItem, whereas cancelling and archiving patch the status alone. Points are written on a page
 * of their own and removed from here, and their list cannot be edited while the fields hold
 * unsaved changes.
 */
import { Component, Input, inject } from '@angular/core';
import { Router } from '@angular/router';
import { IonFooter } from '@ionic/angular/ion-footer';
import { words } from '../../core/labels';
import { TranslationService } from '../../core/translation.service';
import { StatusCatalog } from '../../services/records/status';
import { Field } from '../../shared/form/form.component';
import { RecordPage } from '../../shared/page/record-page';
import { Step } from '../../shared/page/steps.component';
import { Pickers } from '../../shared/pickers/pickers';
import { freeFields } from '../../shared/records/free-fields';
import { UI } from '../../shared/ui';
import { rights } from '../rights';
import { CService, Calibration, CalibrationPoint, CalibrationSections, isClosed } from './calibration.service';

/**
 * Archiving waits for this: the instrument is back (status 2) and has been judged. Status 2 with
 * result 1 passes; status 2 with result null does not, since Number(null) is 0, and neither does
 * status 1 with result 1.
 */
const hasResult = ({ calibration_status, calibration_result }: Calibration): boolean =>
  Number(calibration_status) === 2 && [1, 2].includes(Number(calibration_result));
/**
 * The position is the stored number of the result, so the order must stay that of
 * CalibrationResult: 0, 1, 2.
 */
const results = ['NOT_DEFINED', 'CALIBRATION_P.QUALIFIED', 'CALIBRATION_P.UNQUALIFIED'];

/** A calibration: when the instrument left and came back, what was measured, and whether it may be trusted. */
@Component({
  selector: 'app-calibrations',
  imports: [UI, IonFooter],
  template: `
    <app-header [title]="('CALIBRATIONS' | translate) + ' ' + id" />
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item) {
        <div class="orb-card"><app-form [fields]="fields" [item]="item" [readonly]="!canWrite" /></div>
        @if (own(item).length) {
          <div class="orb-card"><app-form [fields]="own" [item]="item" [readonly]="true" /></div>
        }
        <app-lines
          title="DETAILS"
          [rows]="sections.details"
          [canEdit]="canWrite && !changed"
          [fixed]="!canWrite"
          (add)="openDetail()"
          (open)="openDetail($event)"
          (remove)="deleteDetail($event)"
        >
          <ng-template [rowOf]="sections.details" let-point>
            <ion-label class="ion-text-wrap">
              {{ 'CALIBRATION_P.VALUE_APPLIED' | translate }}: {{ point.record_value_applied }}<br />
              {{ 'CALIBRATION_P.VALUE_READ' | translate }}: {{ point.record_value_read }}
              <p>[ {{ point.record_range_min }} - {{ point.record_range_max }} ]</p>
            </ion-label>
          </ng-template>
        </app-lines>
        <app-attachments
          page="calibration"
          [item_id]="item.calibration_id"
          [about]="item.asset_code"
          [attachments]="sections.attachments"
          [readonly]="!canWrite"
          [record]="this"
        />
      }
    </ion-content>
    @if (item && canWrite) {
      <ion-footer class="orb-actions">
        @if (changed) {
          <ion-button fill="outline" (click)="cancel('DIALOG.CANCEL_EDIT')">{{ 'CANCEL' | translate }}</ion-button>
          <ion-button (click)="saveItem()">{{ 'SAVE' | translate }}</ion-button>
        }
        <app-steps [page]="this" [steps]="steps" />
      </ion-footer>
    }
  `,
})
export default class CalibrationsPage extends RecordPage<Calibration, CalibrationSections> {
  private cService = inject(CService);
  private pickers = inject(Pickers);
  private router = inject(Router);
  private translate = inject(TranslationService);
  protected override right = rights.calibrations;
  @Input() id = '';

  /**
   * A function of the record, because the asset's text and the choices of status depend on it.
   * With status 1 the choices are those below 8. With status 9 they are the same and 9 itself, so
   * the field can still show its value, but 8 is not offered.
   */
  fields = (item: Calibration): Field<Calibration>[] => [
    { key: 'asset_code', label: 'ASSET', text: words(item.asset_code, item.asset_name), readonly: true },
    { key: 'calibration_instrument_number', label: 'CALIBRATION_P.INSTRUMENT_NUMBER', readonly: true },
    {
      key: 'calibration_status',
      label: 'STATUS',
      kind: 'select',
      options: Object.entries(StatusCatalog['calibration'])
        .filter(([status]) => Number(status) < 8 || status === String(item.calibration_status)) // closed by a step, not by a choice
        .map(([status, { name }]) => this.option(status, name)),
    },
    { key: 'calibration_result', label: 'RESULT', kind: 'select', options: results.map((name, result) => this.option(result, name)) },
    { key: 'calibration_certificate_number', label: 'CALIBRATION_P.CERTIFICATE_NUMBER' },
    { key: 'supplier', id: 'calibration_supplier_id', label: 'CALIBRATION_P.COMPANY', pick: this.pickers.supplier },
    { key: 'calibration_remarks', label: 'REMARK' },
    { key: 'calibration_planned_date', label: 'CALIBRATION_P.PLANNED_DATE', kind: 'date' },
    { key: 'calibration_sent_date', label: 'CALIBRATION_P.SENT_DATE', kind: 'date' },
    { key: 'calibration_returned_date', label: 'CALIBRATION_P.RETURNED_DATE', kind: 'date' },
    { key: 'calibration_certificate_date', label: 'CALIBRATION_P.CERTIFICATE_DATE', kind: 'date' },
  ];
  own = freeFields('asset_calibration');
  /**
   * Object.entries gives the status codes as texts, so they are turned back into numbers: '2'
   * becomes the id 2, with a label that starts with "2. ".
   */
  private option(code: string | number, name: string) {
    return { id: Number(code), label: `${code}. ${this.translate.instant(name)}` };
  }

  /**
   * Takes the rule from the service, so that this page and the page of a single point lock at the
   * same statuses.
   */
  protected override isLocked(calibration: Calibration): boolean {
    return isClosed(calibration);
  }
  /**
   * The reply's data holds the record as item, with details and attachments beside it; the
   * template reads those two from sections.
   */
  protected async load() {
    return (await this.cService.read(this.id)).data;
  }
  /**
   * A getter, so each access builds the steps from the current record and the archive step follows
   * its status and result. It needs a loaded item, which the template checks before it shows the
   * steps.
   */
  get steps(): Step[] {
    const toast = 'DIALOG.SUCCESSFULLY_UPDATED';
    return [
      { label: 'CANCEL_RECORD', color: 'danger', toast, call: () => this.cService.patchStatus(this.id, 9) },
      {
        label: 'CALIBRATION_P.ARCHIVE',
        color: 'warning',
        disabled: !hasResult(this.item!),
        toast,
        // Both 8 here and 9 for cancelling make isClosed true, and with it isLocked.
        call: () => this.cService.patchStatus(this.id, 8),
      },
    ];
  }

  /**
   * The call is handed over as a function, so saveHere supplies the calibration to send and
   * decides when.
   */
  async saveItem() {
    const update = (calibration: Calibration) => this.cService.update(this.id, calibration);
    await this.saveHere(update, 'DIALOG.SUCCESSFULLY_UPDATED');
  }
  /**
   * The add button passes no point. Then record_id is undefined, the router leaves it out of the
   * address, and the detail page starts a new point.
   */
  openDetail(point?: CalibrationPoint) {
    const queryParams = { calibration_id: this.id, record_id: point?.record_id };
    return this.router.navigate(['/assets/calibrations-detail'], { queryParams });
  }
  /**
   * Building the function sends nothing yet; act gets it together with the question to ask. The
   * rows come from the server, so record_id is expected to be set.
   */
  deleteDetail({ record_id }: CalibrationPoint) {
    const remove = () => this.cService.deleteDetail(this.id, record_id!);
    return this.act(remove, { confirm: 'DIALOG.ARE_YOU_SURE', toast: 'DIALOG.DELETED' });
  }
}
