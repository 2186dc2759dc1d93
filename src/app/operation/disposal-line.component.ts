/*
 * Shows the form for one disposal line and keeps track of its edits through `RecordForm`; loading
 * and saving are left to the page around it.
 */
import { Component, Input, OnChanges, SimpleChanges } from '@angular/core';
import type { Fields } from '../shared/form/field';
import { RecordForm } from '../shared/page/record-form';
import { UI } from '../shared/ui';
import type { LfDisposalLine } from './disposal';

/** One line of a disposal: its page reads it, and saves it together with others. */
@Component({
  selector: 'app-disposal-line',
  imports: [UI],
  template: `<div class="orb-card"><app-form [fields]="fields" [item]="line" [readonly]="readonly" /></div>`,
})
export class DisposalLineComponent extends RecordForm<LfDisposalLine> implements OnChanges {
  @Input({ required: true }) line!: LfDisposalLine;
  @Input({ required: true }) fields!: Fields<LfDisposalLine>;
  @Input() readonly = false;

  get canWrite(): boolean {
    return !this.readonly;
  }
  ngOnChanges({ line }: SimpleChanges) {
    // Runs for a newly bound line, not when just `fields` or `readonly` change, so those don't
    // make the form receive its line again.
    if (line) this.receive(this.line);
  }
}
