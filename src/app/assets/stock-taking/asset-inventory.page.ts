import { Component, Input, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Notice } from '../../core/failure';
import { BarcodeScannerService } from '../../services/device/scanner';
import { Field } from '../../shared/form/field';
import { RecordPage } from '../../shared/page/record-page';
import { Step } from '../../shared/page/steps.component';
import { UI } from '../../shared/ui';
import { rights } from '../rights';
import { Count, CountingService } from './counting.service';
import { ResultKind, StockTaking, StockTakingIndicators, StockTakingScan, StockTakingService, resultKinds } from './stock-taking.service';

interface Sections {
  indicators: StockTakingIndicators;
  count: Count;
}
const READING = 'RFID标签扫描中，请结束操作后继续\nINVENTORY_P.STOP_READING';

/** Counts the assets of a place: by reader or label, until all that was counted is on the server. */
@Component({
  selector: 'app-asset-inventory',
  imports: [UI, IonFooter],
  styles: `
    .scan {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(9rem, 1fr));
      gap: var(--orb-3);
      padding: 0 var(--orb-4) var(--orb-2);
    }
    .scan button {
      display: flex;
      flex-direction: column;
      align-items: center;
      justify-content: center;
      gap: var(--orb-2);
      min-height: 112px;
      padding: var(--orb-3);
      text-align: center;
    }
    .scan ion-icon {
      font-size: 36px;
    }
    .scan .reading {
      border-color: transparent;
      background: var(--orb-action);
      color: #fff;
    }
    ion-spinner {
      width: 36px;
      height: 36px;
    }
  `,
  template: `
    <app-header title="MENU.INVENTORY" />
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item) {
        <div class="orb-card"><app-form [fields]="fields" [item]="item" [readonly]="true" /></div>
        <div #results>
          <ion-item-divider>{{ 'INVENTORY_P.CHECK_RESULT' | translate }}</ion-item-divider>
        </div>
        @if (canWrite || (hasRight && counting.isReading)) {
          <div class="scan">
            @switch (counting.reader.status) {
              @case ('stopped') {
                <button class="orb-press" (click)="scanRfid(results)">
                  <ion-icon name="radio-outline" />{{ 'DIALOG.CLICK_TO_SCAN_RFID_TAG' | translate }}
                </button>
              }
              @case ('starting') {
                <button class="orb-press" disabled><ion-spinner />{{ 'START' | translate }}</button>
              }
              @default {
                <button class="orb-press reading" (click)="stopScanRfid()">
                  <ion-icon name="stop" />{{ 'DIALOG.SCANNING_RFID_TAG' | translate }}
                </button>
              }
            }
            @if (canWrite) {
              <button class="orb-press" (click)="scanQRcode()"><ion-icon name="scan" />{{ 'TASK_P.SCAN' | translate }}</button>
            }
          </div>
        }
        <div class="orb-card">
          @if (tags) {
            <ion-item>
              <ion-label class="ion-text-wrap">{{ 'INVENTORY_P.DEVICES_DETECTED_IN_THIS_SCAN' | translate }}</ion-label>
              <ion-badge slot="end" color="primary">{{ tags.size }}</ion-badge>
            </ion-item>
          }
          @if (hasRight && !counting.isReading && sections.count.waiting.length) {
            <div class="orb-row">
              <ion-item>
                <ion-icon slot="start" name="cloud-offline-outline" />
                <ion-label class="ion-text-wrap">{{ 'PATROL.NOT_SYNCED' | translate }}</ion-label>
                <ion-badge slot="end" color="warning">{{ sections.count.waiting.length }}</ion-badge>
              </ion-item>
              @if (canWrite) {
                <ion-button (click)="send()">{{ 'CHAT_P.SEND' | translate }}</ion-button>
              } @else {
                <ion-button color="danger" fill="outline" (click)="drop()">{{ 'DELETE' | translate }}</ion-button>
              }
            </div>
          }
          @for (kind of kinds; track kind) {
            <ion-item button [detail]="true" (click)="openInventoryResultPage(kind)">
              <ion-label class="ion-text-wrap">{{ resultKinds[kind].label | translate }}</ion-label>
              <ion-badge slot="end">{{ sections.indicators[resultKinds[kind].count] }}</ion-badge>
            </ion-item>
          }
        </div>
      }
    </ion-content>
    @if (item) {
      <ion-footer class="orb-actions"><app-steps [page]="this" [steps]="steps" /></ion-footer>
    }
  `,
})
export default class AssetInventoryPage extends RecordPage<StockTaking, Sections> {
  private barcodeScanner = inject(BarcodeScannerService);
  private router = inject(Router);
  private stockTakings = inject(StockTakingService);
  counting = inject(CountingService);
  protected override right = rights.stockTaking;
  protected override readonly besides = /^count$/; // it lies on this phone
  @Input() id = '';

