import { HttpClient } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import {
  MissingTranslationHandler,
  MissingTranslationHandlerParams,
  TranslateLoader,
  TranslateService,
  provideMissingTranslationHandler,
  provideTranslateLoader,
  provideTranslateService,
} from '@ngx-translate/core';
import { Observable, firstValueFrom, of } from 'rxjs';

/** Languages that have a table so far; the others show English. */
const TABLES = ['en', 'cn'];
const KEY = /^[A-Z][A-Z0-9_-]*(\.[A-Z0-9_-]+)+$/;

@Injectable()
class TableLoader extends TranslateLoader {
  private http = inject(HttpClient);
  getTranslation(lang: string): Observable<any> {
    return TABLES.includes(lang) ? this.http.get(`assets/i18n/${lang}.json`) : of({});
  }
}

/**
 * "LOGIN_P.EMAIL" has no text of its own: that of "EMAIL" serves. What is not shaped like a key (names, the server's
 * messages) comes back as it is.
 */
@Injectable()
export class FallbackTranslationHandler extends MissingTranslationHandler {
  handle({ key, translateService, interpolateParams }: MissingTranslationHandlerParams): string {
    return KEY.test(key) ? translateService.instant(key.slice(key.indexOf('.') + 1), interpolateParams) : key;
  }
}

export const provideTexts = () => [
  provideTranslateService({
    loader: provideTranslateLoader(TableLoader),
    missingTranslationHandler: provideMissingTranslationHandler(FallbackTranslationHandler),
  }),
];

/** Every text of the user interface, in the user's language. */
@Injectable({ providedIn: 'root' })
export class TranslationService {
  private texts = inject(TranslateService);
  /** The code of the language last put in use. */
  currentLang = 'cn';

  async use(code: string): Promise<void> {
    this.currentLang = code;
    await firstValueFrom(this.texts.use(code));
  }
  /** The language asked second; English is the last. */
  async setDefaultLang(code: string): Promise<void> {
    await firstValueFrom(this.texts.setFallbackLangs([...new Set([code, 'en'])]));
  }

  instant(key: string, params?: object): string {
    const text = key && this.texts.instant(key, params);
    return typeof text === 'string' ? text : key;
  }
  /** The text, once its table is there. */
  async get(key: string, params?: object): Promise<string> {
    const text = await firstValueFrom(this.texts.get(key, params));
    return typeof text === 'string' ? text : key;
  }

  /** Puts texts over those of a language's table; the others stay. */
  async setTranslation(code: string, texts: object): Promise<void> {
    if (!Object.keys(this.texts.getTranslations(code) ?? {}).length) await firstValueFrom(this.texts.reloadLang(code));
    this.texts.setTranslation(code, texts as any, true);
  }
}
