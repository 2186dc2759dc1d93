import { Injectable, inject } from '@angular/core';
import { BasicService } from '../core/basic.service';

/** What the customer's numbered settings mean for work orders. Nobody else needs to know their numbers. */
@Injectable({ providedIn: 'root' })
export class WorkOrderSettings {
  private basic = inject(BasicService);
  private setting = (item: number, otherwise?: number) => this.basic.getConfigInt(item, otherwise);

  /** Steps of the workflows of each kind of work order, by their numbers. */
  readonly steps = { plan: 22 };

  // A new work order
  responsibleRequired = this.setting(56) === 1;
  asksImpact = [1, 3].includes(this.setting(48));
  /** It starts with a photo. */
  opensCamera = this.setting(93) !== 0;
  /** Schedule and target time look required; they block nothing. */
  marked = this.basic.getConfigIntArray(123, [2, 2]).map((entry) => (entry === 3 ? ('marked' as const) : undefined));

  // People
  /** Allocated time and hours, worked time and hours: what an employee's row can't do without. */
  requiredTimes = this.basic.getConfigIntArray(51, [1, 1, 1, 1]).map((entry) => entry === 2);
  /** Roles that may change worked times; none named: all. */
  private workedTimeRoles = this.basic.getConfigStringArray(154);
  mayChangeWorkedTimes = (role: unknown): boolean => !this.workedTimeRoles.length || this.workedTimeRoles.includes(String(role));

  // The work
  /** Pictures may come from the phone's album. */
  album = this.setting(31) !== 1;
  /** Whoever pauses says why. */
  pauseHasReason = this.setting(62) === 1;
  /** Whether failure mode, mechanism, cause and solution are asked for. */
  analysis = [0, 1, 2, 3].map((step) => this.basic.getConfigIntArray(11)[step] !== 0);
  /** Types whose failure must be analysed before they are finished: "1" all, otherwise their codes. */
  analysisRequired = this.basic.getConfig(21) ?? '1';
  feedbackRequired = this.setting(6) === 1;
  /** Downtime and production losses. */
  losses = { downtime: !this.hides(1), quantity: !this.hides(2), unit: this.basic.getConfigString(8) };

  // The end
  /** Types whose requester signs that the work is done; "1" alone: all preventive ones. */
  acceptedTypes = this.basic.getConfigStringArray(1, ['CM', 'PM', 'INSP', 'MI', 'IC']);
  correctiveAccepted = this.setting(89, 1) === 1;
  /** The people who did the work are rated while it is confirmed. */
  confirmsWithRating = this.setting(146) !== 0;

  /** The first entry hides the downtime (1), the losses (2) or both (3). */
  private hides(which: 1 | 2): boolean {
    return [which, 3].includes(this.basic.getConfigIntArray(7, [0, 0])[0]);
  }
}
