/*
 * Shows a small form in a dialog and hands the entries to whoever opened it. `call` says what to
 * do with them, and `send` carries that out and reports whether it worked. The dialog closes
 * itself only after success.
 */
import { Component, Input, OnInit, inject } from '@angular/core';
import { IonModalToken } from '@ionic/angular/common';
import { DialogService } from '../../core/dialog.service';
import { Fields } from '../../shared/form/field';
import type { RecordPage, Send } from '../../shared/page/record-page';
import { UI } from '../../shared/ui';

/** A few entries about the record of a page, which sends them. They stay until the server has taken them. */
@Component({
  selector: 'app-entries',
  imports: [UI],
  template: `
    <app-header [heading]="title" />
    <ion-content>
      @if (facts.length) {
        <div class="orb-card"><app-form [fields]="facts" [item]="page.item!" [readonly]="true" /></div>
      }
      <div class="orb-card"><app-form #form [fields]="fields" [item]="entries" /></div>
      <div class="orb-actions">
        <ion-button expand="block" [disabled]="!form.valid" (click)="save()">{{ 'SAVE' | translate }}</ion-button>
      </div>
    </ion-content>
  `,
})
export class EntriesComponent<Entries extends object> implements OnInit {
  private dialog = inject(IonModalToken);
  private dialogCtrl = inject(DialogService);
  @Input({ required: true }) title!: string;
  @Input({ required: true }) page!: Pick<RecordPage<object>, 'item'>;
  /** What the user has to know of the record. */
  @Input() facts: Fields<object> = [];
  @Input({ required: true }) fields!: Fields<Entries>;
  /** With their defaults. */
  @Input({ required: true }) entries!: Entries;
  @Input({ required: true }) call!: (entries: Entries) => Promise<unknown>;
  @Input({ required: true }) send!: Send;
  private before = '';

  constructor() {
    // Compares the entries as text with their state at the start. Typing something and taking it
    // back gives the same text again, so it does not count as a change.
    this.dialogCtrl.guard(() => JSON.stringify(this.entries) !== this.before);
  }
  ngOnInit() {
    // Taken here because the inputs are not set yet in the constructor.
    this.before = JSON.stringify(this.entries);
  }
  async save() {
    const { entries } = this;
    // If send() gives nothing truthy, the dialog stays open with what was typed. Otherwise the
    // entries go back to the opener as the dialog's result.
    if (await this.send(() => this.call(entries), { toast: 'DIALOG.SUCCESSFULLY_SAVED' })) await this.dialog.dismiss(entries);
  }
}
