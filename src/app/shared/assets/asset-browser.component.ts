/*
 * Switches one list component between three sources: the searched register, the tree of places,
 * and the assets of one chosen node. The segment sets assetNature, and changeList picks the source
 * from it and from node. The template compares the current list with the tree to decide between
 * nodes that open and rows that are chosen. Results leave through three outputs: a pressed row, a
 * scanned label and the asset of a tag.
 */
import { Component, EventEmitter, Input, Output, inject } from '@angular/core';
import { BasicService } from '../../core/basic.service';
import { DialogService } from '../../core/dialog.service';
import { IONIC } from '../../core/ionic';
import { words } from '../../core/labels';
import { Query } from '../../services/api';
import { AssetTile } from '../../services/records/asset';
import { RegisterService } from '../../services/records/register.service';
import { ListReply } from '../../services/resource';
import { PictureComponent } from '../files/picture.component';
import { NfcModalComponent, NfcReadResult } from '../inputs/nfc-modal.component';
import { ListComponent } from '../list/list.component';
import { PagedList } from '../list/paged-list';
import { RowDirective } from '../list/row.directive';
import { TreeNode, loadChildren, reopened, toggleNode } from '../list/tree';

interface Place extends TreeNode {
  code: string;
  name: string;
}
export type TaggedAsset = NonNullable<NfcReadResult['asset']>;

/** Finds an asset: by search, in the tree of places, by its label or by its tag. Buttons that stand inside show beside the search. */
@Component({
  selector: 'app-asset-browser',
  imports: [IONIC, ListComponent, PictureComponent, RowDirective],
  styles: `
    :host {
      display: contents;
    }
  `,
  template: `
    <app-list [list]="list" scan="DIALOG.SCAN_QR_CODE_ASSET" (scanned)="scanned.emit($event)">
      <ion-buttons slot="end">
        @if (basic.readsTags) {
          <ion-button aria-label="NFC" (click)="scanNfc()"><ion-icon slot="icon-only" name="radio-outline" /></ion-button>
        }
        <ng-content />
      </ion-buttons>
      <ion-segment [(ngModel)]="assetNature" (ionChange)="changeList()">
        <ion-segment-button value="0">{{ 'ASSETS' | translate }}</ion-segment-button>
        @if (whole) {
          <ion-segment-button value="5">{{ 'LOCATIONS' | translate }}</ion-segment-button>
        }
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
            <div class="orb-row">
              <ion-item
                class="orb-node"
                [class.leaf]="row.has_children !== 1"
                [style.--level]="row.level"
                button
                [detail]="false"
                [expanded]="row.has_children === 1 ? !!row.open : undefined"
                (click)="openLocation(row)"
              >
                <ion-icon slot="start" size="small" [name]="row.open ? 'chevron-down-outline' : 'chevron-forward-outline'" />
                <ion-label class="ion-text-wrap">{{ row.code }} {{ row.name }}</ion-label>
                @if (row.loading) {
                  <ion-spinner slot="end" />
                }
              </ion-item>
              <ion-button fill="clear" [attr.aria-label]="'ASSETS' | translate" (click)="getAssetStructure(row)">
                <ion-icon slot="icon-only" name="list-outline" />
              </ion-button>
            </div>
          }
        } @else {
          <div class="orb-row">
            <ion-item button [detail]="whole" (click)="chosen.emit(row)">
              <ion-label class="ion-text-wrap">{{ row.label }}</ion-label>
              @if (row.has_pic === 1 && row.base64) {
                <app-picture slot="end" [path]="row.base64" />
              }
            </ion-item>
            @if (whole && row.childrens?.length) {
              <ion-button
                fill="clear"
                [attr.aria-label]="'STRUCTURE' | translate"
                [attr.aria-expanded]="opened.has(row.code)"
                (click)="toggle(row.code)"
              >
                <ion-icon slot="icon-only" [name]="opened.has(row.code) ? 'chevron-up-outline' : 'chevron-down-outline'" />
              </ion-button>
            }
          </div>
          @if (opened.has(row.code)) {
            @for (part of row.childrens; track part.code) {
              <ion-item class="orb-node" style="--level: 3" button [detail]="true" (click)="chosen.emit(part)">
                <ion-label class="ion-text-wrap">{{ part.code }} {{ part.name }}</ion-label>
                @if (part.has_pic === 1 && part.base64) {
                  <app-picture slot="end" [path]="part.base64" />
                }
              </ion-item>
            }
          }
        }
      </ng-template>
    </app-list>
  `,
})
export class AssetBrowserComponent {
  private dialogCtrl = inject(DialogService);
  private registerService = inject(RegisterService);
  /** What the list of assets is asked for beside the search. */
  @Input({ required: true }) query!: Query;
  /** The whole register: places have a list too, and assets show what is mounted on them. */
  @Input() whole = false;
  /**
   * Emits the pressed row of a list or a part mounted on it; pressing a node of the tree opens
   * that node instead.
   */
  @Output() chosen = new EventEmitter<AssetTile>();
  /** The code of a label, whether it is known or not. */
  @Output() scanned = new EventEmitter<string>();
  @Output() tagged = new EventEmitter<TaggedAsset>();
  basic = inject(BasicService);

