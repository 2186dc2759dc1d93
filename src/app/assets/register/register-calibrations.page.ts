/*
 * Shows one asset's calibrations as a list whose rows lead to the calibration's own page and carry
 * its status as a badge. The asset's id selects what is fetched through the register service,
 * while its code and name merely label the rows.
 */
import { Component, Input, inject } from '@angular/core';
import { Id } from '../../core/id';
import { RegisterService } from '../../services/records/register.service';
import { PagedList } from '../../shared/list/paged-list';
import { UI } from '../../shared/ui';

/** When an asset was calibrated, and what came of it. */
@Component({
  selector: 'app-register-calibrations',
  imports: [UI],
  template: `
    <app-header heading="CALIBRATIONS" />
    <app-list [list]="list" [searchable]="false">
      <ng-template [rowOf]="list" let-row>
        <ion-item [routerLink]="['/assets/calibrations', row.calibration_id]">
          <ion-label class="ion-text-wrap">{{ row.calibration_id }} {{ asset }}</ion-label>
          <app-badge-status slot="end" type="calibration" [status]="row.calibration_status" />
        </ion-item>
      </ng-template>
    </app-list>
  `,
})
export default class RegisterCalibrationsPage {
  private registerService = inject(RegisterService);
  @Input() asset_id?: string;
  /** The asset's code and name. */
  @Input() asset = '';
  /**
   * The inputs are still unset when this field is initialised, so asset_id is read inside the
   * function, at fetch time. Without an id the list gets an empty result and no request is sent.
   */
  list = new PagedList<{ calibration_id: Id; calibration_status: string }>(
    async () => (this.asset_id ? this.registerService.getCalibration(this.asset_id) : { data: { items: [] } }),
    Infinity,
  );
}
