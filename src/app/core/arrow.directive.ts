import { Directive, Input, inject } from '@angular/core';
import { IonItem } from '@ionic/angular/ion-item';

/** A row that leads to a page ends with an arrow. */
@Directive({ selector: 'ion-item[routerLink]:not([detail])' })
export class ArrowDirective {
  private row = inject(IonItem);
  @Input() set routerLink(page: unknown) {
    this.row.detail = !!page;
  }
}
