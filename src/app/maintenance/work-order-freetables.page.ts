/*
 * Lists the lines of one free table of a work order, and lets users who can write add, edit and
 * delete them. `data` names the work order and the table, and `load` fetches the columns together
 * with the lines. Adding and editing open the form dialog, which saves by itself; its result is
 * then merged into the loaded table without reading it again. Deleting is sent from here, through
 * `act`.
 */
import { Component, Input, inject } from '@angular/core';
import { IonFooter } from '@ionic/angular';
import { WorkOrderService } from '../services/work-order.service';
import { RecordPage } from '../shared/record-page';
import { UI } from '../shared/ui';
import { FreeTable, FreeTableLine, WorkOrderFreetablesFormPage } from './work-order-freetables-form.page';

/** A table that the customer added to work orders: its columns are his too. */
@Component({
  selector: 'app-work-order-freetables',
  imports: [UI, IonFooter],
  styles: `
    .scroll {
      overflow-x: auto;
    }
    table {
      width: 100%;
      border-collapse: collapse;
    }
    th,
    td {
      min-width: 112px;
      padding: var(--orb-3);
      border-bottom: 1px solid var(--orb-line);
      text-align: start;
    }
    th {
      font-size: 14px;
      color: var(--orb-quiet);
    }
    /* Stays in sight while the columns scroll. */
    td.buttons {
      position: sticky;
      right: 0;
      min-width: 0;
      padding: 0;
      white-space: nowrap;
      background: var(--orb-surface);
    }
  `,
  template: `
    <app-header [title]="data.title" [modal]="true" />
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item) {
        <div class="orb-card scroll">
          <table>
            <tr>
              @for (column of item.fields; track column.field_name) {
                <th>{{ column.field_description }}</th>
              }
              @if (canWrite && item.items.length) {
                <th></th>
              }
            </tr>
            @for (line of item.items; track $index) {
              <tr>
                @for (column of item.fields; track column.field_name) {
                  <td>{{ line[column.field_name] }}</td>
                }
                @if (canWrite) {
                  <td class="buttons">
                    <ion-button fill="clear" [attr.aria-label]="'EDIT' | translate" (click)="edit(line)">
                      <ion-icon slot="icon-only" name="create-outline" />
                    </ion-button>
                    <ion-button fill="clear" color="danger" [attr.aria-label]="'DELETE' | translate" (click)="deleteLine(line)">
                      <ion-icon slot="icon-only" name="trash-outline" />
                    </ion-button>
                  </td>
                }
              </tr>
            }
          </table>
        </div>
      }
    </ion-content>
    @if (canWrite && item) {
      <ion-footer class="orb-actions">
        <ion-button expand="block" (click)="edit()">{{ 'ADD' | translate }}</ion-button>
      </ion-footer>
    }
  `,
})
export class WorkOrderFreetablesPage extends RecordPage<FreeTable> {
  private woService = inject(WorkOrderService);
  /**
   * The same number as `rights.execution`; the two have to change together.
   */
  protected override right = 42;
  /**
   * `freetable` names the table in requests and also forms the name of its id column, so it must
   * be the exact prefix used in the lines.
   */
  @Input({ required: true }) data!: { freetable: string; code: number | string; title: string };

  protected async load(): Promise<FreeTable> {
    return (await this.woService.readFreeTable(this.data.code, this.data.freetable)).data;
  }
  /** The form sends the line itself; a new one comes first. */
  async edit(line?: FreeTableLine) {
    // `item` is loaded by now, since the buttons that lead here are drawn only with it. An
    // undefined `line` makes the form start from a blank one.
    const inputs = { ...this.data, columns: this.item!.fields, line };
    const saved = await this.dialogCtrl.open<FreeTableLine>(WorkOrderFreetablesFormPage, inputs);
    // Closed without saving: the form worked on a copy, so the table needs no repair.
    if (!saved) return;
    const { fields, items } = this.item!;
    // The form returns a new object, so the old line is found by identity, not by id. With lines a
    // and b, editing b gives a, saved; adding gives saved, a, b.
    this.take({ fields, items: line ? items.map((other) => (other === line ? saved : other)) : [saved, ...items] });
    this.dialogCtrl.presentToast(line ? 'DIALOG.SUCCESSFULLY_SAVED' : 'DIALOG.SUCCESSFULLY_UPLOADED');
  }
  deleteLine(line: FreeTableLine) {
    const { freetable } = this.data;
    // Wrapped in a function, so that the request isn't sent here but left for `act` to start along
    // with its question.
    const remove = () => this.woService.deleteLineFreeTable(line[`${freetable}_id`], freetable);
    return this.act(remove, { confirm: 'DIALOG.ARE_YOU_SURE', toast: 'SUCCESSFULLY_DELETED' });
  }
}
