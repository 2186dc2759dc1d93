/*
 * Lays out a record's page from the page object itself, which hands itself in. The frame keeps no
 * state: item, fields, loading status and rights are read from that page, and a retry goes back to
 * its reload. Projected content lands in the scrolling part, except an ion-footer, which is placed
 * below it.
 */
import { Component, Input } from '@angular/core';
import { UI } from '../../shared/ui';
import type { RecordKindPage } from './record-kind-page';

/** Draws the page that shows a record: its head and fields, and below them what stands inside. */
@Component({
  selector: 'app-record-frame',
  imports: [UI],
  styles: `
    :host {
      display: contents;
    }
  `,
  template: `
    <app-header [title]="page.heading">
      @if (page.item && page.canWrite) {
        <ion-button [attr.aria-label]="'EDIT' | translate" [routerLink]="['/engineering', page.kind.form, page.id]">
          <ion-icon slot="icon-only" name="create-outline" />
        </ion-button>
      }
    </app-header>
    <ion-content>
      <app-loading-status [loading_status]="page.loading_status" (clickRetry)="page.reload()" />
      @if (page.item; as item) {
        <div class="orb-card"><app-form [fields]="page.fields" [item]="item" [readonly]="true" /></div>
      }
      <ng-content />
    </ion-content>
    <ng-content select="ion-footer" />
  `,
})
export class RecordFrameComponent {
  /**
   * The edit button needs both a loaded item and canWrite.
   */
  @Input({ required: true }) page!: RecordKindPage<any, any>;
}
