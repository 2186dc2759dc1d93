import { Component, Input, QueryList, ViewChildren, inject } from '@angular/core';
import { IonFooter } from '@ionic/angular/ion-footer';
import { HttpErrorInfo, Refusal } from '../core/failure';
import { Id } from '../core/id';
import { Field, isComplete } from '../shared/form/field';
import type { LifeCycleDocument } from '../shared/approved-documents/document';
import { LfConfigService, PageConfiguration } from '../shared/approved-documents/page-configuration';
import type { Place } from '../shared/page/places';
import { RecordPage } from '../shared/page/record-page';
import { Pickers } from '../shared/pickers/pickers';
import { UI } from '../shared/ui';
import { LfDisposalLine, LfDisposalService } from './disposal';
import { lineFields, plainFields } from './disposal-fields';
import { DisposalLineComponent } from './disposal-line.component';

interface Sections {
  /** Those that are edited here, … */
  lines: LfDisposalLine[];
  /** … and the rest of the document's. */
  others: LfDisposalLine[];
  layout: PageConfiguration;
}

/** Adds assets to a disposal, several at once, and completes their lines; or edits the one that the address names. */
@Component({
  selector: 'app-disposal-details',
  imports: [UI, DisposalLineComponent, IonFooter],
  template: `
    <app-header title="MENU.DISPOSALS" />
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item) {
        @for (line of sections.lines; track line.id) {
          <app-disposal-line [line]="line" [fields]="fields" [readonly]="!canWrite" />
        }
      }
    </ion-content>
    @if (item && canWrite) {
      <ion-footer class="orb-actions">
        @if (sections.lines.length) {
          <ion-button expand="block" [disabled]="!isFormDirty() || !complete" (click)="saveItem()">{{
            '保存 · SAVE' | translate
          }}</ion-button>
        } @else {
          <ion-button expand="block" (click)="addAssets()">{{ '批量选择 · WO_P.SELECT_BATCH' | translate }}</ion-button>
        }
      </ion-footer>
    }
  `,
})
export default class DisposalLinesPage extends RecordPage<LifeCycleDocument, Sections> {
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
  @ViewChildren(DisposalLineComponent) private edited?: QueryList<DisposalLineComponent>;

  fields = (line: LfDisposalLine): Field<LfDisposalLine>[] => {
    const { layout } = this.sections;
    const text = `${line.code ?? ''} ${line.name ?? ''}`.trim();
    if (!layout.fields.length) return plainFields(line, text);
    return lineFields(layout, { text, pick: () => this.pickAsset(line) });
  };

  protected override isLocked(document: LifeCycleDocument): boolean {
    return !this.service.permissions(document).edit;
  }
  get complete(): boolean {
    return this.sections.lines.every((line) => isComplete(this.fields, line));
  }
  override isFormDirty(): boolean {
    return !!this.edited?.some(({ changed }) => changed);
  }

  protected async load() {
    const { service, code, sections } = this;
    const { item, lines: all, layout } = await this.configurations.readWith(service.open(code), service, sections.layout);
    const shown = this.line ? [this.line] : (sections.lines ?? []).map(({ id }) => id);
    const isEdited = ({ id, asset_id }: LfDisposalLine) => isIn(shown, id) || isIn(this.added, asset_id);
    const lines = all.filter(isEdited);
    if (this.line && !lines.length) throw new HttpErrorInfo('Gone', 404);
    return { item, lines, others: all.filter((line) => !isEdited(line)), layout };
  }
  protected override renew(document: LifeCycleDocument, sections = this.sections) {
    for (const form of this.edited ?? []) if (!sections.lines.some(({ id }) => id === form.line.id)) form.drop();
    super.renew(document, sections);
    for (const { key } of sections.lines.flatMap(this.fields)) this.screen.drawn.add(`item.${key}`); // the document's page knows what is read here
  }
  override async reload(discard = false) {
    await super.reload(discard);
    if (!this.item || !this.inView || this.isBegun) return;
    this.isBegun = true;
    if (!this.line) void (this.canWrite ? this.addAssets() : this.leave());
  }

  /** They are stored at once. What was sent before without an answer may stand there already: it isn't sent again. */
  addAssets() {
    const add = async ({ selections }: { selections: Id[] }) => {
      const lines = this.all;
      const missing = selections.filter((id) => !lines.some(({ asset_id }) => String(asset_id) === String(id)));
      if (missing.length && !(await this.service.addLines(this.code, missing)).data.rowCount) throw new Refusal('DIALOG.NOTHING_SAVED');
      this.added = selections;
    };
    return this.act(add, { ask: () => this.pickers.operationAssets({ list_type: 'disposals' }), blocked: this.isClosed });
  }
  /** Its other details stay as they are. */
  private async pickAsset(line: LfDisposalLine) {
    const asset = (await this.pickers.operationAsset({ list_type: 'disposals' }))?.item;
    if (!asset) return undefined;
    if (this.all.some(({ id, asset_id }) => id !== line.id && String(asset_id) === String(asset.id))) {
      await this.dialogCtrl.alert('DIALOG.ON_LIST_ALREADY');
      return undefined;
    }
    return { id: asset.id, label: asset.code, brings: { name: asset.name } };
  }
  /** As they stand here. */
  private get all(): LfDisposalLine[] {
    return [...this.sections.lines, ...this.sections.others];
  }
  /** Only what stands here is saved. */
  override newsFor(ignored?: RegExp): Place[] {
    return super.newsFor(ignored).filter(({ rows }) => rows.some((row) => this.sections.lines.includes(row as LfDisposalLine)));
  }
  async saveItem() {
    const edited = this.edited!.filter(({ changed }) => changed);
    if (!edited.every((line) => line.isUnderstood())) return;
    const lines = edited.map(({ line }) => line);
    const save = () => saveTogether(edited, () => this.service.updateLines(this.code, lines));
    await this.act(save, { blocked: this.isClosed, leaves: true, toast: 'DIALOG.SUCCESSFULLY_SAVED' });
  }
  private isClosed = () => !this.canWrite;
}

/** One call for all: each line has to be seen before it, and learns from it what the server has. */
const saveTogether = ([first, ...others]: DisposalLineComponent[], call: () => Promise<unknown>): Promise<unknown> =>
  first ? first.saveAsPart(() => saveTogether(others, call)) : call();

const isIn = (ids: Id[], id: Id | null) => ids.some((other) => String(other) === String(id));
