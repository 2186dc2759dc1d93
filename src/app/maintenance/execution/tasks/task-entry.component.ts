/*
 * Takes one task from the scan of its tag to a stored result. The page hands over an id, and the
 * task is looked up through the page at each read, so template and methods work on what the page
 * has now. A result button starts changeTaskStatus: a typed reading is saved, isReady asks for
 * what is missing, and record or setEqpNotAvailable keeps the result. After that comes a
 * follow-up, the next task or the end of the dialog. The typed remark and new files are held here
 * meanwhile.
 */
import { Component, ElementRef, Input, OnDestroy, ViewChild, inject } from '@angular/core';
import { IonModalToken } from '@ionic/angular/common';
import { DialogService, leaveField } from '../../../core/dialog.service';
import { Id } from '../../../core/id';
import { UserService } from '../../../core/user.service';
import { Api } from '../../../services/api';
import { Attachment } from '../../../services/attachment';
import { NativeAttachmentsService } from '../../../services/native-attachments';
import { NfcService } from '../../../services/device/nfc';
import { RfidService } from '../../../services/device/rfid';
import { taskResultLabels } from '../../../services/records/status';
import { TaskResult, TaskResultCode, WorkOrderTask } from '../../../services/records/work-order';
import { WorkOrderService } from '../../../services/records/work-order.service';
import { Field } from '../../../shared/form/field';
import { freeFields } from '../../../shared/form/free-fields';
import { LineFieldsComponent, SaveField } from '../../../shared/lines/line-fields.component';
import { UI } from '../../../shared/ui';
import { rights } from '../../rights';
import { resultIcons } from '../../task-icons';
import { WorkOrderSettings } from '../../work-order-settings';
import { CollectTaskModelPage } from '../collect-task-modal.page';
import { CopiedPipe } from '../copied.pipe';
import { TaskOptionsComponent } from './task-options.component';
import { TaskPictureComponent } from './task-picture.component';
import { TaskReadingComponent } from './task-reading.component';
import { TaskRecorder } from './task-recorder';
import { TaskPlace, assetCodeOf, missingFor, takesReading } from './task-rules';
import { TaskScans } from './task-scans';
import type { WorkOrderTaskComponent } from './work-order-task.component';

