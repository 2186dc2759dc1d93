/*
 * Lists documents, narrowed by type, and downloads the one that is tapped. The segment writes
 * `document_type` and then calls `list.initializeList()`, so the query can read the new choice.
 * The types themselves arrive with a list reply; until then "ALL" is the only button.
 */
import { Component, inject } from '@angular/core';
import { codeAndName } from '../core/labels';
import { FileTransferService } from '../services/device/file-transfer';
import { DocumentsService } from '../services/records/documents.service';
import { PagedList } from '../shared/list/paged-list';
import { UI } from '../shared/ui';

/** The library of technical documents. The server tells which types there are; a tap downloads one. */
@Component({
  selector: 'app-documents-list',
  imports: [UI],
  template: `
    <app-header heading="DOCUMENTS" />
    <app-list [list]="list">
      <ion-segment [scrollable]="true" [(ngModel)]="document_type" (ionChange)="list.initializeList()">
        @for (type of types; track type.code) {
          <ion-segment-button [value]="type.code">{{ codeAndName(type) }}</ion-segment-button>
        }
        <ion-segment-button value="">{{ 'ALL' | translate }}</ion-segment-button>
      </ion-segment>
      <ng-template [rowOf]="list" let-row>
        <ion-item button [detail]="true" (click)="files.downloadDocument(row.code, row.ext)">
          <ion-label class="ion-text-wrap">
            <h2>{{ row.label }}</h2>
            <p>{{ 'TYPE' | translate }}: {{ row.ext }}</p>
          </ion-label>
        </ion-item>
      </ng-template>
    </app-list>
  `,
})
export default class DocumentsListPage {
  private documents = inject(DocumentsService);
  files = inject(FileTransferService);
  /**
   * A template reaches only members of its class, so the imported function needs a field.
   */
  codeAndName = codeAndName;
  document_type = '';
  types: { code: string; name: string }[] = [];
  list = new PagedList(async (query) => {
    const get_type = this.types.length ? undefined : 1; // they are told once
    const reply = await this.documents.browse({ ...query, data_type: 'select', document_type: this.document_type, get_type });
    // A reply without types must not empty the field, or the buttons would vanish. If none have
    // come yet, the next query sends 1 again.
    if (reply.data['document_types']?.length) this.types = reply.data['document_types'];
    return reply;
  });
}
