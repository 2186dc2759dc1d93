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
      padding: var(--orb-3);
      border-bottom: 1px solid var(--orb-line);
      text-align: start;
    }
    th {
      font-size: 14px;
      color: var(--orb-quiet);
    }
    td.buttons {
      white-space: nowrap;
    }
  `,
  template: `
    <app-header [title]="data.title" [modal]="true" />
    <ion-content>
      <app-loading-status [loading_status]="loading_status" [noResult]="!!item && !item.items.length" (clickRetry)="reload()" />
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
                    <ion-button fill="clear" size="small" (click)="edit(line)">{{ 'EDIT' | translate }}</ion-button>
                    <ion-button fill="clear" size="small" color="danger" (click)="deleteLine(line)">{{ 'DELETE' | translate }}</ion-button>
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
  protected override right = 42;
  @Input() data = { freetable: '', code: '' as number | string, title: '' };

  protected async load(): Promise<FreeTable> {
    return (await this.woService.readFreeTable(this.data.code, this.data.freetable)).data;
  }
  /** The form sends the line itself; a new one comes first. */
  async edit(line?: FreeTableLine) {
    const inputs = { ...this.data, columns: this.item!.fields, line };
    const saved = await this.dialogCtrl.open<FreeTableLine>(WorkOrderFreetablesFormPage, inputs);
    if (!saved) return;
    const { fields, items } = this.item!;
    this.take({ fields, items: line ? items.map((other) => (other === line ? saved : other)) : [saved, ...items] });
    this.dialogCtrl.presentToast(line ? 'DIALOG.SUCCESSFULLY_SAVED' : 'DIALOG.SUCCESSFULLY_UPLOADED');
  }
  deleteLine(line: FreeTableLine) {
    const { freetable } = this.data;
    const remove = () => this.woService.deleteLineFreeTable(line[`${freetable}_id`], freetable);
    return this.act(remove, { confirm: 'DIALOG.ARE_YOU_SURE', toast: 'SUCCESSFULLY_DELETED' });
  }
}
