import { Id } from '../../core/id';
import { ApprovalStatus } from '../workflow/workflow';

/** What every document about equipment carries. Each kind adds the fields of its form; what else the server sends stays with it. */
export class LifeCycleDocument {
  id: Id | null = null;
  /** Given by the server; addresses name the document by it. */
  code = '';
  status: number = ApprovalStatus.created;
  added_by = '';
  added_by_id: Id | null = null;
  added_time = '';
  updated_by = '';
  updated_time = '';
}
/** A document that names the person who has asked for it. */
export class PromotedDocument extends LifeCycleDocument {
  promoter_id: Id | null = null;
  promoter = '';
  promoter_dep_id: Id | null = null;
  promoter_department = '';
}

/** What a user may do with a document. Approving it needs none of this. */
export function permissions({ id, status, added_by_id }: LifeCycleDocument, right: number, user: Id) {
  const isCreator = String(added_by_id) === String(user);
  const edit = right === 2 && status <= ApprovalStatus.withdrawn && (id === null || isCreator);
  return { edit, submit: edit && id !== null, withdraw: isCreator && status === ApprovalStatus.inApproval };
}
