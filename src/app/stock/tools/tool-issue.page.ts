/*
 * Records that a tool leaves the store or comes back, with one form for both. `type` selects an
 * entry of `kinds`, which sets the nature that is sent, the button's label and the message for a
 * refusal. `load` joins a blank movement with the tool's earlier ones, and `saveItem` sends it
 * through `move`. For a return, the page also shows the present loan, read-only.
 */
import { Component, Input, inject } from '@angular/core';
import { IonFooter } from '@ionic/angular/ion-footer';
import { HttpErrorInfo, Refusal } from '../../core/failure';
import { TimeService } from '../../core/time.service';
import { Field, isComplete } from '../../shared/form/field';
import { RecordPage } from '../../shared/page/record-page';
import { Pickers } from '../../shared/pickers/pickers';
import { UI } from '../../shared/ui';
import { once } from '../../shared/values';
import { rights } from '../rights';
import { StockSettings } from '../stock-settings';
import { isIssue, loanFields, neverLent } from './loan';
import { ToolMovement, ToolMovementNature, ToolSections, ToolService } from './tool.service';

/**
 * The keys are the values that the `type` input may have, so a new kind needs its entry here.
 */
const kinds = {
  issue: { nature: ToolMovementNature.issue, label: 'TOOL_P.ISSUE', refused: 'TOOL_P.TOOL_IS_ISSUED' },
  return: { nature: ToolMovementNature.return, label: 'TOOL_P.RETURN', refused: 'TOOL_P.TOOL_IS_RETURNED' },
};

/** Somebody takes a tool out of the store, or brings it back. */
@Component({
  selector: 'app-tool-issue',
  imports: [UI, IonFooter],
  template: `
    <app-header [heading]="('MENU.TOOLS' | translate) + ' ' + id" />
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item) {
        <div class="orb-card"><app-form [fields]="fields" [item]="item" /></div>
        @if (type === 'return') {
          <ion-item-divider>{{ 'TOOL_P.ISSUED' | translate }}</ion-item-divider>
          <div class="orb-card"><app-form [fields]="loanFields" [item]="loan" [readonly]="true" /></div>
        }
      }
    </ion-content>
    @if (item) {
      <ion-footer class="orb-actions">
        <ion-button expand="block" [disabled]="!canSave" (click)="saveItem()">{{ kind.label | translate }}</ion-button>
      </ion-footer>
    }
  `,
})
export default class ToolIssuePage extends RecordPage<ToolMovement, Pick<ToolSections, 'details'>> {
  private pickers = inject(Pickers);
  private settings = inject(StockSettings);
  private time = inject(TimeService);
  private toolService = inject(ToolService);
  protected override right = rights.tools;
  /** The tool's code. */
  @Input() id = '';
  @Input() type?: keyof typeof kinds;

  /**
   * A page opened without a type counts as an issue.
   */
  get kind() {
    return kinds[this.type ?? 'issue'];
  }
  /**
   * A function, so that the rows follow `type` and the settings whenever they are asked for. A
   * return hides the work order, and a fixed borrower can't be changed.
   */
  fields = (): Field<ToolMovement>[] => [
    {
      key: 'employee',
      id: 'tool_movement_employee_id',
      label: 'REQUESTER',
      required: true,
      readonly: this.settings.borrower.isFixed,
      pick: () => this.pickers.employee(),
    },
    { key: 'tool_movement_time', label: 'DATE_AND_TIME', kind: 'date-time' },
    {
      key: 'wo',
      id: 'tool_movement_wo_id',
      label: 'WORK_ORDER',
      required: this.settings.toolNeedsWorkOrder,
      hidden: this.type === 'return',
      pick: this.pickers.workOrder,
    },
    { key: 'tool_movement_remarks', label: 'REMARKS' },
  ];
  loanFields = loanFields;
  /** Who has the tool now. */
  get loan() {
    // Only the very last movement counts: after an issue and a return nobody has the tool, so the
    // result is `neverLent`, as it is for an empty list.
    const last = this.sections.details.at(-1);
    return last && isIssue(last) ? last : neverLent;
  }
  /**
   * Used for the button and again as a guard in `saveItem`, so both follow the same rule.
   */
  get canSave(): boolean {
    return this.canWrite && !!this.item && isComplete(this.fields, this.item);
  }

  /**
   * Called from `load` and not while the class is constructed, because `kind` depends on an input
   * that Angular sets afterwards. The requester is filled in only if the settings say that the
   * user himself is the borrower.
   */
  private blank = once((): ToolMovement => {
    const { isUser } = this.settings.borrower;
    return {
      tool_movement_employee_id: isUser ? this.userService.getUserId() : null,
      tool_movement_time: this.time.convertToISO8601(),
      tool_movement_wo_id: null,
      tool_movement_remarks: '',
      tool_movement_nature: this.kind.nature,
      employee: isUser ? this.userService.getEmployee() : '',
      wo: '',
    };
  });
  /**
   * Uses a cache setting of 60 where `readOpened` has 600, as the movements decide who has the
   * tool now.
   */
  protected async load() {
    const { details } = (await this.toolService.read(this.id, undefined, { cache: 60 })).data;
    return { item: await this.blank(), details };
  }

  /** Where somebody else has got the tool since, he isn't the one who brings it. */
  saveItem() {
    // The number of movements known so far; one more recorded turns 4 into 5.
    const signs = () => this.sections.details.length;
    return this.act(() => this.move(), { blocked: () => !this.canSave, signs, leaves: true, toast: 'DIALOG.SUCCESSFULLY_UPDATED' });
  }
  private async move() {
    try {
      await this.copy.send(() => this.toolService.addMovement(this.id, this.item!));
    } catch (e) {
      // Status 409 becomes the refusal that belongs to the kind, such as "TOOL_P.TOOL_IS_ISSUED"
      // for an issue. Other failures are passed on as they are.
      throw (e as HttpErrorInfo).status === 409 ? new Refusal(this.kind.refused) : e;
    }
  }
}
