/*
 * Shows one row of a project, either the costs on an asset or a document, as a read-only form. The
 * inputs pick the row: with an asset it is a cost row, otherwise the document with the given
 * release. The row is taken from the whole project's data, after checking that the user may write
 * and that the project isn't over.
 */
import { Component, Input, inject } from '@angular/core';
import { Refusal } from '../../core/failure';
import { words } from '../../core/labels';
import { FileTransferService } from '../../services/device/file-transfer';
import type { Field } from '../../shared/form/field';
import { RecordPage } from '../../shared/page/record-page';
import { UI } from '../../shared/ui';
import { rights } from '../rights';
import { ProjectAssetCosts, ProjectDocument, ProjectsService, isOver } from './projects.service';

/**
 * All keys are optional because an item is either a cost row with its total or a document, never
 * both.
 */
type Part = Partial<ProjectAssetCosts & { total: number } & ProjectDocument>;

/** What a project's work has cost on one asset, or one of its documents. */
@Component({
  selector: 'app-project-part',
  imports: [UI],
  template: `
    <app-header [heading]="asset ? 'WO_P.COSTS' : 'DOCUMENTS'" />
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item) {
        <div class="orb-card">
          <app-form [fields]="asset ? costs : document" [item]="item" [readonly]="true" />
          @if (item.document_basename) {
            <ion-item button [detail]="false" (click)="open()">
              <ion-label class="ion-text-wrap">
                <p>{{ 'ATTACHMENT' | translate }}</p>
                {{ item.document_basename }}
              </ion-label>
              <ion-icon slot="end" name="document-outline" />
            </ion-item>
          }
        </div>
      }
    </ion-content>
  `,
})
export default class ProjectPartPage extends RecordPage<Part> {
  private files = inject(FileTransferService);
  private projectsService = inject(ProjectsService);
  protected override right = rights.projects;
  /** The project's code, and that of the asset or the document's release. */
  @Input() id = '';
  /**
   * Decides the heading, the fields and the lookup; release counts only when this is not set.
   */
  @Input() asset?: string;
  @Input() release?: string;

  /**
   * A function, unlike the document fields, because the asset's text joins two values of the row.
   */
  costs = ({ asset_code, asset_name }: Part): Field<Part>[] => [
    { key: 'asset_code', label: 'ASSET', text: words(asset_code, asset_name) },
    { key: 'wo_external_cost', label: 'WO_P.EXTERNAL_COSTS' },
    { key: 'wo_spare_part_cost', label: 'PROJECT_P.SPARE_PART_COSTS' },
    { key: 'wo_manpower_cost', label: 'PROJECT_P.MANPOWER_COSTS' },
    { key: 'total', label: 'TOTAL' },
  ];
  document: Field<Part>[] = [
    { key: 'document_code', label: 'CODE' },
    { key: 'document_name', label: 'NAME' },
    { key: 'document_release', label: 'DOCUMENT_P.RELEASE' },
    { key: 'document_upload_time', label: 'DOCUMENT_P.UPLOAD_TIME', kind: 'date-time' },
    { key: 'document_uploader', label: 'DOCUMENT_P.UPLOADER' },
  ];

  protected async load() {
    const { item: project, costs, documents } = (await this.projectsService.read(this.id, {}, { cache: 60 })).data;
    if (!this.canWrite || isOver(project)) throw new Refusal('DIALOG.FORBIDDEN'); // as from the project's page, which doesn't open its rows then
    // The total is added here, as cost rows come without one. Release ids are compared as strings,
    // since the input is a string while the id may be a number: 15 matches "15". Without a match
    // either branch gives undefined.
    const item = this.asset
      ? costs.filter(({ asset_code }) => asset_code === this.asset).map((row) => ({ ...row, total: totalOf(row) }))[0]
      : documents.find(({ document_release_id }) => String(document_release_id) === this.release);
    if (!item) throw new Refusal('DIALOG.NOT_FOUND');
    return { item };
  }
  open() {
    const { document_code, document_basename } = this.item!;
    // The last piece after a dot is the extension, so "pump.v2.pdf" gives "pdf".
    return this.files.downloadDocument(document_code!, document_basename!.split('.').at(-1)!);
  }
}

/**
 * The defaults catch only undefined; a null cost becomes 0 through Number.
 */
function totalOf({ wo_external_cost = 0, wo_manpower_cost = 0, wo_spare_part_cost = 0 }: ProjectAssetCosts): number {
  // Without the conversion, costs that come as strings would be joined instead of added: "10.10",
  // "5.25" and null make 15.35.
  const sum = Number(wo_external_cost) + Number(wo_manpower_cost) + Number(wo_spare_part_cost);
  // Rounds to two decimals, which also removes floating-point remainders: 0.1 + 0.2 becomes 0.3.
  return Math.round(sum * 100) / 100;
}
