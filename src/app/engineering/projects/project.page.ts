/*
 * Shows and edits a project, lists its work orders, costs, documents and attachments, and offers
 * the steps that move it to another status. Two conditions govern the page: whether the user may
 * write and whether the project is over. Together they lock the sections, while single fields are
 * locked by the second alone. The steps go to ProjectsService, and rows open on pages of their
 * own.
 */
import { Component, inject } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import type { Step } from '../../shared/page/steps.component';
import RecordEditPage from '../../shared/records/record-edit.page';
import { RecordFrameComponent } from '../../shared/records/record-frame.component';
import { UI } from '../../shared/ui';
import { isEmpty } from '../../shared/values';
import { EngineeringSettings } from '../engineering-settings';
import { PROJECT_STATUS, ProjectSections, ProjectsService, isOver } from './projects.service';

/** A project from its first word to its closure, with the work that is done for it. */
@Component({
  selector: 'app-projects',
  imports: [UI, RecordFrameComponent],
  template: `
    <app-record-frame [page]="this">
      @if (item && id) {
        @if (item.project_feedback) {
          <ion-item-divider>{{ 'FEEDBACK' | translate }}</ion-item-divider>
          <app-text class="orb-card orb-page" [text]="item.project_feedback" />
        }
        <app-lines
          heading="WORK_ORDERS"
          [rows]="sections.work_orders"
          [canEdit]="canAddWork"
          [(section)]="section"
          (add)="addWork()"
          (open)="nav.navigateForward(['/maintenance/work-order-execute', $event.wo_id])"
        >
          <ng-template [rowOf]="sections.work_orders" let-wo>
            <ion-label class="ion-text-wrap">
              <h2>{{ wo.wo_id }} {{ wo.wo_name }}</h2>
              <p>{{ wo.asset }}</p>
              <app-badge-status [status]="wo.wo_status" />
            </ion-label>
          </ng-template>
        </app-lines>
        <app-lines
          heading="COSTS"
          [rows]="sections.costs"
          [fixed]="locked"
          [(section)]="section"
          (open)="openBelow('costs', $event.asset_code)"
        >
          <ng-template [rowOf]="sections.costs" let-row>
            <ion-label class="ion-text-wrap">{{ row.asset_code }} {{ row.asset_name }}</ion-label>
          </ng-template>
        </app-lines>
        <app-lines
          heading="DOCUMENTS"
          [rows]="sections.documents"
          [fixed]="locked"
          [(section)]="section"
          (open)="openBelow('documents', $event.document_release_id)"
        >
          <ng-template [rowOf]="sections.documents" let-row>
            <ion-label class="ion-text-wrap">{{ row.document_code }} {{ row.document_name }}</ion-label>
          </ng-template>
        </app-lines>
        <app-attachments
          kind="projects"
          [item_id]="item.project_code"
          [about]="'PROJECTS' | translate"
          [attachments]="sections.attachments"
          [showGetPictureBtn]="settings.album"
          [readonly]="locked"
          [page]="this"
        />
        @if (!locked) {
          <div class="orb-card">
            <ion-item routerLink="/maintenance/history-list" [queryParams]="{ project_code_exact: item.project_code }">
              {{ 'HISTORY' | translate }}
            </ion-item>
          </div>
        }
      }
    </app-record-frame>
  `,
})
export default class ProjectsPage extends RecordEditPage {
  private projectsService = inject(ProjectsService);
  nav = inject(NavController);
  settings = inject(EngineeringSettings);
  /**
   * Only narrows the inherited field's type. Without declare, the class could define the field
   * anew and overwrite what the base class had put there.
   */
  declare sections: ProjectSections;
  /** The group that is open: none at first. */
  section = '';

  /**
   * Inside the getter the bare name means the imported function, so this is no recursion. It needs
   * a loaded item.
   */
  get isOver(): boolean {
    return isOver(this.item!);
  }
  /** Costs, documents and files can only be read. A writer may still change the free fields of a project that is over. */
  get locked(): boolean {
    return !this.canWrite || this.isOver;
  }
  /**
   * Doesn't look at canWrite: the workflow for creating work orders is enough, as long as the
   * project isn't over.
   */
  get canAddWork(): boolean {
    return this.userService.getWorkflow(this.settings.workflows.createWorkOrder) > 0 && !this.isOver;
  }
  /**
   * With status 6, "project_name" is locked and "project_ff_3" is not. The field cards in
   * projects.ts follow the same rule, so change both together.
   */
  protected override isFieldLocked(field: string): boolean {
    return this.isOver && !field.startsWith('project_ff_');
  }

  /** The reason for cancelling that the server has already: the next try sends only what failed after it. */
  private reason = '';
  override get steps(): Step[] {
    // Taking isOver from this runs its getter, so item must be set even for a new project without
    // an id.
    const { canWrite, isOver, item, projectsService } = this;
    if (!this.id || isOver) return [];
    const code = item!.project_code;
    const { project_start_date, project_planned_end_date, project_adjusted_end_date } = item!;
    // One empty date of the three is enough to disable closing and cancelling; submitting and
    // validating don't depend on them.
    const disabled = [project_start_date, project_planned_end_date, project_adjusted_end_date].some(isEmpty);
    const toast = 'DIALOG.SUCCESSFULLY_UPDATED';
    // The outer call fixes the status, the inner one runs when the step is taken and reads the
    // item at that moment. The update carries the whole record: moveOn(5) sends all the fields of
    // the item with project_status 5.
    const moveOn = (project_status: number) => () => projectsService.update(code, { ...this.item!, project_status });
    return [
      {
        label: 'SUBMIT',
        color: 'warning',
        shown: canWrite,
        signs: () => this.item!.project_status, // if somebody has validated it meanwhile, the user looks before he takes it back
        toast,
        call: moveOn(PROJECT_STATUS.submitted),
      },
      {
        label: 'PROJECT_P.VALID',
        color: 'success',
        shown: this.userService.getWorkflow(this.settings.workflows.validateProject) > 0,
        toast,
        call: moveOn(PROJECT_STATUS.onGoing),
      },
      {
        label: 'PROJECT_P.CLOSE',
        color: 'danger',
        shown: canWrite,
        disabled,
        confirm: 'DIALOG.ARE_YOU_SURE',
        toast,
        call: () => projectsService.close(code),
      },
      {
        label: 'PROJECT_P.CANCEL',
        color: 'danger',
        shown: canWrite,
        disabled,
        reason: { title: 'CANCELLATION', message: 'DIALOG.INPUT_REASON_CANCEL' },
        toast,
        // The reason is stored before the cancellation. If storing fails, this.reason stays
        // unchanged and the next try sends both. If only the cancellation fails, a next try with
        // the same text goes straight to it, while a changed text is stored again first.
        call: async (reason: string) => {
          if (reason !== this.reason) await projectsService.patch(code, 'project_feedback', reason);
          // Must come after the await, or a failed patch would count as done and the reason would
          // be missing on the server.
          this.reason = reason;
          return projectsService.cancel(code);
        },
      },
    ];
  }

  /**
   * Work orders refer to the project by its project_id, not by the code that the steps use.
   */
  addWork() {
    this.nav.navigateForward('/maintenance/work-order-create', { queryParams: { wo_project_id: this.item!.project_id } });
  }
  /**
   * The row's key is the last part of the path: project "P7" with asset "A12" leads to
   * /engineering/projects/P7/costs/A12.
   */
  openBelow(section: 'costs' | 'documents', row: string | number) {
    this.nav.navigateForward(['/engineering/projects', this.id!, section, row]);
  }
}
