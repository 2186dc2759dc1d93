/*
 * Edits a mould on the shared edit page, without the place fields once it has a place. `load`
 * records that in `isPlaced`, and `isFieldLocked` answers from it.
 */
import { Component } from '@angular/core';
import type { Asset } from '../../services/records/asset';
import type { Field } from '../../shared/form/field';
import RecordEditPage from '../../shared/records/record-edit.page';
import { RecordFrameComponent } from '../../shared/records/record-frame.component';

/** Enters a mould into the register, or changes one. Once it has a place, documents move it. */
@Component({
  selector: 'app-moulds-create',
  imports: [RecordFrameComponent],
  template: `<app-record-frame [page]="this" />`,
})
export default class MouldCreatePage extends RecordEditPage {
  override ngOnInit() {
    super.ngOnInit();
    const [card] = this.cards;
    // The original function is kept before it is replaced; calling `card.fields` inside the new
    // one would call itself without end.
    const fields = card.fields as (mould: Asset) => Field<Asset>[];
    card.fields = (mould: Asset) => fields(mould).filter(({ key }) => !this.isFieldLocked(key));
  }
  protected override isFieldLocked(field: string): boolean {
    return this.sections.isPlaced && ['location', 'location_id'].includes(field);
  }
  protected override async load() {
    const loaded = await super.load();
    // Taken from the record as loaded, so choosing a location in the form doesn't lock it.
    return { ...loaded, isPlaced: !!loaded.item.location_id };
  }
}
