/*
 * Shows one archived work order read-only, with tabs for its tasks, spare parts and employees.
 * load() fetches it through HistoryService and turns the list of free fields into a single record,
 * `values`, which the template reads from `sections`. That record feeds the failure comments, the
 * validations and the free fields, while the other forms read `item`. WorkOrderSettings decides
 * whether printing, permits, losses and the steps of the analysis show. Nothing here writes to the
 * record: what is left to do is to print it or to start a follow-up, which takes its number and
 * asset along as query parameters.
 */
import { Component, Input, inject } from '@angular/core';
import { Router } from '@angular/router';
import { BasicService } from '../../core/basic.service';
import { TimeService } from '../../core/time.service';
import { url } from '../../services/api';
import { PrintService } from '../../services/device/print';
import { Field } from '../../shared/form/field';
import { freeFieldRows } from '../../shared/form/free-fields';
import { RecordPage } from '../../shared/page/record-page';
import { UI } from '../../shared/ui';
import { isEmpty } from '../../shared/values';
import { COMMENTS } from '../execution/work-order-rules';
import { resultIcons, scanIcons } from '../task-icons';
import { WorkOrderSettings } from '../work-order-settings';
import { ArchivedSections, ArchivedTask, ArchivedTaskGroup, ArchivedWorkOrder } from './history';
import { HistoryService } from './history.service';

/**
 * Looked up by keys that are put together at run time, such as `wo_valid2_by`, so the compiler
 * cannot catch a misspelt one: it reads as undefined.
 */
type Values = Record<string, any>;
/**
 * The sections as the server sends them, except that the list of free fields gives way to its one
 * record. load() has to return this shape.
 */
type Sections = Omit<ArchivedSections, 'wo_freefields'> & { values: Values };

