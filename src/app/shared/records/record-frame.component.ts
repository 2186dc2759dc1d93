/*
 * Draws a record page from the `page` handed in and keeps no state of its own. Reading page and
 * form share it: `isForm` chooses between the edit and the camera button and opens the fields,
 * while `form` decides on the save buttons. Clicks go back to the page, as `reload`, `openPicture`
 * or `saveItem`. `RecordEditPage` is imported as a type only, because its module imports this
 * component and a real import would close a circle.
 */
import { Component, Input } from '@angular/core';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Fields, tableOf } from '../form/field';
import { PictureHeaderComponent } from '../page/picture-header.component';
import { UI } from '../ui';
import type RecordEditPage from './record-edit.page';
import { formOf } from './record-kind';
import type { RecordKindPage } from './record-kind-page';

/** Draws the page of a record: its head, picture and fields, below them what stands inside, and the buttons of a form. */
@Component({
  selector: 'app-record-frame',
  imports: [UI, IonFooter, PictureHeaderComponent],
  styles: `
    :host {
      display: contents;
    }
  `,
  template: `
    <app-header [heading]="page.heading">
      @if (page.item && page.canWrite) {
        @if (!page.isForm) {
          <ion-button [attr.aria-label]="'EDIT' | translate" [routerLink]="[formOf(page.kind), page.id]">
            <ion-icon slot="icon-only" name="create-outline" />
          </ion-button>
        } @else if (page.kind.picture && page.id) {
          <ion-button [attr.aria-label]="'ASSET_P.UPLOAD_PICTURE' | translate" (click)="page.openPicture()">
            <ion-icon slot="icon-only" name="camera-outline" />
          </ion-button>
        }
      }
    </app-header>
    <ion-content>
      @if (page.kind.picture) {
        <app-picture-header [picture]="page.item?.base64" (open)="page.isForm || page.openPicture()" />
      }
      <app-loading-status [loading_status]="page.loading_status" (clickRetry)="page.reload()" />
      <ng-content select="[first]" />
      @if (page.item; as item) {
        @for (card of page.cards; track card) {
          @if (hasRows(card.fields)) {
            @if (card.title) {
              <ion-item-divider>{{ card.title | translate }}</ion-item-divider>
            }
            <div class="orb-card"><app-form [fields]="card.fields" [item]="item" [readonly]="!page.isForm || !page.canWrite" /></div>
          }
        }
      }
      <ng-content />
    </ion-content>
    @if (form || (page.item && page.steps.length)) {
      <ion-footer class="orb-actions">
        @if (form; as form) {
          @if (form.canCancel) {
            <ion-button fill="outline" (click)="form.cancel('DIALOG.CANCEL_EDIT')">{{ 'CANCEL' | translate }}</ion-button>
          }
          <ion-button [disabled]="!form.canSave" (click)="form.saveItem()">{{ 'SAVE' | translate }}</ion-button>
        }
        <app-steps [page]="page" [steps]="page.steps" />
      </ion-footer>
    }
    <ng-content select="ion-footer" />
  `,
})
export class RecordFrameComponent {
  @Input({ required: true }) page!: RecordKindPage<any, any>;
  /**
   * A template reaches just the members of its component, so the imported function is repeated as
   * one.
   */
  formOf = formOf;

  /** The form, while there is something to save; one that is all there is to a page always has its buttons. */
  get form(): RecordEditPage | undefined {
    // For a kind with `inPlace`, record 12 has no save button until `changed` is true, while a new
    // record has it from the start. Other kinds have it as soon as the item is there and may be
    // written. The cast rests on `isForm`, which is false in `RecordKindPage` and set by
    // `RecordEditPage`.
    const { isForm, item, canWrite, kind, id, changed } = this.page;
    return isForm && item && canWrite && (!kind.inPlace || !id || changed) ? (this.page as RecordEditPage) : undefined;
  }

  /**
   * The rows are worked out for the present item, so a card can be empty for one record and filled
   * for another. An empty one gets neither a heading nor a box.
   */
  hasRows(fields: Fields<any>): boolean {
    return tableOf(fields, this.page.item).length > 0;
  }
}
