import { Injectable, inject } from '@angular/core';
import { BasicService } from '../core/basic.service';
import { covers } from '../shared/values';

/** What the customer's numbered settings mean for work orders. Nobody else needs to know their numbers. */
@Injectable({ providedIn: 'root' })
export class WorkOrderSettings {
  private basic = inject(BasicService);
  private setting = (item: number, otherwise?: number) => this.basic.getConfigInt(item, otherwise);

  /** Steps of the workflows of each kind of work order, by their numbers. */
  readonly steps = { archive: 3, create: 5, cancel: 6, plan: 22 };
  /** Grants by workflow number, some for certain types only; `valid`: one for each level. */
  readonly workflows = { followUp: 5, confirm: 9, rate: 57, valid: [28, 29, 41, 42] };

  // A new work order
  responsibleRequired = this.setting(56) === 1;
  asksImpact = [1, 3].includes(this.setting(48));
  /** The form starts with a photo. */
  opensCamera = this.setting(93) !== 0;
  /** Schedule and target time look required; they block nothing. */
  marked = this.basic.getConfigIntArray(123, [2, 2]).map((value) => (value === 3 ? ('marked' as const) : undefined));

  // People
  /** Allocated time and hours, worked time and hours: what an employee's row can't do without. */
  requiredTimes = this.basic.getConfigIntArray(51, [1, 1, 1, 1]).map((value) => value === 2);
  /** Roles that may change worked times; none named: all. */
  private workedTimeRoles = this.basic.getConfigStringArray(154);
  mayChangeWorkedTimes = (role: unknown): boolean => !this.workedTimeRoles.length || this.workedTimeRoles.includes(String(role));

  /** Roles that may change the rows of others, their own, and add spare parts; none named: all. */
  roles = {
    others: this.basic.getConfigIntArray(108),
    own: this.basic.getConfigIntArray(109),
    spareParts: this.basic.getConfigIntArray(110),
  };

  // What its page shows
  creatorShown = this.setting(53) !== 0;
  prints = this.setting(86) !== 0;
  /** The section shows even where a work order has none. */
  permitsShown = this.basic.getConfigIntArray(32, [0, 0])[0] === 1;
  /** Whoever accepts a permit signs by hand. */
  permitsSigned = this.setting(68) === 1;
  requisitions = this.setting(80) === 1;
  /** Start time and status can be corrected by hand. */
  editsStart = this.setting(58) === 1;
  editsStatus = this.setting(59) === 1;
  /** Types that may be handed to somebody else. */
  reassignedTypes = this.basic.getConfigStringArray(136);

  // The work
  /** Which classes start with a scan of the asset's code. */
  scansToStart = { 1: ['CORR'], 2: ['CORR', 'PREV', 'IMP'], 3: ['PREV'] }[this.setting(45)] ?? [];
  /** Types that start (5), and end (6), with a photo. */
  photoTypes: Record<number, string[]> = { 5: this.basic.getConfigStringArray(149), 6: this.basic.getConfigStringArray(150) };
  album = this.basic.hasAlbum;
  mayPause = [0, 1].includes(this.setting(62));
  /** Whoever pauses says why. */
  pauseHasReason = this.setting(62) === 1;
  /** Whether failure mode, mechanism, cause and solution are asked for. */
  analysis = [0, 1, 2, 3].map((step) => this.basic.getConfigIntArray(11)[step] !== 0);
  /** Types whose failure must be analysed before they are finished: "1" all, otherwise their codes. */
  analysisRequired = this.basic.getConfig(21) ?? '1';
  /** Comments on its steps: 0 hidden, 1 shown, 2 required. */
  analysisComments = this.basic.getConfigIntArray(27, [0, 0, 0, 0]);
  asksErrorMessage = [2, 3].includes(this.setting(48));
  feedbackRequired = this.setting(6) === 1;
  /** Planned work ends when every task has a result. */
  tasksRequired = this.setting(22, 1) === 1;
  /** Types whose people need worked times, and those that need a file. */
  timedTypes = this.basic.getConfig(35);
  attachedTypes = this.basic.getConfigStringArray(97);
  /** Downtime and production losses. */
  losses = { downtime: !this.concerns(0, 1), quantity: !this.concerns(0, 2), unit: this.basic.getConfigString(8) };
  /** Repairs can't be finished without these losses. */
  lossesRequired = { downtime: this.concerns(1, 1), quantity: this.concerns(1, 2) };

  // Its tasks
  /** Tasks are done one after the other: 1 over all assets, 2 within each. Anything else: in any order. */
  taskOrder = this.setting(47);
  /** A task with a reading has the parameter's label scanned, not the asset's. */
  scansParameter = this.setting(17) === 0;
  /** A reading on a limit warns (0), or only one beyond it (1); anything else: none does. */
  limits = this.setting(36);
  meters = this.setting(43) === 1;
  collectsTasks = this.setting(114) === 1;
  /** Types whose tasks have result buttons in the list; 1: all. */
  private quickResults = this.basic.getConfigString(88);
  hasQuickResults = (type_code: string): boolean => covers(this.quickResults, type_code);

  // The end
  /** Types whose requester signs that the work is done; "1" alone: all preventive ones. */
  acceptedTypes = this.basic.getConfigStringArray(1, ['CM', 'PM', 'INSP', 'MI', 'IC']);
  correctiveAccepted = this.setting(89, 1) === 1;
  /** Who finished it may not confirm it. */
  confirmedByOthers = this.setting(117) === 1;
  /** Whoever confirms a repair stands at the machine. */
  scansToConfirm = this.setting(148) === 1;
  /** Rating the people who did the work: 0 never, 1 possible, 2 before it is confirmed. */
  evaluation = this.setting(135);
  /** From which status on a class is archived. */
  archivedFrom = this.archive();
  /** The people who did the work are rated while it is confirmed. */
  confirmsWithRating = this.setting(146) !== 0;

  /** The archive hides the losses (1), the downtime (2) or both with the free fields (3); a list, as above, hides nothing. */
  archiveHides = this.setting(7);

  private archive(): Partial<Record<string, number>> {
    const [CORR, PREV, IMP] = this.basic.getConfigIntArray(28, [6, 6, 6]);
    return { CORR, PREV, IMP };
  }
  /** The first place hides, the second requires the downtime (1), the losses (2) or both (3). */
  private concerns(place: 0 | 1, which: 1 | 2): boolean {
    return [which, 3].includes(this.basic.getConfigIntArray(7, [0, 0])[place]);
  }
}
