import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { Directory, Encoding, Filesystem } from '@capacitor/filesystem';
import { Refusal } from '../../core/failure';
import { extensionFor } from '../attachment';

const FOLDER = 'captured';
const directory = Directory.Data;
/** Bytes that go to the phone at once: a whole video as one text is more than its memory takes. */
const PIECE = 3 * 2 ** 20;

/** Files that stay on the phone until they are removed; in a browser they lie in its database. */
@Injectable({ providedIn: 'root' })
export class FileService {
  /** How often each record was written. */
  private turns = new Map<string, number>();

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
  /** The paths of all files kept. */
  async kept(): Promise<string[]> {
    return (await names(FOLDER)).map((name) => `${FOLDER}/${name}`);
  }

  /**
   * Records that are too large, or too dear, for the settings store. Each lies in two files that are written in turn:
   * when the phone goes out in the middle of one, the other is whole.
   */
  async readRecord<T>(name: string): Promise<T | undefined> {
    return (await this.newest<T>(name))?.record;
  }
  async writeRecord(name: string, record: unknown): Promise<void> {
    const turn = (this.turns.get(name) ?? (await this.newest(name))?.turn ?? 0) + 1;
    await stored(
      Filesystem.writeFile({ path: sides(name)[turn % 2], directory, data: JSON.stringify({ turn, record }), encoding: Encoding.UTF8 }),
    );
    this.turns.set(name, turn);
  }
  async removeRecord(name: string): Promise<void> {
    await Promise.all(sides(name).map((path) => this.remove(path)));
    this.turns.delete(name);
  }
  async recordNames(): Promise<string[]> {
    return [...new Set((await names('')).flatMap((name) => /^(.+)\.[01]\.json$/.exec(name)?.[1] ?? []))];
  }
  private async newest<T>(name: string): Promise<Turn<T> | undefined> {
    const found = await Promise.all(sides(name).map(async (path) => ({ path, text: await readText(path) })));
    const written = found.filter(({ text }) => text !== undefined);
    const whole = written.flatMap(({ text }) => parsed<Turn<T>>(text!) ?? []).sort((a, b) => b.turn - a.turn);
    // One that is cut off is written anew. When both are, nothing may overwrite what is left of them.
    const aside = `broken.${Date.now()}`;
    if (!whole.length) await Promise.all(written.map(({ path }) => Filesystem.rename({ from: path, to: `${path}.${aside}`, directory })));
    return whole[0];
  }
}

interface Turn<T> {
  turn: number;
  record: T;
}
const sides = (name: string) => [`${name}.0.json`, `${name}.1.json`];

/** Nothing when there is no such file; any other failure may pass, and must not count as that. */
async function readText(path: string): Promise<string | undefined> {
  try {
    return (await Filesystem.readFile({ path, directory, encoding: Encoding.UTF8 })).data as string;
  } catch (e) {
    if (/does not exist/.test((e as Error).message)) return undefined;
    throw e;
  }
}
function parsed<T>(text: string): T | undefined {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}
/** What lies in a folder; nothing while there is none. */
const names = async (path: string): Promise<string[]> =>
  (await Filesystem.readdir({ path, directory }).catch(() => ({ files: [] }))).files.map(({ name }) => name);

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
