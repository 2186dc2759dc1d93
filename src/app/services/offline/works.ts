import { Injectable, inject } from '@angular/core';
import { HttpErrorInfo } from '../../core/failure';
import { Id } from '../../core/id';
import { Api, Path, Query, url } from '../api';
import { workOrderLists } from '../records/work-order';

/** All that the server tells of a work order; nothing when the user may not read it. */
type Work = Record<string, any> | undefined;
/** One reading of a work order serves all that goes to it together. */
const JUST_READ = 5000;

/** Reads what the server has, before something is sent. */
@Injectable({ providedIn: 'root' })
export class Works {
  private api = inject(Api);
  private read = new Map<string, { at: number; work: Promise<Work> }>();

  of(id: Id): Promise<Work> {
    const held = this.read.get(String(id));
    if (held && held.at > Date.now() - JUST_READ) return held.work;
    const work = this.get(url`maintenance/work_orders/${id}`).then((data) => (data['item'] ? data : undefined));
    this.read.set(String(id), { at: Date.now(), work });
    work.catch(() => this.forget());
    return work;
  }
  /** They may have changed since: each is read again. */
  forget() {
    this.read.clear();
  }
  /** What the user may not read, or is gone, tells nothing: then the server has to answer to the change itself. */
  async get(path: Path, query?: Query): Promise<Record<string, any>> {
    try {
      return (await this.api.get(path, query, { lists: ['items', ...workOrderLists] })).data;
    } catch (e) {
      if (e instanceof HttpErrorInfo && [403, 404].includes(e.status!)) return {};
      throw e;
    }
  }
}
