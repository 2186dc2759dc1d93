/*
 * Sends the requests about work permits to the server. What permits share with other records comes
 * from `Resource`; added here are the people who validate a level, the signatures and changes to
 * single lines. No method catches a failed request, so a failure reaches the caller.
 */
import { Injectable } from '@angular/core';
import type { Coded } from '../../core/basic.service';
import { Id } from '../../core/id';
import { Query, url } from '../../services/api';
import { ListReply, Resource } from '../../services/resource';
import { Decision, Permit, PermitForm, PermitSections, PermitTile } from './permit';

@Injectable({ providedIn: 'root' })
export class PermitsService extends Resource<Permit | PermitForm, PermitTile, PermitSections> {
  protected path = url`maintenance/permits`;
  /**
   * Dotted names reach into nested lists: `details.lines.line_options` are the options of each
   * line of each detail.
   */
  protected override recordLists = [
    'attachments',
    'details',
    'details.valids',
    'details.validators',
    'details.signatures',
    'details.lines',
    'details.lines.line_options',
  ];

  /** Who may be assigned to a level; the query names it as `sequence`. */
  browseValidators(id: Id, query: Query): Promise<ListReply<Coded>> {
    return this.api.get(url`maintenance/permits_validators/${id}`, query, { cache: 60 });
  }
  addValidator(id: Id, validator_sequence: number, validator_employee_id: Id) {
    return this.api.post(url`maintenance/permits_validators/${id}`, { validator_sequence, validator_employee_id });
  }
  deleteValidator(id: Id, validator: Id) {
    return this.api.delete(this.at(id, 'validators', validator));
  }
  /** `data_URI`: the signature drawn by hand, or nothing. */
  sign(id: Id, decision: { signature_sequence: number; signature_remarks: string; signature_result: Decision; data_URI: string }) {
    return this.api.post(url`maintenance/permits_signatures/${id}`, decision);
  }
  /**
   * Sends one field by its name with its new value, so that answering one line doesn't resend the
   * whole permit.
   */
  patchLine(id: Id, line: Id, field: string, value: unknown) {
    return this.api.patch(this.at(id, 'lines', line), { field, value });
  }
}
