/*
 * Reads an employee's picture from the employee records, and has a new one taken or chosen: the
 * answer to the action sheet decides whether NativeAttachmentsService opens the camera or the
 * album, and that service uploads the result too.
 */
import { Injectable, inject } from '@angular/core';
import { DialogService } from '../core/dialog.service';
import { EmployeeService } from './records/employee.service';
import { NativeAttachmentsService } from './native-attachments';

/** The pictures of employees. */
@Injectable({ providedIn: 'root' })
export class NativeAvatarService {
  private attachments = inject(NativeAttachmentsService);
  private dialogCtrl = inject(DialogService);
  private employees = inject(EmployeeService);

  async getAvatar(employee: string): Promise<string | undefined> {
    return (await this.employees.read(employee)).data.item.base64;
  }
  /** What the server made of the new picture (`base64_pic`); nothing when none was taken. */
  async openActionSheet(id: number | string, side: 'Front' | 'Back'): Promise<{ base64_pic: string } | undefined> {
    const role = await this.dialogCtrl.openActionSheet('DIALOG.CHANGE_AVATAR');
    // The side picks the front or the rear camera, though `takePhoto` hands a direction on only
    // outside Android.
    if (role === 'camera') return this.attachments.takePictureItem('employee', id, side === 'Front');
    return role === 'album' ? this.attachments.openAlbumItem('employee', id) : undefined;
  }
}
