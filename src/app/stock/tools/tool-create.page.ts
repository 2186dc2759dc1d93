import { Component, Input, inject } from '@angular/core';
import { IonFooter } from '@ionic/angular';
import { isComplete } from '../../shared/form/form.component';
import { PictureHeaderComponent } from '../../shared/page/picture-header.component';
import { RecordPage } from '../../shared/page/record-page';
import { UI } from '../../shared/ui';
import { rights } from '../rights';
import { toolFields } from './tool-fields';
import { Tool, ToolService } from './tool.service';

/** Enters a tool into the register, or changes one. */
@Component({
  selector: 'app-tool-create',
  imports: [UI, IonFooter, PictureHeaderComponent],
  template: `
    <app-header [title]="('MENU.TOOLS' | translate) + ' ' + (item?.asset_code ?? '')">
      @if (item?.asset_id && canWrite) {
        <ion-button [attr.aria-label]="'ASSET_P.UPLOAD_PICTURE' | translate" (click)="changePicture()">
          <ion-icon slot="icon-only" name="camera-outline" />
        </ion-button>
      }
    </app-header>
    <ion-content>
      <app-picture-header [picture]="item?.base64" />
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item) {
        <div class="orb-card"><app-form [fields]="fields" [item]="item" [readonly]="!canWrite" /></div>
      }
    </ion-content>
    @if (changed) {
      <ion-footer class="orb-actions">
        <ion-button fill="outline" (click)="cancel()">{{ 'CANCEL' | translate }}</ion-button>
        <ion-button [disabled]="!complete" (click)="saveItem()">{{ 'SAVE' | translate }}</ion-button>
      </ion-footer>
    }
  `,
})
export default class ToolCreatePage extends RecordPage<Tool> {
  private toolService = inject(ToolService);
  protected override right = rights.tools;
  /** The code of the tool to change; without one a new tool is written. */
  @Input() id?: string;
  fields = toolFields('STOCK');

  get complete(): boolean {
    return isComplete(this.fields, this.item!);
  }
  protected async load() {
    return { item: this.id ? (await this.toolService.read(this.id)).data.item : new Tool() };
  }

  async saveItem() {
    if (this.id) {
      const update = (tool: Tool) => this.toolService.update(tool.asset_code, tool);
      if (await this.save(update, 'DIALOG.SUCCESSFULLY_UPDATED')) await this.leave(['/stock/tool', this.id]);
    } else if (await this.create((tool) => this.toolService.add(tool), '')) {
      this.dialogCtrl.stdAlert('DIALOG.SUCCESSFUL', 'ASSET_P.SUCCESSFULLY_CREATED', 'OK');
      await this.leave('/stock/tool-list');
    }
  }
  async changePicture() {
    const changed = await this.native.changePicture('asset', this.item!.asset_id!);
    if (changed) this.item!.base64 = changed.base64_bn;
  }
}
