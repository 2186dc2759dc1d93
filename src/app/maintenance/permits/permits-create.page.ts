import { Component, Input, inject } from '@angular/core';
import { Router } from '@angular/router';
import { IonFooter } from '@ionic/angular';
import { BasicService } from '../../core/basic.service';
import { Id } from '../../core/id';
import { codeAndName } from '../../core/labels';
import { WpService } from '../../services/records/work-permit-type.service';
import { Field, isComplete } from '../../shared/form/form.component';
import { RecordPage } from '../../shared/page/record-page';
import { Pickers } from '../../shared/pickers/pickers';
import { UI } from '../../shared/ui';
import { Permit, PermitForm } from './permit';
import { permitFreeFields } from './permit-fields';
import { PermitsService } from './permits.service';

/** A new permit, or one that the server has. */
type WrittenPermit = PermitForm & Partial<Pick<Permit, 'permit_status' | 'wp_level'>>;
interface PermitType {
  wp_id: Id;
  wp_code: string;
  wp_name: string;
}

/** Writes a permit for a work order, or sets the level that signs next. */
@Component({
  selector: 'app-permits-create',
  imports: [UI, IonFooter],
  template: `
    <app-header title="MENU.PERMITS" />
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item) {
        <div class="orb-card">
          <app-form [fields]="fields" [item]="item" [readonly]="!canWrite" />
        </div>
      }
    </ion-content>
    @if (item && canWrite && changed) {
      <ion-footer class="orb-actions">
        <ion-button expand="block" [disabled]="!isComplete(fields, item)" (click)="submit()">{{ 'SAVE' | translate }}</ion-button>
      </ion-footer>
    }
  `,
})
export default class PermitsCreatePage extends RecordPage<WrittenPermit> {
  private basic = inject(BasicService);
  private permitsService = inject(PermitsService);
  private pickers = inject(Pickers);
  private router = inject(Router);
  private wpService = inject(WpService);
  protected override right = 49;
  isComplete = isComplete;
  /** The permit to change; without one a new permit is written. */
  @Input() permit_id?: string;
  /** What the work order that asks for a permit tells of itself. */
  @Input() from?: string;
  @Input() wo_id?: string;
  @Input() wo_name?: string;

  /** Only a permit that nobody signs yet can be changed. */
  override get canWrite(): boolean {
    return super.canWrite && (this.item?.permit_status ?? 0) < 5;
  }
  fields = (permit: WrittenPermit): Field<WrittenPermit>[] =>
    this.permit_id
      ? [
          {
            key: 'permit_wp_next_sequence',
            label: 'PERMIT_P.NEXT_SEQUENCE',
            kind: 'number',
            min: 1,
            max: permit.wp_level,
            required: true,
            clearable: true,
          },
        ]
      : [
          {
            key: 'wp_name',
            id: 'permit_wp_id',
            label: 'WORK_PERMIT',
            required: true,
            text: codeAndName({ code: permit.wp_code, name: permit.wp_name }),
            pick: () => this.pickType(permit),
          },
          { key: 'wo_name', id: 'wo_id', label: 'WORK_ORDER', required: true, pick: () => this.pickWorkOrder() },
          ...(permit.wp_code ? permitFreeFields(permit, this.basic) : []),
        ];

  protected async load() {
    if (this.permit_id) return { item: (await this.permitsService.read(this.permit_id)).data.item as WrittenPermit };
    const { from = '', wo_id, wo_name = '' } = this;
    return { item: Object.assign(new PermitForm(), wo_id ? { from, wo_id, wo_name: `${wo_id} ${wo_name}` } : { from }) };
  }

  private async pickType(permit: PermitForm) {
    const type = await this.pickers.pick<PermitType, PermitType>({
      title: 'MENU.WORK_PERMITS',
      browse: (query) => this.wpService.browse({ ...query, data_type: 'tablesorter' }),
      text: ({ wp_code, wp_name }) => `${wp_code} ${wp_name}`,
      result: (row) => row,
    });
    if (!type) return undefined;
    permit.wp_code = type.wp_code;
    return { id: type.wp_id, label: type.wp_name };
  }
  private async pickWorkOrder() {
    const order = await this.pickers.workOrder();
    return order && { id: order.id, label: order.name };
  }

  async submit() {
    const { permit_id } = this;
    if (permit_id) {
      if (await this.save((item) => this.permitsService.update(permit_id, item)))
        await this.dialogCtrl.pop(['/maintenance/permits', permit_id]);
      return;
    }
    let id!: Id;
    if (!(await this.create(async (item) => (id = (await this.permitsService.add(item)).data.id)))) return;
    if (this.item!.from) await this.router.navigate(['/maintenance/permits', id], { replaceUrl: true });
    else await this.dialogCtrl.pop('/maintenance/permits-list');
  }
}