/** A work order that has ended: what was done, by whom, and with what. */
@Component({
  selector: 'app-history',
  imports: [UI],
  styles: `
    .signs {
      display: flex;
      gap: var(--orb-2);
    }
    .signs ion-icon {
      font-size: 18px;
    }
  `,
  template: `
    <app-header heading="HISTORY">
      @if (item && settings.prints) {
        <ion-button [attr.aria-label]="'PRINT' | translate" (click)="print()">
          <ion-icon slot="icon-only" name="print-outline" />
        </ion-button>
      }
    </app-header>
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item) {
        @let page = ['/maintenance/history', wo_id];
        <h2 class="orb-heading">{{ item.wo_id }} {{ item.wo_name }}</h2>
        <div class="orb-card"><app-form [fields]="summary" [item]="item" [readonly]="true" /></div>
        @if (item.wo_description !== '') {
          <ion-item-divider>{{ 'DESCRIPTION' | translate }}</ion-item-divider>
          <app-text class="orb-card orb-page" [text]="item.wo_description ?? '–'" />
        }
        <div class="orb-actions">
          @let mayFollow = userService.getWorkflow(settings.workflows.followUp) === 1;
          <ion-button
            expand="block"
            fill="outline"
            [disabled]="!mayFollow"
            [routerLink]="mayFollow ? '/maintenance/work-order-create' : null"
            [queryParams]="{ asset: item.asset, wo_asset_id: item.asset_id, wo_previous_wo_id: item.wo_id }"
          >
            {{ 'WO_P.CREATE_FOLLOW-UP_WORK_ORDER' | translate }}
          </ion-button>
        </div>

        <ion-segment [scrollable]="true" [(ngModel)]="tab_displayed">
          <ion-segment-button value="tasks">
            <ion-label
              >{{ 'TASKS' | translate }} <span class="orb-count">{{ tasks.length }}</span></ion-label
            >
          </ion-segment-button>
          <ion-segment-button value="sp">
            <ion-label
              >{{ 'SPARE_PARTS' | translate }} <span class="orb-count">{{ sections.sp.length }}</span></ion-label
            >
          </ion-segment-button>
          <ion-segment-button value="employees">
            <ion-label
              >{{ 'EMPLOYEES' | translate }} <span class="orb-count">{{ sections.employees.length }}</span></ion-label
            >
          </ion-segment-button>
        </ion-segment>
        @if (tab_displayed === 'tasks') {
          @for (group of sections.tasks; track group) {
            @let isOpen = opened.has($index);
            <div class="orb-card">
              <ion-item button [detail]="false" [expanded]="isOpen" (click)="toggleGroup($index)">
                <ion-icon slot="start" [name]="isOpen ? 'chevron-down-outline' : 'chevron-forward-outline'" />
                <ion-label class="ion-text-wrap">
                  <h2>{{ group.asset }}</h2>
                  @if (taskDone(group)) {
                    <span class="orb-badge orb-badge-primary">{{ 'TASK_P.DONE' | translate }}</span>
                  }
                </ion-label>
              </ion-item>
              @if (isOpen) {
                @for (task of group.rows; track task) {
                  <ion-item
                    [routerLink]="page.concat('tasks', '' + (task.task_id || task.task_name))"
                    [queryParams]="{ asset: group.asset }"
                  >
                    <ion-label class="ion-text-wrap">
                      {{ task.task_id }} {{ task.task_name }}
                      <p class="signs">
                        @if (scanIcons[task.wo_task_man_scan]; as icon) {
                          <ion-icon aria-hidden="false" [name]="icon" [attr.aria-label]="'TASK_P.SCAN' | translate" />
                        }
                        @if (task.parameter) {
                          <ion-icon aria-hidden="false" name="speedometer-outline" [attr.aria-label]="'READING' | translate" />
                        }
                      </p>
                    </ion-label>
                    @if (resultIcons[task.task_result_code!]; as result) {
                      <ion-icon
                        slot="end"
                        aria-hidden="false"
                        [name]="result.icon"
                        [color]="result.color"
                        [attr.aria-label]="result.label | translate"
                      />
                    }
                  </ion-item>
                }
              }
            </div>
          }
        } @else if (tab_displayed === 'sp' && sections.sp.length) {
          <div class="orb-card">
            @for (part of sections.sp; track part) {
              <ion-item [routerLink]="page.concat('spare-parts', '' + part.sp_code)">
                <ion-label class="ion-text-wrap">{{ part.sp_code }} {{ part.sp_name }}</ion-label>
              </ion-item>
            }
          </div>
        } @else if (tab_displayed === 'employees' && sections.employees.length) {
          <div class="orb-card">
            @for (employee of sections.employees; track employee) {
              <ion-item [routerLink]="page.concat('employees', '' + employee.employee_code)">
                <ion-label class="ion-text-wrap">
                  {{ employee.employee_code }} {{ employee.employee_name }}
                  @if (time.formatHourMinute(employee.wo_worked_hour); as worked) {
                    <p>{{ 'WO_P.WORKED_HOURS' | translate }}: {{ worked }}</p>
                  }
                </ion-label>
              </ion-item>
            }
          </div>
        }

        @if (validLevels.length) {
          <ion-item-divider>{{ 'WO_P.VALIDATION' | translate }}</ion-item-divider>
          @for (level of validLevels; track level) {
            <div class="orb-card">
              <ion-item>
                <ion-label class="ion-text-wrap">
                  <h3>{{ 'WO_P.VALID_' + level | translate }}</h3>
                </ion-label>
              </ion-item>
              <app-form [fields]="validation(level)" [item]="sections.values" [readonly]="true" />
            </div>
          }
        }
        <ion-item-divider>{{ 'FEEDBACK' | translate }}</ion-item-divider>
        <app-text class="orb-card orb-page" [text]="item.wo_feedback || '–'" />
        <app-attachments kind="wo" [attachments]="sections.attachments" [readonly]="true" />
        <ion-item-divider>{{ 'FAILURE_ANALYSIS' | translate }}</ion-item-divider>
        <div class="orb-card"><app-form [fields]="analysis" [item]="item" [readonly]="true" /></div>
        @if (settings.permitsShown) {
          <app-lines
            heading="WORK_PERMITS"
            [rows]="sections.permits"
            [(section)]="section"
            (open)="router.navigate(['/maintenance/permits', $event.permit_id])"
          >
            <ng-template [rowOf]="sections.permits" let-row>
              <ion-label class="ion-text-wrap">
                {{ row.permit_id }} {{ row.permit_wp_name }}
                <div class="orb-badges"><app-badge-status type="wo_permit" [status]="row.permit_status" /></div>
              </ion-label>
            </ng-template>
          </app-lines>
        }
        @if (settings.archiveHides !== 3) {
          <ion-item-divider>{{ 'MORE' | translate }}</ion-item-divider>
          <div class="orb-card">
            <app-form [fields]="losses" [item]="item" [readonly]="true" />
            <app-form [fields]="freeFields" [item]="sections.values" [readonly]="true" />
          </div>
        }
      }
    </ion-content>
  `,
})
export default class HistoryPage extends RecordPage<ArchivedWorkOrder, Sections> {
  private basic = inject(BasicService);
  private historyService = inject(HistoryService);
  private printService = inject(PrintService);
  router = inject(Router);
  /**
   * Has to stay above `losses`: fields are initialized from top to bottom, and `losses` reads the
   * settings at once.
   */
  settings = inject(WorkOrderSettings);
  time = inject(TimeService);
  @Input() wo_id = '';
  /**
   * A function, because the type code is known only after the record has been read. The template
   * draws this form only while there is an item, which is what makes `item!` hold.
   */
  freeFields = () => freeFieldRows(this.basic.getFreefields('wo'), this.basic, { type_code: this.item!.type_code });
  /**
   * A template reaches only members of its class, so the imported icon tables are repeated here. A
   * scan number or result code without an entry draws no icon.
   */
  scanIcons = scanIcons;
  resultIcons = resultIcons;

