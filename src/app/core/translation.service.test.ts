/*
 * Runs `TranslationService` with the real loader, pipe and fallback handler, while small tables
 * stand in for the files on the server. A test puts a language in use and hands the promise to
 * `loaded`, which answers the requests; after that, lookups can be compared at once.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { TranslatePipe } from '@ngx-translate/core';
import { TranslationService, provideTexts } from './translation.service';

/**
 * The Chinese tables have gaps on purpose, so that lookups have to go on to the English one.
 */
const tables: Record<string, object> = {
  en: {
    OK: 'Ok',
    EMAIL: 'Email',
    PUMP: '泵',
    STATUS: 'Status',
    REMARKS: 'Remarks',
    ASSET_P: { NAME: 'Asset name' },
    MENU: { REGISTER: 'Register' },
    WO_P: { DIALOG: { FINISHED: 'The work order {{wo_id}} is finished.' } },
  },
  cn: { EMAIL: '邮箱', ASSET_P: { NAME: '设备名称' } },
  hk: {},
};

describe('TranslationService', () => {
  let texts: TranslationService;
  let server: HttpTestingController;
  /** Answers the tables that are asked for, one after the other. */
  async function loaded(pending: Promise<unknown>) {
    // Has to come before the wait, which would not end while a table is still unanswered. A table
    // that nobody asked for is passed over.
    for (const code in tables) server.match(`assets/i18n/${code}.json`).forEach((request) => request.flush(tables[code]));
    await pending;
    // Fails when a table other than these three was requested.
    server.verify();
  }
  beforeEach(() => {
    TestBed.configureTestingModule({ providers: [provideHttpClient(), provideHttpClientTesting(), provideTexts(), TranslatePipe] });
    texts = TestBed.inject(TranslationService);
    server = TestBed.inject(HttpTestingController);
  });

  it('finds the nearest text and leaves alone what is no key', async () => {
    await loaded(texts.use('cn'));
    // A key loses its front parts until a text is found: "MOULD_P.ISSUE.REMARKS" ends at
    // "REMARKS". If none is, its last part shows. "PUMP.3" begins with no area's name and stays
    // whole.
    const lookups = {
      'ASSET_P.NAME': '设备名称',
      'LOGIN_P.EMAIL': '邮箱',
      'WO_P.STATUS': 'Status',
      'MOULD_P.ISSUE.REMARKS': 'Remarks',
      'EMPLOYEE_P.PASSWORD.NO_TEXT': 'NO_TEXT',
      MENU: 'MENU',
      'DIALOG.': 'DIALOG.',
      'Bldg. 3': 'Bldg. 3',
      'PUMP.3': 'PUMP.3',
      'Stock is locked. Ask Mr. Li.': 'Stock is locked. Ask Mr. Li.',
      '': '',
    };
    const pipe = TestBed.inject(TranslatePipe);
    for (const [key, text] of Object.entries(lookups)) {
      expect([texts.instant(key), pipe.transform(key)], key).toEqual([text, text]);
    }
    expect(await texts.get('MR_P.WO_P.DIALOG.FINISHED', { wo_id: 'WO-7' })).toBe('The work order WO-7 is finished.');
  });

  it('shows what given Chinese words mean to whoever reads no Chinese', async () => {
    // Where the meaning reads the same as the given words, as with the pump, it isn't shown twice.
    const lookups = {
      '确认 · OK': '确认 · Ok',
      '工单已完成\nWO_P.DIALOG.FINISHED': '工单已完成\nThe work order WO-7 is finished.',
      '泵 · PUMP': '泵',
      泵: '泵',
    };
    await loaded(texts.use('en'));
    for (const [given, text] of Object.entries(lookups)) expect(texts.instant(given, { wo_id: 'WO-7' })).toBe(text);
    // "OK" might be a name and stays, though it has a text; "MENU.OK" begins with an area and
    // falls back to that text.
    expect(['OK', '确认 · OK', 'MENU.OK'].map((name) => texts.name(name))).toEqual(['OK', '确认 · Ok', 'Ok']);
    await loaded(texts.use('hk'));
    for (const given in lookups) expect(texts.instant(given)).toBe(given.split(/ · |\n/)[0]);
  });

  it("keeps the customer's texts, whether they come before their table or after it", async () => {
    // No table is loaded yet: the loader keeps these texts and lays them over the table when it
    // comes.
    texts.setTranslation('cn', { EMAIL: '电邮', ASSET_P: { NAME: '机器' } });
    await loaded(texts.use('en'));
    // This table is already there, so the texts are merged into it. Whole keys count as much as
    // groups.
    texts.setTranslation('en', { OK: 'Fine', 'MENU.REGISTER': 'Machines' });
    expect(['OK', 'MENU.REGISTER', 'EMAIL'].map((key) => texts.instant(key))).toEqual(['Fine', 'Machines', 'Email']);
    await loaded(texts.use('cn'));
    // The Chinese table has no "OK", so the customer's English text shows.
    expect(['EMAIL', 'ASSET_P.NAME', 'OK'].map((key) => texts.instant(key))).toEqual(['电邮', '机器', 'Fine']);
  });
});
