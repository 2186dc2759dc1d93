import { Id } from '../../core/id';
import { CallOptions } from '../../services/api';
import { isEmpty } from '../values';
import type { LifeCycleDocument } from './document';
import { LifeCycleService } from './document.service';

/** One point to be checked. */
export interface CheckItem {
  id: Id;
  item: string;
  standard: string;
  /** 1 yes, 0 no, null while nobody has answered. */
  result: number | null;
  remark: string | null;
}
/** The files that a level of the approval wants to see. */
export interface DocumentLevel {
  level: number;
  required: number;
  documents: { id: Id }[];
}

/** Documents whose lines are points to check, answered one by one. */
export abstract class CheckListService<Doc extends LifeCycleDocument = any> extends LifeCycleService<Doc, CheckItem> {
  protected override async gather(code: Id, options?: CallOptions) {
    const document = await super.gather(code, options);
    const lines = document.lines.map((line) => ({ ...line, result: isEmpty(line.result) ? null : Number(line.result) }));
    return { ...document, lines };
  }
  patchLine(code: Id, { id }: CheckItem, field: 'result' | 'remark', value: unknown) {
    return this.api.patch(this.linesAt(code), { id, value, field });
  }
}
