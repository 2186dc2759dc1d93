import type { Type } from '@angular/core';
import type { Field } from '../shared/form/field';
import type MouldDocumentPage from './mould-document.page';
import type { MouldDocument, MouldDocumentService, MouldLine } from './mould-document.service';

/** One kind of document about moulds, as its list and its page show it. */
export interface MouldDocumentKind<Doc extends MouldDocument = any, Service extends MouldDocumentService<Doc> = MouldDocumentService<Doc>> {
  /** Above the list, and above a document. */
  listTitle: string;
  title: string;
  /** The page of a new one; the code of a stored one follows. */
  path: string;
  /** The user right that guards them. */
  right: number;
  service: Type<Service>;
  record: new () => Doc;
  /** When it was done or asked for. */
  time: keyof Doc & string;
  fields(document: Doc, page: MouldDocumentPage): Field<Doc>[];
  /** The fields of a line, empty. */
  line: Record<string, string | null>;
  /** Lets the user choose a mould: the line that is sent. */
  pick(page: MouldDocumentPage & { service: Service }): Promise<MouldLine | undefined>;
}

export const emptyLine = {
  id: null,
  asset_id: null,
  asset_code: '',
  asset_name: '',
  created_at: '',
  created_by: '',
  updated_at: null,
  updated_by: null,
  asset_ff_1: '',
};
