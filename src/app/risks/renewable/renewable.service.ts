import { Injectable } from '@angular/core';
import { Id } from '../../core/id';
import { url } from '../../services/api';
import { Resource } from '../../services/resource';

/** Records that are renewed again and again. New renewals have an address of their own. */
abstract class RenewableService extends Resource {
  protected override linesAt(id: Id) {
    return this.at(id, 'renewals');
  }
}

@Injectable({ providedIn: 'root' })
export class CertificateService extends RenewableService {
  protected path = url`risks/certificates`;
  protected override recordLists = ['details', 'attachments'];

  /** The server wants the fields of a new renewal without their prefix, but for the customer's own ones. */
  override addLine(id: Id, renewal: Record<string, unknown>) {
    const freeFields = Object.entries(renewal).filter(([field]) => field.includes('_ff_'));
    return this.api.post(url`risks/certificates_renewals/${id}`, {
      issue_date: renewal['certificate_renewal_issue_date'],
      expiration_date: renewal['certificate_renewal_expiration_date'],
      review_date: renewal['certificate_renewal_review_date'],
      issuer: renewal['certificate_renewal_issuer'],
      remarks: renewal['certificate_renewal_remarks'],
      certificate_renewal_ff_1: '',
      certificate_renewal_ff_2: '',
      certificate_renewal_ff_3: '',
      ...Object.fromEntries(freeFields),
    });
  }
}

@Injectable({ providedIn: 'root' })
export class TestService extends RenewableService {
  protected path = url`risks/tests`;
  protected override recordLists = ['renewals', 'attachments'];

  override addLine(id: Id, renewal: object) {
    return this.api.post(url`risks/tests_renewals/${id}`, renewal);
  }
}
