/*
 * Hands data of the open work order to the screens that create a permit, a request or another work
 * order, by way of query parameters. The getters read the store's item whenever the template is
 * checked, so they follow a work order that was read again. Rights decide how a button behaves:
 * without them the permit and reassignment buttons are left out, while those for requests and new
 * work stay visible but disabled, with null as their link.
 */
import { Component, inject } from '@angular/core';
import { UserService } from '../../core/user.service';
import { UI } from '../../shared/ui';
import { rights } from '../rights';
import { WorkOrderSettings } from '../work-order-settings';
import { WorkOrderSteps } from './work-order-steps';
import { WorkOrderStore } from './work-order-store';

/** What the open work order leads to: a permit, somebody else, a request, more work. */
@Component({
  selector: 'app-work-order-follow-ups',
  imports: [UI],
  styles: `
    ion-button {
      flex: 1 1 40%;
    }
  `,
  template: `
    @let mayRequest = userService.getUserRight(rights.requests) === 2;
    @let creation = steps.isGranted(settings.steps.create) ? '/maintenance/work-order-create' : null;
    <div class="orb-actions">
      @if (userService.getUserRight(rights.permits) === 2) {
        <ion-button fill="outline" routerLink="/maintenance/permits-create" [queryParams]="permit">
          {{ 'PERMIT_P.CREATE_PERMIT' | translate }}
        </ion-button>
      }
      @if (steps.mayReassign) {
        <ion-button fill="outline" (click)="steps.reassign()">{{ 'WO_P.RE_ASSIGN' | translate }}</ion-button>
      }
      <ion-button
        fill="outline"
        [disabled]="!mayRequest"
        [routerLink]="mayRequest ? '/request/request-create' : null"
        [queryParams]="request"
      >
        {{ 'MR_P.CREATE' | translate }}
      </ion-button>
      <ion-button fill="outline" [disabled]="!creation" [routerLink]="creation" [queryParams]="work">
        {{ 'WO_P.CREATE_FOLLOW-UP_WORK_ORDER' | translate }}
      </ion-button>
      <ion-button fill="outline" [disabled]="!creation" [routerLink]="creation" [queryParams]="workOutside">
        {{ '创建委外工单\\nWO_P.CREATE_OUTSOURCED' | translate }}
      </ion-button>
    </div>
  `,
})
export class WorkOrderFollowUpsComponent {
  store = inject(WorkOrderStore);
  settings = inject(WorkOrderSettings);
  steps = inject(WorkOrderSteps);
  userService = inject(UserService);
  readonly rights = rights;

  // What the new record takes over.

  get permit() {
    const { wo_id, wo_name } = this.store.data.item;
    return { from: 'wo', wo_id, wo_name };
  }
  get request() {
    // The id changes its role on the way: from work order 12 the request gets mr_previous_wo_id
    // 12, and wo_asset_id goes out as plain asset_id.
    const { wo_id: mr_previous_wo_id, wo_asset_id: asset_id, asset_name, asset_code } = this.store.data.item;
    return { mr_previous_wo_id, asset_id, asset_name, asset_code };
  }
  get work() {
    // The type is left out here, so the new work order doesn't take it over; workOutside adds it.
    const { asset, wo_asset_id, wo_id: wo_previous_wo_id } = this.store.data.item;
    return { asset, wo_asset_id, wo_previous_wo_id };
  }
  /** Work that another company does. */
  get workOutside() {
    // Builds on work, so the asset and the predecessor go along too. A work order named "Pump"
    // leads to one named "委外-Pump".
    const { wo_name, wo_type_id, type } = this.store.data.item;
    return { ...this.work, wo_name: `委外-${wo_name}`, wo_type_id, type };
  }
}
