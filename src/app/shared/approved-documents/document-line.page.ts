import { Component, Injector, Input, inject } from '@angular/core';
import { Refusal } from '../../core/failure';
import { isSame } from '../../core/same';
import { Fields } from '../form/field';
import { LineFormComponent } from '../lines/line-form.component';
import { LinePage } from '../lines/line-page';
import { beside } from '../page/beside';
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
  template: `<app-line-form [title]="kind.lines.lineTitle ?? '详情'" [page]="this" />`,
})
export default class DocumentLinePage extends LinePage<DocumentLine, Sections> {
  private injector = inject(Injector);
  pickers = inject(Pickers);
  @Input({ required: true }) kind!: DocumentKind;
  @Input() code = '';
  /** A new one has none yet. */
  @Input() line?: string;
  private isBegun = false;
  private lineChoices = beside<Choices>(() => this.service.lineChoices(), {});

  key = 'id' as const;
  fields: Fields<DocumentLine> = (line) => this.kind.lines.fields(line, this);

  get same() {
    return this.kind.lines.same as (keyof DocumentLine)[];
  }
  isOwn = true; // only its creator writes a document
  protected isLocked(_line: DocumentLine, { document }: Sections): boolean {
    return !this.service.permissions(document).edit;
  }
  get service(): LifeCycleService {
    return this.injector.get(this.kind.service);
  }
  /** What its selects offer. */
  get choices(): Choices {
    return this.sections.choices;
  }

  protected async load() {
    const { item: document, ...sections } = await this.service.open(this.code, { cache: 600 });
    const item = this.line ? this.copyOf(sections.lines, this.line) : new this.kind.lines.record();
    const choices = this.service.permissions(document).edit ? await this.lineChoices() : {};
    return { ...sections, item, document, choices };
  }
  override async reload(discard = false) {
    await super.reload(discard);
    if (this.item && this.inView && !this.isBegun) void this.begin();
  }
  /** A line that stems from another document. */
  private async begin() {
    this.isBegun = true;
    const { source } = this.kind.lines;
    if (!source || !this.isNew || !this.canWrite || this.changed) return; // one that got no answer stands here again
    const entry = (await source(this)) as Record<string, unknown> | undefined;
    if (!entry) return this.leave();
    const line = this.item! as unknown as Record<string, unknown>;
    for (const field of Object.keys(line)) if (field !== 'id' && !isEmpty(entry[field])) line[field] = entry[field];
  }

  protected async add(line: DocumentLine) {
    this.refuseTwin(line);
    return this.service.addLine(this.code, line);
  }
  protected async update(line: DocumentLine) {
    this.refuseTwin(line);
    return this.service.updateLine(this.code, line);
  }
  private refuseTwin(line: DocumentLine) {
    const { same } = this;
    const isNamed = this.kind.lines.once && same.every((field) => !isEmpty(line[field]));
    const twins = this.sections.lines.filter((other) => isSame(other, line, same));
    const isKept = twins.some(({ id }) => id === line.id);
    if (isNamed && twins.length && !isKept) throw new Refusal('DIALOG.ON_LIST_ALREADY');
  }
}
