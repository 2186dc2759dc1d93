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
  /** The address below which the documents have their pages. Without it they have none. */
  path?: string;
  /** The address of a new document; by default `path`/create. */
  newPath?: string;
  service: Type<DocumentSteps>;
  /** The heading of a row; by default code and name. */
  text?(row: Row): string;
  /** The older lists filter by more statuses, and find assets by a scan. */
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
  /** The fields of the head. Those that are required hold back saving. The status is added by the page. */
  fields(document: Doc, page: DocumentPage & { service: Service }): Field<Doc>[];
  /** Fields of the head without which the document can't be submitted. */
  needed?: (keyof Doc & string)[];
  lines: {
    title: string;
    /** The title of a line's page, "详情" by default. */
    lineTitle?: string;
    record: new () => Line;
    card: Card<Line>;
    fields(line: Line, page: DocumentLinePage & { service: Service }): Field<Line>[];
    /** The message when a document without lines is submitted. */
    missing: string;
    /** These fields of the head decide what can be added. They can't be changed once there are lines, and must be saved before. */
    followHead?: readonly (keyof Doc & string)[];
    /** Lines can't be changed once they are added. */
    fixed?: boolean;
    /** Asks from what a new line takes over its values. Who chooses nothing adds no line. */
    source?(page: DocumentLinePage & { service: Service }): Promise<object | undefined>;
  };
  /** Further rows that are read with the document, and only shown. */
  cards?: { title: string; rows: string; card: Card }[];
  files: AttachmentOwnerKind;
}
