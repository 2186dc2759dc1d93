import { HttpErrorInfo, Refusal } from '../../core/failure';
import { textOf } from '../../core/same';
import { ListReply } from '../../services/resource';
import { recognize } from '../rows';

/** 0 idle, 1 loading, 2 time-out, 3 no network, 4 something else went wrong */
export type LoadingStatus = 0 | 1 | 2 | 3 | 4;

/** What a failed reading shows in place of its contents; 0: nothing, the failure is told otherwise. */
export function statusOf(failure: unknown): LoadingStatus {
  if (failure instanceof HttpErrorInfo && failure.noAnswer) return failure.name === 'TimeoutError' ? 2 : 3;
  if (failure instanceof HttpErrorInfo || failure instanceof Refusal) return 0;
  console.error(failure);
  return 4;
}

/** A pull or a scroll lets go once it has brought its rows, or couldn't. */
export async function letGo({ target }: any, reading: Promise<void>): Promise<void> {
  try {
    await reading;
  } finally {
    target.complete();
  }
}

export interface PageQuery {
  [field: string]: unknown;
  p: number;
  itemsPerPage: number;
  q: string;
}

const isName = (field: string) => /(^|_)(id|code)$/.test(field);
/** What a row says in some fields, however deep they lie; asked once, as a row may hold pictures. */
function saying(isMeant: (field: string, value: unknown) => boolean): (row: any) => string {
  const said = new WeakMap<object, string>();
  const meant = (field: string, value: unknown) => (Object(value) === value || isMeant(field, value) ? value : null);
  return (row) => said.get(row) ?? said.set(row, textOf(JSON.parse(JSON.stringify(row, meant)))).get(row)!;
}
/** What names it, … */
const nameOf = saying(isName);
/** … and all of it, word for word. What has a fraction, and is no code, may be computed anew at each reading, like an age. */
const sayingOf = saying((field, value) => isName(field) || !(Number(value) % 1));

/** The rows with what is new on the next page, and whether another one may follow: some servers give fewer than asked for, or all each time. */
export function withPage<Row>(held: Row[], { items, itemsPerPage, totalItems }: ListReply<Row>['data'], size: number) {
  const names = (rows: Row[]) => new Set(rows.map(nameOf)).size;
  const isWhole = held.length > 1 && names(held) === held.length && names([...held, ...items]) === items.length;
  const said = new Set(held.map(sayingOf));
  const rows = isWhole ? items : [...held, ...items.filter((row) => !said.has(sayingOf(row)))];
  const isFull = items.length >= Math.min(size, itemsPerPage || size) || rows.length < totalItems;
  return { items: rows, haveMore: size < Infinity && rows.length > held.length && isFull };
}

/** A server list read page by page. A reply that a newer load has overtaken is dropped. */
export class PagedList<Row = any> {
  items: Row[] = [];
  /** The search text. */
  myInput = '';
  haveMore = true;
  /** The user has seen the last row there is. */
  complete = false;
  loading_status: LoadingStatus = 0;
  /** What the server told beside the rows: counters, for example. */
  extra: Record<string, any> = {};
  private page = 0;
  private load = 0;
  private reading: Promise<unknown> = Promise.resolve();

  /**
   * `size` Infinity: the server gives the list as one page; `cut`: of a longer one it gives only so many rows,
   * and the rest is found by searching. A reply that tells `isCut` knows better.
   */
  constructor(
    private browse: (query: PageQuery) => Promise<ListReply<Row>>,
    public size = 30,
    private cut = Infinity,
  ) {}

  get noResult(): boolean {
    return this.page > 0 && !this.items.length;
  }

  /** Empties the list and reads page 1: on opening, and after a change of the search text or a filter. */
  initializeList() {
    this.items = [];
    this.page = 0;
    this.haveMore = true;
    this.loading_status = 1;
    return this.read(1, 1);
  }
  async infiniteList() {
    await this.reading.catch(() => {}); // a refresh must not be dropped for the next page
    await this.read(this.page + 1, this.page + 1);
  }
  /** Reads the pages shown again; the rows stay until then. */
  doRefresh() {
    return this.read(1, Math.max(1, this.page));
  }

  /** Shows rows that did not come from the server; there are no more. */
  show(items: Row[]) {
    this.load++;
    Object.assign(this, { items, page: 1, haveMore: false, complete: true, loading_status: 0 });
  }

  private read(from: number, to: number): Promise<void> {
    const reading = this.readPages(from, to);
    this.reading = reading;
    return reading;
  }
  private async readPages(from: number, to: number) {
    const load = ++this.load;
    const held = from > 1 ? this.items : [];
    try {
      const numbers = Array.from({ length: to - from + 1 }, (_, i) => from + i);
      const replies = await Promise.all(numbers.map((p) => this.browse({ p, itemsPerPage: this.size, q: this.myInput })));
      if (load !== this.load) return;
      let list = { items: held, haveMore: true };
      for (const { data } of replies) list = withPage(list.items, data, this.size);
      recognize([...list.items], this.items); // new ones come on top: a button that is being tapped stays with its own
      const { data } = replies.at(-1)!;
      const { isCut = data.items.length >= this.cut } = data;
      Object.assign(this, { ...list, page: to, complete: !list.haveMore && !isCut });
      this.extra = { ...this.extra, ...data };
      this.loading_status = 0;
    } catch (e) {
      if (load !== this.load) return;
      this.loading_status = this.items.length ? 0 : statusOf(e);
      if (!this.loading_status) throw e;
    }
  }
}