/** Where the outcome of one task is entered. Until its tag is read it can only be looked at. */
@Component({
  selector: 'app-task-entry',
  imports: [UI, CopiedPipe, LineFieldsComponent, TaskOptionsComponent, TaskPictureComponent, TaskReadingComponent],
  styles: `
    :host {
      display: contents;
    }
    .orb-card {
      margin-top: 0;
    }
    .body {
      display: flex;
      flex-direction: column;
      min-height: 100%;
      padding-top: var(--orb-3);
    }
    .results {
      display: grid;
      grid-template-columns: 1fr 1fr;
      margin-top: auto;
      padding-block: var(--orb-3);
      background: var(--ion-background-color);
    }
    .results ion-button {
      min-width: 0;
      min-height: 48px;
    }
    .results .whole {
      grid-column: 1 / -1;
      min-height: 56px;
    }
    /* Within the thumb's reach, unless that leaves too little room. */
    ion-content {
      container-type: size;
    }
    @container (min-height: 600px) {
      .results {
        position: sticky;
        bottom: 0;
        z-index: 3;
        border-top: 1px solid var(--orb-line);
      }
    }
  `,
  template: `
    <ion-content>
      @if (place; as place) {
        @let task = place.task;
        <div class="body">
          <ion-item-divider>
            <ion-label class="ion-text-wrap">{{ place.group.asset }}</ion-label>
            <ion-badge slot="end" color="danger">{{ place.at + 1 }}/{{ place.group.rows.length }}</ion-badge>
          </ion-item-divider>
          <div class="orb-card">
            <ion-item>
              <ion-label class="ion-text-wrap">
                <h2>{{ task.task_id }} {{ task.task_name }}</h2>
                @if (task.mp_task_details) {
                  <app-text [text]="task.mp_task_details" />
                }
                @if (task.mp_task_req_pic === 1) {
                  <p>{{ 'TASK_P.PICTURE_IS_REQUIRED' | translate }}</p>
                }
              </ion-label>
            </ion-item>
            @if (task.mp_task_attachment) {
              <app-task-picture [name]="task.mp_task_attachment" />
            }
            <app-task-options [store]="page.store" [task]="task" />
            <app-line-fields [line]="task | copied" [fields]="fields" [saveField]="saveField" [readonly]="!page.store.canWrite" />
          </div>
          @if (scans.isDue(place)) {
            <div class="orb-actions">
              @if (task.wo_task_man_scan === 2) {
                <ion-button
                  expand="block"
                  [color]="rfid.status === 'stopped' ? undefined : 'danger'"
                  [disabled]="rfid.status !== 'stopped'"
                  (click)="scans.readRfid(place)"
                >
                  @if (rfid.status === 'stopped') {
                    <ion-icon slot="start" name="radio-outline" />
                  } @else {
                    <ion-spinner slot="start" aria-hidden="true" />
                  }
                  {{ (rfid.status === 'stopped' ? 'DIALOG.CLICK_TO_SCAN_RFID_TAG' : 'DIALOG.SCANNING_RFID_TAG') | translate }}
                </ion-button>
              } @else {
                <ion-button expand="block" [color]="nfc.btnColor" (click)="scans.readNfc(place)">
                  <ion-icon slot="start" name="radio-outline" />
                  {{ (nfc.isScanning ? 'DIALOG.STOP_TO_SCAN_NFC_TAG' : 'DIALOG.CLICK_TO_SCAN_NFC_TAG') | translate }}
                </ion-button>
              }
            </div>
          } @else {
            @if (takesReading(task)) {
              <app-task-reading [page]="page" [wo_task_id]="wo_task_id" />
            }
            <div class="orb-card remark">
              @if (task.wo_task_remark && hasNewRemark) {
                <ion-item>
                  <ion-label class="ion-text-wrap">
                    <p>{{ task.wo_task_result_updater || ('REMARK' | translate) }} {{ task.wo_task_result_time | convertDatetime }}</p>
                    <app-text [text]="task.wo_task_remark" />
                  </ion-label>
                </ion-item>
              }
              <app-form [fields]="remarkField" [item]="this" />
            </div>
            <app-attachments
              kind="wo_task"
              [item_id]="wo_task_id"
              [wo_id]="page.store.wo_id"
              [attachments]="files"
              [showGetPictureBtn]="settings.album"
            />
            @if (settings.collectsTasks) {
              <div class="orb-actions">
                <ion-button fill="outline" color="medium" (click)="openTaskCollectModal(place)">{{
                  'MP_P.COLLECT_TASK' | translate
                }}</ion-button>
              </div>
            }
            <div class="orb-actions results">
              @for (code of offered(task); track code) {
                <ion-button
                  [class.whole]="code === TaskResult.done && !task.mp_task_ff_clickable"
                  [color]="results[code]?.color ?? 'primary'"
                  [disabled]="page.isBusy"
                  [fill]="code === TaskResult.done ? 'solid' : 'outline'"
                  (click)="changeTaskStatus(code)"
                >
                  {{ labels[code] | translate }}
                </ion-button>
              }
            </div>
          }
        </div>
      }
    </ion-content>
  `,
})
export class TaskEntryComponent implements OnDestroy {
  private api = inject(Api);
  /**
   * The modal this entry stands in. It is dismissed once the open tasks of an asset were recorded
   * together.
   */
  private dialog = inject(IonModalToken);
  private dialogCtrl = inject(DialogService);
  private host: HTMLElement = inject(ElementRef).nativeElement;
  private native = inject(NativeAttachmentsService);
  private recorder = inject(TaskRecorder);
  private userService = inject(UserService);
  private woService = inject(WorkOrderService);
  nfc = inject(NfcService);
  rfid = inject(RfidService);
  scans = inject(TaskScans);
  settings = inject(WorkOrderSettings);
  @Input({ required: true }) page!: WorkOrderTaskComponent;
  @Input({ required: true }) wo_task_id!: Id;
  @ViewChild(LineFieldsComponent) private form?: LineFieldsComponent<WorkOrderTask>;
  @ViewChild(TaskOptionsComponent) private options?: TaskOptionsComponent;
  /**
   * Undefined while a scan is due or when the task takes no reading, so it has to be tested before
   * use. The form and the options above are drawn whenever there is a place.
   */
  @ViewChild(TaskReadingComponent) private reading?: TaskReadingComponent;
  labels = taskResultLabels;
  results = resultIcons;
  takesReading = takesReading;
  TaskResult = TaskResult;

