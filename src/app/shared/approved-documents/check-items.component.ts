/*
 * Renders each point to check as a row of the shared line list and stores its answer and remark
 * one field at a time. Rows come in through `rows`; what is typed lives in the edit copies that
 * the list holds. `save` sends a single field of a line to the service under the document's code,
 * and `stateOf` weighs the row against its copy to choose the icon.
 */
import { Component, ElementRef, Input, ViewChild, inject } from '@angular/core';
import type { Fields } from '../form/field';
import type { SaveField } from '../lines/line-fields.component';
import { LinesComponent } from '../lines/lines.component';
import { UI } from '../ui';
import type { CheckItem, CheckListService } from './check-list.service';

/** Points to check. Each answer is stored as it is given; its mark stands there once the server has it. */
@Component({
  selector: 'app-check-items',
  imports: [UI],
  template: `
    <app-lines [heading]="heading" [rows]="rows" [canEdit]="canEdit" key="id" [fields]="fields" [saveField]="save">
      <ng-template [rowOf]="rows" let-row>
        <ion-label class="ion-text-wrap">
          <h2>{{ row.item }}</h2>
          <p>{{ row.standard }}</p>
        </ion-label>
        @switch (stateOf(row)) {
          @case ('unsure') {
            <ion-icon
              slot="end"
              name="cloud-offline-outline"
              color="warning"
              aria-hidden="false"
              [attr.aria-label]="'PATROL.NOT_SYNCED' | translate"
            />
          }
          @case (1) {
            <ion-icon slot="end" name="checkmark-circle" color="success" aria-hidden="false" [attr.aria-label]="'是 · YES' | translate" />
          }
          @case (0) {
            <ion-icon slot="end" name="close-circle" color="danger" aria-hidden="false" [attr.aria-label]="'否 · NO' | translate" />
          }
        }
      </ng-template>
    </app-lines>
  `,
})
export class CheckItemsComponent {
  private host: HTMLElement = inject(ElementRef).nativeElement;
  @Input({ required: true }) heading!: string;
  @Input({ required: true }) rows!: CheckItem[];
  @Input() canEdit = false;
  @Input({ required: true }) service!: CheckListService;
  /** The document's code. */
  @Input({ required: true }) code!: string;
  @ViewChild(LinesComponent) lines?: LinesComponent<CheckItem>;

  fields: Fields<CheckItem> = (line) => [
    {
      key: 'result',
      label: '验收结果 · RESULT',
      kind: 'choice',
      options: [
        { id: 1, label: '是 · YES' },
        { id: 0, label: '否 · NO' },
      ],
      hidden: !this.canEdit, // the mark of its row tells the answer
      // Runs with the line itself, so `askWhy` reads the answer from the same object that the row
      // shows.
      after: () => this.askWhy(line),
    },
    { key: 'remark', label: '备注 · REMARKS', required: line.result === 0 && 'marked', hidden: !this.canEdit && !line.remark },
  ];

  /** The answer that the server has; nothing while another one is on its way there. */
  stateOf(row: CheckItem): number | 'unsure' | null {
    // The copy is found by object identity, so `rows` has to hold the very objects that the list
    // is editing. A row without a copy falls through to its own `result`.
    const copy = this.lines?.edited?.find(({ line }) => line === row)?.copy;
    if (copy?.isUnsure) return 'unsure';
    // With a row at 1 and an edit of `result` pending, this gives null, which matches no case of
    // the template, so no icon stands there. Without such an edit it gives 1 and the check mark
    // shows.
    return copy && 'result' in copy.edits() ? null : row.result;
  }
  /**
   * The cast holds because `fields` has no keys but `result` and `remark`.
   */
  save: SaveField<CheckItem> = (line, field) => this.service.patchLine(this.code, line, field as 'result' | 'remark', line[field]);
  /** Whoever says no tells why. */
  private askWhy(line: CheckItem) {
    if (line.result !== 0 || line.remark) return;
    // The row's position in `rows` picks the form, so the list must draw one `app-line-fields` per
    // row, in the same order.
    this.host.querySelectorAll('app-line-fields')[this.rows.indexOf(line)].querySelector('textarea')?.focus();
  }
}
