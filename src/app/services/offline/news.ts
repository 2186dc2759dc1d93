import { Injectable, inject } from '@angular/core';
import { Subject } from 'rxjs';
import { DialogService } from '../../core/dialog.service';
import { HttpErrorInfo, Refusal } from '../../core/failure';
import { TranslationService } from '../../core/translation.service';
import { Api } from '../api';
import { Entry, labelOf } from './entries';
import { EntryTexts } from './entry-texts';
import { OfflineQueue } from './offline-queue';

/** The server refuses some of what waits. */
export class Refused extends Refusal {}

/** What the user hears of what waits. */
@Injectable({ providedIn: 'root' })
export class News {
  private api = inject(Api);
  private dialogCtrl = inject(DialogService);
  private queue = inject(OfflineQueue);
  private texts = inject(EntryTexts);
  private translate = inject(TranslationService);

  /** What pages show may be old: a run that the user has started is over, or something was taken back. */
  readonly ended = new Subject<void>();
  /** How often something was taken back. */
  losses = 0;
  /** What was refused, and isn't told yet. */
  private untold: string[] = [];
  private isTelling = false;

  constructor() {
    this.queue.ready.then(
      () => this.tellAll(), // the app was ended before its user had read what was taken back
      () => {},
    );
  }

  /** `isQuiet`: he has not asked for the run, and what may go better next time needn't be told. */
  async tell(failure?: HttpErrorInfo | Refusal, isQuiet = false) {
    if (!failure || (isQuiet && failure instanceof Refusal && !(failure instanceof Refused))) return;
    if (!(failure instanceof Refusal)) return failure.noAnswer ? undefined : this.dialogCtrl.handle_error(failure);
    const holdUp = this.queue.waiting.filter((entry) => entry.refusal && !entry.waived && this.queue.holdsUpEnd(entry));
    const goOn = holdUp.length ? [`${this.translate.instant('PATROL.CLICK_SYNC')}: ${await this.waive(holdUp)}`] : [];
    this.untold.push([failure.message, ...goOn].join('\n\n'));
    this.tellAll();
  }
  /** The user hears that he can go on without these. */
  async waive(entries: Entry[]): Promise<string> {
    await this.queue.note(entries, { waived: true });
    return this.translate.instant('PATROL.GO_ON_ALL_THE_SAME');
  }
  refusalOf(entry: Entry, reason = entry.refusal): string {
    return `${this.translate.instant(labelOf(entry))} ${this.texts.nameOf(entry)}: ${reason}`;
  }
  namesOf(entries: Entry[]): string[] {
    return entries.map((entry) => this.texts.of(entry));
  }
  /** They stay on the phone until their maker has read a last time what he had entered. */
  async takeBack(late: Map<Entry, string>) {
    for (const [entry, lost] of late) await this.queue.note([entry], { lost });
    this.losses++;
    this.api.writes++; // pages behind show them
    this.ended.next();
    this.tellAll();
  }
  /** One message at a time: what comes while he reads stands in the next. */
  async tellAll() {
    if (this.isTelling) return;
    this.isTelling = true;
    try {
      while (this.untold.length || this.queue.lost.length) await this.tellNext();
    } finally {
      this.isTelling = false;
    }
  }
  private async tellNext() {
    const refusals = this.untold.splice(0).join('\n\n');
    if (refusals) return (await this.dialogCtrl.stdAlert('PATROL.DATA_NOT_SYNCED', refusals, 'DIALOG.CLOSE')).onDidDismiss();
    const { lost } = this.queue;
    const reasons = [...new Set(lost.map((entry) => entry.lost!))];
    const [why, ...lines] = reasons.flatMap((reason) => [
      this.translate.instant(reason),
      ...lost.filter((entry) => entry.lost === reason).map((entry) => this.texts.of(entry)),
    ]);
    await (await this.dialogCtrl.tellLost(lines, why)).onDidDismiss();
    return this.queue.remove(lost);
  }
}
