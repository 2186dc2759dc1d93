import { Injectable } from '@angular/core';
import { Directory, Encoding, Filesystem } from '@capacitor/filesystem';
import { Refusal } from '../../core/failure';

const FOLDER = 'captured';
const directory = Directory.Data;

/** Files that stay on the phone until they are removed; in a browser they lie in its database. */
@Injectable({ providedIn: 'root' })
export class FileService {
  /** Keeps a file under a name of its own and answers its path. */
  async keep(content: Blob, ext: string): Promise<string> {
    const path = `${FOLDER}/${crypto.randomUUID?.() ?? `${Date.now()}-${Math.random().toString(36).slice(2)}`}.${safeExt(ext)}`;
    await Filesystem.writeFile({ path, directory, data: await toBase64(content), recursive: true });
    return path;
  }
  async read(path: string, type = ''): Promise<Blob> {
    const { data } = await Filesystem.readFile({ path, directory }).catch(() => {
      throw new Refusal('DIALOG.FILE_GONE');
    });
    if (data instanceof Blob) return data;
    const bytes = Uint8Array.from(atob(data), (character) => character.charCodeAt(0));
    return new Blob([bytes], { type });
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

/** The text after a name's last dot, letters and digits only: it becomes part of paths. */
export function extensionOf(name: string, type = ''): string {
  const ext = /\.([A-Za-z0-9]+)$/.exec(name)?.[1];
  return ext ?? safeExt(type.split(';')[0].split('/')[1]?.replace('jpeg', 'jpg') ?? '');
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
