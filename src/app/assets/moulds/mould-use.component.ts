import { Component, Input, inject } from '@angular/core';
import { Id } from '../../core/id';
import { HttpErrorInfo } from '../../core/failure';
import { TimeService } from '../../core/time.service';
import { TranslationService } from '../../core/translation.service';
import { MouldService, MouldUse } from '../../services/records/mould.service';
import { Field } from '../../shared/form/field';
import { namedField } from '../../shared/form/named-field';
import { LineFormComponent } from '../../shared/lines/line-form.component';
import { LinePage } from '../../shared/lines/line-page';
import { Pickers } from '../../shared/pickers/pickers';
import { rights } from '../rights';

/** Puts a mould into a machine, changes what is written about that, or ends it. */
@Component({
  selector: 'app-moulds-detail',
  imports: [LineFormComponent],
  template: `<app-line-form heading="MOULD_P.USED_IN" [page]="this" />`,
})
export class MouldUseComponent extends LinePage<MouldUse> {
  private moulds = inject(MouldService);
  private pickers = inject(Pickers);
  private time = inject(TimeService);
  private translate = inject(TranslationService);
  protected override right = rights.moulds;
  /** The mould's code. */
  @Input() asset_code = '';
  /** The use that the page shows; without one a new one begins. */
  @Input() use_id?: Id;
  @Input() action: MouldUse['action'] = '';
  key = 'used_in_id' as const;
  /** The use as it was last read. Once it has ended, if only by a try whose reply was lost, the server doesn't give it any more. */
  private use?: MouldUse;
  private opened = this.time.formatDateTime(this.time.now());

  fields = (use: MouldUse): Field<MouldUse>[] => [
    namedField(use, 'to_asset', { id: 'used_in_asset_id', label: 'ASSET', required: true, pick: () => this.pickers.asset() }),
    { key: 'use_remarks', label: 'REMARK' },
    { key: 'use_start_time', label: 'WO_P.START_TIME', kind: 'date-time', required: true },
    { key: 'use_end_time', label: 'TOOL_P.END', kind: 'date-time' },
    { key: 'use_quantity', label: 'QUANTITY', unit: this.translate.instant('MOULD_P.UNITS') },
  ];
  protected isLocked(): boolean {
    return false;
  }
  protected override get toast() {
    return 'DIALOG.SUCCESSFULLY_UPDATED';
  }
  /** Whoever ends a use can save at once: its end time is filled in, and counts as an entry. */
  protected override renew(use: MouldUse, sections = this.sections, typed = this.edits()) {
    super.renew(use, sections, this.action ? { use_end_time: this.opened, ...typed } : typed);
  }
  override isFormDirty(): boolean {
    const { use_end_time, ...typed } = this.edits();
    return Object.keys(typed).length > 0 || (use_end_time ?? this.opened) !== this.opened;
  }

  protected async load() {
    const { asset_code, moulds, use_id } = this;
    const { used_in } = (await moulds.read(asset_code)).data;
    const lines = used_in ? [used_in] : [];
    if (!use_id) return { item: Object.assign(new MouldUse(), { use_start_time: this.opened }), lines };
    this.use = lines.find(({ used_in_id }) => String(used_in_id) === String(use_id)) ?? this.use;
    if (!this.use) throw new HttpErrorInfo('Gone', 404);
    return { item: { ...this.use }, lines };
  }
  protected add(use: MouldUse) {
    return this.moulds.addUse(this.asset_code, use);
  }
  protected update(use: MouldUse) {
    return this.moulds.updateUse(this.asset_code, { ...use, action: this.action });
  }
}
