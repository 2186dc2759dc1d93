/*
 * Shows a maintenance plan with its tasks grouped by asset, the work orders that came of it and
 * its documents, and lets the plan be released. The sections arrive with the record and are
 * rendered only when they have rows. Releasing goes from the time dialog of ReleasePage, through
 * the creation helper, to the plan service. The right to release is looked up once, when the page
 * is created.
 */
import { Component, inject } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import type { Id } from '../../core/id';
import { MaintenancePlan, MpService } from '../../services/records/maintenance-plan.service';
import type { Step } from '../../shared/page/steps.component';
import { RecordFrameComponent } from '../../shared/records/record-frame.component';
import { UI } from '../../shared/ui';
import { EngineeringSettings } from '../engineering-settings';
import { ReleasePage } from './release-page';

interface PlannedTask {
  task_id: Id;
  task_name: string;
  /** 1 code, 2 RFID tag, 3 NFC tag; others: nothing is scanned */
  mp_task_man_scan: number;
  /**
   * The template turns this into a number first, so null, 0 and "0" all show no reading icon,
   * while an id such as 12 does.
   */
  parameter_id: Id | null;
}
interface PlanSections {
  /**
   * The asset is the heading of its group, and all groups share the page's one section field.
   */
  mp_tasks: { asset: string; rows: PlannedTask[] }[];
  wos: { wo_id: Id; wo_name: string; wo_schedule_time: string; wo_status: number }[];
  documents: { document_code: string; document_basename: string; document_extension: string }[];
}

/** What is serviced how often, by which tasks, and what came of it. */
@Component({
  selector: 'app-maintenance-plans',
  imports: [UI, RecordFrameComponent],
  template: `
    <app-record-frame [page]="this">
      @if (item) {
        @if (sections.mp_tasks.length) {
          <ion-item-divider>{{ 'TASKS' | translate }}</ion-item-divider>
          @for (group of sections.mp_tasks; track group) {
            <app-lines [heading]="group.asset" [rows]="group.rows" [(section)]="section">
              <ng-template [rowOf]="group.rows" let-task>
                @if (scans[task.mp_task_man_scan]; as icon) {
                  <ion-icon slot="start" aria-hidden="false" [name]="icon" [attr.aria-label]="'TASK_P.SCAN' | translate" />
                }
                <ion-label class="ion-text-wrap">{{ task.task_id }} {{ task.task_name }}</ion-label>
                @if (+(task.parameter_id ?? 0)) {
                  <ion-icon slot="end" aria-hidden="false" name="speedometer-outline" [attr.aria-label]="'READING' | translate" />
                }
              </ng-template>
            </app-lines>
          }
        }
        @if (sections.wos.length) {
          <app-lines
            heading="WORK_ORDERS"
            [rows]="sections.wos"
            (open)="nav.navigateForward(['/maintenance/work-order-execute', $event.wo_id])"
          >
            <ng-template [rowOf]="sections.wos" let-wo>
              <ion-label class="ion-text-wrap">
                <h2>{{ wo.wo_id }} {{ wo.wo_name }}</h2>
                <div class="orb-badges">
                  <span class="orb-note">{{ wo.wo_schedule_time | convertDatetime }}</span>
                  <app-badge-status [status]="wo.wo_status" />
                </div>
              </ion-label>
            </ng-template>
          </app-lines>
        }
        @if (sections.documents.length) {
          <app-lines
            heading="DOCUMENTS"
            [rows]="sections.documents"
            (open)="files.downloadDocument($event.document_code, $event.document_extension)"
          >
            <ng-template [rowOf]="sections.documents" let-document>
              <ion-label class="ion-text-wrap">{{ document.document_code }} {{ document.document_basename }}</ion-label>
            </ng-template>
          </app-lines>
        }
        <div class="orb-card">
          <ion-item routerLink="/maintenance/history-list" [queryParams]="{ mp_code_exact: item.mp_code }">
            {{ 'HISTORY' | translate }}
          </ion-item>
        </div>
      }
    </app-record-frame>
  `,
})
export default class MaintenancePlansPage extends ReleasePage<MaintenancePlan, PlanSections> {
  private mpService = inject(MpService);
  nav = inject(NavController);
  /**
   * Only the value 1 shows the step, unlike the project page, which accepts anything above 0 for
   * its workflows. The inject call works here because field initializers run while Angular creates
   * the page.
   */
  private canRelease = this.userService.getWorkflow(inject(EngineeringSettings).workflows.releasePlan) === 1;
  /**
   * Indexed by mp_task_man_scan: 2 gives "radio-outline", while 0 or a number past the end gives
   * undefined and the template leaves the icon out. The order must therefore follow the codes.
   */
  scans = [undefined, 'scan', 'radio-outline', 'phone-portrait-outline'];
  /** The asset whose tasks show: none at first. */
  section = '';

  /**
   * Reads the loaded plan straight away, so the steps may only be asked for once item is set.
   */
  override get steps(): Step[] {
    const { mp_behavior, mp_code, mp_next_date } = this.item!;
    return [
      {
        label: 'WO_P.RELEASE',
        shown: this.canRelease,
        // With behaviour "C" the dialog starts without a date; with any other it starts at the
        // plan's next date.
        ask: () => this.askTime(mp_behavior === 'C' ? '' : mp_next_date),
        // This mp_next_date is the time from the dialog and hides the plan's own value of the same
        // name, so the user's choice is what gets sent.
        call: (mp_next_date: string) => this.creation.send(() => this.mpService.releaseWorkOrder(mp_code, { mp_next_date })),
        toast: 'MP_GROUP_P.SUCCESSFULLY_RELEASED',
      },
    ];
  }
}
