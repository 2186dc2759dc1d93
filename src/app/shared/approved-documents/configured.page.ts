/*
 * Shows a document whose head is laid out by a configuration read together with it, followed by
 * either lines with pages of their own or points to check. `load` fills `sections` with the
 * document, the layout and the free fields, and the template and getters read from there. Whether
 * `kind.lines` is set decides which list is drawn and which checks `missing` makes before a
 * submission. Saving, steps and navigation come from the base class, which calls back into the
 * members here.
 */
import { Component, ViewChild, inject } from '@angular/core';
import { BasicService } from '../../core/basic.service';
import { Field, isComplete } from '../form/field';
import { freeFieldRows } from '../form/free-fields';
import { UI } from '../ui';
import { isEmpty } from '../values';
import { CheckItemsComponent } from './check-items.component';
import type { DocumentLevel } from './check-list.service';
import type { ConfiguredKind } from './configured-kind';
import type { LifeCycleDocument } from './document';
import { DocumentFrameComponent } from './document-frame.component';
import { DocumentRecordPage } from './document-record-page';
import type { DocumentSections } from './document.service';
import { LfConfigService, PageConfiguration } from './page-configuration';

interface Sections extends DocumentSections<any> {
  layout: PageConfiguration;
  freeFields: Field<any>[];
  documents?: DocumentLevel[];
}

/** One of the older documents: a head as the customer has laid it out, and points to check or other lines. */
@Component({
  selector: 'app-configured-document',
  imports: [UI, CheckItemsComponent, DocumentFrameComponent],
  template: `
    <app-document-frame [page]="this">
      @if (item) {
        <div class="orb-card">
          <app-form [fields]="fields" [item]="item" [readonly]="!canWrite" />
          <app-form [fields]="sections.freeFields" [item]="item" [readonly]="!canWrite" />
          <app-form [fields]="status" [item]="item" [readonly]="true" />
        </div>
        @if (item.id !== null) {
          @if (sections.layout.tabDisplayed('detail')) {
            @let title = sections.layout.getTabTranslation('detail');
            @if (kind.lines; as lines) {
              <app-lines
                [heading]="title"
                [rows]="sections.lines"
                [canEdit]="canWrite"
                (add)="openLine()"
                (open)="openLine($event.id)"
                (remove)="deleteLine($event)"
              >
                <ng-template [rowOf]="sections.lines" let-line>
                  <ion-label class="ion-text-wrap">{{ lines.text(line) }}</ion-label>
                </ng-template>
              </app-lines>
            } @else {
              <app-check-items
                [heading]="title"
                [rows]="sections.lines"
                [canEdit]="canWrite"
                [service]="$any(service)"
                [code]="item.code"
              />
            }
          }
        }
      }
    </app-document-frame>
  `,
})
export default class ConfiguredPage extends DocumentRecordPage<ConfiguredKind, Sections> {
  private basic = inject(BasicService);
  private configurations = inject(LfConfigService);
  @ViewChild(CheckItemsComponent) private checks?: CheckItemsComponent;

  /**
   * A function rather than a list, because the layout is in `sections` only after loading and may
   * be another one after a reload.
   */
  fields = (): Field<any>[] => this.sections.layout.layOut(this.kind.fields(this));
  status: Field<LifeCycleDocument>[] = [{ key: 'status', label: 'ASSET_P.STATUS', badge: 'life_cycle' }];

  get complete(): boolean {
    // Filled-in fields alone are not enough: an untouched document counts as complete only if its
    // kind is `prefilled`.
    return isComplete(this.fields, this.item) && (this.changed || !!this.kind.prefilled);
  }

  protected get signed() {
    // Only these four values of a line count, so a changed remark makes a difference while a
    // change in the head makes none. A value that this kind of line lacks is simply undefined.
    return this.sections.lines.map(({ code, result, remark, book_value }) => [code, result, remark, book_value]);
  }
  protected nameOf(line: any): string {
    // The `!` holds because deleting is offered only in the branch of the template where
    // `kind.lines` exists.
    return this.kind.lines!.text(line);
  }
  protected async load() {
    // `open()` is handed over as a promise, not awaited first, along with the layout held so far.
    // The result must carry `layout`, which the next line needs.
    const document = await this.configurations.readWith(this.open(), this.service, this.sections.layout);
    // A kind without a prefix for free fields gets no definitions, and so an empty second form.
    const definitions = this.kind.freeFields ? document.layout.freeFields(this.kind.freeFields) : [];
    return { ...document, freeFields: freeFieldRows(definitions, this.basic) };
  }
  override get savingForms() {
    // The check list is absent while a document is new or when its kind has lines of its own; then
    // there are no forms to report.
    return this.checks?.lines?.edited?.toArray() ?? [];
  }

  protected override missing(): string | false {
    // The first reason found wins: the kind's own comes before the base class's check that every
    // approval step has validators.
    if (this.kind.lines) return this.kind.lines.missing(this) || super.missing();
    const { lines, documents = [] } = this.sections;
    // One unanswered point is enough to block. `gather` has already turned blank results into
    // null.
    if (lines.some(({ result }) => isEmpty(result))) return '验收结果不能为空!\nLIFE_CYCLE_P.RESULT_MISSING';
    // A level with `required` 1 and no documents blocks; with `required` 0, or with one document,
    // it passes. `Number` lets the text "1" count as well.
    const lacksFiles = documents.some(({ required, documents }) => Number(required) === 1 && !documents.length);
    return super.missing() || (lacksFiles && '部分文档尚未上传\nLIFE_CYCLE_P.FILE_MISSING');
  }
}
