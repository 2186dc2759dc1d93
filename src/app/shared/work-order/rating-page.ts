import { Directive, Input, inject } from '@angular/core';
import { Id } from '../../core/id';
import { WorkOrderService } from '../../services/records/work-order.service';
import { RecordCopy } from '../page/record-copy';
import { RecordPage, Send } from '../page/record-page';

/** A dialog that rates the people of a work order, each by a key of his own. */
@Directive()
export abstract class RatingPage<Row extends { remarks: string }> extends RecordPage<Record<string, Row>> {
  protected woService = inject(WorkOrderService);
  @Input() wo_id: Id = '';
  /** Also of a dialog that had to close. */
  @Input() override copy = new RecordCopy<Record<string, Row>>();
  @Input() send: Send = (call, options) => this.dialogCtrl.run(call, options);

  /** Somebody may stand there twice. */
  protected keyed(rows: Row[], person: keyof Row): Record<string, Row> {
    const isHis = (row: Row) => (other: Row) => other[person] === row[person];
    return Object.fromEntries(rows.map((row, i) => [`${row[person]} ${rows.slice(0, i).filter(isHis(row)).length}`, row]));
  }
  get rows(): Row[] {
    return Object.values(this.item ?? {});
  }
  /** What was typed beside the stars. */
  protected remarksOn(rows: Record<string, Row>): string[] {
    return Object.values(rows).flatMap(({ remarks }) => remarks || []);
  }
  /** Somebody who doesn't work on it any more. */
  protected override isFieldLocked(key: string, rows: Record<string, Row>): boolean {
    return !(key in rows);
  }
  protected override tellLost(rows: Record<string, Row>) {
    const remarks = this.remarksOn(rows);
    if (remarks.length) super.tellLost(remarks);
  }
}