  /**
   * The spare parts and employees tabs draw no card while their list is empty; their counters
   * still show 0.
   */
  tab_displayed: 'tasks' | 'sp' | 'employees' = 'tasks';
  /** The places of the groups of tasks that show their rows. */
  opened = new Set<number>();
  section = '';

  summary: Field<ArchivedWorkOrder>[] = [
    { key: 'asset', label: 'ASSET' },
    { key: 'wo_type', label: 'TYPE' },
    { key: 'wo_speciality', label: 'SPECIALITY' },
    { key: 'wo_priority', label: 'PRIORITY' },
    { key: 'wo_failure_time', label: 'WO_P.FAILURE_TIME', kind: 'date-time' },
    { key: 'wo_schedule_time', label: 'WO_P.SCHEDULE_TIME', kind: 'date-time' },
    { key: 'wo_target_time', label: 'WO_P.TARGET_TIME', kind: 'date-time' },
    { key: 'wo_finish_time', label: 'WO_P.FINISH_TIME', kind: 'date-time' },
    { key: 'wo_status', label: 'STATUS', badge: 'wo' },
    { key: 'wo_responsible', label: 'RESPONSIBLE' },
    { key: 'mp_code', label: 'MAINTENANCE_PLAN' },
    { key: 'wo_creation_time', label: 'CREATION_TIME', kind: 'date-time' },
    { key: 'wo_creator', label: 'CREATOR' },
    { key: 'wo_archive_time', label: 'WO_P.ARCHIVED_DATE', kind: 'date-time' },
    { key: 'wo_archiver', label: 'WO_P.ARCHIVER' },
  ];
  /** Each step of the failure's analysis, with its comment, which the server keeps beside the free fields. */
  analysis = (): Field<ArchivedWorkOrder>[] => {
    // The order matters: each step is matched by its place with a comment in COMMENTS and with a
    // flag in both settings lists. Moving one step alone would put it beside another step's
    // comment.
    const steps: Field<ArchivedWorkOrder>[] = [
      { key: 'failure_mode', label: 'WO_P.FAILURE_MODE' },
      { key: 'failiure_mechanism', label: 'WO_P.FAILURE_MECHANISM' },
      { key: 'failure_cause', label: 'WO_P.FAILURE_CAUSE' },
      { key: 'maintenance_activity', label: 'WO_P.SOLUTION_MA' },
    ];
    // Object.entries keeps the order in which the keys were written, as long as they are not whole
    // numbers. The first four entries of COMMENTS must therefore follow the order of the steps
    // above.
    const comments = Object.entries(COMMENTS);
    return steps.flatMap((step, i): Field<any>[] => {
      // Every step needs an entry here. With fewer entries than steps, `comments[i]` would be
      // undefined and taking it apart would throw.
      const [key, label] = comments[i];
      // Gives two fields for each step, so four steps make eight. For i = 1 these are the failure
      // mechanism, hidden unless `analysis[1]` is set, and the second comment, hidden unless
      // `analysisComments[1]` is set. The comment's text is passed along because it lies in
      // `values`, whereas the form's item is the work order.
      return [
        { ...step, hidden: !this.settings.analysis[i] },
        { key, label, kind: 'area', text: this.sections.values[key] ?? '', hidden: !this.settings.analysisComments[i] },
      ];
    });
  };
  /**
   * Built once with the page, so later changes to the settings don't reach it. `archiveHides` 1
   * hides the production losses and 2 the downtime; at 3 the template leaves out the whole
   * section, free fields included.
   */
  losses: Field<ArchivedWorkOrder>[] = [
    { key: 'wo_downtime', label: 'WO_P.DOWNTIME', hidden: this.settings.archiveHides === 2 },
    {
      key: 'wo_prod_losses',
      label: 'WO_P.PRODUCTION_LOSSES',
      unit: this.settings.losses.unit,
      hidden: this.settings.archiveHides === 1,
    },
  ];
  /**
   * Builds the keys from the level: 2 gives `wo_valid2_by`, `wo_valid2_time` and
   * `wo_valid2_remarks`. They are looked up in `sections.values`, not in the work order.
   */
  validation = (level: number): Field<Values>[] => [
    { key: `wo_valid${level}_by`, label: 'VALIDATOR' },
    { key: `wo_valid${level}_time`, label: 'VALIDATION_TIME' },
    { key: `wo_valid${level}_remarks`, label: 'REMARKS', kind: 'area' },
  ];

