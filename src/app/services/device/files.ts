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

  // Records are too large for the settings store, like the queue or a downloaded work order.

  /** Nothing when there is none, or none that was written to its end. One that can't be read at the moment is a failure. */
  async readRecord<T>(name: string): Promise<T | undefined> {
    const names = await this.names();
    for (const path of [fileOf(name), nextFileOf(name)].filter((path) => names.includes(path))) {
      const text = (await Filesystem.readFile({ path, directory, encoding: Encoding.UTF8 })).data as string;
      try {
        return JSON.parse(text);
      } catch {
        // The phone went out while it was written.
      }
    }
    return undefined;
  }
  /** A phone may go out in the middle of it: the record is written beside the former one, and takes its place when it is whole. */
  async writeRecord(name: string, record: unknown): Promise<void> {
    const write = (path: string) =>
      stored(Filesystem.writeFile({ path, directory, data: JSON.stringify(record), encoding: Encoding.UTF8 }));
    if (!Capacitor.isNativePlatform()) return write(fileOf(name)); // a browser stores all of it or nothing
    await write(nextFileOf(name));
    await this.remove(fileOf(name)); // not every phone puts one file in another's place
    await stored(Filesystem.rename({ from: nextFileOf(name), to: fileOf(name), directory }));
  }
  removeRecord(name: string): Promise<void> {
    return this.remove(fileOf(name));
  }
  async recordNames(): Promise<string[]> {
    return (await this.names()).flatMap((file) => /^(.+)\.json$/.exec(file)?.[1] ?? []);
  }
  private async names(): Promise<string[]> {
    return (await Filesystem.readdir({ path: '', directory })).files.map(({ name }) => name);
  }
}

const fileOf = (record: string) => `${record}.json`;
const nextFileOf = (record: string) => `${record}.next`;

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
