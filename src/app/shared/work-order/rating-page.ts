/*
 * Gives rating dialogs their shared inputs and access to the rows, which subclasses load as
 * `item.rows`.
 */
import { Directive, Input, inject } from '@angular/core';
import { Id } from '../../core/id';
import { WorkOrderService } from '../../services/records/work-order.service';
import { RecordPage, Send } from '../page/record-page';

/** A dialog that rates the people of a work order. */
@Directive()
export abstract class RatingPage<Row extends { remarks: string }> extends RecordPage<{ rows: Row[] }> {
  protected woService = inject(WorkOrderService);
  @Input() wo_id: Id = '';
  /**
   * Runs a call directly unless the opener passes its own way of sending.
   */
  @Input() send: Send = (call, options) => this.dialogCtrl.run(call, options);

  /**
   * Empty until the record is loaded, so callers need no null check.
   */
  get rows(): Row[] {
    return this.item?.rows ?? [];
  }
}
