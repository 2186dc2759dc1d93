/*
 * Creates a work order, starting from whatever the query parameters of the route already settle.
 * They are turned into a blank record, which the form then edits, while attachments gather in a
 * separate list. Saving goes through the sync service, which either returns the id of the new work
 * order or leaves it waiting on the phone. Both outcomes count as saved and lead to the list of
 * the user's own work orders, but with different messages.
 */
import { Component, ViewChild, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { IonFooter } from '@ionic/angular/ion-footer';
import { BasicService } from '../../core/basic.service';
import { Id } from '../../core/id';
import { words } from '../../core/labels';
import { TimeService } from '../../core/time.service';
import { url } from '../../services/api';
import { SyncWorkorderService } from '../../services/offline/sync-workorder.service';
import { WorkOrder } from '../../services/records/work-order';
import { Field } from '../../shared/form/field';
import { FormComponent } from '../../shared/form/form.component';
import { AssetFinderComponent, FoundAsset } from '../../shared/inputs/asset-finder.component';
import { RecordPage } from '../../shared/page/record-page';
import { FailureAnalysisPickers } from '../../shared/pickers/failure-analysis';
import { Pickers } from '../../shared/pickers/pickers';
import { UI } from '../../shared/ui';
import { once } from '../../shared/values';
import { FailureFields } from '../execution/failure-fields';
import { WorkOrderSettings } from '../work-order-settings';

/** Kinds of work orders whose type is settled by the page they come from: [class, type code]. */
const settledTypes: Record<string, ['corr' | 'imp', string]> = {
  wo_public: ['corr', 'PUB'],
  wo_overhaul: ['imp', 'MI'],
  wo_issue: ['corr', 'INC'],
};

@Component({
  selector: 'app-work-order-create',
  imports: [UI, IonFooter, AssetFinderComponent],
  template: `
    <app-header heading="WO_P.CREATE"><app-asset-finder (scanned)="setAsset()" (found)="setAsset($event)" /></app-header>
    <ion-content>
      @if (item) {
        <div class="orb-card"><app-form [fields]="fields" [item]="item" /></div>
        <app-attachments kind="wo" [attachments]="newFiles" [opensCamera]="settings.opensCamera" />
      }
    </ion-content>
    <ion-footer class="orb-actions">
      <ion-button expand="block" [disabled]="!form?.valid" (click)="saveItem()">{{ 'SAVE' | translate }}</ion-button>
    </ion-footer>
  `,
})
export default class WorkOrderCreatePage extends RecordPage<WorkOrder> {
  private basic = inject(BasicService);
  private failure = inject(FailureFields);
  private failures = inject(FailureAnalysisPickers);
  private pickers = inject(Pickers);
  /**
   * Has to stand above fields, whose initializer already reads the settings.
   */
  settings = inject(WorkOrderSettings);
  private sync = inject(SyncWorkorderService);
  private time = inject(TimeService);
  private query = inject(ActivatedRoute).snapshot.queryParams;
  /**
   * The form exists only once item is loaded. Until then form?.valid is undefined and the save
   * button stays disabled.
   */
  @ViewChild(FormComponent) form?: FormComponent<WorkOrder>;

  /**
   * Kept apart from fields so that settledType can make this same object read-only later. It must
   * be declared before fields, which includes it.
   */
  private type: Field<WorkOrder> = {
    key: 'type',
    id: 'wo_type_id',
    label: 'TYPE',
    required: true,
    pick: () => this.pickers.type('wo_create'),
  };
  fields: Field<WorkOrder>[] = [
    {
      key: 'asset',
      id: 'wo_asset_id',
      label: 'ASSET',
      placeholder: 'ASSET_P.SELECT_AN_ASSET',
      required: true,
      pick: () => this.pickers.asset({ action: 'create_wo' }),
    },
    { key: 'wo_name', label: 'WO_P.NAME', required: true },
    {
      key: 'responsible',
      id: 'wo_responsible_id',
      label: 'RESPONSIBLE',
      required: this.settings.responsibleRequired,
      pick: () => this.pickers.employee({ resp: true }),
    },
    this.type,
    { key: 'priority', id: 'wo_priority_id', label: 'PRIORITY', required: true, pick: this.pickers.priority },
    { key: 'speciality', id: 'wo_speciality_id', label: 'SPECIALITY', required: true, pick: this.pickers.speciality },
    { key: 'wo_failure_time', label: 'WO_P.FAILURE_TIME', kind: 'date-time' },
    {
      key: 'wo_schedule_time',
      label: 'WO_P.SCHEDULE_TIME',
      kind: 'date-time',
      required: this.settings.marked[0],
      // Fills the target time only while it is empty. A schedule time of 08:00 proposes 10:00;
      // moving the schedule to 09:00 afterwards leaves the target at 10:00.
      after: (item) => (item.wo_target_time ||= this.time.getCalculatedTime('add', 2, 'hour', item.wo_schedule_time || undefined)),
    },
    { key: 'wo_target_time', label: 'WO_P.TARGET_TIME', kind: 'date-time', required: this.settings.marked[1] },
    { ...this.failure.impact('MR_P.FAILURE_IMPACT_ON_EQUIPMENT_FUNCTION'), hidden: !this.settings.asksImpact },
    {
      key: 'wo_failure_mode_label',
      id: 'wo_failure_mode_id',
      label: 'WO_P.FAILURE_MODE',
      // Reads the asset when the picker is opened, because item does not exist yet when the fields
      // are built.
      pick: () => this.failures.failureMode(this.item!.wo_asset_id),
    },
    { key: 'wo_description', label: 'DESCRIPTION', kind: 'area' },
  ];

  protected async load() {
    return { item: await this.blank() };
  }
  /** A new work order with what the page that asks for it knows already. */
  private blank = once(() => {
    // The first match wins: a query with both wo_previous_wo_id and asset_id is treated as a
    // follow-up, and the whole query is copied into the record.
    const { wo_previous_wo_id, wo_project_id, asset_id, asset, wo_type } = this.query;
    const wo_failure_time = this.time.convertToISO8601();
    if (wo_previous_wo_id) return new WorkOrder({ wo_failure_time, ...this.query });
    // The null is assigned after construction, so a work order for a project starts without a
    // failure time whatever the constructor sets.
    if (wo_project_id) return Object.assign(new WorkOrder(), { wo_project_id, wo_failure_time: null });
    if (asset_id) return new WorkOrder({ wo_failure_time, wo_asset_id: asset_id, asset });
    return new WorkOrder({ wo_failure_time, ...this.settledType(wo_type) });
  });
  private settledType(kind: string): Partial<WorkOrder> {
    // An unknown or absent kind yields an empty pair, so group is undefined and the result is {}.
    // For wo_overhaul the type with code MI is sought among the imp types.
    const [group, sought] = settledTypes[kind] ?? [];
    const type = group && this.basic.basic_data.types[group].find(({ code }) => code === sought);
    if (!type) return {};
    // Locked only when the type was found. Otherwise the required field stays open for the user to
    // choose.
    this.type.readonly = true;
    return { wo_type_id: type.id, type_code: type.code, type: words(type.code, type.name) };
  }

  /** Nothing while it is looked up: the work order must not stay with the asset chosen before. */
  setAsset(found?: FoundAsset) {
    // Called without an argument when a scan begins, this empties both the id and the label, so
    // the two never name different assets.
    Object.assign(this.item!, { wo_asset_id: found?.id ?? null, asset: found?.label ?? '' });
  }

  /** Without an answer the work order waits on the phone, and its files with it. */
  async saveItem() {
    const item = this.item!;
    // Declared outside the callback because the message below depends on it: saved tells whether
    // the step went through, id whether the server answered.
    let id: Id | undefined;
    const saved = await this.dialogCtrl.run(async () => {
      // If this throws, the lines after it are skipped and newFiles keeps its files for another
      // try.
      id = await this.sync.saveNewWo(item, this.newFiles);
      // Files are sent separately only when there is an id to attach them to. The upload is not
      // awaited, so the message does not wait for it.
      if (id) this.sendFiles('wo', id, url`maintenance/work_orders/${id}`);
      this.newFiles = [];
    });
    if (!saved) return;
    this.copy.read(item);
    // The work order is kept all the same. Its user has to know that the server didn't answer: nobody else sees it yet.
    await (id
      ? this.dialogCtrl.stdAlert('DIALOG.SUCCESS', 'WO_P.CREATED', 'OK')
      : this.dialogCtrl.stdAlert('ALERT', 'DIALOG.TIMEOUT', 'OK'));
    await this.leave(['/maintenance/work-order-list', 'i_created']); // it stands there, also while it waits on the phone
  }
}
