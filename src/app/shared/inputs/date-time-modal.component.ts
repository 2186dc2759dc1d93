/*
 * Shows a date and time picker in a modal and hands the choice back as text. The incoming value is
 * brought into one ISO form at the start, and `value` then follows the picker. Confirming makes
 * the picker commit first, then closes with the formatted value; cancelling closes with none.
 */
import { Component, Input, OnInit, ViewChild, inject } from '@angular/core';
import { IonModalToken } from '@ionic/angular/common';
import { IonDatetime } from '@ionic/angular/ion-datetime';
import dayjs from 'dayjs';
import { IONIC } from '../../core/ionic';
import { PressedDayDirective } from '../../core/spoken';
import { UserService } from '../../core/user.service';
import { isEmpty } from '../values';

export type DateFieldType = 'date' | 'datetime' | 'time';

const locales: Record<string, string> = { cn: 'zh-cn', hk: 'zh-HK', vi: 'vi', th: 'th', fr: 'fr-FR', de: 'de' };
/**
 * Compared with the locale, not the app's language: "zh-cn", not "cn".
 */
const weeksFromMonday = ['zh-cn', 'vi', 'fr-FR', 'de'];
const presentations = { date: 'date', datetime: 'date-time', time: 'time' } as const;
const ISO = 'YYYY-MM-DDTHH:mm';

/** Asks for a date, a time, or both. */
@Component({
  selector: 'app-modal-input-date-time',
  imports: [IONIC, IonDatetime, PressedDayDirective],
  template: `
    <h1 class="orb-heading">{{ field_description || ('TIME' | translate) }}</h1>
    <ion-datetime
      #picker
      size="cover"
      hourCycle="h23"
      [presentation]="presentation"
      [locale]="locale"
      [firstDayOfWeek]="firstDay"
      [min]="min"
      [max]="max"
      [value]="value"
      (ionChange)="value = $any($event.detail.value)"
    >
      <span slot="time-label">{{ 'TIME' | translate }}</span>
    </ion-datetime>
    <div class="orb-actions">
      <ion-button fill="outline" (click)="dialog.dismiss()">{{ 'CANCEL' | translate }}</ion-button>
      <ion-button fill="outline" (click)="now()">{{ 'MP_P.NOW' | translate }}</ion-button>
      <ion-button (click)="confirm()">{{ 'OK' | translate }}</ion-button>
    </div>
  `,
})
export class ModalInputDateTimePage implements OnInit {
  dialog = inject(IonModalToken);
  @ViewChild('picker') private picker!: IonDatetime;
  @Input() field_type: DateFieldType = 'datetime';
  @Input() field_description = '';
  @Input() current_value: string | null = '';
  /** Forbids what lies behind. */
  @Input() laterThanNow = false;
  /**
   * 20 when not given; 0 is kept and makes the moment of opening the latest choice.
   */
  @Input() yearsAhead?: number;

  locale = locales[inject(UserService).language] ?? 'en-US';
  /**
   * Reads `locale`, so it has to stay below it.
   */
  firstDay = weeksFromMonday.includes(this.locale) ? 1 : 0;
  value = '';
  min?: string;
  max = '';

  get presentation() {
    return presentations[this.field_type];
  }
  ngOnInit() {
    // Five characters are a bare time such as "14:30", which dayjs can't parse alone, so today's
    // date goes before it.
    const current = this.current_value?.length === 5 ? `${dayjs().format('YYYY-MM-DD')} ${this.current_value}` : this.current_value;
    // An empty value must become undefined, which dayjs takes for now; null would give an invalid
    // date.
    this.value = dayjs(isEmpty(current) ? undefined : current).format(ISO);
    this.max = dayjs()
      .add(this.yearsAhead ?? 20, 'year')
      .format(ISO);
    if (this.laterThanNow) this.min = dayjs().format(ISO);
  }
  now() {
    // `reset` moves only what the picker shows; the value has to be set as well.
    this.picker.reset(dayjs().format(ISO));
    this.value = dayjs().format(ISO);
  }
  async confirm() {
    // Writes the picked parts into the picker's value, which reaches `value` through `ionChange`;
    // read earlier, it could be the old one.
    await this.picker.confirm();
    // A "time" field gets its date back too, not just "HH:mm".
    this.dialog.dismiss(dayjs(this.value).format(this.field_type === 'date' ? 'YYYY-MM-DD' : 'YYYY-MM-DD HH:mm'));
  }
}