  /** What stands in the field for the remark, and isn't stored yet. */
  private typed?: string;
  /**
   * Becomes true when a result was held back for lack of a remark. Nothing in this class sets it
   * back, so the field stays marked as required.
   */
  remarkRequired = false;
  /**
   * The form gets this component as its item, so the key 'remark' reads and writes the getter and
   * setter below. Being a function, it works out `required` anew at each call.
   */
  remarkField = (): Field<TaskEntryComponent>[] => [
    { key: 'remark', label: 'REMARK', kind: 'area', required: this.remarkRequired || this.place!.task.req_remarks === 1 },
  ];
  /** Files of this task. When it is left they join those of the work order. */
  files: Attachment[] = [];
  /** The customer's own fields. */
  fields = freeFields('wo_task');
  /**
   * An arrow function, because it is handed to another component and still needs this `this`. Page
   * and id are taken before the wait, so the answer goes to the task it was sent for. The store
   * changes only after the patch has succeeded.
   */
  saveField: SaveField<WorkOrderTask> = async (values, field) => {
    const { page, wo_task_id } = this;
    const value = values[field];
    await this.woService.patchTaskFreefield(page.store.wo_id, wo_task_id, field, value);
    page.store.setTask(wo_task_id, { [field]: value });
  };

  constructor() {
    // Passed as a function because the inputs aren't set yet in the constructor: hasNewRemark
    // reads the page through `stored`, and would fail if it were evaluated here.
    this.dialogCtrl.guard(() => this.hasNewRemark);
  }
  ngOnDestroy() {
    // A scan started for this task must not go on once its entry is gone. The files below are
    // handed over without waiting, so their uploads may end after the component is destroyed.
    this.nfc.stopScan();
    this.files.forEach((file) => this.tell(file));
  }
  /** Whoever chooses among the plan's options only says that it is done, or can't be. */
  offered({ mp_task_ff_clickable }: WorkOrderTask): TaskResultCode[] {
    // The order is that of the buttons in the two-column grid. Of the five codes, four fill two
    // rows and `done` takes a whole row at the end; with options to choose from, the two codes
    // stand side by side.
    const { notDone, done, issueFixed, problemFound, notAvailable } = TaskResult;
    return mp_task_ff_clickable === 1 ? [notAvailable, done] : [notDone, notAvailable, issueFixed, problemFound, done];
  }
  /**
   * Undefined when the page doesn't find the id; the template then draws nothing. The methods
   * behind the buttons can therefore rely on a place when they start.
   */
  get place(): TaskPlace | undefined {
    return this.page.placeOf(this.wo_task_id);
  }
  /**
   * A missing remark counts as an empty text, so typing something and deleting it again on a task
   * without a remark leaves nothing new.
   */
  private get stored(): string {
    return this.place?.task.wo_task_remark ?? '';
  }
  /**
   * Only undefined falls back to the stored remark. With 'ok' stored and the field emptied, typed
   * is '' and the remark is '', not 'ok'.
   */
  get remark(): string {
    return this.typed ?? this.stored;
  }
  set remark(typed) {
    this.typed = typed;
  }
  /**
   * Compares texts instead of asking whether something was typed: whoever types the stored remark
   * again has nothing to lose.
   */
  get hasNewRemark(): boolean {
    return this.remark !== this.stored;
  }

