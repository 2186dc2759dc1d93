/*
 * Describes scraps to the shared mould document page. Unlike a receipt, a scrap is first submitted
 * to a person, and its moulds come from the general mould picker instead of a list of issued ones.
 */
import { Injectable } from '@angular/core';
import { Id } from '../core/id';
import { url } from '../services/api';
import { MouldDocument, MouldDocumentService } from './mould-document.service';
import { MouldDocumentKind, emptyLine } from './mould-document-kind';
import { rights } from './rights';

class MouldScrap implements MouldDocument {
  id: Id | null = null;
  code = '';
  status = 0;
  asset_id: Id = '';
  asset_name = '';
  asset_code = '';
  asset_ff_1 = '';
  scrap_reason = '';
  requester = '';
  requester_id: Id | null = null;
  request_time = '';
  submitted_at = '';
  submitter_id: Id = '';
  submitted_to_id: Id = '';
  created_at = '';
  created_by = '';
  updated_at = '';
  updated_by = '';
  validated_by = '';
  validated_time = '';
}

@Injectable({ providedIn: 'root' })
export class MouldScrapService extends MouldDocumentService<MouldScrap> {
  protected path = url`moulds/scraps`;

  /**
   * That this method exists is itself a switch: the page tests for it, offers the submit step, and
   * holds validation back until the status is 5.
   */
  override submit(code: Id, submit_to: Id) {
    return this.api.post(this.at(code, 'submit'), { submit_to });
  }
}

/** Moulds are retired for good. */
export const scrap: MouldDocumentKind<MouldScrap> = {
  listTitle: 'MENU.SCRAPS',
  title: 'MENU.SCRAPS',
  path: '/moulds/moulds-scrap',
  right: rights.scraps,
  service: MouldScrapService,
  record: MouldScrap,
  time: 'request_time',
  fields: (_, { pickers }) => [
    { key: 'requester', id: 'requester_id', label: 'MOULD_P.RECEIPT.REQUESTER', required: true, pick: () => pickers.employee() },
    { key: 'request_time', label: 'MOULD_P.SCRAP.TIME', kind: 'date-time' },
  ],
  line: { ...emptyLine, updated_at: '', updated_by: '', receipt_id: '', storage_bin: '' },
  // The text is passed on as `page_list`, and the page turns the chosen mould into a line with the
  // keys given above.
  pick: (page) => page.pickMould('scraps'),
};
