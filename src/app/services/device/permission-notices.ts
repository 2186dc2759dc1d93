import { Injectable, inject } from '@angular/core';
import { DialogService } from '../../core/dialog.service';
import { StorageService } from '../../core/storage.service';

const notices = {
  camera: '用于报修，创建执行工单过程中记录设备故障，二维码扫码定位设备，备件等，以及更新设备，备件，送检详情等场景中拍摄照片记录过程',
  folder: '用于在故障报修，工单执行，更新设备照片等场景中读取和上传移动设备存储空间内的照片文件',
  microphone: '用于在故障报修，工单执行等场景中录制声音附件记录',
};

/** Says once, where the law asks for it, what a permission is used for. */
@Injectable({ providedIn: 'root' })
export class PermissionNotices {
  private dialogCtrl = inject(DialogService);
  private storage = inject(StorageService);

  async show(use: keyof typeof notices): Promise<void> {
    const key = `toast_perm_${use}`;
    if (await this.storage.get(key)) return;
    this.dialogCtrl.toastPermission(notices[use]);
    await this.storage.set(key, 'displayed');
  }
  /** The scanner waits for the answer; false: refused, and asked again next time. */
  async ask(use: keyof typeof notices): Promise<boolean> {
    const key = `toast_perm_${use}`;
    if (await this.storage.get(key)) return true;
    const answer = await this.dialogCtrl.askPermission(notices[use]);
    if (answer === 'agreed') await this.storage.set(key, 'displayed');
    return answer !== 'refused';
  }
}
