import { Injectable, inject } from '@angular/core';
import { Refusal } from '../../core/failure';
import { asText, isKept } from '../../core/same';
import { UserService } from '../../core/user.service';
import { WorkOrderEmployee, isOpenPermit } from '../records/work-order';
import { ServerClock } from '../server-clock';
import { hhmmToSecond } from '../util.service';
import { Clocks } from './clocks';
import {
  Entry,
  State,
  changedIn,
  fieldsOf,
  is,
  isCorrection,
  isEnd,
  isOf,
  isRowEntry,
  isStart,
  madeBy,
  rowsIn,
  stateIn,
  workOf,
} from './entries';
import { OfflineQueue } from './offline-queue';
import { Works } from './works';

/** So many seconds lie at most between two times of one start or stop; a start that got no answer the server may have made later. */
const APART = 120;
const LATER = 3600;
const STARTED = 5;
const FINISHED = 6;
const ARCHIVED = 8;
const CANCELLED = 9;

/** Nothing is written over what its maker hasn't seen: was a colleague faster? */
@Injectable({ providedIn: 'root' })
export class Conflicts {
  private clock = inject(ServerClock);
  private clocks = inject(Clocks);
  private queue = inject(OfflineQueue);
  private userService = inject(UserService);
  private works = inject(Works);

  /** Fails for a start that a permit bars by now, and for the end of work that it has kept from starting. */
  async mustBeFree(entry: Entry): Promise<void> {
    if (!isStart(entry) && !isEnd(entry)) return;
    const { item, permits = [] } = (await this.works.of(workOf(entry)!)) ?? {};
    if (!(item?.wo_status >= STARTED) && permits.some(isOpenPermit)) throw new Refusal('WO_P.DIALOG.SOME_PERMITS_ARE_STILL_OPEN');
  }
  /**
   * Which of these must not be sent any more, and why: the work is cancelled or archived, or somebody else has changed what they
   * would replace. Feedback is only said. What stands there already needs no reason.
   */
  async late(entries: readonly Entry[]): Promise<Map<Entry, string>> {
    const late = new Map<Entry, string>();
    for (const entry of entries) {
      const id = workOf(entry);
      const data = id && entry.queue !== 'sync_feedback' ? await this.works.of(id) : undefined;
      const why = data && this.whyLate(entry, data);
      if (why !== undefined) late.set(entry, why);
    }
    return late;
  }
  private whyLate(entry: Entry, data: Record<string, any>): string | undefined {
    const wo_status = Number(data['item'].wo_status);
    const now = stateIn(data, entry);
    const made = isRowEntry(entry) ? this.clocks.madeOf(entry, data) : madeBy(entry);
    const isMade = (field: keyof State) => made?.[field] === undefined || this.isMade(entry, made[field], now![field]);
    // A reading that has arrived is known by now: the same one of a colleague doesn't stand for it.
    const isThere = entry.queue !== 'sync_reading' && !!now && fieldsOf(now).every(isMade);
    if (wo_status === CANCELLED || (wo_status === ARCHIVED && now)) return isThere ? '' : 'DIALOG.GONE';
    if (entry.queue === 'sync_status') return this.whyStepLate(entry, now!, data);
    if (entry.queue === 'sync_acceptance') return whySignatureLate(entry, now!);
    if (entry.queue === 'sync_task' && entry.fills && Number(now!.result)) return '';
    const isWithWork = isRowEntry(entry) && !!entry.fills;
    if (isWithWork && isStart(entry) && (wo_status !== STARTED || !made)) return '';
    if (isClockStart(entry) && entry.tried && isThere) return ''; // the server may have started it by its own clock
    if (!made) return isWithWork && now ? '' : 'DIALOG.THEIRS_STANDS'; // its clock was started anew, or the row is gone
    return entry.seen && !this.isKnown(now!, entry, made, isThere) ? 'DIALOG.THEIRS_STANDS' : undefined;
  }
  /** A step goes on from what its maker has seen, or has made of it: if neither stands there, a colleague has come between. */
  private whyStepLate(entry: Entry<'sync_status'>, now: State, { item, ...data }: Record<string, any>): string | undefined {
    const { status, since } = now;
    const isOver = item.wo_status >= FINISHED;
    const steps = this.queue.open.filter(is('sync_status')).filter(isOf(entry.w));
    const place = steps.indexOf(entry);
    const isNow = (state: State) => isKept(status, state.status) && (isKept(since, state.since) || this.isNear(state.since, since));
    if (!isOver && (!entry.seen || (!this.isReturned(entry, now) && entry.seen.some(isNow)))) return undefined;
    // Where a colleague has done the same, hours would be lost in silence for which no clock runs.
    const begin = steps.filter((step, i) => isStart(step) && i <= place).at(-1);
    const isClocked = rowsIn(data).some((row) => isRunning(row) && this.isUser(row.employee_id));
    const isBooked = !begin || !!begin.clocks?.length || isClocked;
    const isThere = (step: Entry<'sync_status'>) => (isBooked ? isKept(status, step.s) : isNow(stateAfter(step)));
    return (isOver && item.is_finisher) || steps.slice(place).some(isThere) ? '' : 'DIALOG.THEIRS_STANDS';
  }
  /** The end has arrived without an answer, and somebody has sent the work back since: he says why. Then it looks as it did before. */
  private isReturned(entry: Entry<'sync_status'>, now: State): boolean {
    const others = ({ speakers = [] }: State) => speakers.filter((by) => !this.isHis(by)).length;
    return isEnd(entry) && !!entry.tried && others(now) > Math.max(...entry.seen!.map(others));
  }
  /** The maker of an entry has seen it, or has made it so himself; who has set a result doesn't matter when it is the same. */
  private isKnown(now: State, entry: Entry, made: State, isThere: boolean): boolean {
    const alike = this.queue.alike(entry);
    const seen = alike.flatMap((one) => one.seen ?? []);
    const own = [made, ...alike.map(madeBy)];
    const isMeant = (field: keyof State) => field === 'setBy' && (isThere || this.isHis(now.setBy));
    const isState = (field: keyof State) =>
      seen.some((state) => this.isSame(entry, state[field], now[field])) ||
      own.some((state) => state[field] !== undefined && this.isMade(entry, state[field], now[field]));
    return fieldsOf(now).every((field) => isMeant(field) || isState(field));
  }
  /** What a work order has by now where an entry goes. */
  async state(entry: Entry): Promise<State | undefined> {
    const data = await this.works.of(workOf(entry)!);
    return data && stateIn(data, entry);
  }

