import { Component, Input, inject } from '@angular/core';
import { IonFooter } from '@ionic/angular';
import { BasicService } from '../../core/basic.service';
import { FileTransferService } from '../../services/device/file-transfer';
import { Field } from '../../shared/form/form.component';
import { PictureHeaderComponent } from '../../shared/page/picture-header.component';
import { RecordPage } from '../../shared/page/record-page';
import { UI } from '../../shared/ui';
import { rights } from '../rights';
import { isIssue, loanFields, neverLent, toolFields } from './tool-fields';
import { Tool, ToolSections, ToolService } from './tool.service';

/** A tool: for whom it is kept, what it is, and who took it last. */
@Component({
  selector: 'app-tool',
  imports: [UI, IonFooter, PictureHeaderComponent],
  styles: `
    h2 {
      margin: 0 0 var(--orb-2);
      font-size: var(--orb-heading);
    }
  `,
  template: `
    <app-header [title]="('MENU.TOOLS' | translate) + ' ' + (item?.asset_code ?? '')">
      @if (item && canWrite) {
        <ion-button [attr.aria-label]="'EDIT' | translate" [routerLink]="['/stock/tool-create', item.asset_code]">
          <ion-icon slot="icon-only" name="create-outline" />
        </ion-button>
      }
    </app-header>
    <ion-content>
      <app-picture-header [picture]="item?.base64" (open)="files.downloadPicture(item!.asset_id!, 'asset')" />
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item; as tool) {
        @if (booking; as booking) {
          <div class="orb-card">
            <div class="orb-page">
              <h2 class="orb-text-error">{{ 'TOOL_P.TOOL_BOOKED' | translate }}</h2>
              {{ 'TOOL_P.TOOL_HAS_BEEN_BOOKED' | translate: booking }}
            </div>
          </div>
        }
        <div class="orb-card">
          <app-form [fields]="fields" [item]="tool" [readonly]="true" />
          <app-form [fields]="description" [item]="tool" [readonly]="true" />
        </div>
        @if (freeFields.length) {
          <ion-item-divider>{{ 'MENU.FREEFIELD/FREE_TABLE' | translate }}</ion-item-divider>
          <div class="orb-card"><app-freefields [freeFields]="freeFields" [item]="tool" [readonly]="true" /></div>
        }
        <div class="orb-card">
          <ion-item [routerLink]="['/stock/tool-bookings-list', tool.asset_code]">{{ 'TOOL_P.BOOKINGS' | translate }}</ion-item>
        </div>
        <ion-item-divider>{{ 'TOOL_P.LAST_MOVEMENT' | translate }}</ion-item-divider>
        <div class="orb-card"><app-form [fields]="movement" [item]="lastIssue" [readonly]="true" /></div>
      }
    </ion-content>
    @if (item && canWrite) {
      <ion-footer class="orb-actions">
        <ion-button color="danger" [routerLink]="['/stock/tool-issue', item.asset_code]" [queryParams]="{ type: 'issue' }">
          {{ 'TOOL_P.ISSUE' | translate }}
        </ion-button>
        <ion-button color="success" [routerLink]="['/stock/tool-issue', item.asset_code]" [queryParams]="{ type: 'return' }">
          {{ 'TOOL_P.RETURN' | translate }}
        </ion-button>
      </ion-footer>
    }
  `,
})
export default class ToolPage extends RecordPage<Tool, ToolSections> {
  private toolService = inject(ToolService);
  files = inject(FileTransferService);
  protected override right = rights.tools;
  @Input() id = '';

  fields = toolFields('STOCK_LOCATION');
  description: Field<Tool>[] = [{ key: 'asset_description', label: 'DESCRIPTION', kind: 'html' }];
  /** A tool has the free fields of assets, under names of its own. */
  freeFields = inject(BasicService)
    .getFreefields('sp_tool')
    .map((definition) => ({ ...definition, field: definition.name.replace('tool', 'asset') }));
  movement = loanFields;

  protected async load() {
    return (await this.toolService.read(this.id)).data;
  }
  /** For whom the tool is kept now or next, and when. */
  get booking() {
    const { booked_now, booked_later, employee, tool_booking_start_time, tool_booking_end_time } = this.sections.booked;
    if (![booked_now, booked_later].map(Number).includes(1)) return undefined;
    const [start, end] = [tool_booking_start_time, tool_booking_end_time].map((time) => this.userService.convertDateTime(time));
    return { employee, start, end };
  }
  get lastIssue() {
    return this.sections.details.filter(isIssue).at(-1) ?? neverLent;
  }
}
