import { Id } from '../core/id';
import { CallOptions } from '../services/api';
import { ItemReply, Resource } from '../services/resource';

export const MouldDocumentStatus = { created: 0, submitted: 5, validated: 6 } as const;

/** What every document about moulds has. */
export interface MouldDocument {
  id: Id | null;
  /** Names it in addresses; the server gives it. */
  code: string;
  /** A `MouldDocumentStatus`. */
  status: number;
  requester: string;
  requester_id: Id | null;
}
/** A mould on a document. */
export interface MouldLine {
  id: Id | null;
  asset_id: Id | null;
  asset_code: string;
  asset_name: string;
}
interface MouldLines {
  details: MouldLine[];
}

/** Documents that move moulds. Lists come as everywhere; all else comes without the usual `data` around it. */
export abstract class MouldDocumentService<Doc extends MouldDocument = any> extends Resource<Doc, any, MouldLines> {
  protected override list: CallOptions = { omit: 'empty' };

  override async read(code: Id): Promise<ItemReply<Doc, MouldLines>> {
    return { data: await this.api.get(this.at(code), {}, { lists: ['details'] }) };
  }
  override async add(document: Doc): Promise<{ data: { id: Id; new_code: string } }> {
    return { data: await super.add(document) };
  }
  valid(code: Id) {
    return this.api.post(this.at(code, 'valid'));
  }
  /** Where somebody has to be asked first: from then on the moulds on the document are fixed. */
  submit?(code: Id, submit_to: Id): Promise<unknown>;
}
