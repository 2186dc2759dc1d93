import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { Directory, Encoding, Filesystem } from '@capacitor/filesystem';
import { Refusal } from '../../core/failure';
import { extensionFor } from '../attachment';

const FOLDER = 'captured';
const LEFT_AFTER = 30 * 24 * 3_600_000;
const directory = Directory.Data;
/** Bytes that go to the phone at once: a whole video as one text is more than its memory takes. */
const PIECE = 3 * 2 ** 20;

/** Files that stay on the phone until they are removed; in a browser they lie in its database. */
@Injectable({ providedIn: 'root' })
export class FileService {
  /** How often each record was written. */
  private turns = new Map<string, number>();
  private listing?: Promise<Set<string>>;

  /** Keeps a file under a name of its own and answers its path. */
  async keep(content: Blob, ext: string, directory = Directory.Data): Promise<string> {
    const path = `${FOLDER}/${crypto.randomUUID?.() ?? `${Date.now()}-${Math.random().toString(36).slice(2)}`}.${safeExt(ext)}`;
    const native = Capacitor.isNativePlatform();
    await stored(Filesystem.writeFile({ path, directory, data: native ? '' : content, recursive: true }));
    for (let at = 0; native && at < content.size; at += PIECE) {
      await stored(Filesystem.appendFile({ path, directory, data: await toBase64(content.slice(at, at + PIECE)) }));
    }
    return path;
  }
  async read(path: string, type = ''): Promise<Blob> {
    try {
      const content = await (Capacitor.isNativePlatform()
        ? readNative(path)
        : Filesystem.readFile({ path, directory }).then(({ data }) => data));
      return new Blob([content], { type });
    } catch {
      throw new Refusal('DIALOG.FILE_GONE');
    }
  }
  /** A file that is gone already is no failure. */
  remove(path: string): Promise<void> {
    return Filesystem.deleteFile({ path, directory }).catch(() => {});
  }
  /** Files kept for long. Younger ones may be in use: on another tab's page, or named by a record that can't be read now. */
  async kept(): Promise<string[]> {
    const { files } = await Filesystem.readdir({ path: FOLDER, directory }).catch(() => ({ files: [] }));
    return files.filter(({ mtime }) => mtime < Date.now() - LEFT_AFTER).map(({ name }) => `${FOLDER}/${name}`);
  }

  /**
   * Records that are too large, or too dear, for the settings store. Each lies in two files that are written in turn:
   * when the phone goes out in the middle of one, the other is whole.
   */
  async readRecord<T>(name: string): Promise<T | undefined> {
    const texts = await Promise.all((await this.sidesOf(name)).map(readText));
    const whole = texts.flatMap((text) => parsed<Turn<T>>(text) ?? []).sort((a, b) => b.turn - a.turn);
    if (whole.length) this.turns.set(name, whole[0].turn);
    else await this.keepAside(name);
    return whole[0]?.record;
  }
  async writeRecord(name: string, record: unknown): Promise<void> {
    if (!this.turns.has(name)) await this.readRecord(name);
    const turn = (this.turns.get(name) ?? 0) + 1;
    const path = sides(name)[turn % 2];
    await stored(Filesystem.writeFile({ path, directory, data: JSON.stringify({ turn, record }), encoding: Encoding.UTF8 }));
    this.turns.set(name, turn);
    (await this.names).add(path);
  }
  /** The newer file goes last: the older one alone would bring back what has changed since. */
  async removeRecord(name: string): Promise<void> {
    if (!this.turns.has(name)) await this.readRecord(name);
    const [even, odd] = sides(name);
    for (const path of this.turns.get(name)! % 2 ? [even, odd] : [odd, even]) {
      await this.remove(path);
      (await this.names).delete(path);
    }
    this.turns.delete(name);
  }
  /** Another tab of the browser may have written since. */
  forget() {
    this.turns.clear();
    this.listing = undefined;
  }
  async recordNames(): Promise<string[]> {
    return [...new Set([...(await this.names)].flatMap((name) => /^(.+)\.[01]\.json$/.exec(name)?.[1] ?? []))];
  }

  /** The files that exist. One that can't be read is not the same as none. */
  private get names(): Promise<Set<string>> {
    return (this.listing ??= this.list());
  }
  private async list() {
    try {
      return new Set((await Filesystem.readdir({ path: '', directory })).files.map(({ name }) => name));
    } catch (e) {
      this.listing = undefined;
      throw e;
    }
  }
  private async sidesOf(name: string): Promise<string[]> {
    const names = await this.names;
    return sides(name).filter((path) => names.has(path));
  }
  /** What is left of a broken record: nothing may overwrite it. */
  private async keepAside(name: string) {
    for (const path of await this.sidesOf(name)) {
      await Filesystem.rename({ from: path, to: `${path}.${Date.now()}.broken`, directory });
      (await this.names).delete(path);
    }
  }
}

interface Turn<T> {
  turn: number;
  record: T;
}
const sides = (name: string) => [`${name}.0.json`, `${name}.1.json`];

const readText = async (path: string) => (await Filesystem.readFile({ path, directory, encoding: Encoding.UTF8 })).data as string;
function parsed<T>(text: string): T | undefined {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

/** A phone that can't store something is full, as a rule. */
async function stored(write: Promise<unknown>): Promise<void> {
  await write.catch((e) => {
    console.error(e);
    throw new Refusal('DIALOG.NOT_STORED');
  });
}

async function readNative(path: string): Promise<Blob> {
  const reply = await fetch(Capacitor.convertFileSrc((await Filesystem.getUri({ path, directory })).uri));
  if (!reply.ok) throw new Error(reply.statusText);
  return reply.blob();
}

/** The text after a name's last dot, letters and digits only: it becomes part of paths. */
export function extensionOf(name: string, type = ''): string {
  return /\.([A-Za-z0-9]+)$/.exec(name)?.[1] ?? safeExt(extensionFor(type));
}
export const safeExt = (ext: string): string => (/^[A-Za-z0-9]+$/.test(ext) ? ext : 'bin');

export function toDataUrl(content: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(reader.result as string);
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(content);
  });
}
const toBase64 = async (content: Blob) => (await toDataUrl(content)).split(',')[1] ?? '';
