import { isKept, textOf } from '../../core/same';
import { unseen } from './drawn';

type Texts = Partial<Record<string, string>>;
/** What the user has entered in one field. */
interface Entry {
  field: string;
  value: unknown;
  /** What stood there when he began to change it, if it was read before. */
  replaced?: string;
  /** What was sent of it without an answer. */
  unsure?: string[];
}

/** Each field as it stands, to the letter. Pictures don't count: they are saved on their own. */
const textsOf = (item: object): Texts =>
  unseen(() =>
    Object.fromEntries(Object.entries(item).flatMap(([field, value]) => (field === 'base64' ? [] : [[field, JSON.stringify(value)]]))),
  );
const valueOf = (text?: string): unknown => JSON.parse(text || 'null');
/** Whether two say the same, in the server's way or in ours. */
const isAlike = (a?: string, b?: string) => a === b || textOf(valueOf(a)) === textOf(valueOf(b));
const hasKept = (now?: string, sent?: string) => isKept(textOf(valueOf(now)), textOf(valueOf(sent)));

type Group = readonly string[];
/** What was chosen in the form of a record. */
interface Choices {
  /** Fields that one choice has filled: the first says what was chosen. */
  groups: Group[];
  /** Names, by their fields: each says nothing but the id to which it belongs, whatever the server calls that. */
  names: Map<string, { id: string; name: unknown }>;
}
const choices = new WeakMap<object, Choices>();
const choicesOf = (item: object): Choices => choices.get(item) ?? { groups: [], names: new Map() };
/** `names`: what only describes the one that was chosen; `brought`: fields that it has filled besides. */
export function choose(item: object, id: string, names: object, brought: Group): void {
  const { groups, names: others } = choicesOf(item);
  const fields = [id, ...Object.keys(names), ...brought];
  const isPart = (group: Group) => group.some((field) => fields.includes(field));
  choices.set(item, {
    groups: brought.length ? [...groups.filter((group) => !isPart(group)), [...fields, ...groups.filter(isPart).flat()]] : groups,
    names: new Map([...others, ...Object.entries(names).map(([field, name]) => [field, { id, name }] as const)]),
  });
}

/**
 * A record on the screen: what the server has of it, and what its user has entered. He replaces only what he has seen: that
 * goes by what stood in a field when he began to change it.
 */
export class RecordCopy<T extends object> {
  /** Forms write into it. */
  item?: T;
  /** Each field as it was read or saved last, … */
  private stored: Texts = {};
  /** … and as it stood when the user began to change it. */
  private replaced: Texts = {};
  /** What was sent without an answer: as long as the server may have that, whatever stands here isn't saved, the former value neither. */
  private unsure: Partial<Record<string, string[]>> = {};
  /** It was saved just as it stands. */
  isSaved = false;

  /** `linked`: groups of fields that are chosen together. */
  constructor(private linked: () => readonly Group[] = () => []) {}

  /** These, and what one choice has filled. */
  get groups(): Group[] {
    return [...this.linked(), ...choicesOf(this.item!).groups];
  }
  /** The field that says it: a name that nobody has written over follows its id. */
  private saying(field: string, value: unknown = unseen(() => this.item![field as keyof T])): string {
    const named = choicesOf(this.item!).names.get(field);
    return named && named.name === value ? named.id : field;
  }

  /** What the user has entered, as far as the server isn't known to have it. */
  edits(): Partial<T> {
    if (!this.item) return {};
    const now = textsOf(this.item);
    const isEdited = (field: string) => now[field] !== this.stored[field] || !!this.unsure[field];
    const edited = Object.keys(now).filter((field) => isEdited(this.saying(field)));
    const isTouched = (group: Group) => group.some((field) => edited.includes(field));
    return this.pick([...edited, ...this.groups.filter(isTouched).flat()]);
  }
  private pick(fields: readonly string[]): Partial<T> {
    return Object.fromEntries(fields.map((field) => [field, this.item![field as keyof T]])) as Partial<T>;
  }
  /** The same with what is known of each: so it can be laid on top of the next reading. */
  entries(edits: object = this.edits()): Entry[] {
    const { item, replaced, unsure } = this;
    const before = (field: string) => (item ? (replaced[field] ?? '') : undefined);
    return Object.entries(edits).map(([field, value]) => ({ field, value, replaced: before(field), unsure: unsure[field] }));
  }

