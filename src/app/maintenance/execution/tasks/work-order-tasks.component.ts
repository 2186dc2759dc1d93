/*
 * Shows the tasks of the open work order in groups by asset, filters the groups and takes results
 * in the list. Opening a task and tapping a result both go through passed, which has the work
 * started, finds the task again, checks the order and asks for the label. A result that needs
 * nothing more goes to TaskRecorder; otherwise WorkOrderTaskComponent opens in a dialog. Groups
 * are known by their place in the store's list, while the filter and the last code are kept in
 * WoExeService and outlast this component.
 */
import { Component, OnInit, inject } from '@angular/core';
import { DialogService } from '../../../core/dialog.service';
import { BarcodeScannerService } from '../../../services/device/scanner';
import { TaskResult, WorkOrderTask, WorkOrderTaskGroup } from '../../../services/records/work-order';
import { UI } from '../../../shared/ui';
import { resultIcons, scanIcons } from '../../task-icons';
import { WorkOrderSettings } from '../../work-order-settings';
import { TaskButtonComponent } from '../task-button.component';
import { WorkOrderSteps } from '../work-order-steps';
import { WorkOrderStore } from '../work-order-store';
import { TaskRecorder } from './task-recorder';
import { TaskPlace, assetCodeOf, isAssetCode, isTapEnough, isTooEarly, placeOf, takesReading } from './task-rules';
import { TaskScans } from './task-scans';
import { WoExeService } from './wo-exe.service';
import { WorkOrderTaskComponent } from './work-order-task.component';

/**
 * The ids have to be those of filterTask in WoExeService, since taskShown assigns them there; as
 * const keeps them literal types, so the compiler notices a difference.
 */
const filters = [
  { id: 'taskQRcode', label: 'TASK_P.SCAN' },
  { id: 'notDone', label: 'TASK_P.NOT_DONE' },
  { id: 'all', label: 'ALL' },
] as const;

/** The tasks of the open work order, asset by asset. */
@Component({
  selector: 'app-work-order-tasks',
  imports: [UI, TaskButtonComponent],
  styles: `
    .orb-card {
      margin-top: var(--orb-3);
    }
    h3 {
      font-weight: 400 !important;
    }
    .signs {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: var(--orb-1) var(--orb-2);
    }
    .signs ion-icon {
      font-size: 18px;
      color: var(--orb-quiet);
    }
    app-task-button {
      margin-inline-end: var(--orb-2);
    }
    @media (max-width: 575px) {
      .details {
        display: none;
      }
    }
  `,
  template: `
    <div class="orb-chips">
      @for (filter of filters; track filter.id) {
        <button class="orb-chip" [attr.aria-pressed]="exe.filterTask === filter.id" (click)="taskShown(filter.id)">
          {{ filter.label | translate }}
        </button>
      }
    </div>
    @for (group of groups; track $index) {
      @if (!filtered || filtered.has($index)) {
        @let isOpen = shownGroup === $index;
        <div class="orb-card">
          <div class="orb-row">
            <ion-item button [detail]="false" [expanded]="isOpen" (click)="toggleGroup($index)">
              <ion-icon slot="start" [name]="isOpen ? 'chevron-down-outline' : 'chevron-forward-outline'" />
              <ion-label class="ion-text-wrap">
                <h2>{{ group.asset }}</h2>
                @if (taskDone(group)) {
                  <span class="orb-badge orb-badge-primary">{{ 'TASK_P.DONE' | translate }}</span>
                }
              </ion-label>
            </ion-item>
            <ion-button fill="clear" [attr.aria-label]="'ASSET' | translate" [routerLink]="['/assets/register', codeOf(group)]">
              <ion-icon slot="icon-only" name="information-circle-outline" />
            </ion-button>
            @if (store.canWrite) {
              <ion-button fill="clear" [attr.aria-label]="'FEEDBACK' | translate" (click)="writeFeedBack(group)">
                <ion-icon slot="icon-only" name="chatbox-ellipses-outline" />
              </ion-button>
            }
          </div>
          @if (isOpen) {
            @for (task of group.rows; track task.wo_task_id) {
              <div class="orb-row">
                <ion-item [button]="store.canWrite" [detail]="false" (click)="openTaskModal(task)">
                  <ion-label class="ion-text-wrap">
                    <h3>{{ task.task_name }}</h3>
                    @if (task.mp_task_details) {
                      <p class="details">{{ task.mp_task_details }}</p>
                    }
                    @if (task.wo_task_remark) {
                      <p>{{ task.wo_task_remark }}</p>
                    }
                    <p class="signs">
                      @if (scans[task.wo_task_man_scan]; as icon) {
                        <ion-icon aria-hidden="false" [name]="icon" [attr.aria-label]="'TASK_P.SCAN' | translate" />
                      }
                      @if (takesReading(task)) {
                        <ion-icon aria-hidden="false" name="speedometer-outline" [attr.aria-label]="'READING' | translate" />
                        {{ task.reading | quantity }} {{ task.reading === null ? '' : task.parameter_unit }}
                      }
                    </p>
                  </ion-label>
                  @if (!hasButtons && results[task.task_result_code]; as result) {
                    <ion-icon
                      slot="end"
                      aria-hidden="false"
                      [name]="result.icon"
                      [color]="result.color"
                      [attr.aria-label]="result.label | translate"
                    />
                  }
                </ion-item>
                @if (store.canWrite) {
                  @if (hasButtons) {
                    <app-task-button [task_result_code]="task.task_result_code" (taskResultChanged)="saveFeedbackTask($event, task)" />
                  }
                  <ion-button fill="clear" [attr.aria-label]="'MORE' | translate" (click)="openMore(group, task)">
                    <ion-icon slot="icon-only" name="ellipsis-vertical" />
                  </ion-button>
                }
              </div>
            }
          }
        </div>
      }
    }
    @if (filtered && !filtered.size) {
      <app-loading-status [loading_status]="0" [noResult]="true" />
    }
  `,
})
export class WorkOrderTasksComponent implements OnInit {
  private barcodeScanner = inject(BarcodeScannerService);
  private dialogCtrl = inject(DialogService);
  private recorder = inject(TaskRecorder);
  private taskScans = inject(TaskScans);
  private settings = inject(WorkOrderSettings);
  private steps = inject(WorkOrderSteps);
  exe = inject(WoExeService);
  store = inject(WorkOrderStore);

