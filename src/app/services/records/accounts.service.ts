/*
 * Reads and changes employee records through what `Resource` offers, and adds calls for the
 * specialities, locations and stock locations assigned to an employee. An addition posts the
 * assigned thing's id to an address of its own. A deletion instead has `at` build the address from
 * the employee's code, the list's name and the line.
 */
import { Injectable } from '@angular/core';
import { Id } from '../../core/id';
import { url } from '../api';
import { Resource } from '../resource';

/** Employees as the administration keeps them. */
@Injectable({ providedIn: 'root' })
export class AccountsService extends Resource {
  protected path = url`admin/employees`;
  protected override recordLists = ['specialities', 'locations', 'sp_locations'];

  /** The reply holds the new password, which the server made. */
  updatePassword(code: string, employee_email: string) {
    return this.api.put(url`admin/employees_password/${code}`, { employee_email, new_password: '' });
  }
  addSpeciality(code: string, speciality_id: Id) {
    return this.api.post(url`admin/employees_specialities/${code}`, { speciality_id });
  }
  /**
   * `line` is the entry in the employee's list, not the `speciality_id` that was passed when it
   * was added.
   */
  deleteSpeciality(code: string, line: Id) {
    return this.api.delete(this.at(code, 'specialities', line));
  }
  addLocation(code: string, location_id: Id) {
    return this.api.post(url`admin/employees_locations/${code}`, { location_id });
  }
  deleteLocation(code: string, line: Id) {
    return this.api.delete(this.at(code, 'locations', line));
  }
  addStock(code: string, sp_location_id: Id) {
    return this.api.post(url`admin/employees_sp_locations/${code}`, { sp_location_id });
  }
  deleteStock(code: string, line: Id) {
    return this.api.delete(this.at(code, 'sp_locations', line));
  }
  uploadPictures(code: string, body: object) {
    return this.api.post(this.at(code, 'picture'), body);
  }
}