  /** From here on the server has this. */
  read(item: T): void {
    choices.set(item, choicesOf(this.item ?? item));
    this.item = item;
    this.stored = textsOf(item);
    this.replaced = { ...this.stored };
    this.unsure = {};
    this.isSaved = false;
  }
  /**
   * What was entered before stays on top of it, unless the server has it by now. What a choice has filled arrives with it, however
   * that is written there, but for what was entered in its place since.
   */
  lay(entries: Entry[]): void {
    const has = ({ field }: Entry, text?: string) => isAlike(text, this.stored[field]);
    const { groups } = choicesOf(this.item!);
    for (const entry of entries) {
      const { field, value, replaced, unsure } = entry;
      const id = this.saying(field, value);
      const [choice] = id === field ? (groups.find((group) => group.includes(field)) ?? []) : [id];
      const arrived = [...entries.filter((other) => other.field === choice), entry].find((one) =>
        one.unsure?.some((sent) => has(one, sent)),
      );
      const isAsSent = id !== field || (unsure ?? [replaced]).every((sent) => sent === JSON.stringify(value));
      const stands = arrived && has(arrived, JSON.stringify(arrived.value)) && (arrived === entry || isAsSent);
      if (stands) continue; // as the server writes it
      Object.assign(this.item!, { [field]: value });
      if (arrived) continue;
      this.replaced[field] = replaced ?? this.stored[field];
      if (unsure) this.unsure[field] = unsure;
    }
  }

  /** Of some fields those in which a colleague has entered something: the user would replace what he hasn't seen. */
  theirs(fields: readonly string[] = Object.keys(this.edits())): string[] {
    const now = textsOf(this.item!);
    const isTheirs = (field: string) => !isAlike(this.stored[field], this.replaced[field]) && !isAlike(this.stored[field], now[field]);
    return fields.filter((field) => isTheirs(this.saying(field)));
  }
  /** He is told what stands there. Whatever he saves from now on, he means. */
  tell(fields: readonly string[]): void {
    this.settle(Object.fromEntries(fields.map((field) => [field, this.stored[field]])));
  }
  /** … and his own entries give way to it: what he loses with that. */
  giveWay(fields: readonly string[]): Partial<T> {
    const now = textsOf(this.item!);
    const lost = this.pick(fields.filter((field) => now[field] !== this.stored[field]));
    for (const field of fields) {
      if (field in this.stored) Object.assign(this.item!, { [field]: valueOf(this.stored[field]) });
      else Reflect.deleteProperty(this.item!, field);
    }
    this.tell(fields);
    return lost;
  }
  /** What the server has. */
  get values(): Record<string, unknown> {
    return Object.fromEntries(Object.entries(this.stored).map(([field, text]) => [field, valueOf(text)]));
  }

  /** Something was sent, and nobody knows whether it has arrived. */
  get isUnsure(): boolean {
    return Object.keys(this.unsure).length > 0;
  }
  /** Whether another record is what was sent from here without an answer, as these fields tell. */
  isSent(record: object, fields: readonly string[]): boolean {
    const { stored, unsure } = this;
    const now = textsOf(record);
    const hasSent = (field: string) => (unsure[field] ?? [stored[field]]).some((sent) => hasKept(now[field], sent));
    return this.isUnsure && fields.every(hasSent);
  }
  /** Sends the record, or some of its values. Only an answer tells what is stored; what was refused has changed nothing. */
  async send<Reply>(call: () => Promise<Reply>, values?: object): Promise<Reply> {
    const sent = textsOf(values ?? this.item!);
    try {
      const reply = await call();
      this.settle(sent);
      this.isSaved = !values;
      return reply;
    } catch (e) {
      if ((e as { noAnswer?: boolean }).noAnswer) this.doubt(sent);
      throw e;
    }
  }
  /** It is stored as it stands, with what the answer has added. */
  finish(): void {
    this.read(this.item!);
    this.isSaved = true;
  }
  /** The server has nothing of it yet. */
  begin(): void {
    this.stored = {};
  }
  private settle(known: Texts): void {
    Object.assign(this.stored, known);
    Object.assign(this.replaced, known);
    for (const field of Object.keys(known)) Reflect.deleteProperty(this.unsure, field);
  }
  private doubt(sent: Texts): void {
    for (const [field, text = ''] of Object.entries(sent)) {
      if (text !== this.stored[field] || this.unsure[field]) this.unsure[field] = [...(this.unsure[field] ?? []), text];
    }
  }
}
