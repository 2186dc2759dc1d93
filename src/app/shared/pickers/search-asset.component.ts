import { Component, Input, OnInit, inject } from '@angular/core';
import { IonModalToken } from '@ionic/angular/common';
import { Id } from '../../core/id';
import { words } from '../../core/labels';
import { Query } from '../../services/api';
import { AssetBrowserComponent, TaggedAsset } from '../assets/asset-browser.component';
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

const pages = { normal: '', create_mr: 'request', create_wo: 'work_orders' };
const FOUND_SHOWS_MS = 1150;

/** Chooses an asset. */
@Component({
  selector: 'app-search-asset-modal',
  imports: [AssetBrowserComponent, HeaderComponent],
  template: `
    <app-header heading="ASSET" />
    <app-asset-browser
      #browser
      [query]="query"
      (chosen)="selectItem($event)"
      (scanned)="browser.search($event)"
      (tagged)="browser.list.myInput = $event.asset; selectTagged($event)"
    />
  `,
})
export class SearchAssetModalComponent implements OnInit {
  private dialog = inject(IonModalToken);
  /** For a new request or work order: only assets on which the user may write one. */
  @Input() action: keyof typeof pages = 'normal';
  query!: Query;

  ngOnInit() {
    this.query = {
      scope_user_right: this.action === 'normal' ? 0 : 1,
      data_type: 'select',
      from: 'mobile_asset_modal',
      from_page: pages[this.action],
    };
  }

  selectItem({ cc_id, cost_center, name, code, id }: Omit<PickedAsset, 'label'>) {
    this.dialog.dismiss({ cc_id, cost_center, name, code, id, label: words(code, name) } satisfies PickedAsset);
  }
  /** Shows the asset that was found for a moment before it is taken. */
  async selectTagged({ asset_id: id, asset_code: code, asset_name: name, asset: label }: TaggedAsset) {
    await new Promise((shown) => setTimeout(shown, FOUND_SHOWS_MS));
    this.dialog.dismiss({ id, code, name, label } satisfies PickedAsset);
  }
}