  /** A file that has arrived, or still does, joins those of the work order as soon as the page below is drawn. */
  private async tell(file: Attachment) {
    const { store } = this.page;
    // A file without an id counts only if it is still on its way and its upload succeeds. A failed
    // upload becomes undefined, so the file isn't added and no rejection is left unhandled. The
    // await also puts off the push until ngOnDestroy has returned, even for a file that has its
    // id.
    const hasArrived = await (file.id || (this.native.isLeaving(file) && this.upload(file).catch(() => undefined)));
    if (hasArrived) store.data.attachments.push(file);
  }
  private upload(file: Attachment): Promise<Attachment> {
    return this.native.uploadAttachment(file, 'wo_task', this.wo_task_id, { wo_id: this.page.store.wo_id });
  }

  // ---------- results ----------

  changeTaskStatus(code: TaskResultCode) {
    // The whole course, questions included, runs as one action of the page. That is why
    // reading.save is called directly here, while the save button of the reading goes through
    // page.once itself.
    return this.page.once(async () => {
      // This must come before isReady: missingFor is given the task, the remark and the photo, so
      // it can't know of a reading that is only typed. A reading that is refused or not kept stops
      // the result.
      if (code === TaskResult.done && this.reading && !(await this.reading.save())) return; // what is typed there goes with it
      // The form is checked first, so nobody is asked for a photo or a remark while a field still
      // has to be corrected.
      if (!this.form!.isUnderstood() || !(await this.isReady(code))) return;
      await (code === TaskResult.notAvailable ? this.setEqpNotAvailable() : this.record(code));
    });
  }
  /** Asks for what the result still lacks. A photo waits on the phone like every file; the result doesn't wait for it. */
  private async isReady(code: TaskResultCode): Promise<boolean> {
    const { remark, files, page } = this;
    // One lack is named at a time. Only files with the source 'Camera' count as the photo; a file
    // from elsewhere doesn't meet the demand.
    const missing = missingFor(code, this.place!.task, { remark, hasPhoto: files.some(({ sourcefrom }) => sourcefrom === 'Camera') });
    if (missing === 'reading') await this.dialogCtrl.alert('WO_P.DIALOG.PLEASE_INPUT_PARAMETER_TASK', 'OK');
    if (missing === 'remark') {
      // The field is marked and gets the focus, and the method ends with false: the user writes
      // the remark and presses the result again.
      this.remarkRequired = true;
      this.host.querySelector<HTMLTextAreaElement>('.remark textarea')!.focus();
    }
    // Here true means that nothing is missing; after the alert or the focus above it is false.
    if (missing !== 'photo') return !missing;
    const photo = await this.native.getPicture('wo_task', '', this.wo_task_id, { wo_id: page.store.wo_id });
    // Without a picture there is no result either, and the task stays as it is.
    if (!photo) return false;
    // Added before the upload starts, so it is listed at once and hasPhoto holds at the next
    // attempt. The upload isn't awaited; if it fails, the user is told, and the result is recorded
    // all the same.
    files.push(photo);
    this.upload(photo).catch((e) => this.native.tellWaiting(e));
    return true;
  }

