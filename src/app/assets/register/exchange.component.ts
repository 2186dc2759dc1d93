import { Component, Input, OnInit, inject } from '@angular/core';
import { Refusal } from '../../core/failure';
import { words } from '../../core/labels';
import { Asset, AssetExchange } from '../../services/records/asset';
import { RegisterService } from '../../services/records/register.service';
import { Field } from '../../shared/form/field';
import { RecordPage } from '../../shared/page/record-page';
import { Pickers } from '../../shared/pickers/pickers';
import { holds } from '../../shared/sending';
import { UI } from '../../shared/ui';

/** From this status on it is decided. */
const VALIDATED = 6;

/** Asks for another asset in the place of this one, and decides what was asked for. */
@Component({
  selector: 'app-exchange',
  imports: [UI],
  template: `
    <app-header heading="设备更换 · ASSET_P.REPLACEMENTS" />
    <ion-content>
      <div class="orb-card"><app-form [fields]="fields" [item]="exchange" /></div>
      <div class="orb-actions">
        <ion-button [disabled]="exchange.target_id === null" (click)="addExchange()">{{ 'ASSET_P.REPLACEMENTS' | translate }}</ion-button>
      </div>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @for (asked of item?.exchanges; track asked.id) {
        <div class="orb-card">
          <app-form [fields]="shown" [item]="asked" [readonly]="true" />
          @if (isOpen(asked)) {
            <div class="orb-actions">
              <ion-button fill="outline" color="danger" (click)="decide(asked, 'declineExchange')">{{ 'DECLINE' | translate }}</ion-button>
              <ion-button color="success" (click)="decide(asked, 'validExchange')">{{ '确认更换 · CONFIRM' | translate }}</ion-button>
            </div>
          }
        </div>
      }
    </ion-content>
  `,
})
export class ExchangeComponent extends RecordPage<{ exchanges: AssetExchange[] }> implements OnInit {
  private pickers = inject(Pickers);
  private registerService = inject(RegisterService);
  @Input({ required: true }) asset!: Asset;
  /** What is being written; the page below keeps it. */
  @Input({ required: true }) exchange!: AssetExchange;

  fields: Field<AssetExchange>[] = [
    { key: 'source', label: '当前设备 · ASSET_P.CURRENT', readonly: true },
    { key: 'target', id: 'target_id', label: '更换为 · ASSET_P.REPLACED_BY', required: true, pick: this.pickers.asset },
    { key: 'remarks', label: 'ASSET_P.REMARKS' },
  ];
  shown: Field<AssetExchange>[] = [...this.fields, { key: 'status', label: 'STATUS', badge: 'wo' }];

  ngOnInit() {
    const { asset_id: source_id, asset_code, asset_name } = this.asset;
    Object.assign(this.exchange, { source_id, source: words(asset_code, asset_name) });
  }
  protected async load() {
    return { item: { exchanges: (await this.registerService.browseDetails(this.asset.asset_code, 'exchange')).data.items } };
  }

  async addExchange() {
    const { exchange, registerService } = this;
    const add = async () => {
      const open = this.item!.exchanges.filter((asked) => this.isOpen(asked));
      if (holds(open, 'target_id', exchange.target_id)) throw new Refusal('DIALOG.ON_LIST_ALREADY');
      return registerService.addExchange(exchange);
    };
    const blocked = () => exchange.target_id === null;
    if (!(await this.act(add, { blocked, toast: 'DIALOG.SUCCESSFULLY_SAVED' }))) return;
    Object.assign(exchange, { target_id: null, target: '', remarks: '' });
  }
  isOpen({ status }: AssetExchange): boolean {
    return status < VALIDATED;
  }
  decide({ id }: AssetExchange, decision: 'validExchange' | 'declineExchange') {
    const decide = () => this.registerService[decision](id!);
    const blocked = () => !this.item!.exchanges.some((asked) => asked.id === id && this.isOpen(asked));
    return this.act(decide, { blocked, confirm: 'DIALOG.ARE_YOU_SURE', toast: 'DIALOG.SUCCESSFULLY_SAVED' });
  }
}
