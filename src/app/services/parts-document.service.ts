import { Id } from '../core/id';
import { CallOptions, Path } from './api';
import type { Attachment } from './attachment';
import { Resource } from './resource';

/** A spare part on a document. */
export interface PartsLine {
  sp_id: Id | null;
  /** Code, blank and name: where the server has only this, the page of the line divides it. */
  sp?: string;
  sp_code: string | null;
  sp_name: string | null;
  sp_storage_bin?: string;
  sp_unit: string;
}
/** What a document's page shows beside its head. */
export interface PartsSections<Line = any> {
  lines: Line[];
  attachments: Attachment[];
}
/** A document in the list of its kind. */
export interface DocumentTile {
  id: Id;
  code: string;
  status: number;
  time: string;
}
/** Who decides next. */
export interface Approver {
  id: Id;
  label: string;
}

/** The ten fields that a customer may add to a kind of record, all empty. */
export const emptyFreeFields = (prefix: string): object =>
  Object.fromEntries(Array.from({ length: 10 }, (_, i) => [`${prefix}_ff_${i + 1}`, '']));

/** Documents that move spare parts or ask for some: a head with lines, approved step by step. */
export abstract class PartsDocumentService<
  Doc extends object = any,
  Line extends object = any,
  Tile = any,
  Sections extends PartsSections<Line> = PartsSections<Line>,
> extends Resource<Doc, Tile> {
  protected override recordLists = ['details', 'attachments'];
  /** How the names of its fields begin: an "issue" has `issue_id`, `issue_code` and `issue_status`. */
  abstract readonly kind: string;

  /** What every document has, under the names of its kind. */
  head(document: object): { id: Id | null; code: string; status: number } {
    const values = document as Record<string, any>;
    const { kind } = this;
    return { id: values[`${kind}_id`] ?? null, code: values[`${kind}_code`] ?? '', status: Number(values[`${kind}_status`] ?? 0) };
  }
  /** The field that holds a line's id. */
  get lineKey() {
    return `${this.kind}_details_id` as keyof Line & string;
  }
  /** The document with all that its page shows. */
  async open(code: Id, options?: CallOptions): Promise<{ item: Doc } & Sections> {
    const { item, details: lines, ...more } = (await this.read(code, {}, options)).data;
    return { ...more, item, lines } as unknown as { item: Doc } & Sections;
  }
  /** Where the server prints it, if it does. */
  paper?(document: Doc): Path;

  deleteSpareParts(document: Doc, line_id: Id) {
    return this.api.delete(this.at(this.head(document).code, 'details', line_id));
  }

  preSubmit(document: Doc, { id }: Approver) {
    return this.step(document, 'presubmit', { presubmitted_to: id });
  }
  preValid(document: Doc) {
    return this.step(document, 'prevalid');
  }
  submit(document: Doc, { id }: Approver) {
    return this.step(document, 'submit', { submit_to: id });
  }
  valid(document: Doc, _signature = '') {
    return this.step(document, 'valid');
  }
  decline(document: Doc, _reason: string) {
    return this.step(document, 'decline');
  }
  protected step(document: Doc, name: string, body: object = {}) {
    return this.api.post(this.at(this.head(document).code, name), body);
  }
}
