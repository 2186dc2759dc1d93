/*
 * Edits one line of a free table in a dialog. The columns handed in become form fields over
 * `item`, and saving sends that whole item: a line with an id is patched, a new one is created and
 * takes its id from the reply. The dialog closes with the item as its result only when the save
 * went through, so after a failure the input is still there.
 */
import { Component, Input, OnInit, inject } from '@angular/core';
import { IonFooter } from '@ionic/angular';
import { BasicService } from '../core/basic.service';
import { DialogService } from '../core/dialog.service';
import { WorkOrderService } from '../services/work-order.service';
import { Field } from '../shared/form.component';
import { UI } from '../shared/ui';

export interface FreeTableColumn {
  field_name: string;
  field_description: string;
  field_type: string;
  unit?: string;
  readonly?: unknown;
}
export type FreeTableLine = Record<string, any>;
export interface FreeTable {
  fields: FreeTableColumn[];
  items: FreeTableLine[];
}

const kinds: Record<string, Field['kind']> = { number: 'number', select: 'select', time: 'duration', date: 'date', datetime: 'date-time' };
/**
 * Reads a flag sent as a number or as text: 0, "0" and null are false, 1 and "1" true. A word
 * counts as true too, since NaN is not 0.
 */
const set = (value: unknown) => !!value && Number(value) !== 0;

/** One line of a free table; it works on a copy, so that closing it changes nothing. */
@Component({
  selector: 'app-work-order-freetables-form',
  imports: [UI, IonFooter],
  template: `
    <app-header [title]="title" [modal]="true" />
    <ion-content>
      <div class="orb-card"><app-form [fields]="fields" [item]="item" /></div>
    </ion-content>
    <ion-footer class="orb-actions">
      <ion-button expand="block" (click)="saveItem()">{{ 'SAVE' | translate }}</ion-button>
    </ion-footer>
  `,
})
export class WorkOrderFreetablesFormPage implements OnInit {
  private basic = inject(BasicService);
  private dialogCtrl = inject(DialogService);
  private woService = inject(WorkOrderService);
  @Input() title = '';
  /** The table's name, and the work order it belongs to. */
  @Input() freetable = '';
  @Input() code: number | string = '';
  @Input({ required: true }) columns!: FreeTableColumn[];
  @Input() line?: FreeTableLine;
  item: FreeTableLine = {};
  fields: Field[] = [];

  ngOnInit() {
    const blank = Object.fromEntries(Array.from({ length: 10 }, (_, i) => [`wo_ft1_field_${i + 1}`, '']));
    // A null id marks a new line. All three ids are there because the table's name picks one on
    // saving: `wo_ft1` leads to `wo_ft1_id`.
    this.item = { ...(this.line ?? { wo_ft1_id: null, wo_ft2_id: null, wo_ft3_id: null, ...blank }) };
    this.fields = this.columns.map(({ field_name: key, field_description: label, field_type, unit, readonly }) => ({
      key,
      label,
      unit,
      kind: kinds[field_type],
      readonly: set(readonly),
      // The value is both id and label, so the line stores the very text that was chosen.
      options: () => this.basic.getSelects(key).map(({ value }) => ({ id: value, label: value })),
    }));
  }
  async saveItem() {
    const { item, freetable } = this;
    const key = `${freetable}_id`;
    const save = async () => {
      // Writing the new id into the item makes a further save a patch, and lets the opener delete
      // the line later.
      if (item[key] !== null) await this.woService.patchFreeTable(item[key], freetable, item);
      else item[key] = (await this.woService.updateFreeTable(this.code, freetable, item)).data.id;
    };
    if (await this.dialogCtrl.run(save)) await this.dialogCtrl.close(item);
  }
}
