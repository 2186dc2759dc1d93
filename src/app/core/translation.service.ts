import { HttpClient } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import {
  MissingTranslationHandler,
  MissingTranslationHandlerParams,
  TranslateLoader,
  TranslateService,
  TranslationObject,
  provideMissingTranslationHandler,
  provideTranslateLoader,
  provideTranslateService,
} from '@ngx-translate/core';
import { Observable, firstValueFrom, map } from 'rxjs';
import { answer } from './failure';

/** Each has its table of texts. */
export const LANGUAGES = ['en', 'cn', 'hk', 'fr', 'de', 'es', 'id', 'ja', 'kr', 'th', 'vi'];
const STANDARD: Record<string, string> = { cn: 'zh-CN', hk: 'zh-HK', kr: 'ko' };
/** What the world, and `Intl`, call our codes. */
export const standardCode = (code: string) => STANDARD[code] ?? code;
/** Names and codes may hold dots as well: only what begins with the name of an area is a key. */
const KEY = /^(\w+_P|DIALOG|MENU|PATROL)(\.[A-Z0-9_/-]+)+$/;
/**
 * "同意 · WORKFLOW_P.AGREE": Chinese words that stand so in every language, and the key of what they mean, which shows behind
 * them or on a line of its own, as it is written here. Whoever reads Chinese sees the words alone.
 */
const GIVEN = /^(?=.*\p{Script=Han})(.*)( · |\n)([A-Z][A-Z0-9_.-]+)$/su;
const CHINESE = ['cn', 'hk'];
/** Some given words are values, too: they are stored without their meaning. */
export const givenOption = (label: string) => ({ id: label.split(' · ')[0], label });

/** A table with its texts under their whole keys: the customer may write "MENU.REGISTER" as well as a group MENU. */
function flat(table: object): TranslationObject {
  return Object.fromEntries(
    Object.entries(table).flatMap(([key, text]) =>
      text && typeof text === 'object' ? Object.entries(flat(text)).map(([rest, leaf]) => [`${key}.${rest}`, leaf]) : [[key, text]],
    ),
  );
}

@Injectable({ providedIn: 'root' })
class TableLoader extends TranslateLoader {
  private http = inject(HttpClient);
  /** The customer's own texts by language. They lie over those of the table, whenever that is loaded. */
  readonly custom: Record<string, TranslationObject> = {};

  getTranslation(code: string): Observable<TranslationObject> {
    return this.http.get<object>(`assets/i18n/${code}.json`).pipe(map((texts) => ({ ...flat(texts), ...this.custom[code] })));
  }
}

/**
 * Asked when neither the language in use nor the default language nor English has the text: "LOGIN_P.EMAIL" shows that
 * of "EMAIL". What is no key (names, the server's messages) comes back as it is.
 */
@Injectable()
export class FallbackTranslationHandler extends MissingTranslationHandler {
  handle({ key, translateService, interpolateParams }: MissingTranslationHandlerParams): string {
    const [, given, between, meaning] = GIVEN.exec(key) ?? [];
    const meant = given && translateService.instant(meaning, interpolateParams);
    if (meant && meant !== meaning) {
      return meant === given || CHINESE.includes(translateService.getCurrentLang()!) ? given : given + between + meant;
    }
    if (!KEY.test(key)) return key;
    const parts = key.split('.').slice(1);
    const shorter = parts.map((_, i) => parts.slice(i).join('.'));
    const known = shorter.find((tail) => translateService.hasTranslationKey(tail));
    return known ? translateService.instant(known, interpolateParams) : parts.at(-1)!;
  }
}

export const provideTexts = () =>
  provideTranslateService({
    loader: provideTranslateLoader(() => inject(TableLoader)),
    missingTranslationHandler: provideMissingTranslationHandler(FallbackTranslationHandler),
  });

/** Every text of the user interface, in the user's language. Templates use the pipe `translate`, which looks up the same. */
@Injectable({ providedIn: 'root' })
export class TranslationService {
  private texts = inject(TranslateService);
  private loader = inject(TableLoader);
  /** Asked in this order after the language in use. */
  private defaults = ['en'];
  /** The code of the language last put in use. */
  currentLang = 'cn';

  /** Puts a language in use; done when its table is there. */
  async use(code: string): Promise<void> {
    this.currentLang = code;
    await Promise.all([answer(this.texts.use(code)), this.loadDefaults()]);
    // Screen readers pronounce what is shown, and long words break by its rules.
    document.documentElement.lang = standardCode(code);
  }
  async setDefaultLang(code: string): Promise<void> {
    this.defaults = [code, 'en'];
    await this.loadDefaults();
  }
  private loadDefaults() {
    return answer(this.texts.setFallbackLangs(this.defaults));
  }

  /** The text, for a place that needs it at once. */
  instant(key: string, params?: object): string {
    return key && this.texts.instant(key, params);
  }
  /** What may be somebody's name stays as it is, though it may be spelled like a key: only given words and keys of an area are translated. */
  name(text: string): string {
    return GIVEN.test(text) || KEY.test(text) ? this.instant(text) : text;
  }
  /** The text, as soon as its table is there. */
  async get(key: string, params?: object): Promise<string> {
    return key && firstValueFrom(this.texts.get(key, params));
  }

  /** Lays texts over those of a language's table; all others stay. */
  setTranslation(code: string, texts: object): void {
    const custom = (this.loader.custom[code] = { ...this.loader.custom[code], ...flat(texts) });
    if (this.texts.getTranslations(code)) this.texts.setTranslation(code, custom, true);
  }
}
