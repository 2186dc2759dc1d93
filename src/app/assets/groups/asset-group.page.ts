/*
 * Shows a group, read-only, with its assets, maintenance plans and past work orders. One read
 * brings all of it, and load turns the three lists into parts of one shape, rows with a text and a
 * link. So a single loop in the template draws them, and opening a row only navigates to its link.
 * Changes are made on another page, which the edit button opens for those who may write.
 */
import { Component, Input, inject } from '@angular/core';
import { Router } from '@angular/router';
import { Id } from '../../core/id';
import { words } from '../../core/labels';
import { Field } from '../../shared/form/form.component';
import { RecordPage } from '../../shared/page/record-page';
import { UI } from '../../shared/ui';
import { rights } from '../rights';
import { AgService, AssetGroup } from './group.service';

/**
 * The title is also the key by which the template tracks the parts, so no two may share one.
 */
interface Part {
  title: string;
  rows: { text: string; link: Id[] }[];
}

/** A group with its assets, and what is planned for it and was done. */
@Component({
  selector: 'app-asset-group',
  imports: [UI],
  template: `
    <app-header title="MENU.GROUPS">
      @if (item && canWrite) {
        <ion-button [attr.aria-label]="'EDIT' | translate" [routerLink]="['/assets/asset-group-create', item.asset_code]">
          <ion-icon slot="icon-only" name="create-outline" />
        </ion-button>
      }
    </app-header>
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item) {
        <div class="orb-card"><app-form [fields]="fields" [item]="item" [readonly]="true" /></div>
        @for (part of sections.parts; track part.title) {
          <app-lines [title]="part.title" [rows]="part.rows" [(section)]="section" (open)="router.navigate($event.link)">
            <ng-template [rowOf]="part.rows" let-row>
              <ion-label class="ion-text-wrap">{{ row.text }}</ion-label>
            </ng-template>
          </app-lines>
        }
      }
    </ion-content>
  `,
})
export default class AssetGroupPage extends RecordPage<AssetGroup, { parts: Part[] }> {
  private agService = inject(AgService);
  protected override right = rights.groups;
  /**
   * Not private, because the template calls it when a row is opened.
   */
  router = inject(Router);
  @Input() id = '';
  /** The title of the part that is open. */
  section = '';
  fields: Field<AssetGroup>[] = [
    { key: 'asset_code', label: 'CODE' },
    { key: 'asset_name', label: 'NAME' },
    { key: 'location', label: 'LOCATION' },
    { key: 'cost_center', label: 'COST_CENTER' },
  ];

  protected async load() {
    // The service puts empty lists in place of missing ones, so each can be mapped without a
    // check.
    const { item, details, plans, history } = (await this.agService.read(this.id)).data;
    // An entry has code and name in one text, so the link takes what stands before the first
    // space: "P-100 Pump" leads to P-100. This relies on codes without spaces.
    const parts: Part[] = [
      { title: 'MR_P.ASSET', rows: details.map(({ asset }) => ({ text: asset, link: ['/assets/register', asset.split(' ')[0]] })) },
      {
        title: 'MAINTENANCE_PLANS',
        rows: plans.map(({ mp_code, mp_name }) => ({ text: words(mp_code, mp_name), link: ['/engineering/maintenance-plans', mp_code] })),
      },
      {
        title: 'HISTORY',
        rows: history.map(({ wo_id, wo_name }) => ({ text: words(wo_id, wo_name), link: ['/maintenance/history', wo_id] })),
      },
    ];
    return { item, parts };
  }
}
