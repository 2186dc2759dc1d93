import { Component, Input, inject } from '@angular/core';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Refusal } from '../core/failure';
import { Id } from '../core/id';
import { Field, isComplete } from '../shared/form/form.component';
import type { LifeCycleDocument } from '../shared/approved-documents/document';
import { LfConfigService, PageConfiguration } from '../shared/approved-documents/page-configuration';
import { RecordPage } from '../shared/page/record-page';
import { Pickers } from '../shared/pickers/pickers';
import { UI } from '../shared/ui';
import { LfDisposalLine, LfDisposalService } from './disposal';
import { lineFields, plainFields } from './disposal-fields';

interface Sections {
  document: LifeCycleDocument;
  /** All lines of the document. */
  lines: LfDisposalLine[];
  layout: PageConfiguration;
}

/** Adds assets to a disposal, several at once, and completes their lines; or edits the one that the address names. */
@Component({
  selector: 'app-disposal-details',
  imports: [UI, IonFooter],
  template: `
    <app-header title="MENU.DISPOSALS" />
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item) {
        @for (line of item.lines; track line.id) {
          <div class="orb-card"><app-form [fields]="fields" [item]="line" [readonly]="!canWrite" /></div>
        }
      }
    </ion-content>
    @if (item && canWrite) {
      <ion-footer class="orb-actions">
        @if (item.lines.length) {
          <ion-button expand="block" [disabled]="!changed || !complete" (click)="saveItem()">{{ '保存 · SAVE' | translate }}</ion-button>
        } @else {
          <ion-button expand="block" (click)="addAssets()">{{ '批量选择 · WO_P.SELECT_BATCH' | translate }}</ion-button>
        }
      </ion-footer>
    }
  `,
})
export default class DisposalLinesPage extends RecordPage<{ lines: LfDisposalLine[] }, Sections> {
  private configurations = inject(LfConfigService);
  private pickers = inject(Pickers);
  private service = inject(LfDisposalService);
  /** The document's. */
  @Input() code = '';
  /** A new one has none yet. */
  @Input() line?: string;
  /** The assets picked here. */
  private added: Id[] = [];
  private isBegun = false;

  fields = (line: LfDisposalLine): Field<LfDisposalLine>[] => {
    const { layout } = this.sections;
    const text = `${line.code ?? ''} ${line.name ?? ''}`.trim();
    if (!layout.fields.length && !this.canWrite) return plainFields(line, text);
    return lineFields(layout, { text, pick: () => this.pickAsset(line) });
  };

  protected override isLocked(_: object, { document }: Sections): boolean {
    return !this.service.permissions(document).edit;
  }
  get complete(): boolean {
    return this.item!.lines.every((line) => isComplete(this.fields, line));
  }

  protected async load() {
    const { service, code, sections } = this;
    const { item: document, lines, layout } = await this.configurations.readWith(service.open(code), service, sections.layout);
    const edited = lines.filter(({ id, asset_id }) => (this.line ? String(id) === this.line : isIn(this.added, asset_id)));
    if (this.line && !edited.length) throw new Refusal('DIALOG.NOT_FOUND');
    return { item: { lines: edited.map((line) => ({ ...line })) }, document, lines, layout };
  }
  /** Of each line only what was changed here is laid over what the server has. */
  protected override renew(item: { lines: LfDisposalLine[] }, sections = this.sections, typed = this.edits()) {
    const { lines: before = [] } = this.sections;
    const lines = item.lines.map((line) => {
      const isThis = ({ id }: LfDisposalLine) => id === line.id;
      return { ...line, ...changesOf(before.find(isThis), typed.lines?.find(isThis)) };
    });
    super.renew(item, sections, typed.lines ? { lines } : {});
  }
  protected override tellLost({ lines }: { lines: LfDisposalLine[] }) {
    const changed = lines.map((line, i) => Object.entries(changesOf(this.item!.lines[i], line)));
    super.tellLost(Object.fromEntries(changed.flatMap((values, i) => values.map(([field, value]) => [`${i} ${field}`, value]))));
  }
  override async reload(discard = false) {
    await super.reload(discard);
    if (!this.item || !this.inView || this.isBegun) return;
    this.isBegun = true;
    if (!this.line && this.canWrite) void this.addAssets();
  }

  /** They are stored at once. What was sent before without an answer may stand there already: it isn't sent again. */
  addAssets() {
    const add = async ({ selections }: { selections: Id[] }) => {
      const { lines } = this.sections;
      const missing = selections.filter((id) => !lines.some(({ asset_id }) => String(asset_id) === String(id)));
      if (missing.length && !(await this.service.addLines(this.code, missing)).data.rowCount) throw new Refusal('DIALOG.NOTHING_SAVED');
      this.added = selections;
    };
    return this.act(add, { ask: () => this.pickers.operationAssets({ list_type: 'disposals' }) });
  }
  /** Its other details stay as they are. */
  private async pickAsset(line: LfDisposalLine) {
    const asset = (await this.pickers.operationAsset({ list_type: 'disposals' }))?.item;
    if (!asset) return undefined;
    const edited = this.item!.lines;
    const others = [...edited, ...this.sections.lines.filter(({ id }) => !edited.some((copy) => copy.id === id))];
    if (others.some(({ id, asset_id }) => id !== line.id && String(asset_id) === String(asset.id))) {
      await this.dialogCtrl.alert('DIALOG.ON_LIST_ALREADY');
      return undefined;
    }
    line.name = asset.name;
    return { id: asset.id, label: asset.code };
  }
  async saveItem() {
    if (await this.save(({ lines }) => this.service.updateLines(this.code, lines))) await this.leave();
  }
}

const ASSET = ['asset_id', 'code', 'name'];
/** An asset goes with its own code and name. */
function changesOf(before: LfDisposalLine | undefined, line: LfDisposalLine | undefined): Partial<LfDisposalLine> {
  if (!before || !line) return {};
  const isOther = before.asset_id !== line.asset_id;
  return Object.fromEntries(Object.entries(line).filter(([field, value]) => value !== before[field] || (isOther && ASSET.includes(field))));
}
const isIn = (ids: Id[], id: Id | null) => ids.some((other) => String(other) === String(id));
