/*
 * Compares the last scans with what a task asks for, and runs the scan that is still needed. The
 * values read last are kept in WoExeService and the two tag services, so they are shared by
 * whoever asks here. Labels are asked for by passLabel before a task is opened, tags by readRfid
 * and readNfc; after a match isDue turns false.
 */
import { Injectable, inject } from '@angular/core';
import { DialogService } from '../../../core/dialog.service';
import { Refusal } from '../../../core/failure';
import { Id } from '../../../core/id';
import { TranslationService } from '../../../core/translation.service';
import { UserService } from '../../../core/user.service';
import { NfcService } from '../../../services/device/nfc';
import { RfidService } from '../../../services/device/rfid';
import { BarcodeScannerService } from '../../../services/device/scanner';
import { WorkOrderSettings } from '../../work-order-settings';
import { TaskPlace, isSameTag, isScanDue, labelOf } from './task-rules';
import { WoExeService } from './wo-exe.service';

/** Makes sure that whoever records a task stands where it is done. */
@Injectable({ providedIn: 'root' })
export class TaskScans {
  private dialogCtrl = inject(DialogService);
  private exe = inject(WoExeService);
  private nfc = inject(NfcService);
  private rfid = inject(RfidService);
  private scanner = inject(BarcodeScannerService);
  private settings = inject(WorkOrderSettings);
  private translate = inject(TranslationService);
  private userService = inject(UserService);

  isDue(place: TaskPlace): boolean {
    const { exe, nfc, rfid } = this;
    const last = { code: exe.last_qr_code, wo_id: exe.last_scan_in_wo_id, rfid: rfid.lastRfidValue, nfc: nfc.lastNfcValue };
    return isScanDue(place, last, this.settings.scansParameter);
  }

  /**
   * Both values change together, because a code counts only with its work order: 'P 101' scanned
   * in 7 leaves the same asset due in 8.
   */
  remember(last_qr_code: string, last_scan_in_wo_id: Id) {
    Object.assign(this.exe, { last_qr_code, last_scan_in_wo_id });
  }

  /** Asks for the label of a task that needs it; false when another was scanned, or none. Tags are read while the task is open. */
  async passLabel(place: TaskPlace): Promise<boolean> {
    // True does not mean that nothing is due: a task with a tag passes here as well, so whoever
    // records without opening it has to ask isDue too.
    if (place.task.wo_task_man_scan !== 1 || !this.isDue(place)) return true;
    const { prompt, text, accepts } = labelOf(place, this.settings.scansParameter);
    const scanned = await this.scanner.scanLabel(text, prompt, accepts);
    // Without a scan the code remembered before stays.
    if (scanned) this.remember(scanned, place.wo.wo_id!);
    return !!scanned;
  }

  async readRfid({ task, group }: TaskPlace): Promise<void> {
    let epc: string;
    try {
      epc = (await this.rfid.scanRfid()).epc.trim();
    } catch (e) {
      // Only a Refusal is told as a tag not found; other errors go on to the caller.
      if (!(e instanceof Refusal)) throw e;
      return void (await this.dialogCtrl.alert('DIALOG.NO_RFID_FOUND'));
    }
    // Only a matching tag is stored, so a wrong one leaves the last value as it was.
    if (isSameTag(task.rfid_code, epc)) {
      this.rfid.lastRfidValue = epc;
      return;
    }
    const codes = this.userService.user.is_admin === 1 ? `\n\nExpected:\n${task.rfid_code}\n\nReceived:\n${epc}` : '';
    await this.dialogCtrl.alert(this.translate.instant('DIALOG.RFID_TAG_DO_NOT_MATCH', { expected: group.asset }) + codes);
  }
  /** Called again while it waits for a tag, it stops waiting. */
  async readNfc({ task }: TaskPlace): Promise<void> {
    if (this.nfc.isScanning) return this.nfc.stopScan();
    const text = (await this.nfc.startScanNfc())?.trim();
    if (!text) return;
    // Stored before it is compared, unlike an RFID tag: after a wrong tag the task is due again,
    // even if the right one had been read earlier.
    this.nfc.lastNfcValue = text;
    // Letter case counts here, just as in isScanDue.
    if (text === task.rfid_code) return;
    const option = { expected: task.rfid_code };
    await this.dialogCtrl.stdAlertParam('ALERT', { message: 'DIALOG.NFC_TAG_DO_NOT_MATCH', option }, 'DIALOG.CLOSE');
  }
}
