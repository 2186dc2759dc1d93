import { Component, Input, inject } from '@angular/core';
import { Router } from '@angular/router';
import { IonFooter } from '@ionic/angular/ion-footer';
import { TranslationService } from '../../core/translation.service';
import { WpService } from '../../services/records/work-permit-type.service';
import { UtilService } from '../../services/util.service';
import { Field, isComplete } from '../../shared/form/form.component';
import { RecordPage } from '../../shared/page/record-page';
import { UI } from '../../shared/ui';
import { rights } from '../rights';
import { MOST_LEVELS, WorkPermitLevel, WorkPermitType, levelsOf } from './work-permit-type';

/** A kind of work permit, and the levels that sign it. */
@Component({
  selector: 'app-work-permits',
  imports: [UI, IonFooter],
  template: `
    <app-header title="WORK_PERMIT" />
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item) {
        <div class="orb-card">
          <app-form [fields]="fields" [item]="item" [readonly]="!canWrite" />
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
    </ion-content>
    @if (item && canWrite && (changed || !id)) {
      <ion-footer class="orb-actions">
        @if (id) {
          <ion-button fill="outline" (click)="cancel('DIALOG.CANCEL_EDIT')">{{ 'CANCEL' | translate }}</ion-button>
        }
        <ion-button [disabled]="!complete" (click)="saveItem()">{{ 'SAVE' | translate }}</ion-button>
      </ion-footer>
    }
  `,
})
export default class WorkPermitsPage extends RecordPage<WorkPermitType, { levels: WorkPermitLevel[] }> {
  private router = inject(Router);
  private translate = inject(TranslationService);
  private util = inject(UtilService);
  private wpService = inject(WpService);
  protected override right = rights.workPermits;
  /** The code; without one a new kind is written. */
  @Input() id?: string;
  readonly MOST_LEVELS = MOST_LEVELS;
  levelsOf = levelsOf;

  fields = ({ wp_id }: WorkPermitType): Field<WorkPermitType>[] => [
    { key: 'wp_code', label: 'CODE', required: true, unique: 'wp_code', readonly: wp_id !== null },
    { key: 'wp_name', label: 'NAME', required: true },
    {
      key: 'wp_status',
      label: 'STATUS',
      kind: 'choice',
      options: ['INACTIVE', 'ACTIVE'].map((label, id) => ({ id, label: `${id}. ${this.translate.instant(label)}` })),
    },
  ];
  audit: Field<WorkPermitType>[] = [
    { key: 'wp_creation_time', label: 'CREATION_TIME', kind: 'date-time' },
    { key: 'wp_creator', label: 'CREATOR' },
    { key: 'wp_last_update_time', label: 'LAST_UPDATE_TIME', kind: 'date-time' },
    { key: 'wp_updater', label: 'UPDATER' },
  ];

  get complete(): boolean {
    return isComplete(this.fields, this.item!) && (!!this.id || this.util.codeValid <= 1);
  }
  protected async load() {
    return this.id
      ? ((await this.wpService.read(this.id)).data as { item: WorkPermitType; levels: WorkPermitLevel[] })
      : { item: new WorkPermitType(), levels: [] };
  }
  changeLevels(by: 1 | -1) {
    this.item!.wp_level = Number(this.item!.wp_level) + by;
  }

  async saveItem() {
    const { id, wpService } = this;
    if (id) return this.saveHere((type) => wpService.update(id, type), 'DIALOG.SUCCESSFULLY_UPDATED');
    const wp_code = this.item!.wp_code.trim();
    if (!(await this.create((type) => wpService.add({ ...type, wp_code }), ''))) return;
    this.dialogCtrl.stdAlert('DIALOG.SUCCESS', 'DIALOG.SUCCESSFULLY_SAVED', 'OK');
    await this.router.navigate(['/risks/work-permits', wp_code], { replaceUrl: true });
  }
}
