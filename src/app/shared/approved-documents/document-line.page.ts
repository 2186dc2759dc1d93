/*
 * Edits or adds one line of a document, with its form described by `kind.lines`. `load` opens the
 * whole document, takes the line from it or makes a blank record, and keeps the document beside it
 * to decide on locking. After a reload, `begin` may fill a new line from a chosen source. Saving
 * goes through `add` or `update` under the document's code.
 */
import { Component, Injector, Input, inject } from '@angular/core';
import { Fields } from '../form/field';
import { LineFormComponent } from '../lines/line-form.component';
import { LinePage } from '../lines/line-page';
import { beside } from '../page/beside';
import type { Reading } from '../page/record-page';
import { Pickers } from '../pickers/pickers';
import { isEmpty } from '../values';
import type { Choices, DocumentLine, LifeCycleService, DocumentSections } from './document.service';
import type { DocumentKind } from './document-kind';

interface Sections extends DocumentSections<any> {
  document: any;
  choices: Choices;
}

/** One line of a document. */
@Component({
  selector: 'app-document-line',
  imports: [LineFormComponent],
  template: `<app-line-form [heading]="kind.lines.lineTitle ?? '详情 · ASSET'" [page]="this" />`,
})
export default class DocumentLinePage extends LinePage<DocumentLine, Sections> {
  private injector = inject(Injector);
  pickers = inject(Pickers);
  @Input({ required: true }) kind!: DocumentKind;
  @Input() code = '';
  /** The line's id; a new line has none. */
  @Input() line?: string;
  private isBegun = false;
  private lineChoices = beside<Choices>(() => this.service.lineChoices(), {});

  key = 'id' as const;
  fields: Fields<DocumentLine> = (line) => this.kind.lines.fields(line, this);

  protected isLocked(_line: DocumentLine, { document }: Sections): boolean {
    // A line has no permissions of its own: whoever may not edit the document may not edit its
    // lines.
    return !this.service.permissions(document).edit;
  }
  get service(): LifeCycleService {
    return this.injector.get(this.kind.service);
  }
  /** What the selects of the form offer. */
  get choices(): Choices {
    return this.sections.choices;
  }

  protected async load() {
    const { item: document, ...sections } = await this.service.open(this.code, { cache: 600 });
    const item = this.line ? this.copyOf(sections.lines, this.line) : new this.kind.lines.record();
    // Choices serve only editing, so a reader gets an empty object and no request is made for
    // them.
    const choices = this.service.permissions(document).edit ? await this.lineChoices() : {};
    return { ...sections, item, document, choices };
  }
  override async reload(reading?: Reading) {
    await super.reload(reading);
    // Not awaited, so the reload is finished while the user is still choosing.
    if (this.item && this.inView && !this.isBegun) void this.begin();
  }
  /** Some lines begin with what is chosen from another document. */
  private async begin() {
    // Set before the first `await`, so another reload while the choice is open doesn't ask a
    // second time.
    this.isBegun = true;
    const { source } = this.kind.lines;
    if (!source || !this.isNew || !this.canWrite) return;
    const entry = (await source(this)) as Record<string, unknown> | undefined;
    // Leaving here keeps a blank line from being filled in by someone who chose no source.
    if (!entry) return this.leave();
    const line = this.item! as unknown as Record<string, unknown>;
    // Only fields that the record already has are taken over, so its class must initialise them.
    // With a line {id: null, name: ''} and an entry {id: 7, name: 'Pump', price: 3}, the name
    // becomes 'Pump', the id stays null and the price is ignored.
    for (const field of Object.keys(line)) if (field !== 'id' && !isEmpty(entry[field])) line[field] = entry[field];
  }

  protected add(line: DocumentLine) {
    return this.service.addLine(this.code, line);
  }
  protected update(line: DocumentLine) {
    return this.service.updateLine(this.code, line);
  }
}
