/*
 * Serves two jobs with one form, told apart by whether `permit_id` is given. Without it, `load`
 * prepares an empty form, prefilled with the work order if one is passed, and `submit` adds the
 * permit. With it, `load` reads the permit and the form holds a single field: the level that signs
 * next, limited by `lastTurn`. For a new permit the kind has to be picked first, because `fields`
 * derives the free fields from `wp_code`.
 */
import { Component, Input, inject } from '@angular/core';
import { Router } from '@angular/router';
import { IonFooter } from '@ionic/angular/ion-footer';
import { BasicService } from '../../core/basic.service';
import { Id } from '../../core/id';
import { words } from '../../core/labels';
import { WpService } from '../../services/records/work-permit-type.service';
import { Field, isComplete } from '../../shared/form/field';
import { RecordPage } from '../../shared/page/record-page';
import { Pickers } from '../../shared/pickers/pickers';
import { UI } from '../../shared/ui';
import { rights } from '../rights';
import { Permit, PermitForm, PermitStatus } from './permit';
import { permitFreeFields } from './permit-fields';
import { lastTurn } from './permit-rules';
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
    <app-header heading="MENU.PERMITS" />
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
export default class PermitsCreatePage extends RecordPage<WrittenPermit, { lastTurn?: number }> {
  private basic = inject(BasicService);
  private permitsService = inject(PermitsService);
  private pickers = inject(Pickers);
  private router = inject(Router);
  private wpService = inject(WpService);
  protected override right = rights.permits;
  isComplete = isComplete;
  /** The permit to change; without one a new permit is written. */
  @Input() permit_id?: string;
  /** The work order from whose page the permit is written. */
  @Input() from?: string;
  @Input() wo_id?: string;
  @Input() wo_name?: string;

  /** Only a permit that nobody signs yet can be changed. */
  protected override isLocked({ permit_status = PermitStatus.created }: WrittenPermit): boolean {
    // A new form has no status, so the default of 0 keeps it open. Of the known statuses, 0 and 2
    // lie below `onGoing`; 5, 6 and 9 lock the form.
    return permit_status >= PermitStatus.onGoing;
  }
  fields = (permit: WrittenPermit): Field<WrittenPermit>[] =>
    this.permit_id
      ? [
          {
            key: 'permit_wp_next_sequence',
            label: 'PERMIT_P.NEXT_SEQUENCE',
            kind: 'number',
            whole: true,
            min: 1,
            max: this.sections.lastTurn,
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
            text: words(permit.wp_code, permit.wp_name),
            pick: () => this.pickType(permit),
          },
          { key: 'wo_name', id: 'wo_id', label: 'WORK_ORDER', required: true, pick: this.pickers.workOrder },
          ...(permit.wp_code ? permitFreeFields(permit, this.basic) : []),
        ];

  protected async load() {
    if (this.permit_id) {
      const { item, details } = (await this.permitsService.read(this.permit_id)).data;
      // `lastTurn` becomes the field's maximum. With the turn at 3 of 3 and only level 1 accepted,
      // levels 2 and 3 are missing, which gives min(3, 2, 3) = 2.
      return { item: item as WrittenPermit, lastTurn: lastTurn(item as Permit, details) };
    }
    const { from = '', wo_id, wo_name = '' } = this;
    // `from` is kept with or without a work order, because `submit` reads it back from the item to
    // decide where to go. Starting from a `PermitForm` also gives the free fields 1 to 10 an
    // initial value.
    return { item: Object.assign(new PermitForm(), wo_id ? { from, wo_id, wo_name: words(wo_id, wo_name) } : { from }) };
  }

  /**
   * A picked item carries just an id and a label, so the code is written into the permit on the
   * side. Without it `fields` would show no free fields for the new kind.
   */
  private async pickType(permit: PermitForm) {
    const type = await this.pickers.pick<PermitType, PermitType>({
      title: 'MENU.WORK_PERMITS',
      browse: (query) => this.wpService.browse({ ...query, data_type: 'tablesorter' }),
      text: ({ wp_code, wp_name }) => words(wp_code, wp_name),
      result: (row) => row,
    });
    // Leaves before `wp_code` is touched, so that closing the picker keeps the code in step with
    // the id and name chosen earlier.
    if (!type) return undefined;
    permit.wp_code = type.wp_code;
    return { id: type.wp_id, label: type.wp_name };
  }

  async submit() {
    const { permit_id } = this;
    if (permit_id) {
      if (await this.save((item) => this.permitsService.update(permit_id, item)))
        await this.dialogCtrl.pop(['/maintenance/permits', permit_id]);
      return;
    }
    // The id is caught inside the callback, since the result of `create` only serves as a test of
    // success here. The early return on the next line ensures that `id` is set before it is used.
    let id!: Id;
    if (!(await this.create(async (item) => (id = (await this.permitsService.add(item)).data.id)))) return;
    // `replaceUrl` takes the form out of the browser history, so going back from the new permit
    // doesn't open the form again.
    if (this.item!.from) await this.router.navigate(['/maintenance/permits', id], { replaceUrl: true });
    else await this.dialogCtrl.pop('/maintenance/permits-list');
  }
}
