/*
 * Lays out header, loading status, fields and submit button around a `page` object that holds all
 * the state. The template reads what to show from that object and calls its `reload` and `submit`,
 * so what may be edited and when it can be saved is decided there.
 */
import { Component, Input } from '@angular/core';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IONIC } from '../../core/ionic';
import { FormComponent } from '../form/form.component';
import { HeaderComponent } from '../page/header.component';
import { LoadingStatusComponent } from '../page/loading-status.component';
import type { LinePage } from './line-page';

/** Draws a page or modal that is one form, as of a line. Buttons that stand inside go to the head, everything else below the fields. */
@Component({
  selector: 'app-line-form',
  imports: [IONIC, IonFooter, FormComponent, HeaderComponent, LoadingStatusComponent],
  styles: `
    :host {
      display: contents;
    }
  `,
  template: `
    <app-header [heading]="heading"><ng-content select="ion-button" /></app-header>
    <ion-content>
      <app-loading-status [loading_status]="page.loading_status" (clickRetry)="page.reload()" />
      @if (page.item; as line) {
        <div class="orb-card"><app-form [fields]="page.fields" [item]="line" [readonly]="!page.canWrite" /></div>
      }
      <ng-content />
    </ion-content>
    @if (page.item && page.canWrite) {
      <ion-footer class="orb-actions">
        <ion-button expand="block" [disabled]="!page.ready" (click)="page.submit()">{{ button | translate }}</ion-button>
      </ion-footer>
    }
  `,
})
export class LineFormComponent<Line extends object> {
  /**
   * Only the members that the template uses are asked for. LinePage's `ready` needs an item, which
   * is why the button is drawn only once there is one.
   */
  @Input({ required: true }) page!: Pick<
    LinePage<Line, any>,
    'canWrite' | 'fields' | 'item' | 'loading_status' | 'ready' | 'reload' | 'submit'
  >;
  @Input({ required: true }) heading!: string;
  @Input() button = 'SAVE';
}
