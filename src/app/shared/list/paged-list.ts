import { HttpErrorInfo, Refusal } from '../../core/failure';
import { ListReply } from '../../services/resource';

/** 0 idle, 1 loading, 2 time-out, 3 no network, 4 something else went wrong */
export type LoadingStatus = 0 | 1 | 2 | 3 | 4;

/** What a failed reading shows in place of its contents; 0: nothing, the failure is told otherwise. */
export function statusOf(failure: unknown): LoadingStatus {
  if (failure instanceof HttpErrorInfo && failure.noAnswer) return failure.name === 'TimeoutError' ? 2 : 3;
  if (failure instanceof HttpErrorInfo || failure instanceof Refusal) return 0;
  console.error(failure);
  return 4;
}

/** Ends the gesture that asked for rows, a pull or a scroll, once they are there or couldn't be read. */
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
   * `size` Infinity: the server gives the list as one page; `cut`: of a longer one it gives only so many rows, and the rest is found by
   * searching. More follow while a page is full. Where rows are counted otherwise, the reply tells `haveMore` and `isCut`.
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
  /** Adds the next page, or all pages up to it. */
  async infiniteList(from?: number) {
    await this.reading.catch(() => {}); // a refresh must not be dropped for the next page
    const next = this.page + 1;
    await this.read(from ?? next, next, this.items);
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

  private read(from: number, to: number, held: Row[] = []): Promise<void> {
    const reading = this.readPages(from, to, held);
    this.reading = reading;
    return reading;
  }
  private async readPages(from: number, to: number, held: Row[]) {
    const load = ++this.load;
    try {
      const numbers = Array.from({ length: to - from + 1 }, (_, i) => from + i);
      const replies = await Promise.all(numbers.map((p) => this.browse({ p, itemsPerPage: this.size, q: this.myInput })));
      if (load !== this.load) return;
      const { data } = replies.at(-1)!;
      const { haveMore = data.items.length >= this.size, isCut = data.items.length >= this.cut } = data;
      const items = [...held, ...replies.flatMap((reply) => reply.data.items)];
      Object.assign(this, { items, haveMore, page: to, complete: !haveMore && !isCut });
      this.extra = { ...this.extra, ...data };
      this.loading_status = 0;
    } catch (e) {
      if (load !== this.load) return;
      this.loading_status = this.items.length ? 0 : statusOf(e);
      if (!this.loading_status) throw e;
    }
  }
}
