import { Component, Input, OnChanges, SimpleChanges } from '@angular/core';
import type { Fields } from '../shared/form/form.component';
import { RecordPage } from '../shared/page/record-page';
import { UI } from '../shared/ui';
import type { LfDisposalLine } from './disposal';

/** One line of a disposal: its page reads it, and saves it together with others. */
@Component({
  selector: 'app-disposal-line',
  imports: [UI],
  template: `<div class="orb-card"><app-form [fields]="fields" [item]="line" [readonly]="readonly" /></div>`,
})
export class DisposalLineComponent extends RecordPage<LfDisposalLine> implements OnChanges {
  @Input({ required: true }) line!: LfDisposalLine;
  @Input({ required: true }) fields!: Fields<LfDisposalLine>;
  @Input() readonly = false;

  protected override isLocked(): boolean {
    return this.readonly;
  }
  protected async load() {
    return { item: this.line };
  }
  ngOnChanges({ line }: SimpleChanges) {
    if (line) this.renew(this.line);
  }
  send(call: () => Promise<unknown>): Promise<unknown> {
    return this.saveAsPart(call);
  }
  /** A colleague has deleted it: what was typed can be copied. */
  drop() {
    if (this.changed) this.tellLost(this.edits());
  }
}
