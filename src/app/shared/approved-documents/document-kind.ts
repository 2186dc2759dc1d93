import type { Type } from '@angular/core';
import type { AttachmentOwnerKind } from '../../services/attachment';
import type { Field } from '../form/field';
import type { LifeCycleDocument } from './document';
import type { DocumentLine, DocumentSteps, LifeCycleService } from './document.service';
import type DocumentLinePage from './document-line.page';
import type DocumentPage from './document.page';

/** Values of a row, each with its label. */
export type Card<Row = any> = [label: string, field: keyof Row & string][];

/** A list of documents. */
export interface DocumentList<Row = any> {
  title: string;
  /** Where the documents lie; without it they have no page. */
  path?: string;
  /** Where a new one is written, "create" beside the others unless told. */
  newPath?: string;
  service: Type<DocumentSteps>;
  /** The heading of a row, code and name unless told. */
  text?(row: Row): string;
  /** One of the older lists: they filter by more, and scan. */
  older?: boolean;
}

/** Documents that have a page. */
export interface OpenedKind<Service extends LifeCycleService = LifeCycleService> extends DocumentList {
  path: string;
  service: Type<Service>;
  /** The name that the server has for its files, if it has any. */
  files?: AttachmentOwnerKind;
}

/** One kind of document, as its list, its page and the page of its lines show it. */
export interface DocumentKind<
  Doc extends LifeCycleDocument = any,
  Line extends DocumentLine = any,
  Service extends LifeCycleService<Doc, Line> = LifeCycleService<Doc, Line>,
> extends OpenedKind<Service> {
  /** The head. What saving needs is required; the status follows by itself. */
  fields(document: Doc, page: DocumentPage & { service: Service }): Field<Doc>[];
  /** Of the head, what a submission needs. */
  needed?: (keyof Doc & string)[];
  lines: {
    /** Above the lines, and above a single one: "详情" unless told. */
    title: string;
    lineTitle?: string;
    record: new () => Line;
    card: Card<Line>;
    fields(line: Line, page: DocumentLinePage & { service: Service }): Field<Line>[];
    /** Fields that tell which line is which while no id is known. */
    same: readonly (keyof Line)[];
    /** No two lines may be the same by these. */
    once?: boolean;
    /** Said when there is none to submit. */
    missing: string;
    /** What can be added goes by the stored head: none is while that holds changes, and with lines these fields are fixed. */
    followHead?: readonly (keyof Doc & string)[];
    /** Once added they are only shown. */
    fixed?: boolean;
    /** A new one begins with this: whatever it has in common with a line. Without it there is no new line. */
    source?(page: DocumentLinePage & { service: Service }): Promise<object | undefined>;
  };
  /** What else was read with it, each shown when there is any. */
  cards?: { title: string; rows: string; card: Card }[];
  files: AttachmentOwnerKind;
}