  private async record(code: TaskResultCode) {
    const { page } = this;
    // Taken before anything is stored, because followUp and page.next need the place this result
    // was given at.
    const place = this.place!;
    // Hands over `typed`, not `remark`: undefined tells the recorder that nothing was written
    // here, so it sends the newest remark of the task instead of an older one seen on this screen.
    const record = () => this.recorder.record(page.store, place.task, code, this.typed);
    // When this fails the typed remark is kept and the task stays open for another try.
    if (!(await this.dialogCtrl.run(record, { overlay: false }))) return;
    // Has to happen before mayLeave, or the remark just recorded could still count as unsaved.
    this.typed = undefined;
    // The result is already kept at this point; a no only means that the user stays on this task.
    if (!(await this.mayLeave())) return;
    const mayFollow = code === TaskResult.problemFound && !this.api.isSilent; // without a network nothing can follow yet
    if (mayFollow && (await this.followUp(place))) return;
    await page.next(place);
  }
  /** True when the task is left for a new request or work order. */
  private async followUp(place: TaskPlace): Promise<boolean> {
    const { dialogCtrl, page, settings, userService } = this;
    // Any value of the right other than 2 means no question at all, and record goes on to the next
    // task.
    if (userService.getUserRight(rights.requests) !== 2) return false;
    // Without this workflow only a request can follow, so a yes or no is enough. With it, the user
    // picks between a work order and a request.
    if (!userService.getWorkflow(settings.workflows.followUp)) {
      const wanted = await dialogCtrl.ask('WO_P.DIALOG.WANT_TO_CREATE_FOLLOW_UP_REQUEST', { header: 'CONFIRM' });
      if (wanted) await page.createRequest(place);
      return wanted;
    }
    const choices = ['WO_P.CREATE_FOLLOW-UP_WORK_ORDER', 'MR_P.CREATE_MAINTENANCE_REQUEST'] as const;
    const choice = await dialogCtrl.stdSelections('CONFIRM', 'WANT_TO_CREATE', ...choices, 'CANCEL');
    // 'selection1' is the first of the choices, the work order; any other choice opens a request.
    // An empty answer opens nothing and returns false, so the next task follows.
    if (choice) await (choice === 'selection1' ? page.createWorkOrder(place) : page.createRequest(place));
    return !!choice;
  }

  /** Where other tasks of the asset are open, the user is asked whether that is the result of them all. */
  private async setEqpNotAvailable() {
    const { page, remark } = this;
    const { task, group } = this.place!;
    // This task is left out by reference, so the place and the store must hand out the same row
    // object.
    const others = this.recorder.openTasks(page.store, group.asset_id).filter((row) => row !== task);
    const question = 'WO_P.DIALOG.WANT_ALL_TASK_NOT_AVAILABLE';
    // With no other open task this is 0 and nobody is asked. With three open tasks, this one
    // included, there are two others and the question appears. Both 0 and a no lead to a result
    // for this task alone.
    const all = others.length && (await this.dialogCtrl.ask(question, { header: 'CONFIRM', cancel: 'NO' }));
    if (!all) return this.record(TaskResult.notAvailable);
    const record = () => this.recorder.recordNotAvailable(page.store, group.asset_id, task, remark);
    // On failure the remark stays typed and the dialog stays open.
    if (!(await this.dialogCtrl.run(record, { overlay: false }))) return;
    this.typed = undefined;
    // The modal closes instead of moving on with page.next, as the result was recorded for all
    // open tasks of the asset together.
    await this.dialog.dismiss();
  }

  /** What is entered but not stored would be lost with the task. A field or an option that got no answer goes again. */
  private async mayLeave(): Promise<boolean> {
    const { dialogCtrl } = this;
    // Comes before `changed` is read, so that a value still being edited can be counted among the
    // changes.
    leaveField();
    const forms = [this.form!, this.options!].filter(({ changed }) => changed);
    // Whether storing succeeded isn't looked at here: what remains unsaved shows in isModalDirty
    // below, and only then is the user asked.
    if (forms.length) await dialogCtrl.run(() => Promise.all(forms.map((form) => form.storeAll())));
    return !dialogCtrl.isModalDirty || dialogCtrl.askToLeave();
  }

  openTaskCollectModal(place: TaskPlace) {
    const { wo_id, wo_name } = this.page.store.data.item;
    return this.dialogCtrl.open(CollectTaskModelPage, { wo_id, wo_name, asset_code: assetCodeOf(place), wo_task_id: this.wo_task_id });
  }
}
