import { Component, Input, inject } from '@angular/core';
import { Router } from '@angular/router';
import { TranslationService } from '../../core/translation.service';
import { RepairablesService } from '../../services/records/repairables.service';
import { Field } from '../../shared/form/form.component';
import { RecordPage } from '../../shared/page/record-page';
import { UI } from '../../shared/ui';
import { rights } from '../rights';
import { Repairable, lifeDates, placeOf, repairableStatuses } from './repairable';

interface Sections {
  parameter: { parameter_code: string; parameter_name: string }[];
  documents: { document_code: string; document_basename: string; document_upload_time: string }[];
  bom: { sp_code: string; sp_name: string; bom_detail_qty: number }[];
}

/** A repairable: where it is now, and what is known of it. */
@Component({
  selector: 'app-repairables',
  imports: [UI],
  template: `
    <app-header title="MENU.REPAIRABLE">
      @if (item && canWrite) {
        <ion-button [attr.aria-label]="'EDIT' | translate" [routerLink]="['/assets/repairables-edit', item.asset_code]">
          <ion-icon slot="icon-only" name="create-outline" />
        </ion-button>
      }
    </app-header>
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item) {
        <div class="orb-card"><app-form [fields]="fields" [item]="item" [readonly]="true" /></div>
        @if (sections.parameter.length) {
          <app-lines
            title="PARAMETERS"
            [rows]="sections.parameter"
            [(section)]="section"
            (open)="open('/assets/parameter', $event.parameter_code)"
          >
            <ng-template [rowOf]="sections.parameter" let-parameter>
              <ion-label class="ion-text-wrap">{{ parameter.parameter_code }} {{ parameter.parameter_name }}</ion-label>
            </ng-template>
          </app-lines>
        }
        @if (sections.documents.length) {
          <app-lines title="DOCUMENTS" [rows]="sections.documents" [(section)]="section">
            <ng-template [rowOf]="sections.documents" let-document>
              <ion-label class="ion-text-wrap">
                {{ document.document_code }} {{ document.document_basename }}
                <p>{{ document.document_upload_time | convertDatetime }}</p>
              </ion-label>
            </ng-template>
          </app-lines>
        }
        <app-lines title="MORE" [rows]="[]" [(section)]="section">
          <div class="orb-card"><app-form [fields]="more" [item]="item" [readonly]="true" /></div>
        </app-lines>
        @if (sections.bom.length) {
          <app-lines title="ASSET_P.BOM" [rows]="sections.bom" [(section)]="section" (open)="open('/stock/spare-part', $event.sp_code)">
            <ng-template [rowOf]="sections.bom" let-line>
              <ion-label class="ion-text-wrap">
                {{ line.sp_code }} {{ line.sp_name }}
                <p>{{ 'QUANTITY' | translate }}: {{ line.bom_detail_qty }}</p>
              </ion-label>
            </ng-template>
          </app-lines>
        }
        <div class="orb-card">
          <ion-item routerLink="/maintenance/history-list" [queryParams]="{ repairables_code_exact: item.asset_code }">
            {{ 'HISTORY' | translate }}
          </ion-item>
        </div>
      }
    </ion-content>
  `,
})
export default class RepairablesPage extends RecordPage<Repairable, Sections> {
  private repairables = inject(RepairablesService);
  private router = inject(Router);
  private translate = inject(TranslationService);
  protected override right = rights.repairables;
  @Input() id = '';
  /** The title of the group that is open. */
  section = '';

  private statuses = repairableStatuses(this.translate);
  fields = (item: Repairable): Field<Repairable>[] => [
    { key: 'asset_code', label: 'CODE' },
    { key: 'asset_name', label: 'NAME' },
    { key: 'asset_id', label: 'ASSET_P.NATURE', text: `2. ${this.translate.instant('MENU.REPAIRABLE')}` },
    {
      key: 'asset_status',
      label: 'STATUS',
      text: this.statuses.find(({ id }) => String(id) === String(item.asset_status))?.label ?? '',
    },
    { key: 'in_location', label: 'LOCATION', text: placeOf(item, this.translate) },
    { key: 'supplier', label: 'SUPPLIER' },
    { key: 'manufacturer', label: 'MANUFACTURER' },
    { key: 'asset_model', label: 'ASSET_P.MODEL' },
    { key: 'asset_serial_number', label: 'ASSET_P.SERIAL_NUMBER' },
    { key: 'asset_category', label: 'CATEGORY' },
    { key: 'asset_class', label: 'CLASS' },
    { key: 'asset_type', label: 'TYPE' },
    { key: 'asset_creation_time', label: 'CREATION_TIME', kind: 'date-time' },
    { key: 'asset_creator', label: 'CREATOR' },
    { key: 'asset_last_update_time', label: 'LAST_UPDATE_TIME', kind: 'date-time' },
    { key: 'asset_updater', label: 'UPDATER' },
    { key: 'asset_description', label: 'DESCRIPTION', kind: 'html' },
  ];
  more: Field<Repairable>[] = [
    { key: 'asset_acquisition_price', label: 'ASSET_P.ACQUISITION_PRICE' },
    ...lifeDates.map((date) => ({ ...date, kind: 'date' as const })),
  ];

  protected async load() {
    const { item, parameter = [], documents = [], bom = [] } = (await this.repairables.read(this.id)).data;
    return { item, parameter, documents, bom };
  }
  open(page: string, code: string) {
    return this.router.navigate([page, code]);
  }
}
