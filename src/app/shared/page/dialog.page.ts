import { Component, Injector, Input, inject } from '@angular/core';
import { Router } from '@angular/router';
import { DialogService } from '../../core/dialog.service';
import { Pickers } from '../pickers/pickers';

/** Stands behind a dialog that was opened by its address, and goes with it. */
@Component({ selector: 'app-dialog-page', template: '' })
export default class DialogPage {
  dialogCtrl = inject(DialogService);
  injector = inject(Injector);
  pickers = inject(Pickers);
  private router = inject(Router);
  @Input({ required: true }) open!: (page: DialogPage) => Promise<unknown>;

  async ionViewDidEnter() {
    const { url } = this.router;
    await this.open(this);
    if (this.router.url === url) await this.dialogCtrl.pop(); // "back" has closed it otherwise
  }
}
