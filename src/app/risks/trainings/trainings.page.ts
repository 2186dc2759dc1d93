/*
 * Shows one training to read: its fields, its attachments and, if there are some, its documents.
 * load fetches all three in one request by the code in id, and the template waits for item before
 * it draws them. Nothing can be changed here; whether a person has completed the training is set
 * in the list.
 */
import { Component, Input, inject } from '@angular/core';
import { Field } from '../../shared/form/field';
import { RecordPage } from '../../shared/page/record-page';
import { UI } from '../../shared/ui';
import { Training, TrainingDocument, TrainingSections, TrainingsService } from './trainings.service';

/** What a training is about, with everything to read and to watch. */
@Component({
  selector: 'app-trainings',
  imports: [UI],
  template: `
    <app-header heading="MENU.TRAININGS" />
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item) {
        <div class="orb-card"><app-form [fields]="fields" [item]="item" [readonly]="true" /></div>
        <app-attachments kind="trainings" [attachments]="sections.attachments" [readonly]="true" />
        @if (sections.documents.length) {
          <app-lines heading="DOCUMENTS" [rows]="sections.documents" (open)="openDocument($event)">
            <ng-template [rowOf]="sections.documents" let-document>
              <ion-label class="ion-text-wrap">{{ document.document_code }} {{ document.document_basename }}</ion-label>
            </ng-template>
          </app-lines>
        }
      }
    </ion-content>
  `,
})
export default class TrainingsPage extends RecordPage<Training, TrainingSections> {
  private trainings = inject(TrainingsService);
  /** The training's code. */
  @Input() id = '';
  /**
   * The description has the kind 'html', as its text carries markup, while the other fields are
   * plain text.
   */
  fields: Field<Training>[] = [
    { key: 'training_code', label: 'TRAINING_P.CODE' },
    { key: 'training_name', label: 'TRAINING_P.NAME' },
    { key: 'training_type', label: 'TRAINING_P.TYPE' },
    { key: 'training_description', label: 'DESCRIPTION', kind: 'html' },
  ];

  protected async load() {
    // The sections arrive together with the item, so the attachments and documents in the template
    // need no request of their own.
    return (await this.trainings.read(this.id)).data;
  }
  /**
   * The download needs the extension as well as the code. The document_basename is only shown in
   * the row and is not passed on.
   */
  openDocument({ document_code, document_extension }: TrainingDocument) {
    return this.native.fileTransferService.downloadDocument(document_code, document_extension);
  }
}
