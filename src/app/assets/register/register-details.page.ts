/*
 * Displays a single section of an asset, picked by the type input. The asset and its details are
 * read together by id and handed on to the section component, here without the limit of three that
 * the asset's main page sets.
 */
import { Component, Input, inject } from '@angular/core';
import { Asset, AssetDetails } from '../../services/records/asset';
import { RegisterService } from '../../services/records/register.service';
import { RecordPage } from '../../shared/page/record-page';
import { UI } from '../../shared/ui';
import { AssetSectionComponent } from './asset-section.component';
import { SectionType, sectionOf } from './asset-sections';

/** The whole of one section of an asset. */
@Component({
  selector: 'app-register-details',
  imports: [UI, AssetSectionComponent],
  template: `
    <app-header [heading]="section?.single ?? section?.title ?? ''" />
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item && section) {
        <app-asset-section [type]="type" [asset]="item" [details]="sections.details" />
      }
    </ion-content>
  `,
})
export default class RegisterDetailsPage extends RecordPage<Asset, { details: AssetDetails }> {
  private registerService = inject(RegisterService);
  @Input() id = '';
  @Input() type!: SectionType;

  /**
   * Looked up again at each access, so the heading and the body follow the type input. If nothing
   * is found, the heading is empty and the body stays out.
   */
  get section() {
    return sectionOf(this.type);
  }
  protected async load() {
    return (await this.registerService.readOpened(this.id)).data;
  }
}
