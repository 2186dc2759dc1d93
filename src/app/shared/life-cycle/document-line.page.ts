import { Component, Injector, Input, inject } from '@angular/core';
import { Fields } from '../form/form.component';
import { LineFormComponent } from '../lines/line-form.component';
import { LinePage } from '../lines/line-page';
import { Pickers } from '../pickers/pickers';
import { LifeCycleDocument, permissions } from './document';
import type { DocumentLine, LifeCycleService } from './document.service';
import type { DocumentType } from './document-type';

interface Sections {
  lines: DocumentLine[];
  document: LifeCycleDocument;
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
  fields: Fields<DocumentLine> = (line) => this.type.lines.fields(line, this);

  get same() {
    return this.type.lines.same as (keyof DocumentLine)[];
  }
  override get canWrite(): boolean {
    const right = this.userService.getUserRight(this.service.page_id);
    return !!this.item && permissions(this.sections.document, right, this.userService.getUserId()).edit;
  }
  protected override get above() {
    return `${this.type.path}/${this.code}`;
  }
  private get service(): LifeCycleService {
    return this.injector.get(this.type.service);
  }

  protected async load() {
    const { item: document, lines } = await this.service.open(this.code, { cache: 60 });
    return { item: this.line ? this.copyOf(lines, this.line) : new this.type.lines.record(), lines, document };
  }
  protected add(line: DocumentLine) {
    return this.service.addLine(this.code, line);
  }
  protected update(line: DocumentLine) {
    return this.service.updateLine(this.code, line);
  }
}
