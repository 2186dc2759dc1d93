/*
 * Shows one group with its form, its attachments and its indicators, and also serves as the form
 * for a new one. `id` chooses between the two: `load` reads the group or returns blank parts, the
 * template leaves out everything but the form for a new group, and `saveItem` updates in place or
 * creates and moves on. Indicators are opened on a page of their own but removed from here.
 */
import { Component, Input, inject } from '@angular/core';
import { Router } from '@angular/router';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Attachment } from '../../services/attachment';
import { Field, isComplete } from '../../shared/form/form.component';
import { RecordPage } from '../../shared/page/record-page';
import { Pickers } from '../../shared/pickers/pickers';
import { UI } from '../../shared/ui';
import { rights } from '../rights';
import { IndicatorGroup, IndicatorGroupDetail, IndicatorGroupService, isDecided } from './indicator-group.service';

interface Sections {
  details: IndicatorGroupDetail[];
  attachments: Attachment[];
}

/** A group of indicators: who looks after it, until when, and what it measures. */
@Component({
  selector: 'app-indicator-group',
  imports: [UI, IonFooter],
  template: `
    <app-header [title]="('MENU.INDICATOR_GROUP' | translate) + ' ' + (item?.code ?? '')" />
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item) {
        <div class="orb-card"><app-form [fields]="fields" [item]="item" [readonly]="!canWrite" /></div>
        @if (!isNew) {
          <div class="orb-card"><app-form [fields]="audit" [item]="item" [readonly]="true" /></div>
          <app-attachments
            page="indicator-group"
            [item_id]="item.id"
            [attachments]="sections.attachments"
            [readonly]="!canWrite"
            [record]="this"
          />
          <app-lines
            title="DETAILS_INFO"
            key="id"
            [rows]="sections.details"
            [canEdit]="canWrite"
            (add)="openDetail()"
            (open)="openDetail($event)"
            (remove)="deleteDetail($event)"
          >
            <ng-template [rowOf]="sections.details" let-line>
              <ion-label class="ion-text-wrap">{{ line.indicator_name }}</ion-label>
            </ng-template>
          </app-lines>
        }
      }
    </ion-content>
    @if (item && canWrite && (isNew || changed)) {
      <ion-footer class="orb-actions">
        @if (!isNew) {
          <ion-button fill="outline" (click)="cancel()">{{ 'CANCEL' | translate }}</ion-button>
        }
        <ion-button [disabled]="!complete" (click)="saveItem()">{{ 'SAVE' | translate }}</ion-button>
      </ion-footer>
    }
  `,
})
export default class IndicatorGroupPage extends RecordPage<IndicatorGroup, Sections> {
  private groups = inject(IndicatorGroupService);
  private pickers = inject(Pickers);
  private router = inject(Router);
  protected override right = rights.indicatorGroups;
  /** The group's code, or "create". */
  @Input() id = '';

  /**
   * `pick` is wrapped in a function, so the picker is asked for only when the field calls it.
   * `status` is read-only here and just shows as a badge.
   */
  fields: Field<IndicatorGroup>[] = [
    { key: 'name', label: '指标组名', required: true },
    { key: 'responsible', id: 'responsible_id', label: '负责人', required: true, pick: () => this.pickers.employee() },
    { key: 'assign_date', label: '指派日期', kind: 'date', required: true },
    { key: 'schedule_time', label: '安排时间', kind: 'date-time', required: true },
    {
      key: 'is_important',
      label: '是否重要 · IMPORTANT',
      kind: 'select',
      required: true,
      options: [
        { id: 'Y', label: 'Y.是 · YES' },
        { id: 'N', label: 'N.否 · NO' },
      ],
    },
    { key: 'status', label: 'ASSET_P.STATUS', badge: 'assets', readonly: true },
  ];
  audit: Field<IndicatorGroup>[] = [
    { key: 'added_by', label: '创建人' },
    { key: 'added_time', label: '创建时间' },
    { key: 'updated_by', label: '更新人' },
    { key: 'updated_time', label: '更新时间' },
  ];

  /**
   * The word "create" is reserved in this route: it stands where a group's code would be.
   */
  get isNew(): boolean {
    return this.id === 'create';
  }
  /**
   * `item` is asserted because the template asks for this only inside a block that has checked
   * `item`.
   */
  get complete(): boolean {
    return isComplete(this.fields, this.item!);
  }
  protected override isLocked(group: IndicatorGroup): boolean {
    return isDecided(group);
  }
  /**
   * A new group needs no request; it gets the same three parts as a group that was read, with
   * empty lists.
   */
  protected async load() {
    return this.isNew ? { item: new IndicatorGroup(), details: [], attachments: [] } : (await this.groups.read(this.id)).data;
  }

  /**
   * An existing group is saved on this page and the method ends there; the rest is for a new group
   * only.
   */
  async saveItem() {
    if (!this.isNew) return this.saveHere((group) => this.groups.update(this.id, group));
    // The new group's code comes with the server's answer, so `add` leaves it here for the
    // navigation below.
    let code = '';
    const add = async (group: IndicatorGroup) => {
      ({ code } = (await this.groups.add(group)).data);
    };
    // Moves on only if `create` reports success, since `code` isn't filled otherwise. `replaceUrl`
    // puts the new group's address in place of "create" in the browser's history, so going back
    // doesn't lead to the blank form again.
    if (await this.create(add)) await this.router.navigate(['/assets/indicator-group', code], { replaceUrl: true });
  }

  openDetail(line?: IndicatorGroupDetail) {
    return this.router.navigate(['/assets/indicator-group', this.id, 'details', ...(line ? [line.id] : [])]);
  }
  /**
   * The request is wrapped in a function and handed to `act` along with the question to confirm,
   * so it isn't sent here. `id` is null only in a line that was not yet saved, and the rows listed
   * come from the server.
   */
  deleteDetail({ id }: IndicatorGroupDetail) {
    const remove = () => this.groups.deleteLine(this.id, id!);
    return this.act(remove, { confirm: 'DIALOG.ARE_YOU_SURE', toast: 'DIALOG.DELETED' });
  }
}
