import { isRefused } from '../../core/failure';

type Texts = Partial<Record<string, string>>;

/** NaN is entered where a number was typed that is none: that differs from nothing. */
const textOf = (value: unknown): string => (Number.isNaN(value) ? 'NaN' : JSON.stringify(value ?? null));
/** Each field as it stands. Pictures don't count: they are saved on their own. */
const textsOf = (item: object): Texts =>
  Object.fromEntries(Object.entries(item).map(([field, value]) => [field, field === 'base64' ? '' : textOf(value)]));

/** A record on the screen: what the server has of it, and what its user has entered since. */
export class RecordCopy<T extends object> {
  /** Forms write into it. */
  item?: T;
  /** Undefined: it was sent, and nobody knows whether it has arrived. */
  private stored: Texts = {};
  /** The server has taken it as it stands. */
  isSaved = false;

  /** The fields that differ from what the server has. Some servers leave out those that are empty. */
  edits(): Partial<T> {
    const { item = {} as T, stored } = this;
    const now = textsOf(item);
    const isEdited = (field: string) => now[field] !== (field in stored ? stored[field] : 'null');
    return Object.fromEntries(Object.entries(item).filter(([field]) => isEdited(field))) as Partial<T>;
  }
  /** The server has this by now; what was entered stays on top of it. */
  read(item: T, edits: Partial<T> = {}): void {
    this.stored = textsOf(item);
    this.item = Object.assign(item, edits);
    this.isSaved = false;
  }
  get isUnsure(): boolean {
    return Object.values(this.stored).includes(undefined);
  }
  /** These fields go back to what the server has. */
  restore(fields: readonly string[]): void {
    for (const field of fields) Object.assign(this.item!, { [field]: JSON.parse(this.stored[field] ?? 'null') });
  }
  /** Sends the record, or some of its values. What was refused has changed nothing; without an answer nobody knows what is stored. */
  async send<Reply>(call: () => Promise<Reply>, values?: object): Promise<Reply> {
    const sent = textsOf(values ?? this.item!);
    const fields = Object.keys(values ?? this.edits());
    try {
      const reply = await call();
      Object.assign(this.stored, sent);
      this.isSaved = !values;
      return reply;
    } catch (e) {
      if (!isRefused(e)) for (const field of fields) this.stored[field] = undefined;
      throw e;
    }
  }
}
