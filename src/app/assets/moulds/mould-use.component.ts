import { Component, Input, inject } from '@angular/core';
import { Id } from '../../core/id';
import { words } from '../../core/labels';
import { Notice } from '../../core/failure';
import { TimeService } from '../../core/time.service';
import { TranslationService } from '../../core/translation.service';
import { MouldService, MouldUse } from '../../services/records/mould.service';
import { Field } from '../../shared/form/form.component';
import { namedField } from '../../shared/form/named-field';
import { LineFormComponent } from '../../shared/lines/line-form.component';
import { LinePage } from '../../shared/lines/line-page';
import { isSame } from '../../shared/lines/sending';
import { Pickers } from '../../shared/pickers/pickers';
import { rights } from '../rights';

/** Puts a mould into a machine, changes what is written about that, or ends it. */
@Component({
  selector: 'app-moulds-detail',
  imports: [LineFormComponent],
  template: `<app-line-form title="MOULD_P.USED_IN" [modal]="true" [page]="this" />`,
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
  same = ['used_in_asset_id', 'use_start_time'] as const;
  private endIsSent = false;
  private opened = this.time.formatDateTime(this.time.now());

  fields = (use: MouldUse): Field<MouldUse>[] => [
    namedField(use, 'to_asset', { id: 'used_in_asset_id', label: 'ASSET', required: true, pick: () => this.pickers.asset() }),
    { key: 'use_remarks', label: 'REMARK' },
    { key: 'use_start_time', label: 'WO_P.START_TIME', kind: 'date-time', required: true },
    { key: 'use_end_time', label: 'TOOL_P.END', kind: 'date-time' },
    { key: 'use_quantity', label: 'QUANTITY', kind: 'number', whole: true, unit: this.translate.instant('MOULD_P.UNITS') },
  ];
  protected isLocked(): boolean {
    return false; // which use is open tells `load`
  }
  protected override get toast() {
    return 'DIALOG.SUCCESSFULLY_UPDATED';
  }
  /** To end it is a change, though nothing is typed. */
  protected override edits(): Partial<MouldUse> {
    const { action, item } = this;
    return { ...super.edits(), ...(action && item && { action, use_end_time: item.use_end_time }) };
  }
  override isFormDirty(): boolean {
    return Object.keys(super.edits()).length > 0;
  }

  protected async load() {
    const { used_in } = (await this.moulds.read(this.asset_code)).data;
    const lines = used_in ? [used_in] : [];
    const { action, opened } = this;
    if (!this.use_id) return { item: Object.assign(new MouldUse(), { use_start_time: opened }), lines };
    if (!lines.some(({ used_in_id }) => String(used_in_id) === String(this.use_id))) throw new Notice('DIALOG.LOOK_AGAIN');
    return { item: { ...lines[0], action, ...(action && { use_end_time: opened }) }, lines };
  }
  /** A colleague may have moved the mould while the form was open. */
  override async submit() {
    if (this.endIsSent && (await this.hasEnded())) {
      this.dialogCtrl.presentToast(this.toast);
      await this.dialogCtrl.close(this.item);
    } else await super.submit();
  }
  /** The answer to its end was lost, but it is over, just as it stands here. */
  private async hasEnded(): Promise<boolean> {
    let ended = false;
    await this.dialogCtrl.run(async () => {
      const { used_in } = (await this.moulds.read(this.asset_code)).data;
      const { items } = (await this.moulds.browseHistory(this.asset_code, { p: 1, itemsPerPage: 30, q: '' })).data;
      const isOver = !used_in || String(used_in.used_in_id) !== String(this.use_id);
      ended =
        isOver && items.some((use) => isSame(use, this.item!, ['used_in_id', ...this.same, 'use_remarks', 'use_end_time', 'use_quantity']));
    });
    return ended;
  }
  protected async add(use: MouldUse) {
    const [begun] = this.sections.lines;
    if (begun) throw new Notice('DIALOG.LOOK_AGAIN', [words(begun.to_asset_code, begun.to_asset_name)]); // a colleague has put it there
    return this.moulds.addUse(this.asset_code, use);
  }
  protected update(use: MouldUse) {
    this.endIsSent = !!this.action;
    return this.moulds.updateUse(this.asset_code, use);
  }
}
