/*
 * Checks what is made of text and names from outside: the code on a scanned label, the text of an
 * NFC tag, and the extension, MIME type and media kind of a file.
 */
import { getFileMimeType, mediaKind } from '../attachment';
import { extensionOf, safeExt } from './files';
import { tagText } from './nfc';
import { getAssetCode } from './scanner';

it.each([
  ['P-100 ', 'P-100'],
  ['https://plant.example/a?x=1&eq_code=CMP%2F01', 'CMP/01'],
  ['https://plant.example/a?eq_code=50%', '50%'],
  ['https://plant.example/a?code=7', 'https://plant.example/a?code=7'],
])('a label that says %s stands for %s', (text, code) => {
  expect(getAssetCode(text)).toBe(code);
});

it('a tag is read without the language code before its text', () => {
  // The first byte holds the length of the language code: 2 for "en", 5 for "zh-CN". A reader that
  // assumed two letters would fail on the second.
  const record = (language: string, text: string) => [language.length, ...new TextEncoder().encode(language + text)];
  const read = (payload: number[]) => tagText({ ndefMessage: [{ payload, tnf: 1, type: [], id: [] }] });
  expect([read(record('en', 'PUMP-7')), read(record('zh-CN', '泵-7')), read([])]).toEqual(['PUMP-7', '泵-7', '']);
});

// The name's own extension counts first, then the type without its codecs; a name with an unusable
// extension ends as "bin".
it.each([
  ['pump.v2.JPEG', '', 'JPEG', 'image/jpeg', 'image'],
  ['clip', 'video/quicktime', 'mov', 'video/quicktime', 'video'],
  ['', 'audio/webm;codecs=opus', 'weba', 'audio/webm', 'audio'],
  ['note.m4a', '', 'm4a', 'audio/mp4', 'audio'],
  ['plan.pdf', '', 'pdf', 'application/pdf', 'pdf'],
  ['../../x.j/pg', '', 'bin', 'application/bin', undefined],
])('%s %s: .%s, %s', (name, type, ext, mime, kind) => {
  expect([extensionOf(name, type), getFileMimeType(ext), mediaKind(ext)]).toEqual([ext, mime, kind]);
  // What `extensionOf` answers must pass `safeExt` unchanged.
  expect(safeExt(ext)).toBe(ext);
});
