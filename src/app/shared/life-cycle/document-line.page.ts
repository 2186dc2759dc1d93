/*
 * Creates or edits one line of a document, for whichever kind the route's `type` describes.
 * Loading opens the document, picks the line and fetches the choices for its selects; the
 * permissions and the form then work from what was loaded. Saving runs through LinePage, which
 * comes back to `add` or `update` here.
 */
import { Component, Injector, Input, inject } from '@angular/core';
import { Fields } from '../form/form.component';
import { LineFormComponent } from '../lines/line-form.component';
import { LinePage } from '../lines/line-page';
import { Pickers } from '../pickers/pickers';
import { LifeCycleDocument, permissions } from './document';
import type { Choices, DocumentLine, LifeCycleService, OpenSections } from './document.service';
import type { DocumentType } from './document-type';

interface Sections extends OpenSections {
  document: any;
  choices: Choices;
}

/** One line of a document. */
@Component({
  selector: 'app-document-line',
  imports: [LineFormComponent],
  template: `<app-line-form [title]="type.lines.lineTitle" [page]="this" />`,
})
export default class DocumentLinePage extends LinePage<DocumentLine, Sections> {
  private injector = inject(Injector);
  pickers = inject(Pickers);
  @Input({ required: true }) type!: DocumentType;
  @Input() code = '';
  /** A new one has none yet. */
  @Input() line?: string;
  key = 'id' as const;
  /**
   * The arrow puts off reading `type`, an input that isn't set yet while the fields are
   * initialised.
   */
  fields: Fields<DocumentLine> = (line) => this.type.lines.fields(line, this);

  get same() {
    return this.type.lines.same as (keyof DocumentLine)[];
  }
  override get canWrite(): boolean {
    // The item is checked first, so the document is looked at only once a line is there.
    return !!this.item && this.mayEdit(this.sections.document);
  }
  private mayEdit(document: LifeCycleDocument): boolean {
    return permissions(document, this.userService.getUserRight(this.service.page_id), this.userService.getUserId()).edit;
  }
  protected override get above() {
    return [this.type.path, this.code];
  }
  get service(): LifeCycleService {
    return this.injector.get(this.type.service);
  }
  /** What its selects offer. */
  get choices(): Choices {
    return this.sections.choices;
  }

  protected async load() {
    // The document arrives as `item` and is renamed, because in this page's own result `item` is
    // the line.
    const { item: document, ...sections } = await this.service.open(this.code, { cache: 60 });
    // An address without a line means a new record; otherwise a copy is edited, so the opened
    // lines stay as they were.
    const item = this.line ? this.copyOf(sections.lines, this.line) : new this.type.lines.record();
    const choices = await this.service.lineChoices().catch((e) => {
      // For someone who may edit, missing choices make the load fail rather than show selects with
      // nothing to offer.
      if (this.mayEdit(document)) throw e;
      return {}; // who only reads may lack the right to them
    });
    return { ...sections, item, document, choices };
  }
  override async submit() {
    if (await this.mayStillWrite()) await super.submit();
  }
  protected add(line: DocumentLine) {
    return this.service.addLine(this.code, line);
  }
  protected update(line: DocumentLine) {
    return this.service.updateLine(this.code, line);
  }
}
