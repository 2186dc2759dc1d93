import { inject } from '@angular/core';
import type { HttpErrorInfo } from '../../core/failure';
import { Id } from '../../core/id';
import { TimeService } from '../../core/time.service';
import { UserService } from '../../core/user.service';
import { CallOptions, Path, customUrl } from '../../services/api';
import type { Attachment } from '../../services/attachment';
import { Resource, workflowLists } from '../../services/resource';
import { Approval, ApprovalWorkflow, SignedStep, prepared } from '../workflow/workflow';
import { LifeCycleDocument, permissions } from './document';

export interface LifeCycleTile {
  id: Id;
  code: string;
  name: string;
  status: number;
}
export interface DocumentLine {
  id: Id | null;
}
/** What a document's page shows beside its head; each kind may have more. */
export interface DocumentSections<Line = DocumentLine> {
  workflow?: ApprovalWorkflow;
  lines: Line[];
  attachments: Attachment[];
  [card: string]: any;
}

/** The options of selects, by name. */
export type Choices = Record<string, { id: unknown; label: string }[]>;
/** What moves a document on: all kinds have the same steps. */
export abstract class DocumentSteps<Doc extends LifeCycleDocument = any, Tile = any> extends Resource<Doc, Tile> {
  /** The user right that guards it; it also names the kind when a level of the approval is handed on. */
  abstract readonly page_id: number;
  protected override list: CallOptions = { omit: 'empty' };
  protected override recordLists = ['details', 'attachments', 'documents', 'documents.documents', ...workflowLists];
  protected time = inject(TimeService);

  /** A copy whose dates are written by `format`. By default they are days; null stays, and a missing one becomes empty. */
  protected dated<T extends object>(
    record: T,
    fields: string[],
    format = (time: string | null) => (time === null ? null : this.time.formatDate(time)),
  ): T {
    const values: Record<string, any> = record;
    return { ...record, ...Object.fromEntries(fields.map((field) => [field, format(values[field])])) };
  }

  submit(code: Id) {
    return this.api.post(this.at(code, 'submit'));
  }
  returnItem(code: Id) {
    return this.api.post(this.at(code, 'return'));
  }
  cancel(code: Id) {
    return this.api.post(this.at(code, 'cancel'));
  }
  hold(code: Id) {
    return this.api.post(this.at(code, 'hold'));
  }
  resume(code: Id) {
    return this.api.post(this.at(code, 'resume'));
  }
  deleteDocument(code: Id, document: Id) {
    return this.api.delete(this.at(code, 'documents', document));
  }

  /** Agrees with a level or declines it. */
  validStep(code: Id, step: SignedStep) {
    return this.api.post(`${this.at(code, 'workflows')}/` as Path, step);
  }
}

/** One kind of document: all have the same approval and lines. */
export abstract class LifeCycleService<
  Doc extends LifeCycleDocument = any,
  Line extends DocumentLine = any,
  Tile = LifeCycleTile,
> extends DocumentSteps<Doc, Tile> {
  abstract readonly signature_id: number;
  private user = inject(UserService);

  abstract blank(): Doc | Promise<Doc>;
  /** Names the signed-in user as its creator. */
  protected begun<T extends LifeCycleDocument>(document: T): T {
    return Object.assign(document, { added_by: this.user.getEmployee(), added_time: this.time.now() });
  }
  permissions(document: LifeCycleDocument) {
    return permissions(document, this.user.getUserRight(this.page_id), this.user.getUserId());
  }
  /** The document with all that its page shows. */
  async open(code: Id, options?: CallOptions): Promise<{ item: Doc } & DocumentSections<Line>> {
    const document = await this.gather(code, options);
    return { ...document, workflow: prepared(document.workflow) };
  }
  /** Reads it from wherever this kind of document keeps its parts. */
  protected async gather(code: Id, options?: CallOptions): Promise<{ item: Doc } & DocumentSections<Line>> {
    const { item, details: lines, ...more } = (await this.read(code, {}, options)).data;
    return { ...more, item, lines } as { item: Doc } & DocumentSections<Line>;
  }
  /** What the selects of a document's head offer. */
  async choices(): Promise<Choices> {
    return {};
  }
  /** What the selects of its lines offer. */
  async lineChoices(): Promise<Choices> {
    return {};
  }
  /** What the server tells beside the rows of its list, like the user's own department. */
  protected beside(): Promise<Record<string, any>> {
    return this.api.get(this.path, { p: 1, itemsPerPage: 1 }, { cache: 600 });
  }
  /** The user's own department; empty for those who may not read the list, since they can write a document all the same. */
  protected async department(): Promise<string> {
    const beside = await this.beside().catch((e: HttpErrorInfo) => {
      if (e.noAnswer) throw e;
    });
    return beside?.['user']?.department ?? '';
  }

  override add(document: Doc) {
    return super.add(this.sent(document));
  }
  override update(code: Id, document: Doc) {
    return super.update(code, this.sent(document));
  }
  /** The document with its dates as the server wants them. */
  protected sent(document: Doc): Doc {
    return document;
  }
  approval(code: Id): Approval {
    return {
      validators: this.at(code),
      signature_id: this.signature_id,
      page_id: this.page_id,
      sign: (step) => this.validStep(code, step),
    };
  }

  getDepartment(employee_id: Id): Promise<{ data: { location_id: Id; location: string } }> {
    return this.api.get(customUrl`employee_department`, { employee_id });
  }
}
