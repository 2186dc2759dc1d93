/*
 * Draws a titled, counted card of rows, each through the template that the parent puts inside. It
 * changes no rows itself: adding, opening and deleting are only emitted, and the parent supplies
 * the new `rows`.
 */
import { Component, ContentChild, EventEmitter, Input, Output, TemplateRef } from '@angular/core';
import { IONIC } from '../core/ionic';

/** A titled group of rows inside a record page: count, add button, tap, delete button. */
@Component({
  selector: 'app-lines',
  imports: [IONIC],
  template: `
    <ion-item-divider>
      <ion-label>{{ title | translate }} ({{ rows.length }})</ion-label>
      @if (canEdit && add.observed) {
        <ion-button slot="end" fill="clear" (click)="add.emit()">
          <ion-icon slot="start" name="add" />
          {{ 'ADD' | translate }}
        </ion-button>
      }
    </ion-item-divider>
    <div class="orb-card" [hidden]="!rows.length">
      @for (row of rows; track row) {
        <ion-item [button]="open.observed" [detail]="open.observed" (click)="open.emit(row)">
          <ng-container *ngTemplateOutlet="template; context: { $implicit: row }" />
          @if (canEdit && remove.observed) {
            <ion-button
              slot="end"
              fill="clear"
              color="medium"
              [attr.aria-label]="'DELETE' | translate"
              (click)="remove.emit(row); $event.stopPropagation()"
            >
              <ion-icon slot="icon-only" name="trash-outline" />
            </ion-button>
          }
        </ion-item>
      }
    </div>
  `,
})
export class LinesComponent {
  @Input({ required: true }) title!: string;
  /**
   * Rows are tracked by identity, so an object replaced by a copy is drawn anew.
   */
  @Input({ required: true }) rows!: any[];
  @Input() canEdit = false;
  @Output() add = new EventEmitter<void>();
  /**
   * Without a listener the row is no button and shows no arrow.
   */
  @Output() open = new EventEmitter<any>();
  /**
   * The click is stopped at the delete button; otherwise it would reach the row and emit `open`
   * too.
   */
  @Output() remove = new EventEmitter<any>();
  @ContentChild(TemplateRef) template!: TemplateRef<unknown>;
}
