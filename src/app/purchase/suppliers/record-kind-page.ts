/*
 * Prepares a supplier or contract for the pages that read or edit one. The kind input supplies the
 * right, the cards, the free fields and the service, so subclasses need only say whether they are
 * a form. Setup waits for ngOnInit, because the inputs have no values before it.
 */
import { Directive, Injector, Input, OnInit, inject } from '@angular/core';
import { BasicService, FreeFieldDefinition } from '../../core/basic.service';
import type { Fields } from '../../shared/form/form.component';
import { RecordPage } from '../../shared/page/record-page';
import { Pickers } from '../../shared/pickers/pickers';
import { PurchaseSettings } from '../purchase-settings';
import type { RecordKind } from './record-kinds';

/** Whom to ask at a supplier. */
export interface SupplierContact {
  contact_id: number;
  contact_name: string;
  contact_role: string;
  contact_email: string;
  contact_phone_1: string;
  contact_phone_2: string;
}

/** A supplier or a contract, to read or to edit. */
@Directive()
export abstract class RecordKindPage extends RecordPage<any, { details?: SupplierContact[] }> implements OnInit {
  private basic = inject(BasicService);
  private injector = inject(Injector);
  private pickers = inject(Pickers);
  private settings = inject(PurchaseSettings);
  @Input({ required: true }) kind!: RecordKind;
  /** The record's code; without one a new record is written. */
  @Input() id?: string;
  /**
   * Read in ngOnInit, by which time a field initialiser in the subclass has set it.
   */
  protected abstract readonly isForm: boolean;
  cards: Fields<any>[] = [];
  freeFields: FreeFieldDefinition[] = [];

  ngOnInit() {
    const { kind, settings } = this;
    this.right = kind.right;
    this.cards = kind.cards(this.isForm, this.pickers, settings);
    // Copies each definition before changing readonly, so the objects that the basic service
    // handed out keep their own value.
    this.freeFields = this.basic.getFreefields(kind.freeFields).map((field) => ({ ...field, readonly: 0 })); // all are entered here
  }
  protected get service() {
    // Looked up through the injector, because inject itself would fail when the getter is used
    // after construction.
    return this.injector.get(this.kind.service);
  }
  protected async load(): Promise<{ item: any; details?: SupplierContact[] }> {
    // Both branches give an object with an item, so a page treats a new record like a loaded one.
    // A new record has no details.
    return this.id ? (await this.service.read(this.id)).data : { item: new this.kind.blank() };
  }
}
