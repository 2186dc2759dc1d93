/*
 * Reads an employee's picture, and lets the user replace it from the camera or the album. The
 * choice comes back as the role of the pressed button, and the attachments service then does the
 * work and supplies the result.
 */
import { Injectable, inject } from '@angular/core';
import { ActionSheetController } from '@ionic/angular';
import { TranslationService } from '../../core/translation.service';
import { EmployeeService } from '../employee.service';
import { NativeAttachmentsService } from './attachments';

/** The pictures of employees. */
@Injectable({ providedIn: 'root' })
export class NativeAvatarService {
  private attachments = inject(NativeAttachmentsService);
  private employees = inject(EmployeeService);
  private sheets = inject(ActionSheetController);
  private translate = inject(TranslationService);

  async getAvatar(employee: string): Promise<string | undefined> {
    return (await this.employees.read(employee)).data.item.base64;
  }
  /** What the server made of the new picture (`base64_pic`); nothing when none was taken. */
  async openActionSheet(id: number | string, side: 'Front' | 'Back'): Promise<{ base64_pic: string } | undefined> {
    const text = (key: string) => this.translate.instant(key);
    const sheet = await this.sheets.create({
      header: text('DIALOG.CHANGE_AVATAR'),
      buttons: [
        { text: text('DIALOG.TAKE_PICTURE'), role: 'camera' },
        { text: text('DIALOG.OPEN_ALBUM'), role: 'album' },
        { text: text('DIALOG.CANCEL'), role: 'cancel' },
      ],
    });
    await sheet.present();
    // The roles must match those of the buttons above. Cancelling, or closing the sheet in another
    // way, gives a role that is neither "camera" nor "album", and so undefined.
    const { role } = await sheet.onDidDismiss();
    // `side` matters to the camera alone, as true for "Front"; the album isn't told.
    if (role === 'camera') return this.attachments.takePictureItem('employee', id, side === 'Front');
    return role === 'album' ? this.attachments.openAlbumItem('employee', id) : undefined;
  }
}
