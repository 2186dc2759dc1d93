/*
 * Lists the entries of one kind that still wait to be sent, one row for each target, with the
 * reason where one was refused. It deletes nothing itself: the bin hands the entries concerned to
 * the parent, which passes the list in and has to take them out of it.
 */
import { Component, EventEmitter, Input, Output, inject } from '@angular/core';
import { IONIC } from '../../core/ionic';
import { Entry, targetOf } from '../../services/offline/changes';
import { EntryTexts } from '../../services/offline/entry-texts';

/** What waits, of one kind: each value once, as it was entered last. */
@Component({
  selector: 'app-waiting-entries',
  imports: [IONIC],
  styles: `
    :host {
      display: block;
      padding-inline-start: var(--orb-3);
    }
    img {
      height: 44px;
      background: #fff;
    }
  `,
  template: `
    @for (entry of entries; track entry) {
      <div class="orb-row">
        <ion-item>
          <ion-label class="ion-text-wrap">
            {{ texts.nameOf(entry) }}
            @if (entry.kind === 'signature') {
              <p><img alt="" [src]="entry.data_URI" /></p>
            } @else if (texts.textOf(entry); as text) {
              <p class="orb-wrap">{{ text }}</p>
            }
            @if (entry.refusal) {
              <p class="orb-text-error">{{ entry.refusal }}</p>
            }
          </ion-label>
        </ion-item>
        <ion-button fill="clear" [attr.aria-label]="'DELETE' | translate" (click)="drop(entry)">
          <ion-icon slot="icon-only" name="trash-outline" />
        </ion-button>
      </div>
    }
  `,
})
export class WaitingEntriesComponent {
  texts = inject(EntryTexts);
  @Input({ required: true }) waiting!: Entry[];
  /** The user wants to delete these. */
  @Output() dropped = new EventEmitter<Entry[]>();

  get entries(): Entry[] {
    // A Map keeps a key at its first place but with its last value: of A1, B1, A2 the rows are A2,
    // B1. So `waiting` has to come in the order of entry.
    return [...new Map(this.waiting.map((entry) => [targetOf(entry), entry])).values()];
  }
  /** With what was entered before it: the server would get that instead. */
  drop(entry: Entry) {
    // Taken from `waiting`, not from `entries`: for A2 this emits A1 and A2.
    this.dropped.emit(this.waiting.filter((one) => targetOf(one) === targetOf(entry)));
  }
}
