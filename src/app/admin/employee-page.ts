/*
 * Holds what the account pages share: the services, the kinds of line with their headings, and the
 * reading of an account. Subclasses call `read` from their own `load`.
 */
import { Directive, inject } from '@angular/core';
import { BasicService } from '../core/basic.service';
import { TranslationService } from '../core/translation.service';
import { AccountsService } from '../services/records/accounts.service';
import { RecordPage } from '../shared/page/record-page';
import { Pickers } from '../shared/pickers/pickers';
import { Employee, EmployeeSections, ScopeKind, scopes } from './employee';

/** One account, to read or to edit. */
@Directive()
export abstract class EmployeePage extends RecordPage<Employee, EmployeeSections> {
  private basic = inject(BasicService);
  protected accounts = inject(AccountsService);
  protected pickers = inject(Pickers);
  protected translate = inject(TranslationService);
  scopes = scopes;
  /**
   * One value shared by all the lists of the page, bound both ways to each `app-lines`.
   */
  section = '';

  titleOf({ label }: ScopeKind): string {
    return `${this.translate.instant('WORKFLOW_P.OTHER')} ${this.translate.instant(label)}`;
  }
  /**
   * Splits the reply into the record and its three lists. The role's name is looked up by number,
   * and the server's own name is used when the lookup gives nothing, as with a null role.
   */
  protected async read(code: string) {
    const { item, specialities, locations, sp_locations } = (await this.accounts.read(code)).data as { item: Employee } & EmployeeSections;
    const employee_role_name = this.basic.getRoles()[item.employee_role!] ?? item.employee_role_name; // the list of roles may lack this one
    return { item: { ...item, employee_role_name }, specialities, locations, sp_locations };
  }
}