  private isUser(employee_id: unknown): boolean {
    return String(employee_id) === String(this.userService.getUserId());
  }
  /** A name as the server writes it down. */
  isHis(by: unknown): boolean {
    const { code, name } = this.userService.user;
    return [code, name].some((one) => one && ` ${by} `.includes(` ${one} `));
  }
  /** What stands there by now is this value: the server may write a duration as "01:30", and counts the minutes of a clock itself. */
  private isSame(entry: Entry, value: unknown, now: unknown, is = isKept, apart = APART): boolean {
    return is(now, value) || is(hhmmToSecond(now) ?? now, value) || (isRowEntry(entry) && this.isNear(value, now, apart));
  }
  /** … and an entry may have made it so. Of one that never left the phone the server can't have written anything in its own way. */
  private isMade(entry: Entry, value: unknown, now: unknown): boolean {
    if (!entry.tried) return this.isSame(entry, value, now, (a, b) => asText(a) === asText(b));
    return this.isSame(entry, value, now, isKept, isClockStart(entry) ? LATER : APART);
  }
  private isNear(a: unknown, b: unknown, apart = APART): boolean {
    const seconds = (value: unknown) =>
      /^\d+:/.test(String(value)) ? hhmmToSecond(value)! : this.clock.momentOf(String(value ?? '')) / 1000;
    return Math.abs(seconds(a) - seconds(b)) <= apart;
  }
}

/** It is compared with the work as finished. One that has arrived stays, whatever has become of the work since. */
function whySignatureLate({ seen, tried }: Entry, { status, isSigned }: State): string | undefined {
  if (tried && isSigned) return '';
  return !seen || seen.some((state) => state.status === status && state.isSigned === isSigned) ? undefined : 'DIALOG.THEIRS_STANDS';
}
const isClockStart = (entry: Entry) => isRowEntry(entry) && isStart(entry) && changedIn(entry.item).length === 1 && !isCorrection(entry);
const isRunning = ({ wo_worked_time, wo_worked_hour }: WorkOrderEmployee) => !!wo_worked_time && !wo_worked_hour;
/** The status that a step makes, and since when the work runs. */
const stateAfter = ({ s, t, seen }: Entry<'sync_status'>): State => ({ status: s, since: s === STARTED ? t : seen?.[0].since });
