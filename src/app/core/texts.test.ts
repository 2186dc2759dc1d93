/*
 * Scans the program's sources for quoted text keys and holds them against the language tables, so
 * that a key without a text fails here. `keysIn` collects the keys of one source by patterns, and
 * the first test looks them up in the English table. The second compares the other tables with the
 * English one. Paths are relative, so the tests have to run from the project's root.
 */
import { readFileSync, readdirSync } from 'node:fs';
import { LANGUAGES } from './translation.service';

interface Table {
  [key: string]: string | Table;
}
const read = (code: string): Table => JSON.parse(readFileSync(`src/assets/i18n/${code}.json`, 'utf8'));

/** Keys of areas wherever they are quoted; shared ones ("SAVE") where they are plainly a text. */
const AREA_KEY = /(['"`])((?:\w+_P|DIALOG|MENU|PATROL)\.[A-Z0-9_./-]*[A-Z0-9])\1/g;
/**
 * One group for each alternative, of which a match fills a single one.
 */
const SHOWN = /\{\{([^{}]*)\| translate|="([^"]*)\| translate|\b(?:std[A-Z]\w+|presentToast|instant)\(([^)]*)/g;
const LABEL = /\b(?:label|title|heading|header|placeholder|text)(?:: '|=")([A-Z][A-Z0-9_]{2,})['"]/g;
/** What given Chinese words mean: "同意 · WORKFLOW_P.AGREE". */
const MEANING = /\p{Script=Han}[^'"`\n]*(?: · |\\n)([A-Z][A-Z0-9_.-]+)['"`]/gu;
/**
 * A literal behind "=== " is a value being compared, not a text, and is passed over.
 */
const SHARED_KEY = /(?<!=== )'([A-Z][A-Z0-9_]+)'/g;

function keysIn(source: string): string[] {
  const shown = [...source.matchAll(SHOWN)].flatMap(([, ...places]) => [...places.join().matchAll(SHARED_KEY)]);
  const others = [...shown, ...source.matchAll(LABEL), ...source.matchAll(MEANING)];
  return [...[...source.matchAll(AREA_KEY)].map((match) => match[2]), ...others.map((match) => match[1])];
}

describe('texts', () => {
  const english = read('en');

  it('has an English text for every key in use', () => {
    // Goes by the same fallback as the app: for "LOGIN_P.EMAIL" a text under "EMAIL" will do. A
    // group is no text.
    const hasText = (key: string) =>
      key.split('.').some((_, i, parts) => typeof parts.slice(i).reduce<any>((table, part) => table?.[part], english) === 'string');
    const missing = readdirSync('src/app', { recursive: true, encoding: 'utf8' })
      .filter((file) => file.endsWith('.ts') && !file.endsWith('.test.ts'))
      .flatMap((file) => keysIn(readFileSync(`src/app/${file}`, 'utf8')).map((key) => ({ key, file })))
      .filter(({ key }) => !hasText(key))
      .map(({ key, file }) => `${key} in ${file}`);
    expect([...new Set(missing)], 'Keys to add to all tables in src/assets/i18n/').toEqual([]);
  });

  // A key that only one table holds would show in that table's language, whatever the user's is.
  it('has the same keys and parameters in every language', () => {
    // Parameters are sorted, since a translation may name them in another order.
    const shape = (table: Table): object =>
      Object.fromEntries(
        Object.entries(table).map(([key, text]) => [key, typeof text === 'string' ? (text.match(/{{\w+}}/g) ?? []).sort() : shape(text)]),
      );
    for (const code of LANGUAGES) expect(shape(read(code)), `${code}.json has to hold the keys of en.json`).toEqual(shape(english));
  });
});
