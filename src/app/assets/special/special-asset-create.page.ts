/*
 * Enters or changes a special asset, with everything that differs between kinds taken from the
 * type input: right, service, cards, free fields and paths. ngOnInit turns the type into cards and
 * free fields, load then supplies a stored record or a blank one, and saveItem writes it back.
 * Whether an id is given decides between changing and adding throughout. After saving, the type
 * decides whether the page is left or stays open.
 */
import { Component, Injector, Input, OnInit, inject } from '@angular/core';
import { Router } from '@angular/router';
import { IonFooter } from '@ionic/angular';
import { BasicService, FreeFieldDefinition } from '../../core/basic.service';
import { Asset } from '../../services/records/asset';
import { UtilService } from '../../services/util.service';
import { assetFields } from '../../shared/assets/asset-fields';
import { Field, isComplete } from '../../shared/form/form.component';
import { RecordPage } from '../../shared/page/record-page';
import { UI } from '../../shared/ui';
import { assetClass } from '../asset-class';
import { SpecialAsset, SpecialAssetRows, SpecialAssetType, specialAssetType, withAssetFields } from './special-asset';

/** Enters an instrument or a computer, or changes one. */
@Component({
  selector: 'app-special-asset-create',
  imports: [UI, IonFooter],
  template: `
    <app-header [title]="(type.title | translate) + (type.staysOpen && id ? ' ' + id : '')" />
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item) {
        @for (card of cards; track $index) {
          <div class="orb-card"><app-form [fields]="card" [item]="item" [readonly]="!canWrite" /></div>
        }
        @if (freeFields.length) {
          <div class="orb-card">
            <app-freefields [type]="type.freeFields!" [freeFields]="freeFields" [item]="item" [readonly]="!canWrite" />
          </div>
        }
      }
    </ion-content>
    @if (item && canWrite) {
      <ion-footer class="orb-actions">
        <ion-button expand="block" [disabled]="!complete" (click)="saveItem()">{{ 'SAVE' | translate }}</ion-button>
      </ion-footer>
    }
  `,
})
export default class SpecialAssetCreatePage extends RecordPage<SpecialAsset> implements OnInit {
  private basic = inject(BasicService);
  private injector = inject(Injector);
  private router = inject(Router);
  private util = inject(UtilService);
  /**
   * Called while the class is being constructed, where inject is allowed. The function it returns
   * is used later, once for each card and asset.
   */
  private rows = assetFields();
  protected override readonly linked = assetClass;
  /** The kind, from the route. */
  @Input({ required: true, transform: specialAssetType }) type!: SpecialAssetType;
  /** The code of the asset to change; without one a new one is written. */
  @Input() id?: string;
  cards: ((asset: SpecialAsset) => Field<SpecialAsset>[])[] = [];
  freeFields: FreeFieldDefinition[] = [];

  /**
   * The inputs are not set yet in the constructor or in field initializers, so whatever depends on
   * the type has to wait until here.
   */
  ngOnInit() {
    const { type } = this;
    this.util.codeValid = 0; // what was said of another code
    this.right = type.right;
    if (type.freeFields) this.freeFields = withAssetFields(this.basic.getFreefields(type.freeFields));
    // A card is a function of the asset, so its rows can follow the current values. The names fix
    // which rows appear and in what order, and the code field is copied before it is made
    // required.
    this.cards = type.cards.map((names) => (asset) => {
      const rows: SpecialAssetRows = this.rows(asset);
      rows.code = { ...rows.code, required: true };
      return names.map((name) => rows[name]);
    });
  }
  /**
   * The service class is known only through the type, and inject can't be called this late, so the
   * stored injector looks it up.
   */
  private get service() {
    return this.injector.get(this.type.service);
  }
  get complete(): boolean {
    return this.cards.every((fields) => isComplete(fields, this.item!));
  }
  protected async load() {
    // A new asset starts with just the nature of its kind, which is what marks it as such when it
    // is added.
    return { item: this.id ? (await this.service.open(this.id)).item : new Asset({ asset_nature: this.type.nature }) };
  }

  async saveItem() {
    const { type, service, id } = this;
    const toast = 'DIALOG.SUCCESSFULLY_UPDATED';
    let code = id;
    // For a new asset the code is known only from the server's answer, so add stores it in the
    // outer variable for the navigation below.
    const add = async (asset: SpecialAsset) => {
      code = (await service.add(asset)).data.new_code;
    };
    if (!(await (id ? this.save((asset) => service.update(id, asset), toast) : this.create(add, toast)))) return;
    // Without staysOpen, a changed asset leads back to its page and a new one to the list. With
    // it, a changed asset stays where it is, while a new one moves on to the form under its new
    // code; replaceUrl takes the blank form out of the history, so going back doesn't reopen it.
    if (!type.staysOpen) await this.leave(id ? [type.page, id] : `${type.page}-list`);
    else if (!id) await this.router.navigate([type.form, code], { replaceUrl: true });
  }
}
