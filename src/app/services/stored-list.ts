import { FileService } from './device/files';

/**
 * A list on the phone that loses nothing: every change is written before it counts as made. Entries are replaced by new
 * objects and removed by identity, so that whoever sends one can tell whether it still is the one he sent.
 */
export class StoredList<T extends object> {
  items: readonly T[] = [];
  private writing: Promise<void> = Promise.resolve();
  /** The list is read; changes wait for it by themselves. */
  readonly ready: Promise<void>;

  constructor(
    private files: FileService,
    readonly name: string,
  ) {
    this.ready = files.readRecord<T[]>(name).then((stored) => {
      this.items = stored ?? [];
    });
  }

  /** Changes the list in one go. It fails, and the list stays as it was, when the phone can't store it. */
  change(edit: (items: readonly T[]) => readonly T[]): Promise<void> {
    const change = this.writing.then(async () => {
      await this.ready;
      const before = this.items;
      const after = edit(before);
      if (after === before) return;
      await this.files.writeRecord(this.name, after);
      this.items = after;
    });
    this.writing = change.catch(() => {});
    return change;
  }
  add(...added: T[]): Promise<void> {
    return this.change((items) => [...items, ...added]);
  }
  remove(...removed: T[]): Promise<void> {
    return this.change((items) => items.filter((item) => !removed.includes(item)));
  }
}
