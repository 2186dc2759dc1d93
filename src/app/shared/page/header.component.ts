import { Component, EventEmitter, Input, Output, inject } from '@angular/core';
import { ActivatedRoute, Router } from '@angular/router';
import { IonModalToken } from '@ionic/angular/common';
import { Id } from '../../core/id';
import { IONIC } from '../../core/ionic';
import { UserService } from '../../core/user.service';
import { NotificationsComponent } from '../messages/notification-bell.component';
import { pageAbove } from './page-route';

/** The head of a page (back button) or dialog (close button); buttons stand inside. */
@Component({
  selector: 'app-header',
  imports: [IONIC, NotificationsComponent],
  styles: `
    h1 {
      display: -webkit-box;
      overflow: hidden;
      -webkit-box-orient: vertical;
      -webkit-line-clamp: 2;
      line-height: 1.2;
      white-space: normal;
      text-wrap: pretty;
    }
    .code {
      display: inline-block; /* not broken at its hyphens, as long as there is room */
      max-width: 100%;
    }
    @container (width < 16rem) {
      h1 {
        display: block;
      }
    }
  `,
  template: `
    <ion-header>
      <ion-toolbar>
        <ion-buttons slot="start">
          @if (dialog) {
            <ion-button [attr.aria-label]="'DIALOG.CLOSE' | translate" (click)="close()">
              <ion-icon slot="icon-only" name="close" />
            </ion-button>
          } @else {
            <ion-back-button [defaultHref]="backTo" [attr.aria-label]="'BACK' | translate" />
          }
        </ion-buttons>
        <ion-title>
          <h1>
            @for (word of (name || (heading | translate))?.split(' '); track $index) {
              <span [class.code]="word.includes('-')">{{ word }}</span>&ngsp;
            }
          </h1>
        </ion-title>
        <ion-buttons slot="end">
          <ng-content />
          @if (!dialog && userService.access_token) {
            <app-notifications />
          }
        </ion-buttons>
      </ion-toolbar>
    </ion-header>
  `,
})
export class HeaderComponent {
  dialog = inject(IonModalToken, { optional: true });
  private route = inject(ActivatedRoute);
  private router = inject(Router);
  userService = inject(UserService);
  @Input({ required: true }) heading!: string;
  /** Stands in its place as it is, though it may be spelled like the key of a text. */
  @Input() name?: string;
  /** The page it belongs to, where the record decides that, and not the route. */
  @Input() above?: Id[];
  /** The close button, for a dialog that asks or saves before it closes itself. */
  @Output() closing = new EventEmitter<void>();

  get backTo(): string {
    const above = this.above ?? pageAbove(this.route.snapshot);
    return above ? String(this.router.createUrlTree(above.map((part) => part ?? ''))) : '/tabs';
  }
  close() {
    if (this.closing.observed) this.closing.emit();
    else this.dialog!.dismiss();
  }
}
