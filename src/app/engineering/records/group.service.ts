/*
 * Adds and removes the members of a group; removal needs the id of the membership, not that of the
 * member itself.
 */
import type { Id } from '../../core/id';
import { Resource } from '../../services/resource';

/** Records that hold others as their members. */
export abstract class GroupService<T = any, Row = any> extends Resource<T, Row> {
  addMember(group: Id, member: object) {
    return this.api.post(this.at(group, 'details'), member);
  }
  removeMember(group: Id, membership: Id) {
    return this.api.delete(this.at(group, 'details', membership));
  }
}
