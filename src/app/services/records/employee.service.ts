/*
 * Serves employees from the same base address as `AccountsService`, but leaves the content of
 * changes to the caller: bodies are passed on as they come. Work orders, the connection log, the
 * password and the assigned lists are addressed by the employee's code, while deleted employees
 * have a separate list.
 */
import { Injectable } from '@angular/core';
import { Id } from '../../core/id';
import { CallOptions, Query, url } from '../api';
import { ListReply, Resource } from '../resource';

@Injectable({ providedIn: 'root' })
export class EmployeeService extends Resource {
  protected path = url`admin/employees`;
  protected override list: CallOptions = { omit: 'null' };

  /** Work orders in groups, one for each day. */
  getEmployeeWorkOrders(code: string): Promise<ListReply> {
    return this.api.get(this.at(code, 'work_orders'));
  }
  browseConnectionLog(code: string, query: Query): Promise<ListReply> {
    return this.api.get(this.at(code, 'connection_log'), query);
  }
  browseDeletedEmployees(): Promise<ListReply> {
    return this.api.get(url`admin/employees_deleted`);
  }
  updatePassword(code: string, body: object) {
    // Unlike the method of this name in `AccountsService`, this one puts to the employee's own
    // `password` address and sets no field itself.
    return this.api.put(this.at(code, 'password'), body);
  }
  addSpeciality(code: string, body: object) {
    return this.api.post(url`admin/employees/${code}/specialities/`, body);
  }
  deleteSpeciality(code: string, line: Id) {
    // Takes the line's id, so a caller needs the employee's list before it can delete from it.
    return this.api.delete(this.at(code, 'specialities', line));
  }
  addLocation(code: string, body: object) {
    return this.api.post(url`admin/employees/${code}/locations/`, body);
  }
  deleteLocation(code: string, line: Id) {
    return this.api.delete(this.at(code, 'locations', line));
  }
  addSpLocation(code: string, body: object) {
    return this.api.post(url`admin/employees/${code}/sp_locations/`, body);
  }
  deleteSpLocation(code: string, line: Id) {
    return this.api.delete(this.at(code, 'sp_locations', line));
  }
}
