/*
 * Checks that a line sent without an answer is not stored twice by mistake, and how an id is taken
 * from a reply. Map and array stand in for the phone's storage and the server, so both outlive a
 * restart of the app. Each case loses the first answer, lets something happen in between, sends
 * the same line again and counts what the server holds.
 */
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute } from '@angular/router';
import { DialogService } from '../../core/dialog.service';
import { StorageService } from '../../core/storage.service';
import { TranslationService } from '../../core/translation.service';
import { UrlService } from '../../core/url.service';
import { UserService } from '../../core/user.service';
import { Api } from '../../services/api';
import { NewLines, idOf } from './sending';
import { Unanswered } from './unanswered';

interface Line {
  id: number;
  part: string;
}

/** The app, as it starts with what lies on the phone; its form adds to what stands on the server. */
function start(phone: Map<string, unknown>, server: Line[], options: object) {
  const storage = {
    keys: async () => [...phone.keys()],
    get: async (key: string) => phone.get(key),
    // The JSON round trip drops the form's symbol and cuts the tie to the entry in memory, so a
    // restarted app finds only what real storage could hold.
    set: async (key: string, entry: unknown) => phone.set(key, JSON.parse(JSON.stringify(entry))),
    remove: async (key: string) => phone.delete(key),
  };
  const route = { snapshot: { data: {}, params: {}, queryParams: {} } };
  const services = [
    [StorageService, storage],
    [ActivatedRoute, route],
    [UserService, { getUserId: () => 7 }],
    [UrlService, { serverAt: () => 'plant' }],
    [DialogService, { stdSelections: async () => 'selection1', choose: async () => 'ok' }],
    [TranslationService, { instant: (key: string) => key }],
    [Api, {}],
  ] as const;
  // A reset gives the next start a new `Unanswered`, which has to read its entries from the phone.
  TestBed.resetTestingModule().configureTestingModule({ providers: services.map(([provide, useValue]) => ({ provide, useValue })) });
  const open = () => {
    // Copied on opening: a line stored later is missing here, so its id isn't among those known
    // before, while `read` returns the live array.
    const shown = [...server];
    const lines = () => new NewLines<Line>({ key: 'id', same: ['part'], shown: () => shown, read: async () => server, ...options });
    return TestBed.runInInjectionContext(lines);
  };
  return { open, unanswered: TestBed.inject(Unanswered) };
}

it.each([
  ['is sent again from the form that still holds it', {}, 'shown', 1],
  ['is typed again in a new form, after a page has shown it', { isOwn: true }, 'shown, reopened', 2],
  ['is typed again in a new form, after a page has shown one that others may have entered', {}, 'shown, reopened', 1],
  ['is typed again in a new form, and nobody has seen it yet', {}, 'reopened', 1],
  ['is typed again when the app has ended meanwhile', {}, 'restarted', 1],
  ['is sent again where nobody may look for it, if its user wants that', { read: () => Promise.reject({ status: 403 }) }, '', 2],
  ['is a member, and chosen again on the same page', { areMembers: true }, 'shown', 1],
  ['is a member, and chosen again on a later visit', { areMembers: true }, 'shown, reopened', 2],
])('a line that was stored without an answer %s', async (_, options, meanwhile, stored) => {
  const phone = new Map<string, unknown>();
  const server: Line[] = [];
  // Stores first and fails afterwards; `noAnswer` is what makes `Unanswered` keep the entry.
  const add = async (isLost: boolean) => {
    server.push({ id: server.length + 1, part: 'SP-1' });
    if (isLost) throw { noAnswer: true };
    return { data: { id: server.length } };
  };
  let app = start(phone, server, options);
  let form = app.open();
  await form.add({ part: 'SP-1' }, () => add(true)).catch(() => {});
  // Has to come before the form is replaced: an entry marked as shown, unless it `stays`, counts
  // only for the form that sent it.
  if (meanwhile.includes('shown')) app.unanswered.shows(location.pathname, { lines: server });
  if (meanwhile.includes('restarted')) app = start(phone, server, options);
  if (/re(opened|started)/.test(meanwhile)) form = app.open();
  // The callback runs only if the earlier line isn't recognised, so a count of 2 means it was sent
  // again.
  await form.add({ part: 'SP-1' }, () => add(false));
  expect(server).toHaveLength(stored);
  expect(phone.size).toBe(0);
});

it.each([
  [{ data: { id: 7 } }, 7],
  [{ data: { user: 'E002' } }, undefined],
  [null, undefined],
  [{ data: { id: 0 } }, 'DIALOG.NOTHING_SAVED'],
  [{ rowCount: 0 }, 'DIALOG.NOTHING_SAVED'],
])('a new line that the server answers with %j: %s', async (reply, outcome) => {
  const id = await Promise.resolve(reply)
    .then(idOf)
    .catch((e) => e.message);
  expect(id).toBe(outcome);
});
