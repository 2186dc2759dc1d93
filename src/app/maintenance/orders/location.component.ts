/*
 * Shows the places as a tree in a dialog and hands the chosen one back to whoever opened it. The
 * top of the tree is fetched with the list; the children of a place are fetched when it is first
 * tapped and are shown or hidden by later taps. A tap on a place without children closes the
 * dialog with its id.
 */
import { Component, inject } from '@angular/core';
import { IonModalToken } from '@ionic/angular/common';
import { WorkOrderService } from '../../services/records/work-order.service';
import { PagedList } from '../../shared/list/paged-list';
import { TreeNode, loadChildren, toggleNode, withOpenTop } from '../../shared/list/tree';
import { UI } from '../../shared/ui';

interface Location extends TreeNode {
  code: string;
  name: string;
  count: number;
}

/** Narrows the list of all work orders to one place; closed without a choice, the list stays whole. Only a place without others below it can be chosen. */
@Component({
  selector: 'app-location',
  imports: [UI],
  template: `
    <app-header heading="位置筛选 · WO_P.FILTER_BY_LOCATION" />
    <app-list [list]="list" [searchable]="false">
      <ng-template [rowOf]="list" let-node>
        @if (node.shown !== false) {
          <ion-item
            class="orb-node"
            [class.leaf]="!node.has_children"
            [style.--level]="node.level"
            button
            [detail]="false"
            [expanded]="node.has_children ? !!node.open : undefined"
            (click)="tap(node)"
          >
            <ion-icon slot="start" size="small" [name]="node.open ? 'chevron-down-outline' : 'chevron-forward-outline'" />
            <ion-label class="ion-text-wrap">{{ node.code }} {{ node.name }}</ion-label>
            @if (node.loading) {
              <ion-spinner slot="end" />
            }
            <ion-badge slot="end" [color]="node.has_children ? 'light' : 'primary'">{{ node.count }}</ion-badge>
          </ion-item>
        }
      </ng-template>
    </app-list>
  `,
})
export class LocationComponent {
  private dialog = inject(IonModalToken);
  private woService = inject(WorkOrderService);
  /**
   * The top of the tree is asked for with id 0 and level 0; deeper requests pass the id and level
   * of the tapped node.
   */
  list = new PagedList<Location>(async () => withOpenTop(await this.woService.browseWOLocStructure(0, 0, '')), Infinity);

  async tap(node: Location) {
    // A tap while the children are on their way is dropped, so they are not requested twice.
    if (node.loading) return;
    // A leaf ends the dialog and its id goes back as location_id. A node with children never gets
    // this far: it is toggled if loaded, otherwise its children are fetched.
    if (!node.has_children) await this.dialog.dismiss({ location_id: node.id });
    else if (node.loaded) toggleNode(this.list.items, node);
    else await loadChildren(this.list, node, () => this.woService.browseWOLocStructure(node.id, node.level, ''));
  }
}
