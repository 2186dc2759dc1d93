/*
 * Shows one catalogue record without letting it be edited, followed by its free fields and the
 * things it describes. Loading comes from the base class; the related rows are taken from sections
 * under the name in type.parts.rows, and a missing entry counts as an empty list. The type also
 * supplies the texts and link of each row, so the template knows no particular kind. Users who may
 * write get a button that leads to the form, addressed by the record's code.
 */
import { Component, inject } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { UI } from '../../shared/ui';
import { CatalogueRecordPage } from './catalogue-record-page';

/** An article with the stores that hold it, or a profile with the repairables made from it. */
@Component({
  selector: 'app-article',
  imports: [UI],
  template: `
    <app-header [title]="type.title">
      @if (item && canWrite) {
        <ion-button [attr.aria-label]="'EDIT' | translate" [routerLink]="['/stock/' + type.path + '-create', item[type.code]]">
          <ion-icon slot="icon-only" name="create-outline" />
        </ion-button>
      }
    </app-header>
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item) {
        <div class="orb-card">
          <app-form [fields]="fields" [item]="item" [readonly]="true" />
          <app-form [fields]="type.more" [item]="item" [readonly]="true" />
        </div>
        @if (freeFields.length) {
          <ion-item-divider>{{ 'MENU.FREEFIELD/FREE_TABLE' | translate }}</ion-item-divider>
          <div class="orb-card"><app-freefields [freeFields]="freeFields" [item]="item" [readonly]="true" /></div>
        }
        @let parts = sections[type.parts.rows] ?? [];
        <app-lines [title]="type.parts.title" [rows]="parts" [(section)]="section" (open)="nav.navigateForward(type.parts.link($event))">
          <ng-template [rowOf]="parts" let-part>
            <ion-label class="ion-text-wrap">
              <h2>{{ type.parts.text(part) }}</h2>
              @for (value of type.parts.values(part); track value.label) {
                <p>{{ value.label | translate }}: {{ value.text }}</p>
              }
            </ion-label>
          </ng-template>
        </app-lines>
      }
    </ion-content>
  `,
})
export default class CataloguePage extends CatalogueRecordPage {
  /**
   * Not private, because the template calls it: opening a related row goes forward to the address
   * that type.parts.link builds for it, and this page stays in the history.
   */
  nav = inject(NavController);
  /** The group that is open: none at first. */
  section = '';
}
