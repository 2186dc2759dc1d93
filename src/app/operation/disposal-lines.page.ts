/*
 * Edits lines of a disposal, in one of two ways. With a line id in the address it shows that line;
 * without one it asks for assets, stores them as lines and then shows these for completion. Each
 * reading fetches all lines of the document, since the checks for duplicates need them, and picks
 * out those to edit. Saving sends the changed lines together in one call.
 */
import { Component, Input, QueryList, ViewChildren, inject } from '@angular/core';
import { IonFooter } from '@ionic/angular/ion-footer';
import { HttpErrorInfo, Refusal } from '../core/failure';
import { Id } from '../core/id';
import { Field, isComplete } from '../shared/form/field';
import type { LifeCycleDocument } from '../shared/approved-documents/document';
import { LfConfigService, PageConfiguration } from '../shared/approved-documents/page-configuration';
import { Reading, RecordPage } from '../shared/page/record-page';
import { Pickers } from '../shared/pickers/pickers';
import { holds } from '../shared/sending';
import { UI } from '../shared/ui';
import { LfDisposalLine, LfDisposalService } from './disposal';
import { lineFields } from './disposal-fields';
import { DisposalLineComponent } from './disposal-line.component';

interface Sections {
  /** All lines of the document. */
  all: LfDisposalLine[];
  /** The lines that are edited here. */
  lines: LfDisposalLine[];
  layout: PageConfiguration;
}

/** Adds assets to a disposal, several at once, and completes their lines; or edits the one that the address names. */
@Component({
  selector: 'app-disposal-details',
  imports: [UI, DisposalLineComponent, IonFooter],
  template: `
    <app-header heading="MENU.DISPOSALS" />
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
  /** The document's code. */
  @Input() code = '';
  /** The line's id; without one, assets are added. */
  @Input() line?: string;
  /** The assets that were added here. */
  private added: Id[] = [];
  private hasAsked = false;
  @ViewChildren(DisposalLineComponent) private edited?: QueryList<DisposalLineComponent>;

  fields = (line: LfDisposalLine): Field<LfDisposalLine>[] => {
    const { layout } = this.sections;
    const text = `${line.code ?? ''} ${line.name ?? ''}`.trim();
    // Without a configured layout there is nothing to fill in, so the asset is shown as plain,
    // read-only text.
    if (!layout.fields.length) return [{ key: 'code', label: 'ASSET', text, readonly: true }];
    return lineFields(layout, { text, pick: () => this.pickAsset(line) });
  };

  protected override isLocked(document: LifeCycleDocument): boolean {
    return !this.service.permissions(document).edit;
  }
  get complete(): boolean {
    // Looks at all lines shown, changed or not: one incomplete line keeps the save button disabled
    // for the others too.
    return this.sections.lines.every((line) => isComplete(this.fields, line));
  }
  override isFormDirty(): boolean {
    // Before the view exists there are no line forms, and the page counts as unchanged.
    return !!this.edited?.some(({ changed }) => changed);
  }

  protected async load() {
    const { service, code, sections } = this;
    const { item, lines: all, layout } = await this.configurations.readWith(service.open(code), service, sections.layout);
    // Ids are compared as texts, because the line id from the address is a string while those of
    // the server may be numbers.
    const isEdited = ({ id, asset_id }: LfDisposalLine) =>
      this.line ? String(id) === this.line : this.added.some((asset) => String(asset) === String(asset_id));
    const lines = all.filter(isEdited);
    // A line that the address names but the document lacks is treated like a missing record. When
    // assets are to be added, an empty list is the normal start.
    if (this.line && !lines.length) throw new HttpErrorInfo('Gone', 404);
    return { item, all, lines, layout };
  }
  /** Whoever comes to add assets is asked for them at once. */
  override async reload(reading?: Reading) {
    await super.reload(reading);
    if (this.line || this.hasAsked || !this.item || !this.inView) return;
    // Set before asking, so that a later reload doesn't open the picker again. A user who may not
    // write is led away, as there is nothing here to show.
    this.hasAsked = true;
    void (this.canWrite ? this.addAssets() : this.leave());
  }

  /** Adds the chosen assets. Some may be stored already, by a try that got no answer: they aren't sent again. */
  addAssets() {
    const add = async ({ selections }: { selections: Id[] }) => {
      // With assets 3 and 4 chosen and 3 already on the document, just 4 is sent. If none is
      // missing, the call is skipped and not taken for a failure.
      const missing = selections.filter((id) => !holds(this.sections.all, 'asset_id', id));
      if (missing.length && !(await this.service.addLines(this.code, missing)).data.rowCount) throw new Refusal('DIALOG.NOTHING_SAVED');
      // Holds the whole choice, 3 as well as 4, so that the next reading shows both lines for
      // completion. It is reached only when nothing was refused.
      this.added = selections;
    };
    return this.act(add, { ask: () => this.pickers.operationAssets({ list_type: 'disposals' }), blocked: this.isClosed });
  }
  private async pickAsset(line: LfDisposalLine) {
    const asset = (await this.pickers.operationAsset({ list_type: 'disposals' }))?.item;
    if (!asset) return undefined;
    // The line itself is left out of the comparison, so choosing its present asset again is no
    // duplicate.
    const others = this.sections.all.filter(({ id }) => id !== line.id);
    if (holds(others, 'asset_id', asset.id)) {
      await this.dialogCtrl.alert('DIALOG.ON_LIST_ALREADY');
      return undefined;
    }
    return { id: asset.id, label: asset.code, brings: { name: asset.name } };
  }
  async saveItem() {
    // A function instead of a list, because the forms have to be looked up anew: once for the
    // check here and once when the saving really starts.
    const edited = () => this.edited!.filter(({ changed }) => changed);
    if (!edited().every((line) => line.isUnderstood())) return;
    const save = async () => {
      const forms = edited(); // the lines were read again meanwhile
      const lines = forms.map(({ line }) => line);
      // Has to succeed before the copies are renewed below. If it fails, the forms still count as
      // changed and the user can save again.
      await this.service.updateLines(this.code, lines);
      for (const { copy, line } of forms) copy.read(line); // nothing is left to save, so the page can be left
    };
    await this.act(save, { blocked: this.isClosed, leaves: true, toast: 'DIALOG.SUCCESSFULLY_SAVED' });
  }
  private isClosed = () => !this.canWrite;
}
