/*
 * Shows the release notes as an accordion with one entry per version and its changes numbered from
 * 1. The current language decides which of two lists the template reads. The first entry starts
 * open because its version is the group's value.
 */
import { Component, inject } from '@angular/core';
import { IONIC } from '../core/ionic';
import { ReleaseNoteList, englishNotes } from '../core/release-notes';
import { TranslationService } from '../core/translation.service';
import { HeaderComponent } from '../shared/page/header.component';

@Component({
  selector: 'app-change-logs',
  imports: [IONIC, HeaderComponent],
  styles: `
    [slot='content'] {
      background: var(--orb-surface);
      padding: 0 var(--orb-4) var(--orb-3);
    }
    [slot='content'] p {
      margin: 0 0 var(--orb-2);
      line-height: 1.5;
    }
  `,
  template: `
    <app-header heading="CHANGELOG" />
    <ion-content>
      <div class="orb-page">
        <p class="orb-note">{{ 'CHANGELOG_NOTICE' | translate }}</p>
        <ion-accordion-group class="orb-card" [value]="notes[0].v">
          @for (note of notes; track note.v) {
            <ion-accordion [value]="note.v">
              <ion-item slot="header">
                <ion-label>{{ note.v }}</ion-label>
              </ion-item>
              <div slot="content">
                @for (change of note.changes; track $index) {
                  <p>{{ $index + 1 }}. {{ change }}</p>
                }
              </div>
            </ion-accordion>
          }
        </ion-accordion-group>
      </div>
    </ion-content>
  `,
})
export default class ChangeLogsPage {
  private translate = inject(TranslationService);
  get chinese(): boolean {
    return ['cn', 'hk'].includes(this.translate.currentLang);
  }
  /**
   * Being a getter, it follows a change of language while the page is open. Both lists need at
   * least one note, because the template reads `notes[0].v`, and versions must differ, since `v`
   * is the tracking key and the accordion's value.
   */
  get notes() {
    return this.chinese ? ReleaseNoteList : englishNotes;
  }
}
