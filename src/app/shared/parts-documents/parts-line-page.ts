import { Directive, Input, inject } from '@angular/core';
import { BasicService } from '../../core/basic.service';
import { Id } from '../../core/id';
import { splitLabel } from '../../core/labels';
import { PartsDocumentService, PartsLine, PartsSections } from '../../services/parts-document.service';
import { Field } from '../form/field';
import { freeFieldRows } from '../form/free-fields';
import { LinePage } from '../lines/line-page';
import { PickedItem } from '../pickers/picker.component';
import { Pickers } from '../pickers/pickers';
import type { PickedSparePart } from '../pickers/search-spare-part.component';
import { DocumentStatus } from './document-status';

type PartOfLine = Pick<PickedSparePart, 'id' | 'code' | 'name' | 'bin' | 'unit'> & { sp_specification?: string };

/** The page of one line: it reads the document, and takes from it whatever its fields need. */
@Directive()
export abstract class PartsLinePage<Doc extends object, Line extends PartsLine> extends LinePage<
  Line,
  PartsSections<Line> & { document: Doc }
> {
  private basic = inject(BasicService);
  protected pickers = inject(Pickers);
  /** The document's code, and the line's id; a new one has none. */
  @Input() id = '';
  @Input() line?: string;
  abstract readonly service: PartsDocumentService<Doc, Line>;
  protected readonly lockedFrom: number = DocumentStatus.validated;

  protected abstract blank(): Line;

  get key() {
    return this.service.lineKey;
  }
  protected get document(): Doc {
    return this.sections.document;
  }
  protected isLocked(_line: Line, { document }: { document: Doc }): boolean {
    return this.service.head(document).status >= this.lockedFrom;
  }
  protected async load() {
    const { item: document, ...sections } = await this.readDocument();
    const lines = sections.lines.map((line) => this.named(line));
    return { ...sections, lines, document, item: this.line ? this.copyOf(lines, this.line) : this.blank() };
  }
  protected async readDocument(): Promise<{ item: Doc } & PartsSections<Line>> {
    return this.service.open(this.id, { cache: 60 });
  }
  protected named(line: Line): Line {
    const { code, name } = splitLabel(line.sp ?? '');
    return line.sp_code ? line : { ...line, sp_code: code, sp_name: name };
  }
  protected add(line: Line) {
    return this.service.addLine(this.id, line);
  }
  protected update(line: Line) {
    return this.service.updateLine(this.id, line, line[this.key] as Id);
  }

  /** The code, which opens the picker, and the name that comes with it. */
  protected partFields(field: Partial<Field<Line>> & { label: string; pick?: () => Promise<PickedItem | undefined> }): Field<Line>[] {
    return [
      { key: 'sp_code', id: 'sp_id', required: true, ...field },
      { key: 'sp_name', label: 'SP_P.NAME', readonly: true },
    ];
  }
  /** What a chosen part fills on the line; `held` tells of its stock. */
  protected choose(part: PartOfLine | undefined, held: Partial<Line> = {}): PickedItem | undefined {
    if (!part) return undefined;
    const { id, code, name, sp_specification = '', bin: sp_storage_bin, unit: sp_unit } = part;
    const known = Object.entries({ sp_specification, sp_storage_bin }).filter(([field]) => field in this.item!);
    return { id, label: code, brings: { sp: `${code} ${name}`, sp_name: name, sp_unit, ...Object.fromEntries(known), ...held } };
  }
  /** The customer's own fields; only a `needed` one holds the line back. */
  protected ownFields(module: string, needed = false): Field<any>[] {
    return freeFieldRows(this.basic.getFreefields(module), this.basic, { required: needed ? undefined : 'marked' });
  }
}
