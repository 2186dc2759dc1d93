/*
 * Describes the issue of moulds for the code that handles mould documents of several kinds.
 * `issue` ties together the blank record, the service with its address, the right and the form,
 * whose fields depend on the type chosen in the record.
 */
import { Injectable } from '@angular/core';
import { Id } from '../core/id';
import { url } from '../services/api';
import { MouldDocument, MouldDocumentService } from './mould-document.service';
import { MouldDocumentKind, emptyLine } from './mould-document-kind';
import { rights } from './rights';

/**
 * The initial values make up a blank issue; the class itself is handed over as `record`.
 */
class MouldIssue implements MouldDocument {
  id: Id | null = null;
  asset_id: Id | null = null;
  bom_code = '';
  code = '';
  created_at = '';
  created_by = '';
  issue_time = '';
  product = '';
  requester = '';
  requester_id: Id | null = null;
  submiter: string | null = null;
  submitted_at: string | null = null;
  submitted_to_id: Id | null = null;
  submitted_to: string | null = null;
  submitter_id: Id | null = null;
  /** "1" to production, "2" to another store, "3" to maintenance */
  type_id = '';
  updated_at = '';
  updated_by = '';
  status = 0;
  validated_by = '';
  validated_time = '';
}

@Injectable({ providedIn: 'root' })
export class MouldIssueService extends MouldDocumentService<MouldIssue> {
  protected path = url`moulds/issues`;
}

/**
 * The order carries meaning: the first entry belongs to type "1", the second to "2", the third to
 * "3", so new ones go at the end.
 */
const types = ['MOULD_P.ISSUE.TO_PRODUCTION', 'MOULD_P.ISSUE.TO_ANOTHER_STOCK', 'MOULD_P.ISSUE.TO_MAINTENANCE'];

/** Moulds leave their store. */
export const issue: MouldDocumentKind<MouldIssue> = {
  listTitle: 'ISSUES',
  title: 'ISSUE',
  path: '/moulds/moulds-issue',
  right: rights.issues,
  service: MouldIssueService,
  record: MouldIssue,
  time: 'issue_time',
  // Type "1" shows the BOM and "2" the person it is submitted to; "3", or no type yet, hides both.
  // `String` lets a numeric 1 match as well.
  fields: ({ type_id }, { pickers, numbered }) => [
    { key: 'type_id', label: 'MOULD_P.ISSUE.TYPE', kind: 'select', options: numbered(types, String) },
    { key: 'requester', id: 'requester_id', label: 'MOULD_P.ISSUE.REQUESTER', required: true, pick: () => pickers.employee() },
    { key: 'issue_time', label: 'ISSUE_P.TIME', kind: 'date-time' },
    { key: 'bom_code', label: 'MOULD_P.ISSUE.BOM', hidden: String(type_id) !== '1' },
    {
      key: 'submiter',
      id: 'submitted_to_id',
      label: 'MOULD_P.ISSUE.SUBBMITTER',
      required: 'marked',
      hidden: String(type_id) !== '2',
      pick: () => pickers.employee(),
    },
  ],
  line: { ...emptyLine, issue_id: '' },
  pick: (page) => page.pickMould('issues'),
};