  protected async load() {
    // Takes the free fields out of the answer and passes everything else on unchanged.
    const { wo_freefields, ...archived } = await this.historyService.open(this.wo_id);
    // Without a record of free fields, `values` becomes an empty object. The comments and
    // validations can then be looked up without a check, and each simply comes out undefined.
    return { ...archived, values: wo_freefields[0] ?? {} };
  }

  /**
   * Joins the rows of all groups for the counter on the tab, which counts tasks and not groups:
   * two groups of 2 and 3 rows show 5.
   */
  get tasks(): ArchivedTask[] {
    return this.sections.tasks.flatMap(({ rows }) => rows);
  }
  toggleGroup(place: number) {
    // Set.delete tells whether the place was there. For a closed group 2 it returns false and the
    // place is added; on the next tap it returns true, and the deletion has already closed the
    // group. Places are positions in `sections.tasks`, so they match only while the groups keep
    // their order.
    if (!this.opened.delete(place)) this.opened.add(place);
  }
  taskDone({ rows }: ArchivedTaskGroup): boolean {
    // Number(null) is 0, so a missing result and a result of 0 both count as not done. Codes 1 and
    // 2 give true, 1 and null give false. A group without rows gives true, since every() holds for
    // an empty list.
    return rows.every(({ task_result_code }) => Number(task_result_code) !== 0);
  }
  get validLevels(): number[] {
    // A level shows once it has a validator; its time and remarks play no part. With validators at
    // 1 and 3 the result is [1, 3], so a gap doesn't hide the levels after it. The new array on
    // every read costs little, because the template tracks the level numbers themselves.
    return [1, 2, 3, 4].filter((level) => !isEmpty(this.sections.values[`wo_valid${level}_by`]));
  }

  print() {
    // Takes the number from the input and not from the item, though the template offers the button
    // only once the item is there and the settings allow printing.
    return this.printService.print(url`print/work_order/${this.wo_id}?from=velto`);
  }
}
