/*
 * Holds what the reading page and the form of a catalogue record share: finding the service,
 * loading the item and working out its fields. Everything specific comes from the type input, so
 * it is used in ngOnInit or later, not while fields are initialised.
 */
import { Directive, Injector, Input, OnInit, inject } from '@angular/core';
import { BasicService, FreeFieldDefinition } from '../../core/basic.service';
import { Field } from '../../shared/form/form.component';
import { RecordPage } from '../../shared/page/record-page';
import { Pickers } from '../../shared/pickers/pickers';
import { Catalogue } from './catalogue';

/** One record of a catalogue, to read or to edit. */
@Directive()
export abstract class CatalogueRecordPage extends RecordPage<any, Record<string, any>> implements OnInit {
  protected basic = inject(BasicService);
  private injector = inject(Injector);
  private pickers = inject(Pickers);
  @Input({ required: true }) type!: Catalogue;
  /** The record's code; without one a new record is written. */
  @Input() id?: string;

  freeFields: FreeFieldDefinition[] = [];
  /**
   * An arrow function, because the templates hand it to the form as a value and it must keep its
   * this.
   */
  fields = (item: object): Field<any>[] => this.type.fields(item, this.pickers);
  ngOnInit() {
    this.right = this.type.right;
    if (this.type.freeFields) this.freeFields = this.basic.getFreefields(this.type.freeFields);
  }
  protected get service() {
    return this.injector.get(this.type.service);
  }
  protected async load(): Promise<{ item: any }> {
    // Without an id nothing is requested: a fresh blank is wrapped in the same shape as a reply's
    // data.
    return this.id ? (await this.service.read(this.id)).data : { item: new this.type.blank() };
  }
}
