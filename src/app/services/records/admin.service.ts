/*
 * Fetches roles, page indicators and the failure and maintenance catalogues, and changes an
 * account's password, each by a single call that keeps no state here.
 */
import { Injectable, inject } from '@angular/core';
import { Api, Query, url } from '../api';
import { ListReply } from '../resource';

@Injectable({ providedIn: 'root' })
export class AdminService {
  private api = inject(Api);

  getRoles(): Promise<ListReply> {
    return this.api.get(url`admin/mic_roles`);
  }
  getIndicators(jsPage: string): Promise<{ data: { indicators: Record<string, any> } }> {
    // `no_error=true` is fixed in the address for each call, while `jsPage` travels as a query
    // value.
    return this.api.get(url`admin/employees_indicators?no_error=true`, { jsPage });
  }
  /** Both passwords are sealed with the account's public key; a refusal stands in `data.error`. */
  employeesPassword(code: string, passwords: { old_password_hashed: string; new_password_hashed: string }) {
    // Nothing is sealed here, so the caller must do it first. A resolved promise does not prove
    // the change: `data.error` has to be looked at too.
    return this.api.put<{ data: { error?: string } }>(url`admin/employees/${code}/password`, passwords);
  }
  getFailureModes(query: Query): Promise<ListReply> {
    return this.api.get(url`admin/failure_modes`, query);
  }
  getFailureMechanisms(query: Query): Promise<ListReply> {
    return this.api.get(url`admin/failure_mechanisms`, query);
  }
  getFailureCauses(query: Query): Promise<ListReply> {
    return this.api.get(url`admin/failure_causes`, query);
  }
  getMaintenanceActivities(query: Query): Promise<ListReply> {
    return this.api.get(url`admin/maintenance_activities`, query);
  }
}
