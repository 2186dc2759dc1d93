import { Injectable } from '@angular/core';
import { Id } from '../../core/id';
import { Path, url } from '../../services/api';
import { Resource } from '../../services/resource';

/** Records that are renewed again and again. */
export abstract class RenewableService extends Resource {
  /** Takes the new renewals of a record. */
  protected abstract renewals(id: Id): Path;

  addElementRenewals(id: Id, renewal: object) {
    return this.api.post(this.renewals(id), renewal);
  }
  putElementRenewals(id: Id, line: Id, renewal: object) {
    return this.api.put(this.at(id, 'renewals', line), renewal);
  }
  deleteElementRenewals(id: Id, line: Id) {
    return this.api.delete(this.at(id, 'renewals', line));
  }
}

@Injectable({ providedIn: 'root' })
export class CertificateService extends RenewableService {
  protected path = url`risks/certificates`;
  protected renewals = (id: Id) => url`risks/certificates_renewals/${id}`;
}

@Injectable({ providedIn: 'root' })
export class TestService extends RenewableService {
  protected path = url`risks/tests`;
  protected renewals = (id: Id) => url`risks/tests_renewals/${id}`;
}
