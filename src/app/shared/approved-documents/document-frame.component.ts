/*
 * Draws header, loading state, approval row and footer around whatever the host page projects
 * between them. It keeps no state: everything is read from `page`, and each button calls back into
 * it. A new document has no approval row, and saving is offered only for a new or changed document
 * that may be written.
 */
import { Component, Input } from '@angular/core';
import { IonFooter } from '@ionic/angular/ion-footer';
import { UI } from '../ui';
import type { DocumentRecordPage } from './document-record-page';

/** What the pages of all documents have in common: the title, the way to the approval, and the buttons. */
@Component({
  selector: 'app-document-frame',
  imports: [UI, IonFooter],
  styles: `
    :host {
      display: contents;
    }
  `,
  template: `
    <app-header [heading]="(page.kind.title | translate) + ' ' + (page.item?.code ?? '')" />
    <ion-content>
      <app-loading-status [loading_status]="page.loading_status" (clickRetry)="page.reload()" />
      <ng-content />
      @if (page.item && !page.isNew) {
        <div class="orb-card">
          <ion-item button [detail]="true" (click)="page.openWorkflowModal()">{{ '审批流程 · WO_P.VALIDATION' | translate }}</ion-item>
        </div>
      }
    </ion-content>
    @if (page.item) {
      <ion-footer class="orb-actions">
        @if (page.canWrite && (page.isNew || page.changed)) {
          <ion-button [disabled]="!page.complete" (click)="page.saveItem()">{{ 'SAVE' | translate }}</ion-button>
        }
        <app-steps [page]="page" [steps]="page.steps" />
      </ion-footer>
    }
  `,
})
export class DocumentFrameComponent {
  /**
   * The header reads `page.kind` straight away, while `item` may still be loading; hence the `?.`
   * on the item alone.
   */
  @Input({ required: true }) page!: DocumentRecordPage;
}