  /** "0" assets, "5" places, "structure" the tree */
  assetNature = '0';
  /** The node whose assets are shown in place of the tree. */
  node?: Place;
  /** Codes of the assets whose parts show. */
  opened = new Set<string>();

  /**
   * Both assetNature and query are read anew at each request, so this one list serves assets as
   * well as places. The query is spread last, so an asset_nature in it would win over the segment.
   */
  private assets = new PagedList((query) => this.registerService.browse({ ...query, asset_nature: this.assetNature, ...this.query }));
  tree = new PagedList<Place>(({ q }) => this.readTree(q), Infinity);
  /**
   * Needs node to be set, which getAssetStructure does before it shows this list. The template
   * prints a label for each row, so one is made here from code and name.
   */
  private nodeAssets = new PagedList(async ({ q, p }) => {
    const { data } = await this.registerService.browseAssetStructure(this.node!.id, q, p);
    return { data: { items: data.items.map((asset) => ({ ...asset, label: words(asset.code, asset.name) })) } };
  }, 100);
  /**
   * Points to one of the three lists above. Its identity matters, since the template draws nodes
   * only while it is the tree itself.
   */
  list: PagedList = this.assets;

  /**
   * Works on the list in use, so a caller that changes lists must do so first.
   */
  search(text: string) {
    this.list.myInput = text;
    return this.list.initializeList();
  }
  changeList() {
    // Taken before the switch, so that the search text moves along to the new list.
    const { myInput } = this.list;
    // A node that is still remembered brings back its assets rather than the tree.
    this.list = this.assetNature !== 'structure' ? this.assets : this.node ? this.nodeAssets : this.tree;
    this.search(myInput);
  }

  private async readTree(q: string): Promise<ListReply<Place>> {
    const { data } = await this.registerService.browseStructure(0, 0, q);
    // A reply of 49 nodes counts as whole, one of 50 as cut, even if exactly 50 exist.
    const isCut = data.items.length >= 50; // it gives the first nodes of a search, the upper two levels together
    return reopened({ data: { ...data, isCut } }, this.tree.items, (node) => this.below(node));
  }
  /**
   * The search text of the tree goes along, so nodes opened during a search are read with the same
   * text.
   */
  private below({ id, level }: Place): Promise<ListReply<Place>> {
    return this.registerService.browseStructure(id, level, this.tree.myInput);
  }
  async openLocation(node: Place) {
    // A second press while the children are on their way must not ask for them again.
    if (node.loading) return;
    // Children that are already there need no request; the node only opens or closes.
    if (node.loaded) return toggleNode(this.tree.items, node);
    await loadChildren(this.tree, node, () => this.below(node));
  }
  /**
   * The node must be set before the search starts, because nodeAssets reads its id. Emptying the
   * tree's text means that nodes opened after the return are read without the former search.
   */
  getAssetStructure(node: Place) {
    this.node = node;
    this.tree.myInput = '';
    this.list = this.nodeAssets;
    this.search('');
  }
  /**
   * Starts no request itself and puts the tree list back as it was kept. Without clearing node,
   * the next changeList to the structure would show the node's assets again.
   */
  restoreStructure() {
    this.node = undefined;
    this.list = this.tree;
  }
  toggle(code: string) {
    // Set.delete tells whether the code was there: the first press finds nothing and adds it, the
    // second removes it.
    if (!this.opened.delete(code)) this.opened.add(code);
  }

  async scanNfc() {
    const read = await this.dialogCtrl.open<NfcReadResult>(NfcModalComponent, { isAsset: true }, 'orb-audioModal');
    // A closed dialog or a tag without an asset emits nothing.
    if (read?.asset) this.tagged.emit(read.asset);
  }
}
