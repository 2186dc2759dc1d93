import { Injectable } from '@angular/core';
import { Id } from '../../../core/id';

/** What outlasts the page of a work order: the filter of its tasks, and which code was scanned last for which work order. */
@Injectable({ providedIn: 'root' })
export class WoExeService {
  filterTask: 'all' | 'notDone' | 'taskQRcode' = 'all';
  last_qr_code = '';
  last_scan_in_wo_id: Id = '';
}