  /**
   * A template reaches only members of its class, so these imports and constants are handed on
   * here.
   */
  filters = filters;
  scans = scanIcons;
  results = resultIcons;
  takesReading = takesReading;
  /** The place of the group that is open. */
  shownGroup?: number;
  /** Places of the groups that the filter shows; nothing: all. They were chosen with the filter: no group goes while somebody works on it. */
  filtered?: Set<number>;

  ngOnInit() {
    const { exe } = this;
    // The filter is left over from the last visit. One by scan would go by a code that may belong
    // to another work order, so it falls back to all; notDone stays and is worked out anew for
    // these groups.
    if (exe.filterTask === 'taskQRcode') exe.filterTask = 'all';
    this.filter();
  }

  /**
   * Read from the store each time, so the list follows its data. shownGroup and filtered hold
   * places in this array and are right only as long as the groups keep their order.
   */
  get groups(): WorkOrderTaskGroup[] {
    return this.store.data.tasks;
  }
  /**
   * The link to the register needs the bare code: for the work order's own asset 'P 101 Feed pump'
   * it is its asset_code, 'P 101', for others what splitLabel finds in the text.
   */
  codeOf(group: WorkOrderTaskGroup): string {
    return assetCodeOf({ group, wo: this.store.data.item });
  }
  taskDone({ rows }: WorkOrderTaskGroup): boolean {
    // A group without rows counts as done, as every is true of an empty array, so the filter
    // notDone leaves it out.
    return rows.every(({ task_result_code }) => task_result_code !== TaskResult.notDone);
  }
  /** Results are given in the list itself. */
  get hasButtons(): boolean {
    // When this is true the template leaves out the icon of the result, as the button shows it
    // already.
    return this.store.canWrite && this.settings.hasQuickResults(this.store.data.item.type_code);
  }
  /**
   * One group at most is open: a tap on another closes the first, a second tap on the same one
   * leaves none.
   */
  toggleGroup(place: number) {
    this.shownGroup = this.shownGroup === place ? undefined : place;
  }

  async taskShown(filter: (typeof filters)[number]['id']) {
    if (filter === 'taskQRcode') {
      // The scan comes before the filter changes, so that giving it up leaves the list as it was.
      const code = await this.barcodeScanner.scan();
      if (!code) return;
      // This counts as the scan of a label too: a task of this asset that asks for the asset's
      // label can then be recorded without scanning it again.
      this.taskScans.remember(code, this.store.wo_id);
    }
    // Has to be set before the call below, which reads it from there.
    this.exe.filterTask = filter;
    this.filter();
  }
  private filter() {
    const { exe, store } = this;
    // One test for each value of filterTask; a new filter needs its entry here as well as in the
    // list of chips.
    const fits = {
      all: () => true,
      notDone: (group: WorkOrderTaskGroup) => !this.taskDone(group),
      taskQRcode: (group: WorkOrderTaskGroup) => isAssetCode(exe.last_qr_code, { group, wo: store.data.item }),
    }[exe.filterTask];
    // Groups that don't fit give an empty array, which flatMap drops: if the first and third of
    // three fit, the set holds 0 and 2. An empty set means that none fits and shows the note of no
    // result, whereas undefined shows them all.
    this.filtered = exe.filterTask === 'all' ? undefined : new Set(this.groups.flatMap((group, i) => (fits(group) ? i : [])));
  }

  // ---------- results ----------

