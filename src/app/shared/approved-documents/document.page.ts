/*
 * Shows one document and edits its head, with the kind object deciding which fields, lines and
 * cards appear. The load method opens the document and adds the choices for the selects of the
 * head; the template then draws from the item and its sections. Lines, cards and attachments wait
 * until the document has an id. Lines and head depend on each other: existing lines lock the head
 * fields named in followHead, and lines cannot be edited while such a kind has a changed head.
 */
import { Component } from '@angular/core';
import { words } from '../../core/labels';
import { Field, isComplete } from '../form/field';
import { beside } from '../page/beside';
import { UI } from '../ui';
import { isBlank } from '../values';
import { ApprovalStatus } from '../workflow/workflow';
import { RowValuesComponent } from './row-values.component';
import { LifeCycleDocument } from './document';
import { DocumentFrameComponent } from './document-frame.component';
import { DocumentRecordPage } from './document-record-page';
import type { Choices, DocumentSections } from './document.service';
import type { DocumentKind } from './document-kind';

interface Sections extends DocumentSections {
  choices: Choices;
}

/** One document: its head, its lines, what belongs to it, and its way through the approval. */
@Component({
  selector: 'app-document',
  imports: [UI, DocumentFrameComponent, RowValuesComponent],
  template: `
    <app-document-frame [page]="this">
      @if (item) {
        <div class="orb-card"><app-form [fields]="fields" [item]="item" [readonly]="!canWrite" /></div>
        @if (item.id !== null) {
          <div class="orb-card"><app-form [fields]="audit" [item]="item" [readonly]="true" /></div>
          @if (sections.lines.length || canWrite) {
            <app-lines
              [heading]="kind.lines.title"
              [rows]="sections.lines"
              [reading]="isReading"
              [canEdit]="canWrite && !(kind.lines.followHead && changed)"
              [fixed]="!!kind.lines.fixed"
              (add)="openLine()"
              (open)="openLine($event.id)"
              (remove)="deleteLine($event)"
            >
              <ng-template [rowOf]="sections.lines" let-line><app-row-values [card]="kind.lines.card" [row]="line" /></ng-template>
            </app-lines>
          }
          @for (card of kind.cards; track card.title) {
            @let rows = sections[card.rows];
            @if (rows.length) {
              <app-lines [heading]="card.title" [rows]="rows">
                <ng-template [rowOf]="rows" let-row><app-row-values [card]="card.card" [row]="row" /></ng-template>
              </app-lines>
            }
          }
          <app-attachments
            [kind]="kind.files"
            [item_id]="item.id"
            [about]="item.code"
            [attachments]="sections.attachments"
            [readonly]="!canWrite"
            [closed]="item.status > ApprovalStatus.withdrawn"
            [page]="this"
          />
        }
      }
    </app-document-frame>
  `,
})
export default class DocumentPage extends DocumentRecordPage<DocumentKind, Sections> {
  /**
   * Templates reach only members of the class, so the imported ApprovalStatus is repeated here for
   * the attachments' closed check.
   */
  readonly ApprovalStatus = ApprovalStatus;
  private headChoices = beside<Choices>(() => this.service.choices(), {});

  /**
   * Locked fields are replaced by read-only copies, so the objects that the kind returns are not
   * changed. The status badge comes last and cannot be edited.
   */
  fields = (document: LifeCycleDocument): Field<any>[] => [
    ...this.kind.fields(document, this).map((field) => (this.isFieldLocked(field.key) ? { ...field, readonly: true } : field)),
    { key: 'status', label: 'ASSET_P.STATUS', badge: 'life_cycle', readonly: true },
  ];
  audit: Field<LifeCycleDocument>[] = [
    { key: 'added_by', label: '创建人 · CREATOR' },
    { key: 'added_time', label: '创建时间 · CREATION_TIME' },
    { key: 'updated_by', label: '更新人 · UPDATER' },
    { key: 'updated_time', label: '更新时间 · LAST_UPDATE_TIME' },
  ];

  /** What the selects of the head offer. */
  get choices(): Choices {
    return this.sections.choices;
  }
  get complete(): boolean {
    return isComplete(this.fields, this.item);
  }

  /**
   * With no lines nothing is locked. A kind without followHead locks nothing either, since the
   * optional call gives undefined.
   */
  protected override isFieldLocked(field: string): boolean {
    return this.sections.lines.length > 0 && !!this.kind.lines.followHead?.includes(field);
  }
  /**
   * Gives one array per line, in the order of the card: fields code and name turn { code: 'A1',
   * name: 'Pump' } into ['A1', 'Pump']. Changing a card therefore changes this result as well.
   */
  protected get signed() {
    const { card } = this.kind.lines;
    return this.sections.lines.map((line: any) => card.map(([, field]) => line[field]));
  }
  /**
   * The card's first two entries must be the code and the name; a card with fewer than two would
   * throw here.
   */
  protected nameOf(line: any): string {
    const [code, name] = this.kind.lines.card;
    return words(line[code[1]], line[name[1]]);
  }
  protected async load() {
    // The document has to be there first, because the right to edit depends on its status and
    // creator.
    const document = await this.open();
    // Who only reads the document may lack the right to them.
    const choices = this.service.permissions(document.item).edit ? await this.headChoices() : {};
    return { ...document, choices };
  }

  /**
   * Lines are checked first, then the needed fields, then the inherited rules. The search runs
   * through the form, so with needed ['b', 'a'], both blank, and a standing before b, the message
   * points to a.
   */
  protected override missing(): string | false {
    const { lines, needed = [] } = this.kind;
    if (!this.sections.lines.length) return lines.missing;
    const empty = this.fields(this.item).find(({ key }) => needed.includes(key) && isBlank(this.item[key]));
    return empty ? this.texts.pointTo(empty, 'DIALOG.A_REQUIRED_FIELD_IS_EMPTY') : super.missing();
  }
}
