import { Directive, Input, inject } from '@angular/core';
import { Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { Id } from '../../core/id';
import { words } from '../../core/labels';
import type { AttachmentOwnerKind } from '../../services/attachment';
import { PrintService } from '../../services/device/print';
import { Approver, PartsDocumentService, PartsLine, PartsSections } from '../../services/parts-document.service';
import { Field, Fields, isComplete } from '../form/field';
import { RecordPage } from '../page/record-page';
import type { Step } from '../page/steps.component';
import { Pickers } from '../pickers/pickers';
import { once } from '../values';
import { DocumentStatus } from './document-status';

/** Called like the client's methods that take them. */
export type StepName = 'preSubmit' | 'preValid' | 'submit' | 'decline' | 'valid';

/** The page of a document with spare parts, new or stored. `<app-parts-document>` draws it. */
@Directive()
export abstract class PartsDocumentPage<
  Doc extends object = any,
  Line extends PartsLine = any,
  Sections extends PartsSections<Line> = PartsSections<Line>,
> extends RecordPage<Doc, Sections> {
  private nav = inject(NavController);
  private printService = inject(PrintService);
  private router = inject(Router);
  protected pickers = inject(Pickers);
  /** The document's code; a new one has none. */
  @Input() id?: string;
  abstract readonly service: PartsDocumentService<Doc, Line, any, Sections>;
  /** Where the documents of this kind lie. */
  abstract readonly path: string;
  /** What the server calls its files. */
  abstract readonly files?: AttachmentOwnerKind;
  abstract fields: Fields<Doc>;
  freeFields: Field<any>[] = [];
  /** An empty one that is required holds the document back. */
  needsFreeFields(): boolean {
    return true;
  }

  /** A new document. */
  protected abstract blank(): Doc;
  private begun = once(() => this.blank());
  /** The steps that it offers now, in their order. */
  protected abstract get offered(): readonly StepName[];
  /** The workflows by which the server finds those who decide next. */
  protected abstract readonly workflows: { preSubmit?: number; submit?: number };
  /** What this kind of document asks, says or does otherwise on a step. */
  protected readonly otherwise: Partial<Record<StepName, Partial<Step>>> = {};
  /** From this status on nothing can be changed. */
  protected readonly lockedFrom: number = DocumentStatus.validated;

  override async ionViewWillEnter() {
    await super.ionViewWillEnter();
    await this.native.leaving; // files that were taken for a new document show once the server has them
    await this.reloadIfStale();
  }
  get head() {
    return this.service.head(this.item ?? {});
  }
  get isNew(): boolean {
    return this.head.id === null;
  }
  protected override isLocked(document: Doc): boolean {
    return this.service.head(document).status >= this.lockedFrom;
  }
  /** Head and lines can be changed. */
  get isOpen(): boolean {
    return this.canWrite;
  }
  get opensLines(): boolean {
    return this.isOpen;
  }
  get lineCount(): number {
    return this.sections.lines?.length ?? 0;
  }
  /** Whether the lines show, or only their number. */
  listsLines(): boolean {
    return true;
  }
  get showsFiles(): boolean {
    return !this.isNew && this.sections.attachments.length > 0;
  }
  get takesFiles(): boolean {
    return this.head.status < this.lockedFrom;
  }
  get complete(): boolean {
    return isComplete(this.fields, this.item!);
  }

  protected async load(): Promise<{ item: Doc } & Sections> {
    if (this.id) return this.service.open(this.id);
    return { item: await this.begun(), lines: [], attachments: [] } as unknown as { item: Doc } & Sections;
  }

  get steps(): Step[] {
    const { service, workflows } = this;
    const approver = (workflow?: number) => () => this.pickers.employee({ type: 'submit', workflow });
    const confirm = 'DIALOG.ARE_YOU_SURE';
    const toast = 'DIALOG.SUCCESSFULLY_SAVED';
    const steps: Record<StepName, Step> = {
      decline: { label: 'DECLINE', color: 'danger', confirm, toast, call: (reason: string) => service.decline(this.item!, reason) },
      preSubmit: {
        label: 'PRE_SUBMIT',
        color: 'warning',
        toast,
        ask: approver(workflows.preSubmit),
        call: (person: Approver) => service.preSubmit(this.item!, person),
      },
      preValid: { label: 'ISSUE_P.PRE_VALIDATE', color: 'success', confirm, toast, call: () => service.preValid(this.item!) },
      submit: {
        label: 'SUBMIT',
        color: 'warning',
        toast,
        ask: approver(workflows.submit),
        call: (person: Approver) => service.submit(this.item!, person),
      },
      valid: { label: 'VALIDATION', color: 'success', confirm, call: () => service.valid(this.item!) },
    };
    return this.isNew ? [] : this.offered.map((name) => ({ ...steps[name], ...this.otherwise[name] }));
  }

  async saveItem() {
    const { service } = this;
    if (!this.isNew) return this.saveHere((document) => service.update(this.head.code, document));
    let created: { id: Id; code: string } | undefined;
    const add = async (document: Doc) => {
      created = (await service.add(document)).data;
    };
    if (!(await this.create(add, '')) || !created) return;
    if (this.files) this.sendFiles(this.files, created.id, service.at(created.code));
    // The document has its own address now. Whoever comes back from a line must not find the empty form.
    await this.router.navigate([this.path, created.code], { replaceUrl: true });
  }

  openLine(line?: Line) {
    this.nav.navigateForward([this.path, this.head.code, 'details', ...(line ? [line[this.service.lineKey] as Id] : [])]);
  }
  deleteSparePart(line: Line) {
    const { service } = this;
    const remove = () => service.deleteSpareParts(this.item!, line[service.lineKey] as Id);
    return this.act(remove, { blocked: () => !this.isOpen, deletes: line.sp || words(line.sp_code, line.sp_name) });
  }
  print() {
    return this.printService.print(this.service.paper!(this.item!));
  }
}