  /** Nothing when it may not be recorded: the work has to start first, another task comes before it, or its label was not scanned. */
  private async passed({ wo_task_id }: WorkOrderTask): Promise<TaskPlace | undefined> {
    // Comes first because it may take a while; the task is looked up by its id only afterwards, so
    // the place and the tasks before it are those of the present data.
    if (!(await this.steps.ensureStarted())) return undefined;
    const place = placeOf(this.store.data.item, this.groups, wo_task_id!);
    if (!place) return undefined;
    // Judged before the label is asked for, so nobody scans for a task that has to wait anyway.
    if (isTooEarly(place, this.settings.taskOrder)) {
      await this.dialogCtrl.alert('WO_P.DIALOG.PREVIOUS_TASKS_NOT_DONE');
      return undefined;
    }
    // Tags are not asked for here: a task that needs one passes, and isDue still tells that it is
    // missing.
    return (await this.taskScans.passLabel(place)) ? place : undefined;
  }
  async openTaskModal(task: WorkOrderTask) {
    // Without the right to write a tap ends here, before the work could be started by it.
    if (this.store.canWrite && (await this.passed(task))) await this.showTaskModal(task);
  }
  private showTaskModal({ wo_task_id }: WorkOrderTask) {
    // Only the id is handed over; the dialog finds the task in the store by itself and can go on
    // to the next one.
    return this.dialogCtrl.open(WorkOrderTaskComponent, { store: this.store, wo_task_id });
  }
  /** A tag, a reading, a photo or a remark is entered in the task itself. */
  async saveFeedbackTask(code: 1 | 3, task: WorkOrderTask) {
    const place = await this.passed(task);
    if (!place) return;
    // A label is settled by now, so what can still be due is a tag. The tapped code is not passed
    // on to the dialog: the result is chosen there, together with what else the task asks for.
    if (this.taskScans.isDue(place) || !isTapEnough(task)) await this.showTaskModal(task);
    else await this.run(() => this.recorder.record(this.store, task, code));
  }

  /** The screen stays free: the call ends as soon as the phone has stored the change. */
  private run(call: () => Promise<unknown>): Promise<boolean> {
    // The boolean tells whether the call succeeded. setEqpNotAvailable asks its question only
    // after true, and write asks for the text again after false.
    return this.dialogCtrl.run(call, { overlay: false });
  }

  async openMore(group: WorkOrderTaskGroup, task: WorkOrderTask) {
    // The answers are numbered by this order: REMARKS is selection1, the other selection2. Whoever
    // moves or inserts a choice has to change the two lines that compare them.
    const choices = ['REMARKS', 'TASK_P.EQUIPMENT_NOT_AVAILABLE'] as const;
    const choice = await this.dialogCtrl.stdSelections('TASK', task.task_name, ...choices, 'CANCEL');
    if (choice === 'selection1') await this.feedabckTask(task);
    if (choice === 'selection2') await this.setEqpNotAvailable(group, task);
  }
  private feedabckTask(task: WorkOrderTask) {
    // The task goes along as the list shows it, so the remark that the user started from is known
    // beside the new one.
    const send = (remark: string) => this.recorder.recordRemark(this.store, task, remark);
    return this.write('REMARKS', task.task_name, task.wo_task_remark, send);
  }
  private async setEqpNotAvailable({ asset_id }: WorkOrderTaskGroup, task: WorkOrderTask) {
    const { dialogCtrl, recorder, store } = this;
    // Taken before anything is recorded: the text that goes to the other tasks is the one from
    // when the choice was made, even if the task changes while the question is open.
    const remark = task.wo_task_remark;
    // The order matters: this task gets its result first, and only then are the open ones counted.
    // If recording fails or none is left, the question about the whole asset is not asked.
    if (!(await this.run(() => recorder.record(store, task, TaskResult.notAvailable))) || !recorder.openTasks(store, asset_id).length)
      return;
    // With no, the result of the one task stays and the others are left as they are.
    if (!(await dialogCtrl.ask('WO_P.DIALOG.WANT_ALL_TASK_NOT_AVAILABLE', { header: 'CONFIRM', cancel: 'NO' }))) return;
    await this.run(() => recorder.recordNotAvailable(store, asset_id, task, remark));
  }

  /** Feedback on one asset of the round. */
  writeFeedBack(group: WorkOrderTaskGroup) {
    // Feedback is sent for the work order as a whole, so the asset is put in front of the text, as
    // in 'V 20 Valve: leaks'.
    const send = (typed: string) => this.store.sendFeedback(`${group.asset}: ${typed}`);
    return this.write('FEEDBACK', 'INPUT_ASSET_FEEDBACK', '', send);
  }
  /** Asks for a text. A full phone can't keep it: then it is asked for again, with the text in its field. */
  private async write(header: string, message: string, text: string, send: (text: string) => Promise<unknown>): Promise<void> {
    // The last argument fills the field: the present remark at first, and what was typed when it
    // has to be asked again.
    const entered = await this.dialogCtrl.stdPrompt(header, message, 'CONFIRM', 'CANCEL', '', text);
    // Calls itself with the entered text, not the one it began with, so nothing typed is lost. It
    // ends when the text has been sent or the user cancels.
    if (entered && !(await this.run(() => send(entered.inputted_text)))) await this.write(header, message, entered.inputted_text, send);
  }
}
