/*
 * Edits a work permit kind within the shared record frame and adds what is particular to it: the
 * number of levels and a list of them. The buttons change wp_level through changeLevels, and the
 * template works the list out anew with levelsOf from that number and the stored levels. The audit
 * fields and the list appear only when there is an id. Each level leads to its own page, with its
 * roles counted at the end of the row.
 */
import { Component } from '@angular/core';
import { Field } from '../../shared/form/field';
import RecordEditPage from '../../shared/records/record-edit.page';
import { RecordFrameComponent } from '../../shared/records/record-frame.component';
import { UI } from '../../shared/ui';
import { MOST_LEVELS, WorkPermitType, levelsOf } from './work-permit-type';

/** A kind of work permit, and the levels that sign it. */
@Component({
  selector: 'app-work-permits',
  imports: [UI, RecordFrameComponent],
  template: `
    <app-record-frame [page]="this">
      @if (item) {
        <div class="orb-card">
          <ion-item>
            <ion-label class="ion-text-wrap">
              <p>{{ 'PERMIT_P.LEVEL' | translate }}</p>
              @if (item.wp_level) {
                {{ item.wp_level }}
              } @else {
                <span class="orb-note">{{ 'REQUIRED' | translate }}</span>
              }
            </ion-label>
            @if (canWrite) {
              <ion-button
                slot="end"
                fill="clear"
                [disabled]="!item.wp_level"
                [attr.aria-label]="('DELETE' | translate) + ' ' + ('PERMIT_P.LEVEL' | translate)"
                (click)="changeLevels(-1)"
              >
                <ion-icon slot="icon-only" name="remove-circle-outline" />
              </ion-button>
              <ion-button
                slot="end"
                fill="clear"
                [disabled]="+(item.wp_level ?? 0) >= MOST_LEVELS"
                [attr.aria-label]="('ADD' | translate) + ' ' + ('PERMIT_P.LEVEL' | translate)"
                (click)="changeLevels(1)"
              >
                <ion-icon slot="icon-only" name="add-circle-outline" />
              </ion-button>
            }
          </ion-item>
        </div>
        @if (id) {
          @let levels = levelsOf(item.wp_level, sections.levels);
          <div class="orb-card"><app-form [fields]="audit" [item]="item" [readonly]="true" /></div>
          @if (levels.length) {
            <ion-item-divider>{{ 'PERMIT_P.LEVEL' | translate }}</ion-item-divider>
            <div class="orb-card">
              @for (level of levels; track level.sequence) {
                <ion-item
                  routerLink="/risks/work-permits-detail"
                  [queryParams]="{ wp_code: item.wp_code, wp_valid_sequence: level.sequence }"
                >
                  <ion-label>{{ 'PERMIT_P.LEVEL' | translate }} {{ level.sequence }}</ion-label>
                  <span slot="end" class="orb-badge orb-badge-primary">{{ level.details.length }}</span>
                </ion-item>
              }
            </div>
          }
        }
      }
    </app-record-frame>
  `,
})
export default class WorkPermitsPage extends RecordEditPage {
  /**
   * A template reaches only members of its class, so the imported constant and function are
   * repeated as fields.
   */
  readonly MOST_LEVELS = MOST_LEVELS;
  levelsOf = levelsOf;
  /**
   * Shown read-only, in a card apart from the fields that can be edited.
   */
  audit: Field<WorkPermitType>[] = [
    { key: 'wp_creation_time', label: 'CREATION_TIME', kind: 'date-time' },
    { key: 'wp_creator', label: 'CREATOR' },
    { key: 'wp_last_update_time', label: 'LAST_UPDATE_TIME', kind: 'date-time' },
    { key: 'wp_updater', label: 'UPDATER' },
  ];

  /**
   * Changes the item in memory and sends nothing itself. There is no range check here: the buttons
   * keep the number between 0 and MOST_LEVELS, as minus is disabled at 0 or null and plus from 10
   * on. Going from 3 to 2 hides level 3, but its roles stay in sections.levels, so going back to 3
   * shows them again.
   */
  changeLevels(by: 1 | -1) {
    // Number guards against a level that arrives as text, where '2' + 1 would give '21' instead of
    // 3. It also turns null into 0, so the first step up from an empty level gives 1.
    this.item.wp_level = Number(this.item.wp_level) + by;
  }
}
