/*
 * Form for one spare part line, used both to add and to change: with the line input set it edits
 * that row, without it a blank one. The base class LinePage gets its parts from here: load
 * supplies the row and the sections, isLocked judges them, add and update send the result. Rows
 * and work order come from the WorkOrderStore passed in as work, so the form starts from the same
 * data as the page that opened it. A new line first goes through the part picker, and the
 * condition counts appear once sp_id is set.
 */
import { Component, Input, inject } from '@angular/core';
import { Id } from '../../core/id';
import { TranslationService } from '../../core/translation.service';
import { WorkOrder, WorkOrderSparePart } from '../../services/records/work-order';
import { WorkOrderService } from '../../services/records/work-order.service';
import { Field } from '../../shared/form/field';
import { LineFormComponent } from '../../shared/lines/line-form.component';
import { LinePage } from '../../shared/lines/line-page';
import { Pickers } from '../../shared/pickers/pickers';
import { UI } from '../../shared/ui';
import { isClosed } from './work-order-data';
import type { WorkOrderStore } from './work-order-store';

/**
 * What load returns beside the row itself; isLocked reads the work order from it.
 */
interface SparePartSections {
  lines: readonly WorkOrderSparePart[];
  wo: WorkOrder;
}

/** One spare part of a work order: how many are planned, and in what state the replaced ones were. */
@Component({
  selector: 'app-work-order-sp',
  imports: [UI, LineFormComponent],
  template: `
    <app-line-form heading="SPARE_PARTS" [page]="this">
      @if (item?.sp_id) {
        <ion-item-divider>{{ 'SP_P.CONDITION_WHEN_REPLACED' | translate }}</ion-item-divider>
        <div class="orb-card"><app-form [fields]="conditions" [item]="item!" /></div>
      }
    </app-line-form>
  `,
})
export class WorkOrderSparePartComponent extends LinePage<WorkOrderSparePart, SparePartSections> {
  private pickers = inject(Pickers);
  private translate = inject(TranslationService);
  private woService = inject(WorkOrderService);
  @Input({ required: true }) work!: WorkOrderStore;
  /** The part that is changed. */
  @Input() line?: Id;
  /**
   * The literal type is kept, so the key can only be this one property name and not just any
   * string.
   */
  key = 'wo_spare_part_id' as const;

  fields = (line: WorkOrderSparePart): Field<WorkOrderSparePart>[] => {
    const unit = line.sp_unit;
    return [
      { key: 'sp', id: 'sp_id', label: 'SP_P.SELECT_A_SPARE_PART', required: true, pick: () => this.choose() },
      { key: 'sp_storage_bin', label: 'STORAGE_BIN', readonly: true },
      { key: 'sp_current_quantity', label: 'SP_P.CURRENT_QUANTITY', unit, readonly: true },
      { key: 'wo_sp_planned_quantity', label: 'SP_P.PLANNED_QUANTITY', kind: 'number', unit, required: true },
      { key: 'total_issue_qty', label: 'ISSUE_P.QUANTITY', unit, readonly: true },
      { key: 'wo_sp_remarks', label: 'REMARKS', kind: 'area' },
    ];
  };
  /**
   * The const assertion keeps the three keys as literal property names, which Field needs; as
   * plain strings they would not compile.
   */
  conditions = (line: WorkOrderSparePart): Field<WorkOrderSparePart>[] =>
    (
      [
        ['wo_sp_cond_safe', 'SP_P.COND_SAFE', 'SP_P.DIALOG.SAFE_EXPLANATION'],
        ['wo_sp_cond_ok', 'SP_P.COND_ACCEPTABLE', 'SP_P.DIALOG.ACCEPTABLE_EXPLANATION'],
        ['wo_sp_cond_unfit', 'SP_P.COND_UNFIT', 'SP_P.DIALOG.UNFIT_EXPLANATION'],
      ] as const
    ).map(([key, label, explanation]) => {
      // Label and explanation are translated separately and joined into one text: "A" and "B"
      // become "A. B".
      const text = [label, explanation].map((part) => this.translate.instant(part)).join('. ');
      return { key, label: text, named: true, kind: 'number', unit: line.sp_unit };
    });

  /** A new line begins with its part. */
  override async ionViewWillEnter() {
    // Has to finish first: the assignment below writes into item, which must exist by then.
    await super.ionViewWillEnter();
    if (this.line) return;
    const part = await this.choose();
    // If the picker is left without a choice, the line stays blank and the condition card hidden.
    // Otherwise bin, unit and stock are copied along with the part, so the read-only fields and
    // the units match it.
    if (part) Object.assign(this.item!, { sp_id: part.id, sp: part.label, ...part.brings });
  }
  /**
   * Serves the picker field as well as the opening of a new line. Whatever stands in brings is
   * meant to be copied onto the line; without a choice the empty result is passed on as it is.
   */
  private async choose() {
    const { wo_id, data } = this.work;
    // The asset's code goes along only for a new line; when an existing line changes its part, the
    // search isn't tied to the asset.
    const part = await this.pickers.sparePart({ not_in_wo_id: wo_id, asset_code: this.line ? '' : data.item.asset_code }); // its own are offered apart
    return part && { ...part, brings: { sp_storage_bin: part.bin, sp_unit: part.unit, sp_current_quantity: part.sp_current_quantity } };
  }

  /** It opens with what the page shows, without a network too. Before anything is sent both are read. */
  protected async load() {
    // On the first call there is no item yet, so nothing is fetched. Later calls reload before the
    // data is read below; the other way round, the check would run on the old rows and status.
    if (this.item) await this.work.page.reload();
    const { sp: lines, item: wo } = this.work.data;
    return { item: this.line ? this.copyOf(lines, this.line) : new WorkOrderSparePart(), lines, wo };
  }
  /**
   * Judges the work order that load has just returned, so one that was closed while the form stood
   * open is noticed too.
   */
  protected isLocked(_: WorkOrderSparePart, { wo }: SparePartSections): boolean {
    return isClosed(wo);
  }
  protected add(line: WorkOrderSparePart) {
    return this.woService.addSp(this.work.wo_id, line);
  }
  protected update(line: WorkOrderSparePart) {
    // The id is there because only rows that already exist are updated; new ones go through add.
    return this.woService.updateSp(this.work.wo_id, line.wo_spare_part_id!, line);
  }
}
