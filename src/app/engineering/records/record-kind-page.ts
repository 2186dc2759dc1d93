/*
 * Ties the general record page to a RecordKind, so that one class serves many kinds. The kind
 * supplies service, right, title and fields; load fetches the item with its sections, and fields
 * turns the item into form rows.
 */
import { Directive, Injector, Input, inject } from '@angular/core';
import { BasicService } from '../../core/basic.service';
import { TranslationService } from '../../core/translation.service';
import { Field } from '../../shared/form/form.component';
import { freeFieldRows } from '../../shared/form/freefields.component';
import { RecordPage } from '../../shared/page/record-page';
import { Pickers } from '../../shared/pickers/pickers';
import { EngineeringSettings } from '../engineering-settings';
import type { FieldTools, RecordKind } from './record-kind';

/** One record of a kind, to read or to edit. */
@Directive()
export abstract class RecordKindPage<Item extends object = any, Sections extends object = Record<string, any>> extends RecordPage<
  Item,
  Sections
> {
  private basic = inject(BasicService);
  private pickers = inject(Pickers);
  protected injector = inject(Injector);
  protected settings = inject(EngineeringSettings);
  protected translate = inject(TranslationService);
  @Input({ required: true }) kind!: RecordKind;
  /** The record's id or code; without one a new record is written. */
  @Input() id?: string;
  /**
   * Read each time fields runs, so a subclass's override reaches the kind's tools as edits.
   */
  protected isForm = false;

  /**
   * A title 'Task' and id '12' give 'Task 12'; without an id the title stands alone.
   */
  get heading(): string {
    return [this.translate.instant(this.kind.title), this.id].filter(Boolean).join(' ');
  }
  /**
   * Only level 2 passes; a lower level that may read is not enough.
   */
  override get hasRight(): boolean {
    return this.userService.getUserRight(this.kind.right) === 2;
  }
  /**
   * Looked up on use, since kind is an input and is not there during construction.
   */
  protected get service(): InstanceType<RecordKind['service']> {
    return this.injector.get(this.kind.service);
  }

  /**
   * The kind's own fields come first, then the free fields, if it names a module for them.
   */
  fields = (item: Item): Field<any>[] => {
    const { kind, pickers, isForm: edits } = this;
    const tools: FieldTools = { pickers, edits, translate: (key) => this.translate.instant(key) };
    const own = kind.freeFields ? this.settings.freeFields(kind.freeFields) : [];
    return [...kind.fields(item, tools), ...freeFieldRows(own, { type: '', wo_type_code: '', readonly: false }, this.basic)(item)];
  };
  protected async load(): Promise<{ item: Item } & Sections> {
    // Without an id nothing is fetched, so the kind must have a blank.
    const { data } = this.id ? await this.service.read(this.id) : { data: { item: new this.kind.blank!() } };
    return data as { item: Item } & Sections;
  }
}
