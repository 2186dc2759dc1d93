/*
 * Shows one repairable inside the common record frame, with groups of lines for parameters,
 * documents and spare parts, and a link to its maintenance history. The base class supplies the
 * item and its sections, and the template draws the groups from them once the item is there.
 * Groups without rows are left out, except the one with price and dates, which gets an empty row
 * list and holds a read-only form instead. The groups are bound to the same section value, so what
 * one of them sets reaches the others.
 */
import { Component, inject } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { RecordFrameComponent } from '../../shared/records/record-frame.component';
import { RecordKindPage } from '../../shared/records/record-kind-page';
import { UI } from '../../shared/ui';
import { Repairable, lifeFields } from './repairable';

/**
 * The template reads the length of these three lists without a check for undefined, so a loaded
 * record must bring each of them, at least as an empty array.
 */
interface Sections {
  parameter: { parameter_code: string; parameter_name: string }[];
  documents: { document_code: string; document_basename: string; document_upload_time: string }[];
  /**
   * sp_code is also the key for opening the spare part from a line, and bom_detail_qty goes
   * through the quantity pipe before it is shown.
   */
  bom: { sp_code: string; sp_name: string; bom_detail_qty: number }[];
}

/** A repairable: where it is now, and what is known of it. */
@Component({
  selector: 'app-repairables',
  imports: [UI, RecordFrameComponent],
  template: `
    <app-record-frame [page]="this">
      @if (item) {
        @if (sections.parameter.length) {
          <app-lines
            heading="PARAMETERS"
            [rows]="sections.parameter"
            [(section)]="section"
            (open)="nav.navigateForward(['/assets/parameter', $event.parameter_code])"
          >
            <ng-template [rowOf]="sections.parameter" let-parameter>
              <ion-label class="ion-text-wrap">{{ parameter.parameter_code }} {{ parameter.parameter_name }}</ion-label>
            </ng-template>
          </app-lines>
        }
        @if (sections.documents.length) {
          <app-lines heading="DOCUMENTS" [rows]="sections.documents" [(section)]="section">
            <ng-template [rowOf]="sections.documents" let-document>
              <ion-label class="ion-text-wrap">
                {{ document.document_code }} {{ document.document_basename }}
                <p>{{ document.document_upload_time | convertDatetime }}</p>
              </ion-label>
            </ng-template>
          </app-lines>
        }
        <app-lines heading="MORE" [rows]="[]" [(section)]="section">
          <div class="orb-card"><app-form [fields]="more" [item]="item" [readonly]="true" /></div>
        </app-lines>
        @if (sections.bom.length) {
          <app-lines
            heading="ASSET_P.BOM"
            [rows]="sections.bom"
            [(section)]="section"
            (open)="nav.navigateForward(['/stock/spare-part', $event.sp_code])"
          >
            <ng-template [rowOf]="sections.bom" let-line>
              <ion-label class="ion-text-wrap">
                {{ line.sp_code }} {{ line.sp_name }}
                <p>{{ 'QUANTITY' | translate }}: {{ line.bom_detail_qty | quantity }}</p>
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
    </app-record-frame>
  `,
})
export default class RepairablesPage extends RecordKindPage<Repairable, Sections> {
  /**
   * Not private, since the template itself calls it when a parameter or spare part line is opened.
   */
  nav = inject(NavController);
  /** The title of the group that is open. */
  section = '';
  /**
   * The same array that the edit form of the kind spreads into its card, so a field added there
   * appears in both places. Here the form is always read-only.
   */
  more = lifeFields;
}
