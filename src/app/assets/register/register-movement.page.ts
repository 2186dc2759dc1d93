/*
 * Handles the latest movement of an asset: a form to request or change it, and steps to decline or
 * validate it. Loading decides between the movement the server holds and a blank one, and isNew
 * remembers that decision for saving. A movement whose status is no longer "created" is locked,
 * and from there the user can begin a new request. After a successful save the page gives way to
 * the asset's own page.
 */
import { Component, Input, inject } from '@angular/core';
import { Router } from '@angular/router';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Notice } from '../../core/failure';
import { TimeService } from '../../core/time.service';
import { AssetMovement } from '../../services/records/asset';
import { RegisterService } from '../../services/records/register.service';
import { Field } from '../../shared/form/field';
import { RecordPage } from '../../shared/page/record-page';
import { Step } from '../../shared/page/steps.component';
import { Pickers } from '../../shared/pickers/pickers';
import { UI } from '../../shared/ui';
import { once } from '../../shared/values';
import { AssetSettings } from '../asset-settings';

/**
 * These numbers are sent to the server as the new status and compared with the one it returns.
 */
const MovementStatus = { created: 0, validated: 6, declined: 9 } as const;

/** Asks to bring an asset to another place, or decides what somebody else has asked for. */
@Component({
  selector: 'app-register-movement',
  imports: [UI, IonFooter],
  template: `
    <app-header heading="ASSET_P.MOVEMENTS" />
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item) {
        <div class="orb-card"><app-form [fields]="fields" [item]="item" [readonly]="!canWrite" /></div>
      }
    </ion-content>
    @if (item) {
      <ion-footer class="orb-actions">
        <app-steps [page]="this" [steps]="steps" />
        @if (canWrite && (changed || !item.movement_id)) {
          <ion-button [disabled]="!item.to_location" (click)="saveItem()">{{ 'SAVE' | translate }}</ion-button>
        } @else if (hasRight && !canWrite) {
          <ion-button fill="outline" (click)="askAnew()">{{ 'NEW' | translate }}</ion-button>
        }
      </ion-footer>
    }
  `,
})
export default class RegisterMovementPage extends RecordPage<AssetMovement> {
  private pickers = inject(Pickers);
  private registerService = inject(RegisterService);
  private router = inject(Router);
  private time = inject(TimeService);
  private workflows = inject(AssetSettings).workflows;
  @Input() asset_code = '';
  /** Where the asset is now. */
  @Input() location = '';
  /**
   * Tells saveItem whether to add or to update. Once it is true nothing here sets it back, so a
   * reload does not replace a request being written with the server's last movement.
   */
  private isNew = false;

  /**
   * A function of the movement, because the status row appears once that movement is locked. The
   * first row borrows the key movement_id but shows the asset's code as its text.
   */
  fields = (movement: AssetMovement): Field<AssetMovement>[] => [
    { key: 'movement_id', label: 'ASSET', text: this.asset_code, readonly: true, hidden: !this.asset_code },
    { key: 'movement_time', label: 'ASSET_P.DATE', kind: 'date-time' },
    { key: 'from_location', label: 'ASSET_P.FROM', readonly: true },
    { key: 'to_location', id: 'movement_to_location_id', label: 'ASSET_P.TO', required: true, pick: this.pickers.location },
    {
      key: 'submitted_to',
      id: 'movement_submitted_to_employee_id',
      label: 'ASSET_P.SUBMITTED_TO',
      pick: () => this.pickers.employee(),
    },
    { key: 'movement_remarks', label: 'ASSET_P.REMARKS' },
    { key: 'movement_status', label: 'STATUS', badge: 'request', readonly: true, hidden: !this.isLocked(movement) },
  ];
  /**
   * A new request starts with the current time filled in, formatted by the time service.
   */
  private blank = once(() => Object.assign(new AssetMovement(), { movement_time: this.time.formatDateTime(this.time.now()) }));

  /**
   * A workflow value other than 0 is enough to request a movement. The right to decide one is a
   * separate workflow, tested in steps.
   */
  override get hasRight(): boolean {
    return this.userService.getWorkflow(this.workflows.requestMovement) !== 0;
  }
  /**
   * Number lets "0" and 0 count alike. A null status also becomes 0 and leaves the movement open,
   * whereas undefined becomes NaN and locks it.
   */
  protected override isLocked({ movement_status }: AssetMovement): boolean {
    return Number(movement_status) !== MovementStatus.created;
  }
  get steps(): Step[] {
    const { item, userService, workflows } = this;
    // Yields the function that a step calls later. Just the status is sent, so deciding does not
    // carry along edits made in the form.
    const change = (movement_status: number) => () =>
      this.registerService.updateMovement(this.asset_code, item!.movement_id!, { movement_status });
    // A decision needs a stored movement with a destination that is still undecided, and a user
    // whose workflow allows it. A blank request has no steps.
    const shown =
      !!item!.movement_id && !!item!.to_location && !this.isLocked(item!) && userService.getWorkflow(workflows.decideMovement) !== 0;
    const signs = () => this.item!.movement_id; // by now somebody may have asked for another movement
    const asked = { shown, signs, confirm: 'DIALOG.ARE_YOU_SURE', toast: 'DIALOG.SUCCESSFULLY_UPDATED' };
    return [
      { label: 'DECLINE', color: 'danger', call: change(MovementStatus.declined), ...asked },
      { label: 'VALIDATION', color: 'success', call: change(MovementStatus.validated), ...asked },
    ];
  }

  /**
   * With no earlier movement, or after askAnew, a blank request is built. Otherwise the last
   * movement is shown, unless another one has taken its place while the user was typing: with
   * edits on movement 7 and 8 now the last, the notice is thrown, but if 7 is still the last,
   * loading goes on.
   */
  protected async load() {
    const { item: last } = (await this.registerService.readMovement(this.asset_code)).data;
    // The assignment can turn the flag on but not off, which keeps a request begun with askAnew
    // new even though an earlier movement exists.
    this.isNew ||= !last;
    if (this.isNew || !last) return { item: await this.newMovement(last) };
    const isOther = this.item?.movement_id !== last.movement_id;
    if (isOther && this.changed) throw new Notice('DIALOG.LOCKED_MEANWHILE'); // what was typed was meant for another movement
    return { item: last };
  }
  /**
   * After an earlier movement the location input may be out of date, so the asset is read again to
   * learn where it is now. The origin is written after the spread, so it replaces whatever the
   * blank holds.
   */
  private async newMovement(last?: AssetMovement | null): Promise<AssetMovement> {
    const from_location = last ? (await this.registerService.read(this.asset_code)).data.item.location : this.location;
    return { ...(await this.blank()), from_location };
  }
  /** Begins a new request for a movement, after the last one was decided. */
  askAnew() {
    // The flag has to be set before cancel, so that a load following from it builds a blank
    // request and not the decided movement again.
    this.isNew = true;
    return this.cancel();
  }
  /**
   * Navigation happens only if the save succeeded, so a failed one leaves the user at the form.
   * The replaced history entry keeps the back button from returning to the finished form.
   */
  async saveItem() {
    const { asset_code, registerService } = this;
    const toast = 'DIALOG.SUCCESSFULLY_UPDATED';
    const isDone = this.isNew
      ? await this.create((movement) => registerService.addMovement(asset_code, movement), toast)
      : await this.save((movement) => registerService.updateMovement(asset_code, movement.movement_id!, movement), toast);
    if (isDone) {
      await this.router.navigate(['/assets/register', asset_code], { replaceUrl: true });
    }
  }
}
