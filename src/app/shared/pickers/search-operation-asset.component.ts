/*
 * Lists the assets that the server offers for `list_type` and `filter_status`, and lets the user
 * take one or collect several. The result has two shapes, so a caller must read it by the
 * `select_type` it passed: `{ item }` with the whole row for "single", `{ selections }` with an
 * array of ids for "multi". In multi mode a tap just changes `selections`, and the footer button
 * hands them back.
 */
import { Component, Input, inject } from '@angular/core';
import { IonModalToken } from '@ionic/angular/common';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Id } from '../../core/id';
import { IONIC } from '../../core/ionic';
import { Api, url } from '../../services/api';
import { ListComponent } from '../list/list.component';
import { PagedList } from '../list/paged-list';
import { RowDirective } from '../list/row.directive';
import { HeaderComponent } from '../page/header.component';

interface OpAsset {
  id: Id;
  code: string;
  name: string;
  criticality: string;
}

/** Assets for the documents that act on existing ones: one, or several at once. */
@Component({
  selector: 'app-op-asset-select-modal',
  imports: [IONIC, IonFooter, HeaderComponent, ListComponent, RowDirective],
  template: `
    <app-header heading="选择设备 · ASSET" />
    <app-list [list]="list" scan="DIALOG.SCAN_QR_CODE_ASSET">
      <ng-template [rowOf]="list" let-row>
        @let chosen = select_type === 'multi' ? selections.has(row.id) : undefined;
        <ion-item button [detail]="false" [pressed]="chosen" (click)="selectItem(row)">
          @if (select_type === 'multi') {
            <ion-icon slot="start" class="orb-mark" [name]="chosen ? 'checkbox' : 'square-outline'" />
          }
          <ion-label class="ion-text-wrap">
            <h2>{{ row.code }} {{ row.name }}</h2>
            <p>{{ row.criticality }}</p>
          </ion-label>
        </ion-item>
      </ng-template>
    </app-list>
    @if (select_type === 'multi') {
      <ion-footer class="orb-actions">
        <ion-button expand="block" [disabled]="!selections.size" (click)="dialog.dismiss({ selections: [...selections] })">
          {{ 'ADD' | translate }} ({{ selections.size }})
        </ion-button>
      </ion-footer>
    }
  `,
})
export class OpAssetSelectModalPage {
  dialog = inject(IonModalToken);
  private api = inject(Api);
  @Input() select_type: 'multi' | 'single' = 'multi';
  /** The document they are for: "disposals" or "preliminary_acc". */
  @Input() list_type = '';
  @Input() filter_status: unknown = null;

  /**
   * Ids rather than rows, so a choice still matches after the list has been read again into new
   * objects. The comparison is strict: 7 and "7" would be two entries.
   */
  selections = new Set<Id>();
  list = new PagedList<OpAsset>(({ p, itemsPerPage, q }) => {
    const { list_type, filter_status } = this;
    const query = { p, q, data_type: 'select', list_type, filter_status, itemsPerPage };
    return this.api.get(url`operations/assets/`, query, { omit: 'empty' });
  });

  selectItem(row: OpAsset) {
    if (this.select_type === 'single') return void this.dialog.dismiss({ item: row });
    // `delete` is true if the id was there, so one call both tests and unchooses: with {4, 7}, a
    // tap on 7 leaves {4} and ends here.
    if (this.selections.delete(row.id)) return;
    this.selections.add(row.id);
    // A newly chosen row moves to the top: [A, B, C] with C tapped becomes [C, A, B].
    this.list.items = [row, ...this.list.items.filter((other) => other !== row)];
  }
}
