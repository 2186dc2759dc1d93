/*
 * Reads the archive of work orders: its lists through what Resource provides, and a single record
 * through open(), which unwraps the answer so that callers get the data alone.
 */
import { Injectable } from '@angular/core';
import { Id } from '../../core/id';
import { CallOptions, url } from '../../services/api';
import { Resource } from '../../services/resource';
import { ArchivedSections, ArchivedWorkOrder, ArchivedWorkOrderRow } from './history';

@Injectable({ providedIn: 'root' })
export class HistoryService extends Resource<ArchivedWorkOrder, ArchivedWorkOrderRow, ArchivedSections> {
  protected path = url`maintenance/history`;
  protected override recordLists = ['tasks', 'tasks.rows', 'permits', 'employees', 'sp', 'attachments', 'wo_freefields'];

  async open(wo_id: Id, options?: CallOptions) {
    return (await this.read(wo_id, { with_base64: 1 }, options)).data;
  }
}
