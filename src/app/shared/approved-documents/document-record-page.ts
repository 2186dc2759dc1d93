import { Directive, Injector, Input, inject } from '@angular/core';
import { Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { Refusal } from '../../core/failure';
import { Id } from '../../core/id';
import { RecordPage } from '../page/record-page';
import type { Step } from '../page/steps.component';
import { Pickers } from '../pickers/pickers';
import { once } from '../values';
import { LEVEL_WITHOUT_PEOPLE, everyStepHasValidators } from '../workflow/workflow';
import { WorkflowComponent } from '../workflow/workflow.component';
import type { LifeCycleDocument } from './document';
import type { DocumentLine, LifeCycleService, DocumentSections } from './document.service';
import type { OpenedKind } from './document-kind';

/** The rules of every document about equipment, whatever its page looks like: who may edit it, and how it moves on. */
@Directive()
export abstract class DocumentRecordPage<
  Kind extends OpenedKind = OpenedKind,
  Sections extends DocumentSections = DocumentSections,
> extends RecordPage<any, Sections> {
  private injector = inject(Injector);
  private nav = inject(NavController);
  private router = inject(Router);
  pickers = inject(Pickers);
  @Input({ required: true }) kind!: Kind;
  /** The address of a new document has none, or "create". */
  @Input() code?: string;
  /** All required fields are filled in. */
  abstract readonly complete: boolean;
  /** What an approver puts his name to: if it has changed since he opened it, he looks again. */
  protected abstract readonly signed: unknown;
  protected abstract nameOf(line: DocumentLine): string;
  /** Why the document can't be submitted yet. */
  protected missing(): string | false {
    return !everyStepHasValidators(this.sections.workflow) && LEVEL_WITHOUT_PEOPLE;
  }

  get service(): LifeCycleService {
    return this.injector.get(this.kind.service);
  }
  get isNew(): boolean {
    return !this.code || this.code === 'create';
  }
  private blank = once(() => this.service.blank());
  /** The document that the address names, or a new one. */
  protected async open(): Promise<{ item: LifeCycleDocument } & DocumentSections<any>> {
    const { service } = this;
    return this.isNew ? { item: await this.blank(), lines: [], attachments: [] } : service.open(this.code!);
  }
  protected override isLocked(document: LifeCycleDocument): boolean {
    return !this.service.permissions(document).edit;
  }

  get steps(): Step[] {
    const { service } = this;
    const { code } = this.item;
    const permissions = service.permissions(this.item);
    const toast = 'DIALOG.SUCCESSFULLY_SAVED';
    const confirm = 'DIALOG.ARE_YOU_SURE';
    return [
      { label: '取消 · CANCEL_RECORD', color: 'danger', shown: permissions.submit, confirm, toast, call: () => service.cancel(code) },
      { label: '撤回 · WORKFLOW_P.WITHDRAW', shown: permissions.withdraw, confirm, toast, call: () => service.returnItem(code) },
      {
        label: '发起审批 · SUBMIT',
        color: 'success',
        shown: permissions.submit,
        blocked: () => this.missing(),
        needsFields: true,
        toast,
        call: () => this.submit(),
      },
    ];
  }
  /** Nobody decides without the files that still lie on this phone. */
  private async submit() {
    const { id, code } = this.item;
    const { files } = this.kind;
    if (files && (await this.native.getWaiting(files, id)).length) throw new Refusal('DIALOG.FILES_WAIT');
    return this.service.submit(code);
  }
  async openWorkflowModal() {
    const record = () => ({ ...this.item, workflow: this.sections.workflow });
    const inputs = { page: this, record, approval: this.service.approval(this.item.code) };
    await this.actIn(WorkflowComponent, inputs, { blocked: () => this.isNew, signs: () => this.signed });
  }

  async saveItem() {
    const { service } = this;
    if (this.item.id !== null) return this.saveHere((document) => service.update(document.code, document));
    let code = '';
    const add = async (document: LifeCycleDocument) => {
      ({ code } = (await service.add(document)).data);
    };
    if (!(await this.create(add))) return;
    await this.router.navigate([this.kind.path, code], { replaceUrl: true });
  }

  openLine(line?: Id | null) {
    this.nav.navigateForward([this.kind.path, this.item.code, 'details', ...(line ? [line] : [])]);
  }
  deleteLine(line: DocumentLine) {
    const remove = () => this.service.deleteLine(this.item.code, line.id!);
    return this.act(remove, { blocked: () => !this.canWrite, deletes: this.nameOf(line) });
  }
}
