/*
 * Shows a supplier inside the shared record frame, which receives the page itself as its input.
 * Below the frame's own content come the contacts, each in an accordion, and then the customer's
 * own fields if there are any. The record and its details come from the shared base class.
 */
import { Component } from '@angular/core';
import { IonAccordion } from '@ionic/angular/ion-accordion';
import { IonAccordionGroup } from '@ionic/angular/ion-accordion-group';
import type { Supplier } from '../../services/records/supplier.service';
import type { Field } from '../../shared/form/field';
import { RecordFrameComponent } from '../../shared/records/record-frame.component';
import { RecordKindPage } from '../../shared/records/record-kind-page';
import { UI } from '../../shared/ui';
import { ownFields } from './record-kinds';

/** Whom to ask at a supplier. */
interface SupplierContact {
  /**
   * Tracks the row and, turned into a string, names its accordion, so it must be unique among a
   * supplier's contacts.
   */
  contact_id: number;
  contact_name: string;
  contact_role: string;
  contact_email: string;
  contact_phone_1: string;
  contact_phone_2: string;
}

/** A supplier with the people to ask there. */
@Component({
  selector: 'app-supplier',
  imports: [UI, IonAccordion, IonAccordionGroup, RecordFrameComponent],
  template: `
    <app-record-frame [page]="this">
      @if (item) {
        <ion-item-divider>{{ 'SUPPLIER_P.CONTACTS' | translate }}</ion-item-divider>
        <ion-accordion-group class="orb-card">
          @for (contact of sections.details; track contact.contact_id) {
            <ion-accordion [value]="'' + contact.contact_id">
              <ion-item slot="header">
                <ion-label class="ion-text-wrap">{{ contact.contact_name }} {{ contact.contact_role }}</ion-label>
              </ion-item>
              <app-form slot="content" [fields]="contactFields" [item]="contact" [readonly]="true" />
            </ion-accordion>
          }
        </ion-accordion-group>
        @if (own.fields.length) {
          <ion-item-divider>{{ own.title | translate }}</ion-item-divider>
          <div class="orb-card"><app-form [fields]="own.fields" [item]="item" [readonly]="true" /></div>
        }
      }
    </app-record-frame>
  `,
})
export default class SupplierPage extends RecordKindPage<Supplier, { details?: SupplierContact[] }> {
  /**
   * Shown by this template, since the supplier kind adds that card only to its form. Adding it to
   * the kind's page cards as well would show the fields twice.
   */
  own = ownFields('pur_supplier');
  /**
   * Uses the translate service inherited from the base class, which is ready before the fields
   * here are initialised. It must stay above contactFields, which reads it.
   */
  private phone = this.translate.instant('PHONE');
  contactFields: Field<SupplierContact>[] = [
    { key: 'contact_email', label: 'EMAIL' },
    { key: 'contact_phone_1', label: `${this.phone}1`, named: true },
    { key: 'contact_phone_2', label: `${this.phone}2`, named: true },
  ];
}
