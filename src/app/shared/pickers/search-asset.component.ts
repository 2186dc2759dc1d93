import { Component, Input, inject } from '@angular/core';
import { BasicService } from '../../core/basic.service';
import { DialogService } from '../../core/dialog.service';
import { Id } from '../../core/id';
import { IONIC } from '../../core/ionic';
import { RegisterService } from '../../services/records/register.service';
import { NfcModalComponent, NfcReadResult } from '../inputs/nfc-modal.component';
import { ListComponent } from '../list/list.component';
import { PagedList } from '../list/paged-list';
import { RowDirective } from '../list/row.directive';
import { TreeNode, loadChildren, toggleNode, withOpenTop } from '../list/tree';
import { HeaderComponent } from '../page/header.component';
import { PickedItem } from './picker.component';

/** An asset found by its tag carries no cost centre. */
export interface PickedAsset extends PickedItem {
  id: Id;
  code: string;
  name: string;
  cc_id?: Id | null;
  cost_center?: string;
}
interface Place extends TreeNode {
  code: string;
  name: string;
}

const FOUND_SHOWS_MS = 1150;

/** Chooses an asset: by search, in the structure tree, by its label or by its tag. */
@Component({
  selector: 'app-search-asset-modal',
  imports: [IONIC, HeaderComponent, ListComponent, RowDirective],
  styles: `
    .picture {
      width: 40px;
      height: 40px;
      border-radius: 50%;
      object-fit: cover;
    }
  `,
  template: `
    <app-header title="ASSET" [modal]="true" />
    <app-list [list]="list" scan="DIALOG.SCAN_QR_CODE_ASSET">
      <ion-buttons slot="end">
        @if (conf131 === 1) {
          <ion-button aria-label="NFC" (click)="scanNfc()"><ion-icon slot="icon-only" name="radio-outline" /></ion-button>
        }
      </ion-buttons>
      <ion-segment [(ngModel)]="assetNature" (ionChange)="changeList()">
        <ion-segment-button value="0">{{ 'ASSETS' | translate }}</ion-segment-button>
        <ion-segment-button value="structure">{{ 'STRUCTURE' | translate }}</ion-segment-button>
      </ion-segment>
      @if (assetNature === 'structure' && node) {
        <ion-item lines="none">
          <ion-label class="ion-text-wrap">{{ node.code }} {{ node.name }}</ion-label>
          <ion-button slot="end" fill="clear" [attr.aria-label]="'STRUCTURE' | translate" (click)="restoreStructure()">
            <ion-icon slot="icon-only" name="arrow-undo-outline" />
          </ion-button>
        </ion-item>
      }
      <ng-template [rowOf]="list" let-row>
        @if (list === tree) {
          @if (row.shown !== false) {
            <ion-item
              class="orb-node"
              [class.leaf]="row.has_children !== 1"
              [style.--level]="row.level"
              button
              [detail]="false"
              (click)="openLocation(row)"
            >
              <ion-icon slot="start" size="small" [name]="row.open ? 'chevron-down-outline' : 'chevron-forward-outline'" />
              <ion-label class="ion-text-wrap">{{ row.code }} {{ row.name }}</ion-label>
              @if (row.loading) {
                <ion-spinner slot="end" />
              }
              <ion-button slot="end" fill="clear" [attr.aria-label]="'ASSETS' | translate" (click)="getAssetStructure(row, $event)">
                <ion-icon slot="icon-only" name="list-outline" />
              </ion-button>
            </ion-item>
          }
        } @else {
          <ion-item button [detail]="false" (click)="selectItem(row)">
            <ion-label class="ion-text-wrap">{{ row.label }}</ion-label>
            @if (row.has_pic === 1 && row.base64) {
              <img slot="end" class="picture" alt="" [src]="row.base64" />
            }
          </ion-item>
        }
      </ng-template>
    </app-list>
  `,
})
export class SearchAssetModalComponent {
  private dialogCtrl = inject(DialogService);
  private registerService = inject(RegisterService);
  @Input() action: 'normal' | 'create_mr' | 'create_wo' = 'normal';
  conf131 = inject(BasicService).getConfigInt(131);

  assetNature = '0';
  /** The node whose assets are shown in place of the tree. */
  node?: Place;

  private assets = new PagedList((query) =>
    this.registerService.browse({
      ...query,
      asset_nature: '0',
      scope_user_right: this.action === 'normal' ? 0 : 1,
      data_type: 'select',
      from: 'mobile_asset_modal',
      from_page: { normal: '', create_mr: 'request', create_wo: 'work_orders' }[this.action],
    }),
  );
  /** The server gives the first 50 nodes of a search, the upper two levels together. */
  tree = new PagedList<Place>(async ({ q }) => withOpenTop(await this.registerService.browseStructure(0, 0, q)), Infinity, 50);
  private nodeAssets = new PagedList(async ({ q, p }) => {
    const { data } = await this.registerService.browseAssetStructure(this.node!.id, q, p);
    return { data: { items: data.items.map((asset) => ({ ...asset, label: `${asset.code} ${asset.name}` })) } };
  }, 100);
  list: PagedList = this.assets;

  changeList() {
    const { myInput } = this.list;
    this.list = this.assetNature === '0' ? this.assets : this.node ? this.nodeAssets : this.tree;
    this.list.myInput = myInput;
    this.list.initializeList();
  }

  async openLocation(node: Place) {
    if (node.loading) return;
    if (node.loaded) return toggleNode(this.tree.items, node);
    const read = () => this.registerService.browseStructure(node.id, node.level, this.tree.myInput);
    this.tree.items = await loadChildren(this.tree.items, node, read);
  }

  getAssetStructure(node: Place, event: Event) {
    event.stopPropagation();
    this.node = node;
    this.nodeAssets.myInput = this.tree.myInput = '';
    this.list = this.nodeAssets;
    this.list.initializeList();
  }
  restoreStructure() {
    this.node = undefined;
    this.list = this.tree;
  }

  /** Shows the asset that was found for a moment before it is taken. */
  async scanNfc() {
    const read = await this.dialogCtrl.open<NfcReadResult>(NfcModalComponent, { isAsset: true }, 'orb-audioModal');
    if (!read?.asset) return;
    const { asset_id: id, asset_code: code, asset_name: name, asset } = read.asset;
    this.list.myInput = asset;
    await new Promise((shown) => setTimeout(shown, FOUND_SHOWS_MS));
    this.dialogCtrl.close({ id, code, name, label: asset } satisfies PickedAsset);
  }

  selectItem({ cc_id, cost_center, name, code, id }: PickedAsset) {
    this.dialogCtrl.close({ cc_id, cost_center, name, code, id, label: `${code} ${name}` } satisfies PickedAsset);
  }
}
