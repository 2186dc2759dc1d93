/*
 * Shows one stock-taking and counts its assets. Tags from the reader gather in a set until it
 * stops; a label counts at once. Both ways end in count, which stores the scans through
 * UnsentScans before it uploads them, and upload takes them off the phone only after the server
 * has accepted them. Scans are told apart by object identity, from the stored list through
 * onTheWay to waiting, so the same objects must be passed along. The steps follow from status and
 * waiting, and finishing first sends what is left.
 */
import { Component, Input, inject } from '@angular/core';
import { Router } from '@angular/router';
import { IonFooter } from '@ionic/angular/ion-footer';
import { RfidService } from '../../services/device/rfid';
import { TranslationService } from '../../core/translation.service';
import { BarcodeScannerService } from '../../services/device/scanner';
import { Field } from '../../shared/form/field';
import { RecordPage } from '../../shared/page/record-page';
import { Step } from '../../shared/page/steps.component';
import { UI } from '../../shared/ui';
import { rights } from '../rights';
import {
  ResultKind,
  StockTaking,
  StockTakingIndicators,
  StockTakingScan,
  StockTakingService,
  StockTakingStatus,
  resultKinds,
} from './stock-taking.service';
import { UnsentScans } from './unsent-scans';

/**
 * Serves twice: as the reason why finishing is blocked, and as the alert when results are opened
 * during a reading.
 */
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
    <app-header heading="MENU.INVENTORY" />
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item) {
        <div class="orb-card"><app-form [fields]="fields" [item]="item" [readonly]="true" /></div>
        <div #results>
          <ion-item-divider>{{ 'INVENTORY_P.CHECK_RESULT' | translate }}</ion-item-divider>
        </div>
        @if (canWrite || reading) {
          <div class="scan">
            @switch (rfid.status) {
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
          @if (waiting.length) {
            <ion-item>
              <ion-icon slot="start" name="cloud-offline-outline" />
              <ion-label class="ion-text-wrap">{{ 'PATROL.NOT_SYNCED' | translate }}</ion-label>
              <ion-badge slot="end" color="warning">{{ waiting.length }}</ion-badge>
            </ion-item>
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
export default class AssetInventoryPage extends RecordPage<StockTaking, { indicators: StockTakingIndicators }> {
  private barcodeScanner = inject(BarcodeScannerService);
  private router = inject(Router);
  private stockTakings = inject(StockTakingService);
  private translate = inject(TranslationService);
  private unsentScans = inject(UnsentScans);
  rfid = inject(RfidService);
  protected override right = rights.stockTaking;
  @Input() id = '';

  /** What the latest reading has found; nothing before the first one. */
  tags?: Set<string>;
  /** Answers the function that stops the reader. */
  reading?: Promise<() => Promise<void>>;
  resultKinds = resultKinds;
  /**
   * The keys keep the order in which they are declared, and the template lists them so. The kind
   * 'found' leads to the count 'nb1', thus to the number in indicators.nb1.
   */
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

  protected async load() {
    // The stored scans are read along with the record, as waiting finds nothing until their list
    // is in memory. If either fails, load fails as a whole.
    const [{ data }] = await Promise.all([this.stockTakings.read(this.id), this.unsentScans.load(this.id)]);
    return { item: data.item, indicators: data.indicators };
  }
  /**
   * Holds the scans of running uploads, by object. They are still stored on the phone then, so
   * without this set they would show as not synced and could be sent a second time.
   */
  private onTheWay = new Set<StockTakingScan>();
  /** Counted, but not on the server. */
  get waiting(): StockTakingScan[] {
    // Three stored scans with one on its way leave two. The filter makes a new array, so a list
    // once taken doesn't change while more scans come in.
    return this.unsentScans.of(this.id).filter((scan) => !this.onTheWay.has(scan));
  }
  /** Assets are counted only while it is on. */
  protected override isLocked({ status }: StockTaking): boolean {
    // Number makes '5' and 5 alike. Only 5 is open; 0, 6 and 7 lock the page.
    return Number(status) !== StockTakingStatus.onGoing;
  }
  get steps(): Step[] {
    const { canWrite, hasRight, id, stockTakings, unsentScans, waiting } = this;
    // The item is there by now, since the template renders the steps only within its check for it.
    const status = Number(this.item!.status);
    const toast = 'DIALOG.SUCCESSFULLY_SAVED';
    const asked = { confirm: 'DIALOG.ARE_YOU_SURE', toast };
    return [
      { label: 'START', shown: hasRight && status < StockTakingStatus.onGoing, ...asked, call: () => stockTakings.move(id, 'start') },
      { label: 'CHAT_P.SEND', shown: canWrite && waiting.length > 0, toast, call: () => this.sendUnsent() },
      {
        label: 'DELETE', // scans that came after the end: nobody takes them any more
        color: 'danger',
        shown: status >= StockTakingStatus.finished && waiting.length > 0,
        deletes: `${this.translate.instant('PATROL.NOT_SYNCED')}: ${waiting.length}`,
        // Drops the same list whose length stands in `deletes`; a scan that came after it was
        // taken stays.
        call: () => unsentScans.drop(id, waiting),
      },
      {
        label: 'CHAT_P.FINISH',
        color: 'success',
        shown: canWrite,
        ...asked,
        // The promise is set from the tap on start until the reader has stopped, so this blocks
        // while the reader starts, too. It answers false or the text to show.
        blocked: () => !!this.reading && READING,
        call: async () => {
          await this.dialogCtrl.settled(); // a scan may be on its way
          // Must come before the move: an upload that throws ends the step here, and the
          // stock-taking stays open with its scans still on the phone.
          await this.sendUnsent();
          await stockTakings.move(id, 'finish');
        },
      },
      {
        label: 'CONFIRM',
        color: 'success',
        shown: hasRight && status === StockTakingStatus.finished,
        ...asked,
        call: () => stockTakings.move(id, 'confirm'),
      },
    ];
  }

  /** A reader that runs stops with the page, and what it has read is sent. */
  override ionViewWillLeave() {
    super.ionViewWillLeave();
    // Not awaited: the page leaves while stopping and sending go on.
    if (this.reading) this.stopScanRfid();
  }
  async scanRfid(results: HTMLElement) {
    // The promise is set below before anything is awaited, so a second tap ends here instead of
    // starting another reading.
    if (this.reading) return;
    results.scrollIntoView({ behavior: 'smooth' }); // there the user sees the number grow
    // Each reading gets a set of its own, and the callback holds on to it: a late tag of an
    // earlier reading can't slip into the new number.
    const tags = (this.tags = new Set());
    this.reading = this.rfid.inventory(({ epc }) => {
      // The same tag is read again and again. A, B, A beeps twice and leaves a size of 2.
      if (!tags.has(epc)) beep();
      tags.add(epc);
    });
    const isOn = await this.dialogCtrl.run(() => this.reading!, { overlay: false });
    // Without a function to stop the reader there is nothing to end, so the page is made ready for
    // another try.
    if (!isOn) this.reading = undefined;
  }
  async stopScanRfid() {
    // The reader may still be starting when the user leaves the page; the function that stops it
    // comes only after that.
    const stop = await this.reading;
    await stop?.();
    if (this.rfid.status === 'stopped') this.reading = undefined; // otherwise it refuses, and can be stopped once more
    // Built after the stop, so tags that came in until then count, too. The tags E1 and E2 become
    // two scans that carry only an epc_rfid.
    await this.count([...this.tags!].map((epc_rfid) => ({ epc_rfid, asset_code: '' })));
  }
  async scanQRcode() {
    const asset_code = await this.barcodeScanner.scan();
    // Without a code nothing is stored or sent.
    if (asset_code) await this.count([{ asset_code, epc_rfid: '' }]);
  }
  /** Stores scans on the phone, then sends them, while the user goes on counting. */
  private count(scans: StockTakingScan[]) {
    const count = async () => {
      // Stored first: if the upload fails or the app closes meanwhile, the next visit finds the
      // scans on the phone.
      await this.unsentScans.add(this.id, scans);
      try {
        await this.upload(scans);
      } finally {
        // Runs after a failed upload, too. It is neither awaited nor allowed to throw, so a failed
        // reload can't pass for a failed upload.
        void this.reload().catch(() => {}); // the results, and whether a colleague has finished it
      }
    };
    return this.dialogCtrl.run(count, { overlay: false, toast: 'DIALOG.SUCCESSFULLY_SAVED' });
  }
  private async upload(scans: StockTakingScan[]) {
    for (const scan of scans) this.onTheWay.add(scan);
    try {
      await this.stockTakings.upload(this.id, scans);
      // Comes before the scans leave onTheWay; the other way round they would show as waiting for
      // a moment although the server has them. If the upload throws, this is skipped and they wait
      // again.
      await this.unsentScans.drop(this.id, scans);
    } finally {
      for (const scan of scans) this.onTheWay.delete(scan);
    }
  }
  private async sendUnsent() {
    // Leaves out scans that are on their way already, and makes no request when none are left.
    if (this.waiting.length) await this.upload(this.waiting);
  }

  async openInventoryResultPage(type: ResultKind) {
    // Going to another page would stop the reader through ionViewWillLeave, so the user has to end
    // the reading first.
    if (this.rfid.status === 'scanning') await this.dialogCtrl.stdAlert('ALERT', READING, 'OK');
    else await this.router.navigate(['/assets/asset-inventory-results-list', this.id], { queryParams: { type } });
  }
}

/**
 * Made at the first beep and shared by the later ones, as a context for each tag would soon pile
 * up.
 */
let audio: AudioContext | undefined;
/** Tells by ear of each new tag: whoever reads tags looks at the shelves, not at the screen. */
function beep() {
  try {
    audio ??= new AudioContext();
    // An oscillator can be started only once, so each beep needs a new one.
    const tone = audio.createOscillator();
    tone.frequency.value = 880;
    tone.connect(audio.destination);
    tone.start();
    // Times are in seconds here: the tone of 880 Hz ends by itself after 80 ms.
    tone.stop(audio.currentTime + 0.08);
  } catch {
    // Not every device lets an app sound; the count goes on.
  }
}
