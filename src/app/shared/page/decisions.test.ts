import { TestBed } from '@angular/core/testing';
import { DialogService } from '../../core/dialog.service';
import { looksFirst } from '../../core/failure';
import { Api } from '../../services/api';
import { Action, Decisions } from './decisions';
import { Known } from './known';
import { Place } from './places';
import type { RecordPage } from './record-page';

/** A permit: what it says of the gas, and of its people, whom no message names. */
interface Permit {
  gas: number;
  people: string;
  [check: string]: unknown;
}

/** Its page, and who decides there. */
class Signer {
  server: Permit = { gas: 0, people: 'Ann' };
  /** What he was told, and what he has signed. */
  messages: string[] = [];
  signed: Permit[] = [];
  /** What happens while a message is open, how long he takes for it, and whether he looks first. */
  meanwhile: (server: Permit, messages: number) => unknown = () => {};
  /**
   * In milliseconds: under ten seconds counts as an answer at once, and then a place is told twice
   * at most instead of three times.
   */
  takes = 1000;
  looks = false;

  private screen = new Known();
  private item = this.read();
  private decisions: Decisions;

  constructor() {
    const { screen } = this;
    const dialogCtrl = {
      losses: 0,
      allSaved: async () => {},
      // Done gives true, any failure false: a notice that stops the step doesn't reject `sign`.
      run: (call: () => Promise<unknown>) => call().then(...[true, false].map((isDone) => () => isDone)),
      goOn: async (texts: string[], looks?: () => void) => {
        this.messages.push(texts.join());
        this.meanwhile(this.server, this.messages.length);
        if (!this.looks) return this.takes;
        looks?.();
        throw looksFirst();
      },
    };
    const refresh = async (isSeen = false) => {
      const before = this.item;
      this.item = this.read();
      // Reading each value inside `asks` marks its field as one that the page shows.
      screen.drawn.asks(() => Object.values(this.item));
      screen.read(before, this.item, isSeen);
    };
    const page: Partial<RecordPage<Permit>> = {
      screen,
      inView: true,
      formsBefore: () => [],
      crossing: (call) => call(),
      showStored: () => refresh(true),
      readAgain: () => refresh(),
      readQuietly: () => refresh(),
      newsFor: () => screen.news(),
      showNews: () => {},
      tellNews: (news: Place[]) => {
        screen.tell(news);
        // Only gas can be told in full; with any other place among the news he is sent to look
        // first.
        return { texts: news.map(({ text }) => text), isWhole: news.every(({ called }) => called === 'gas') };
      },
    };
    TestBed.configureTestingModule({
      providers: [
        { provide: DialogService, useValue: dialogCtrl },
        { provide: Api, useValue: {} },
      ],
    });
    this.decisions = TestBed.runInInjectionContext(() => new Decisions(page as RecordPage<Permit>));
  }
  private read(): Permit {
    const item = { ...this.server };
    this.screen.drawn.mark(item);
    return item;
  }
  sign(action: Partial<Action> = {}) {
    // A copy, as the server's permit goes on changing after it.
    return this.decisions.act(async () => this.signed.push({ ...this.server }), { blocked: () => false, ...action });
  }
}

/**
 * With quick answers: told 4, then 5, and signed at 6, as the third change is no longer told. At
 * 11 seconds each he hears 6 too, and signs at 7.
 */
const rises = (server: Permit) => server.gas++;
it.each<[string, Partial<Signer>, changes: Partial<Permit>, Partial<Action>, told: string[], signed: number[]]>([
  ['nothing is new', {}, {}, {}, [], [0]],
  ['a colleague has changed something', {}, { gas: 4 }, {}, ['4'], [4]],
  ['… and he looks first', { looks: true }, { gas: 4 }, {}, ['4'], []],
  ['… and again, while he reads that', { meanwhile: (server, told) => told < 2 && (server.gas = 25) }, { gas: 4 }, {}, ['4', '25'], [25]],
  ['something moves by itself', { meanwhile: rises }, { gas: 4 }, {}, ['4', '5'], [6]],
  ['… also while much is asked', { meanwhile: rises }, { gas: 4 }, { asksMuch: true, ask: async () => 1 }, ['4', '5'], [6]],
  ['… and he thinks about it each time', { meanwhile: rises, takes: 11_000 }, { gas: 4 }, {}, ['4', '5', '6'], [7]],
  ['what is new rules it out', {}, { gas: 4 }, { blocked: () => 'PERMIT_P.CLOSED' }, [], []],
])('%s: who signs hears it, and goes on', async (_, habits, changes, action, told, signed) => {
  const signer = Object.assign(new Signer(), habits);
  // This signs as well, so the list is emptied before the step that counts.
  await signer.sign(); // the page is read
  signer.signed = [];
  Object.assign(signer.server, changes);
  await signer.sign(action);
  expect([signer.messages, signer.signed.map(({ gas }) => gas)]).toEqual([told, signed]);
});

it('what a message leaves out has to be looked at each time that it changes, but holds nobody up for good', async () => {
  const signer = new Signer();
  await signer.sign();
  for (let day = 1; day < 4; day++) {
    for (let check = 1; check <= 14; check++) signer.server[`check ${check}`] = 100 * day + check;
    await signer.sign();
    // The one signature is that of the first reading. Days 1 and 2 send him to look; on day 3 each
    // check has been looked at twice, which is enough for a message that is cut.
    expect(signer.signed.length).toBe(day < 3 ? 1 : 2);
  }
});

it('what no message can say has to be looked at, once', async () => {
  const signer = new Signer();
  await signer.sign();
  for (const people of ['Bob', 'Cid']) {
    signer.server.people = people;
    await signer.sign();
  }
  // Bob only sends him to look, without a message. With Cid that place has been looked at once, so
  // he is told and may go on.
  expect([signer.messages, signer.signed.length]).toEqual([['Cid'], 2]);
});
