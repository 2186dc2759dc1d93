import { Component, Input, inject } from '@angular/core';
import { Router } from '@angular/router';
import { IonFooter } from '@ionic/angular/ion-footer';
import { BasicService } from '../../core/basic.service';
import { Field, isComplete } from '../../shared/form/field';
import { beside } from '../../shared/page/beside';
import { RecordPage } from '../../shared/page/record-page';
import { UI } from '../../shared/ui';
import { rights } from '../rights';
import { oeeField } from './oee-fields';
import { OeeFieldGroup, OeeRecord, OeeService } from './oee.service';

interface Sections {
  groups: { title: string; fields: (item: OeeRecord) => Field<OeeRecord>[] }[];
}

/** Enters the figures that the server asks for. */
@Component({
  selector: 'app-oee',
  imports: [UI, IonFooter],
  template: `
    <app-header heading="MENU.OEE" />
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item) {
        <div class="orb-card"><app-form [fields]="fields" [item]="item" [readonly]="true" /></div>
        @for (group of sections.groups; track $index) {
          <ion-item-divider>{{ group.title }}</ion-item-divider>
          <div class="orb-card"><app-form [fields]="group.fields" [item]="item" [readonly]="!canWrite" /></div>
        }
      }
    </ion-content>
    @if (item && canWrite) {
      <ion-footer class="orb-actions">
        <ion-button expand="block" [disabled]="!canSave" (click)="saveItem()">{{ 'SAVE' | translate }}</ion-button>
      </ion-footer>
    }
  `,
})
export default class OeePage extends RecordPage<OeeRecord, Sections> {
  private basic = inject(BasicService);
  private oeeService = inject(OeeService);
  private router = inject(Router);
  private definitions = beside(() => this.oeeService.loadOeeFields(), { data: { items: [] } });
  protected override right = rights.oee;
  /** The code of a record; without one a new record is written. */
  @Input() id?: string;
  fields: Field<OeeRecord>[] = [
    { key: 'code', label: 'Code', named: true },
    { key: 'added_by', label: 'CREATOR' },
    { key: 'added_time', label: 'CREATION_TIME' },
    { key: 'updated_by', label: 'UPDATER' },
    { key: 'updated_time', label: 'LAST_UPDATE_TIME' },
  ];

  get canSave(): boolean {
    return this.changed && this.sections.groups.every(({ fields }) => isComplete(fields, this.item!));
  }
  protected async load() {
    const [item, { data }] = await Promise.all([this.readItem(), this.definitions()]);
    return { item, groups: data.items.map((group) => this.formOf(group)) };
  }
  private async readItem() {
    return this.id ? (await this.oeeService.read(this.id)).data.item : new OeeRecord();
  }
  private formOf({ group, children }: OeeFieldGroup) {
    const fields = (item: OeeRecord) => children.map((definition) => oeeField(definition, item, this.basic.getSelects(definition.name)));
    return { title: group, fields };
  }

  async saveItem() {
    if (this.id) return this.saveHere((record) => this.oeeService.update(this.id!, record));
    let code = '';
    const add = async (record: OeeRecord) => {
      ({ code } = (await this.oeeService.add(record)).data);
    };
    if (await this.create(add)) await this.router.navigate(['/assets/oee', code], { replaceUrl: true });
  }
}
