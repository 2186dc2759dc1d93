/*
 * Keeps no document state of its own: the template reads everything from `page`, and its events
 * call back into it. Until `page.item` is set, only the header and the loading status with its
 * retry show. A new document has neither lines nor printing, and its footer offers Create. On a
 * stored one that can be written, the first change brings Cancel and Save and turns off `canEdit`
 * for the lines, until the change is saved or dropped. Saving passes through this class, which
 * checks the free fields before it hands over to `saveItem`.
 */
import { Component, ContentChild, Input } from '@angular/core';
import { IonFooter } from '@ionic/angular/ion-footer';
import { missingIn } from '../form/field';
import { RowDirective } from '../list/row.directive';
import { UI } from '../ui';
import type { PartsDocumentPage } from './parts-document-page';

/**
 * Draws the page of a document with spare parts: head, lines, files and steps. The template of a line may stand inside, where
 * more is told of it than part and quantity. Whatever else stands inside follows the lines.
 */
@Component({
  selector: 'app-parts-document',
  imports: [UI, IonFooter],
  styles: `
    :host {
      display: contents;
    }
  `,
  template: `
    <app-header [heading]="(heading | translate) + ' ' + page.head.code">
      @if (page.item && !page.isNew && page.service.paper) {
        <ion-button [attr.aria-label]="'PRINT' | translate" (click)="page.print()">
          <ion-icon slot="icon-only" name="print-outline" />
        </ion-button>
      }
    </app-header>
    <ion-content>
      <app-loading-status [loading_status]="page.loading_status" (clickRetry)="page.reload()" />
      @if (page.item; as item) {
        <div class="orb-card"><app-form [fields]="page.fields" [item]="item" [readonly]="!page.isOpen" /></div>
        @if (page.freeFields.length) {
          <ion-item-divider>{{ 'MENU.FREEFIELD/FREE_TABLE' | translate }}</ion-item-divider>
          <div class="orb-card"><app-form [fields]="page.freeFields" [item]="item" [readonly]="!page.canWrite" /></div>
        }
        @if (!page.isNew) {
          <app-lines
            [heading]="linesTitle"
            [rows]="page.sections.lines"
            [count]="page.lineCount"
            [reading]="page.isReading"
            [canEdit]="page.isOpen && !page.changed"
            [fixed]="!page.opensLines"
            (add)="page.openLine()"
            (open)="page.openLine($event)"
            (remove)="page.deleteSparePart($event)"
          >
            @if (page.listsLines()) {
              <ng-template [rowOf]="page.sections.lines" let-line>
                <ng-container *ngTemplateOutlet="row?.template ?? quantity; context: { $implicit: line }" />
              </ng-template>
            }
          </app-lines>
          <ng-content />
        }
        @if (page.files && page.showsFiles) {
          <app-attachments
            [kind]="page.files"
            [item_id]="page.head.id"
            [about]="page.head.code"
            [attachments]="page.isNew ? page.newFiles : page.sections.attachments"
            [readonly]="!page.takesFiles"
            [addsOnly]="!page.hasRight"
            [page]="page"
          />
        }
      }
    </ion-content>
    <ng-template #quantity let-line>
      <ion-label class="ion-text-wrap">
        <h2>{{ line.sp }} {{ line.sp_specification }}</h2>
        <p>{{ line[page.service.kind + '_qty'] | quantity }} {{ line.sp_unit }}</p>
      </ion-label>
    </ng-template>
    @if (page.item) {
      <ion-footer class="orb-actions">
        <app-steps [page]="page" [steps]="page.steps" />
        @if (page.canWrite) {
          @if (page.isNew) {
            <ion-button [disabled]="!page.complete" (click)="save()">{{ 'CREATE' | translate }}</ion-button>
          } @else if (page.changed) {
            <ion-button fill="outline" (click)="page.cancel()">{{ 'CANCEL' | translate }}</ion-button>
            <ion-button [disabled]="!page.complete" (click)="save()">{{ 'SAVE' | translate }}</ion-button>
          }
        }
      </ion-footer>
    }
  `,
})
export class PartsDocumentComponent {
  /**
   * Has to be the live page object, not a copy: getters such as `complete`, `steps` and `isOpen`
   * are worked out anew whenever the template is checked.
   */
  @Input({ required: true }) page!: PartsDocumentPage;
  @Input({ required: true }) heading!: string;
  /**
   * Goes to `app-lines` as it stands, whereas `heading` is translated in this template first.
   */
  @Input({ required: true }) linesTitle!: string;
  /**
   * Undefined when no row template stands inside. Each line then falls back on `quantity`, which
   * builds the field's name from the service's kind: a kind of 'abc' reads `abc_qty`.
   */
  @ContentChild(RowDirective) row?: RowDirective<any>;

  /**
   * Create and Save both end here. Their buttons wait for `page.complete`, which looks at `fields`
   * alone, so the free fields are checked at the tap.
   */
  async save() {
    const { page } = this;
    // Where the page doesn't need its free fields this is false at once, and empty ones hold
    // nothing back.
    const missing = page.needsFreeFields() && missingIn(page.freeFields, page.item);
    // Returns before anything is sent, so the entries stay on the page as typed.
    if (missing) return page.dialogCtrl.presentToast(page.texts.pointTo(missing));
    await page.saveItem();
  }
}
