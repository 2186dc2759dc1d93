/*
 * Edits a duration as two texts, by typing or with arrows, and closes with the stored form. The
 * request supplies the first value, the functions of the duration module do the arithmetic and
 * checks, and `duration` holds the state between them. Typing may leave it invalid for a while; OK
 * is disabled until it is a duration again. Cancelling closes without a value, which differs from
 * the '' of a cleared one.
 */
import { Component, Input, OnInit, inject } from '@angular/core';
import { IonModalToken } from '@ionic/angular/common';
import { DialogService } from '../../core/dialog.service';
import { IONIC } from '../../core/ionic';
import { Duration, TimeInputRequest, isDuration, proposed, stepped, tidied, written } from './duration';

/** Asks for hours and minutes: "HH:MM", or '' when the user cleared them. */
@Component({
  selector: 'app-modal-time-input',
  imports: [IONIC],
  styles: `
    .parts {
      display: flex;
      justify-content: center;
      align-items: center;
      gap: var(--orb-2);
      padding: 0 var(--orb-4);
      font-size: var(--orb-title);
    }
    .parts > div {
      display: grid;
      flex: 0 1 6rem;
      min-width: 0;
    }
    .parts ion-button {
      min-height: 48px;
    }
    p {
      margin: var(--orb-2) 0 0;
      text-align: center;
    }
    ion-input {
      font-size: var(--orb-title) !important;
      text-align: center;
    }
  `,
  template: `
    <h1 class="orb-heading">{{ data.title || ('TIME' | translate) }}</h1>
    <div class="parts">
      @for (part of parts; track part.key) {
        @if (!$first) {
          <span>:</span>
        }
        <div>
          <ion-button fill="clear" [attr.aria-label]="'+ ' + (part.name | translate)" (click)="step(part.key, 1)">
            <ion-icon slot="icon-only" name="chevron-up-outline" />
          </ion-button>
          <ion-input
            inputmode="numeric"
            [attr.aria-label]="part.name | translate"
            [(ngModel)]="duration[part.key]"
            (ionFocus)="selectAll($event)"
            (ionBlur)="duration[part.key] = tidied(duration[part.key])"
          />
          <ion-button fill="clear" [attr.aria-label]="'- ' + (part.name | translate)" (click)="step(part.key, -1)">
            <ion-icon slot="icon-only" name="chevron-down-outline" />
          </ion-button>
        </div>
      }
    </div>
    @if (!isDuration(duration)) {
      <p class="orb-text-error" role="alert">{{ 'HOUR' | translate }}: 0 …, {{ 'MINUTE' | translate }}: 0 … 59</p>
    }
    <div class="orb-actions">
      <ion-button fill="outline" (click)="dialog.dismiss()">{{ 'CANCEL' | translate }}</ion-button>
      <ion-button fill="outline" (click)="duration = { hours: '', minutes: '' }">{{ 'CLEAR' | translate }}</ion-button>
      <ion-button [disabled]="!isDuration(duration)" (click)="save()">{{ 'OK' | translate }}</ion-button>
    </div>
  `,
})
export class ModalTimeInputPage implements OnInit {
  dialog = inject(IonModalToken);
  dialogCtrl = inject(DialogService);
  @Input({ required: true }) data!: TimeInputRequest;
  /**
   * Texts rather than numbers, so that an empty or half-typed part can stand as it is.
   */
  duration: Duration = { hours: '', minutes: '' };
  /**
   * `as const` keeps the keys literal, so they can index `duration` and be passed to `step`.
   */
  parts = [
    { key: 'hours', name: 'HOUR' },
    { key: 'minutes', name: 'MINUTE' },
  ] as const;
  /**
   * The template reaches only members of the class, hence this and the next one.
   */
  isDuration = isDuration;
  tidied = tidied;

  ngOnInit() {
    // A value at hand wins, and only its first two parts count: "02:30:00" gives 02 and 30.
    this.duration = proposed(this.data);
  }
  /** What is typed replaces what stands there. */
  selectAll(event: Event) {
    // The event comes from `ion-input`, which can't select text itself; the native input inside it
    // can.
    (event.target as HTMLElement).querySelector('input')!.select();
  }
  step(part: keyof Duration, by: 1 | -1) {
    // Works on invalid text too: "1.5" hours and a tap up give "02". From 05:59 a minute more
    // gives "6:00", padded on leaving the field or on saving.
    this.duration = stepped(this.duration, part, by);
  }
  async save() {
    const value = written(this.duration);
    const question = '输入时间为 00:00，是否继续保存\nDIALOG.DURATION_IS_ZERO';
    // Typing "0" and "0" gets here as well, as `written` pads them. Cleared parts give '' and
    // aren't asked about. Without a yes the modal stays open with its input.
    if (value === '00:00' && !(await this.dialogCtrl.ask(question))) return;
    this.dialog.dismiss(value);
  }
}
