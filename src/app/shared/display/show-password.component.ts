/*
 * Keeps no state of its own: a tap emits the opposite of `shown`, and the icon turns once the
 * parent has written that value back.
 */
import { Component, EventEmitter, Input, Output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';

/** The eye beside a password: `<app-show-password slot="end" [(shown)]="…" />`. */
@Component({
  selector: 'app-show-password',
  imports: [IonButton, IonIcon, TranslatePipe],
  template: `
    <ion-button fill="clear" [attr.aria-label]="'SHOW_PASSWORD' | translate" [attr.aria-pressed]="shown" (click)="shownChange.emit(!shown)">
      <ion-icon slot="icon-only" [name]="shown ? 'eye-outline' : 'eye-off-outline'" aria-hidden="true" />
    </ion-button>
  `,
})
export class ShowPasswordComponent {
  @Input({ required: true }) shown!: boolean;
  /**
   * `[(shown)]` binds only to an output named like the input plus `Change`, so rename both
   * together.
   */
  @Output() shownChange = new EventEmitter<boolean>();
}
