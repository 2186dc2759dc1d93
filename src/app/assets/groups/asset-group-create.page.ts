/*
 * Creates a group of assets or changes an existing one, depending on whether id is set. A new
 * group is saved first; the page then moves to the address with the code the server returned, and
 * only with that id does the list of assets appear. Assets are added and removed on the server one
 * at a time, apart from saving the fields, and the list cannot be edited while the fields hold
 * unsaved changes.
 */
import { Component, Input, inject } from '@angular/core';
import { Router } from '@angular/router';
import { IonFooter } from '@ionic/angular';
import { UtilService } from '../../services/util.service';
import { Field, isComplete } from '../../shared/form/form.component';
import { NewLines } from '../../shared/lines/sending';
import { RecordPage } from '../../shared/page/record-page';
import type { PickedItem } from '../../shared/pickers/picker.component';
import { Pickers } from '../../shared/pickers/pickers';
import { UI } from '../../shared/ui';
import { AgService, AssetGroup, AssetGroupEntry } from './group.service';

/** Writes a group, and gathers its assets once it has a code. */
@Component({
  selector: 'app-asset-group-create',
  imports: [UI, IonFooter],
  template: `
    <app-header title="MENU.GROUPS" />
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item) {
        <div class="orb-card"><app-form [fields]="fields" [item]="item" /></div>
        @if (id) {
          <app-lines
            title="ASSET"
            key="group_id"
            [rows]="sections.details"
            [canEdit]="!changed"
            (add)="addAsset()"
            (remove)="deleteElementAsset($event)"
          >
            <ng-template [rowOf]="sections.details" let-entry>
              <ion-label class="ion-text-wrap">{{ entry.asset }}</ion-label>
            </ng-template>
          </app-lines>
        }
      }
    </ion-content>
    @if (item && (changed || !id)) {
      <ion-footer class="orb-actions">
        @if (id) {
          <ion-button fill="outline" (click)="cancel()">{{ 'CANCEL' | translate }}</ion-button>
        }
        <ion-button [disabled]="!canSave" (click)="saveItem()">{{ 'SAVE' | translate }}</ion-button>
      </ion-footer>
    }
  `,
})
export default class AssetGroupCreatePage extends RecordPage<AssetGroup, { details: AssetGroupEntry[] }> {
  private agService = inject(AgService);
  private pickers = inject(Pickers);
  private router = inject(Router);
  private util = inject(UtilService);
  /** The code of the group to change; without one a new group is written. */
  @Input() id?: string;

  /**
   * asset_id is null only until the group is stored, so the code can be typed for a new group and
   * is fixed afterwards.
   */
  fields = ({ asset_id }: AssetGroup): Field<AssetGroup>[] => [
    { key: 'asset_code', label: 'CODE', placeholder: 'OPTIONAL', unique: 'asset_code', readonly: asset_id !== null },
    { key: 'asset_name', label: 'NAME', required: true },
    { key: 'location', id: 'location_id', label: 'LOCATION', required: true, pick: this.pickers.location },
    { key: 'cost_center', id: 'asset_cost_center_id', label: 'COST_CENTER', pick: this.pickers.costCentre },
  ];
  private added = new NewLines<AssetGroupEntry>({
    key: 'group_id',
    same: ['asset_id'],
    // A function, because the sections do not exist yet when this field is set up, and loading
    // again brings a new list.
    shown: () => this.sections.details,
    read: async () => (await this.load()).details,
  });

  /**
   * The button reads this only once item is loaded. A codeValid above 1 blocks saving even if the
   * form is complete.
   */
  get canSave(): boolean {
    return isComplete(this.fields, this.item!) && this.util.codeValid <= 1;
  }
  /**
   * Without an id nothing is fetched: the page starts with an empty group and no assets.
   */
  protected async load() {
    return this.id ? (await this.agService.read(this.id)).data : { item: new AssetGroup(), details: [] };
  }

  /**
   * An existing group is updated and, if that worked, read again; the early return keeps it from
   * being created a second time.
   */
  async saveItem() {
    const toast = 'DIALOG.SUCCESSFULLY_UPDATED';
    if (this.id) {
      if (await this.save((group) => this.agService.update(this.id!, group), toast)) await this.reload();
      return;
    }
    // Filled from within add, since the result of create is used only to tell whether it worked.
    // It holds the new code by the time create has succeeded.
    let code = '';
    const add = async (group: AssetGroup) => {
      code = (await this.agService.add(group)).data.new_code;
    };
    // Replaces the address of the empty form, so that going back does not lead to a form that
    // would create another group.
    if (await this.create(add, toast)) await this.router.navigate(['/assets/asset-group-create', code], { replaceUrl: true });
  }

  /**
   * The picked id is the asset's. It goes to the server and also into the new entry, whose own
   * key, group_id, is not known here.
   */
  addAsset() {
    const add = ({ id: asset_id }: PickedItem) => this.added.add({ asset_id }, () => this.agService.addAsset(this.id!, asset_id));
    return this.act(add, { ask: () => this.pickers.asset(), toast: 'DIALOG.SUCCESSFULLY_UPDATED' });
  }
  /**
   * group_id is the id of the membership and this.id the code of the group; swapping them would
   * address something else.
   */
  deleteElementAsset({ group_id }: AssetGroupEntry) {
    const remove = () => this.agService.deleteElementAsset(this.id!, group_id);
    return this.act(remove, { confirm: 'DIALOG.ARE_YOU_SURE', toast: 'DIALOG.DELETED' });
  }
}
