/*
 * Shows a free table as the server describes it, with columns from fields and cells looked up in
 * each line by field_name. Adding and editing happen in a form that opens on top, and the table is
 * loaded again afterwards; deleting goes through act of the base class. The store of the open work
 * order is optional: where it is given, it locks the table once the work is closed, and its page
 * is reloaded along with the table.
 */
import { Component, Input, inject } from '@angular/core';
import { IonFooter } from '@ionic/angular/ion-footer';
import { words } from '../../core/labels';
import { WorkOrderService } from '../../services/records/work-order.service';
import { RecordPage } from '../../shared/page/record-page';
import { UI } from '../../shared/ui';
import { rights } from '../rights';
import { isClosed } from './work-order-data';
import { FreeTable, FreeTableLine, WorkOrderFreetablesFormPage } from './work-order-freetables-form.page';
import type { WorkOrderStore } from './work-order-store';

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
      padding: var(--orb-3) var(--orb-2);
      border-bottom: 1px solid var(--orb-line);
      text-align: start;
    }
    th {
      font-size: var(--orb-note);
      color: var(--orb-quiet);
    }
    td.buttons {
      padding: 0;
      white-space: nowrap;
    }
  `,
  template: `
    <app-header [heading]="data.title" />
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item) {
        <div class="orb-card scroll" role="region" tabindex="0" [attr.aria-label]="data.title">
          <table>
            <tr>
              @for (column of item.fields; track column.field_name) {
                <th>{{ column.field_description }}</th>
              }
              @if (canWrite && item.items.length) {
                <th></th>
              }
            </tr>
            @for (line of item.items; track line[data.freetable + '_id']) {
              <tr (click)="canWrite && edit(line)">
                @for (column of item.fields; track column.field_name) {
                  <td>{{ line[column.field_name] }}</td>
                }
                @if (canWrite) {
                  <td class="buttons">
                    <ion-button fill="clear" [attr.aria-label]="'EDIT' | translate" (click)="edit(line); $event.stopPropagation()">
                      <ion-icon slot="icon-only" name="create-outline" />
                    </ion-button>
                    <ion-button
                      fill="clear"
                      color="danger"
                      [attr.aria-label]="'DELETE' | translate"
                      (click)="deleteLine(line); $event.stopPropagation()"
                    >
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
  protected override right = rights.execution;
  /**
   * The names matter: edit spreads this object into the form's inputs, so freetable, code and
   * title must be called the same there.
   */
  @Input({ required: true }) data!: { freetable: string; code: number | string; title: string };
  /** The open work order. */
  @Input() work?: WorkOrderStore;

  protected async load() {
    const { code, freetable } = this.data;
    // On the first load there is no item yet, so the table alone is read. Later loads follow a
    // possible change and reload the work order's page too.
    const [{ data }] = await Promise.all([this.woService.readFreeTable(code, freetable), this.item && this.work?.page.reload()]);
    return { item: data as FreeTable };
  }
  /**
   * Without a work order nothing is known about its state, and the table is not locked from here.
   */
  protected override isLocked(): boolean {
    return !!this.work && isClosed(this.work.data.item);
  }
  /**
   * A row and the pencil button in it both call this. The button stops its click from bubbling, or
   * the row would open the form a second time. Without a line the form starts a new one.
   */
  async edit(line?: FreeTableLine) {
    await this.dialogCtrl.open(WorkOrderFreetablesFormPage, { ...this.data, work: this.work, table: this.item, line });
    // Ionic doesn't call this hook for a view when an overlay above it closes, so it is called by
    // hand to bring the table up to date.
    await this.ionViewWillEnter();
  }
  /**
   * Its button stops the click as well, otherwise deleting would also open the form of that line.
   */
  deleteLine(line: FreeTableLine) {
    const { freetable } = this.data;
    const remove = () => this.woService.deleteLineFreeTable(line[`${freetable}_id`], freetable);
    // The line has no name of its own, so its values in column order tell the user what is
    // deleted. The item is there, because lines are drawn only once it is loaded.
    const deletes = words(...this.item!.fields.map(({ field_name }) => line[field_name]));
    // blocked is a function, so canWrite is read at the moment act asks and not when the button is
    // pressed.
    return this.act(remove, { blocked: () => !this.canWrite, deletes, toast: 'SUCCESSFULLY_DELETED' });
  }
}
