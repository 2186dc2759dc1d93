/*
 * Shows a contract or supplier read-only: its cards, then the contacts, then the customer's free
 * fields. Loading and the building of the cards come from the base class. The contacts are drawn
 * only if the loaded record brought details, which lets one template serve both kinds. Users who
 * may write also get a button that opens the edit form with the record's code.
 */
import { Component, inject } from '@angular/core';
import { IonAccordion, IonAccordionGroup } from '@ionic/angular';
import { TranslationService } from '../../core/translation.service';
import type { Field } from '../../shared/form/form.component';
import { UI } from '../../shared/ui';
import { RecordKindPage, SupplierContact } from './record-kind-page';

/** A contract, or a supplier with the people to ask there. */
@Component({
  selector: 'app-purchase-record',
  imports: [UI, IonAccordion, IonAccordionGroup],
  template: `
    <app-header [title]="kind.title">
      @if (item && canWrite) {
        <ion-button [attr.aria-label]="'EDIT' | translate" [routerLink]="['/purchase/' + kind.path + '-create', item[kind.code]]">
          <ion-icon slot="icon-only" name="create-outline" />
        </ion-button>
      }
    </app-header>
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item) {
        @for (card of cards; track $index) {
          <div class="orb-card"><app-form [fields]="card" [item]="item" [readonly]="true" /></div>
        }
        @if (sections.details; as contacts) {
          <ion-item-divider>{{ 'SUPPLIER_P.CONTACTS' | translate }}</ion-item-divider>
          <ion-accordion-group class="orb-card">
            @for (contact of contacts; track contact.contact_id) {
              <ion-accordion [value]="'' + contact.contact_id">
                <ion-item slot="header">
                  <ion-label class="ion-text-wrap">{{ contact.contact_name }} {{ contact.contact_role }}</ion-label>
                </ion-item>
                <app-form slot="content" [fields]="contactFields" [item]="contact" [readonly]="true" />
              </ion-accordion>
            }
          </ion-accordion-group>
        }
        @if (freeFields.length) {
          <ion-item-divider>{{ 'MENU.FREEFIELD/FREE_TABLE' | translate }}</ion-item-divider>
          <div class="orb-card"><app-freefields [freeFields]="freeFields" [item]="item" [readonly]="true" /></div>
        }
      }
    </ion-content>
  `,
})
export default class PurchaseRecordPage extends RecordKindPage {
  /**
   * Has to be declared before contactFields, whose labels are put together from it during
   * construction.
   */
  private phone = inject(TranslationService).instant('PHONE');
  /**
   * The base class passes this to the kind's cards, so fields hidden on a form, such as a
   * contract's creator, are visible here.
   */
  protected readonly isForm = false;
  /**
   * One set of fields serves all contacts; the template pairs it with one contact at a time. If
   * the translated word is "Phone", the labels read "Phone1" and "Phone2". They are fixed when the
   * page is created and do not follow a later change of language.
   */
  contactFields: Field<SupplierContact>[] = [
    { key: 'contact_email', label: 'EMAIL' },
    { key: 'contact_phone_1', label: `${this.phone}1`, named: true },
    { key: 'contact_phone_2', label: `${this.phone}2`, named: true },
  ];
}