  /** What the latest reading has found; nothing before the first one. */
  tags?: Set<string>;
  resultKinds = resultKinds;
  kinds = Object.keys(resultKinds) as ResultKind[];
  fields: Field<StockTaking>[] = [
    { key: 'code', label: 'CODE' },
    { key: 'name', label: 'NAME' },
    { key: 'location_name', label: 'LOCATION' },
    { key: 'responsible_name', label: 'RESPONSIBLE' },
    { key: 'status', label: 'STATUS', badge: 'wo' },
    { key: 'schedule_time', label: 'WO_P.SCHEDULE_TIME', kind: 'date-time' },
    { key: 'target_time', label: 'WO_P.TARGET_TIME', kind: 'date-time' },
    { key: 'start_time', label: 'WO_P.START_TIME', kind: 'date-time' },
    { key: 'finish_time', label: 'WO_P.FINISH_TIME', kind: 'date-time' },
  ];

  constructor() {
    super();
    // What the page left before has read may be on its way still.
    const show = (count: Count) => count === this.sections.count && this.readQuietly();
    this.counting.sent.pipe(takeUntilDestroyed()).subscribe(show);
  }
  protected async load() {
    const [{ data }, count] = await Promise.all([this.stockTakings.read(this.id), this.counting.open(this.id)]);
    const { item, indicators } = data;
    return { item, indicators, count };
  }
  protected override get forms() {
    return [Object.values(resultKinds).map(({ count: key, label }) => ({ key, label }))];
  }
  /** Assets are counted only while it is on. */
  protected override isLocked({ status }: StockTaking): boolean {
    return Number(status) !== 5;
  }
  get steps(): Step[] {
    const { id, stockTakings, hasRight } = this;
    const status = Number(this.item!.status);
    const asked = { confirm: 'DIALOG.ARE_YOU_SURE', toast: 'DIALOG.SUCCESSFULLY_SAVED' };
    const besides = /^indicators$/; // colleagues count, too
    return [
      { label: 'START', shown: hasRight && status <= 4, besides, ...asked, call: () => stockTakings.move(id, 'start') },
      {
        label: 'CHAT_P.FINISH',
        color: 'success',
        shown: this.canWrite,
        besides,
        ...asked,
        blocked: () => this.counting.isReading && READING,
        call: async () => {
          const { count } = this.sections;
          if (count.waiting.length) await this.counting.send(count);
          await stockTakings.move(id, 'finish');
        },
      },
      { label: 'CONFIRM', color: 'success', shown: hasRight && status === 6, ...asked, call: () => stockTakings.move(id, 'confirm') },
    ];
  }

  /** Nobody hears the reader any more: it stops, and what it has read is sent. */
  override ionViewWillLeave() {
    super.ionViewWillLeave();
    if (this.counting.isReading) this.stopScanRfid();
  }
  async scanRfid(results: HTMLElement) {
    if (this.counting.isReading) return; // a second tap
    results.scrollIntoView({ behavior: 'smooth' }); // where the number grows
    const starting = this.counting.start(this.sections.count);
    this.tags = this.counting.reader.tags;
    await this.dialogCtrl.run(() => starting, { overlay: false });
  }
  /** It may read for another stock-taking still: each gets its own tags. */
  async stopScanRfid() {
    const stop = async () => {
      const count = await this.counting.stop();
      if (count) await this.sendScans(count);
    };
    await this.upload(stop);
  }
  async scanQRcode() {
    const asset_code = await this.barcodeScanner.scan();
    if (!asset_code) return;
    const { count } = this.sections;
    const scan = this.counting.add(count, { asset_code, epc_rfid: '' });
    await this.upload(() => this.sendScans(count, [scan]));
  }
  send() {
    return this.upload(() => this.sendScans(this.sections.count));
  }
  /** Nothing is counted any more once a colleague has ended it. */
  private async sendScans(count: Count, scans?: readonly StockTakingScan[]) {
    if (count === this.sections.count) await this.mustBeOpen();
    else if (this.isLocked((await this.stockTakings.read(count.code)).data.item)) throw new Notice('DIALOG.LOCKED_MEANWHILE');
    await this.counting.send(count, scans);
  }
  /** He goes on counting meanwhile: what doesn't arrive waits here. */
  private upload(call: () => Promise<void>) {
    return this.dialogCtrl.run(call, { overlay: false, toast: 'DIALOG.SUCCESSFULLY_SAVED' });
  }
  /** What came too late is never taken. */
  drop() {
    const { count } = this.sections;
    const { waiting } = count;
    const drop = () => this.counting.drop(count, waiting);
    return this.dialogCtrl.run(drop, { confirm: 'DIALOG.ARE_YOU_SURE', toast: 'DIALOG.DELETED' });
  }

  async openInventoryResultPage(type: ResultKind) {
    if (this.counting.reader.status === 'scanning') await this.dialogCtrl.stdAlert('ALERT', READING, 'OK');
    else await this.router.navigate(['/assets/asset-inventory-results-list', this.id], { queryParams: { type } });
  }
}
