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
    await Filesystem.writeFile({ path, directory, data: native ? '' : content, recursive: true });
    for (let at = 0; native && at < content.size; at += PIECE) {
      await Filesystem.appendFile({ path, directory, data: await toBase64(content.slice(at, at + PIECE)) });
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

  /** Records that are too large, or too dear, for the settings store. */
  async readRecord<T>(name: string): Promise<T | undefined> {
    // After a write that was cut off, the one before it or the new one is whole.
    for (const path of [`${name}.json`, `${name}.new.json`]) {
      try {
        const { data } = await Filesystem.readFile({ path, directory, encoding: Encoding.UTF8 });
        return JSON.parse(data as string);
      } catch {
        // not there, or cut off
      }
    }
    return undefined;
  }
  async writeRecord(name: string, record: unknown): Promise<void> {
    const from = `${name}.new.json`;
    await Filesystem.writeFile({ path: from, directory, data: JSON.stringify(record), encoding: Encoding.UTF8 });
    await Filesystem.rename({ from, to: `${name}.json`, directory, toDirectory: directory });
  }
  async removeRecord(name: string): Promise<void> {
    await this.remove(`${name}.json`);
  }
  async recordNames(): Promise<string[]> {
    const { files } = await Filesystem.readdir({ path: '', directory }).catch(() => ({ files: [] }));
    return files.map(({ name }) => name).flatMap((name) => /^(.+?)(?<!\.new)\.json$/.exec(name)?.[1] ?? []);
  }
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
