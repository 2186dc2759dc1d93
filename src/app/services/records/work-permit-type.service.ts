/*
 * Binds the inherited record calls to one address; only creation is changed, and calls for levels
 * and roles are added.
 */
import { Injectable } from '@angular/core';
import { Id } from '../../core/id';
import { CallOptions, url } from '../api';
import { Resource } from '../resource';

/** Types of work permits and who validates them, level by level. */
@Injectable({ providedIn: 'root' })
export class WpService extends Resource {
  protected path = url`risks/work_permits`;
  protected override recordLists = ['levels', 'levels.details'];
  protected override list: CallOptions = { cache: 60 };

  /**
   * Answers with the trimmed code instead of the server's reply: " A1 " is both sent and returned
   * as "A1".
   */
  override async add({ wp_code, ...type }: { wp_code: string }) {
    const new_code = wp_code.trim();
    await super.add({ ...type, wp_code: new_code });
    return { data: { new_code } };
  }
  getWorkPermitsLevels(code: string, level: number) {
    return this.api.get(this.at(code, 'levels', level), {}, { lists: ['details'] });
  }
  putWorkPermitsLevels(code: string, level: number, record: object) {
    return this.api.put(this.at(code, 'levels', level), record);
  }
  /**
   * Posts to an address of its own beside `path`, whereas `deleteRole` addresses the line below
   * the record.
   */
  addRole(code: string, role: { wp_valid_role: Id; wp_valid_sequence: number }) {
    return this.api.post(url`risks/work_permits_valid/${code}`, role);
  }
  deleteRole(code: string, line: Id) {
    return this.api.delete(this.at(code, 'valid', line));
  }
}
