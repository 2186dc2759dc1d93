/*
 * Shows one mould document, new or stored, and lets the user create, change, submit and validate
 * it. What differs between issues, receipts and scraps comes from `kind`: the service, the empty
 * record, the fields and the way to choose a mould. A document has to be created first, because
 * lines, submission and validation are sent under its code. Edits of the fields wait for the save
 * button, whereas each added or removed line goes to the server at once. The status decides what
 * is still open: at 5 the lines are fixed, and from 6 on the document counts as locked.
 */
import { Component, Injector, Input, OnInit, inject } from '@angular/core';
import { Router } from '@angular/router';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Refusal } from '../core/failure';
import { words } from '../core/labels';
import { TimeService } from '../core/time.service';
import { TranslationService } from '../core/translation.service';
import { BarcodeScannerService } from '../services/device/scanner';
import { MouldService } from '../services/records/mould.service';
import { Field, isComplete } from '../shared/form/field';
import { RecordPage } from '../shared/page/record-page';
import { Step } from '../shared/page/steps.component';
import { Pickers } from '../shared/pickers/pickers';
import { holds } from '../shared/sending';
import { UI } from '../shared/ui';
import { once } from '../shared/values';
import { MouldDocument, MouldDocumentStatus, MouldLine } from './mould-document.service';
import type { MouldDocumentKind } from './mould-document-kind';

/** An issue, a receipt or a scrap of moulds, new or stored. */
@Component({
  selector: 'app-mould-document',
  imports: [UI, IonFooter],
  template: `
    <app-header [heading]="(kind.title | translate) + ' ' + (code ?? '')" />
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item) {
        <div class="orb-card"><app-form [fields]="fields" [item]="item" [readonly]="!canWrite" /></div>
        @if (code) {
          <app-lines
            heading="MOULD_P.CHOOSE_MOULD_DETAILS"
            [rows]="sections.lines"
            [canEdit]="takesMoulds"
            (scan)="scanMould()"
            (add)="chooseMould()"
            (remove)="removeMould($event)"
          >
            <ng-template [rowOf]="sections.lines" let-line>
              <ion-label class="ion-text-wrap">{{ line.asset_code }} {{ line.asset_name }}</ion-label>
            </ng-template>
          </app-lines>
        }
      }
    </ion-content>
    @if (item && canWrite) {
      <ion-footer class="orb-actions">
        <app-steps [page]="this" [steps]="steps" />
        @if (!code) {
          <ion-button [disabled]="!complete" (click)="saveItem()">{{ 'CREATE' | translate }}</ion-button>
        } @else if (changed) {
          <ion-button fill="outline" (click)="cancel()">{{ 'CANCEL' | translate }}</ion-button>
          <ion-button [disabled]="!complete" (click)="saveItem()">{{ 'SAVE' | translate }}</ion-button>
        }
      </ion-footer>
    }
  `,
})
export default class MouldDocumentPage extends RecordPage<MouldDocument & Record<string, any>, { lines: MouldLine[] }> implements OnInit {
  private injector = inject(Injector);
  private moulds = inject(MouldService);
  private router = inject(Router);
  private scanner = inject(BarcodeScannerService);
  private time = inject(TimeService);
  private translate = inject(TranslationService);
  pickers = inject(Pickers);
  /** The kind, from the route. */
  @Input({ required: true }) kind!: MouldDocumentKind;
  /** A new document has none. */
  @Input() code?: string;

  ngOnInit() {
    // An input isn't set yet while the class is constructed, so the right can't be taken from the
    // kind any earlier than here.
    this.right = this.kind.right;
  }
  get service() {
    // Looked up on each access instead of injected into a field, since which class is wanted
    // depends on the input `kind`.
    return this.injector.get(this.kind.service);
  }
  /**
   * An arrow function, because the template and `complete` hand it over as a bare value and it
   * still needs `this`.
   */
  fields = (document: MouldDocument): Field<any>[] => this.kind.fields(document, this);
  /** Choices with their numbers. The server keeps some of these numbers as texts: so `id` makes them. */
  numbered = (labels: string[], id: typeof String | typeof Number) =>
    labels.map((label, i) => ({ id: id(i + 1), label: `${i + 1}.${this.translate.instant(label)}` }));

  protected override isLocked({ status }: MouldDocument): boolean {
    // `Number` lets a status that arrives as text compare correctly. With 5 the result is false,
    // so a submitted document isn't locked by this and can still be validated; 6 and above lock
    // it.
    return Number(status) >= MouldDocumentStatus.validated;
  }
  get isSubmitted(): boolean {
    return Number(this.item!.status) === MouldDocumentStatus.submitted;
  }
  get takesMoulds(): boolean {
    // Stricter than `canWrite`: at status 5 the fields may still be editable while the moulds no
    // longer are. Both the buttons of the list and the actions below rely on it.
    return this.canWrite && !this.isSubmitted;
  }
  get complete(): boolean {
    return isComplete(this.fields, this.item!);
  }

  /**
   * The order of the merge matters: the empty record comes first, then the user as requester, then
   * the present time under the kind's own key. For a receipt that key is `request_time`, whose ''
   * is thereby replaced.
   */
  private blank = once(() => {
    const { kind, time, userService } = this;
    const requester = { requester_id: userService.user.id, requester: userService.getEmployee() };
    return Object.assign(new kind.record(), requester, { [kind.time]: time.formatDateTime(time.now()) });
  });
  /**
   * Without a code nothing is read, and the page starts from the blank record with no lines. The
   * server calls the lines `details`; from here on they are `sections.lines`.
   */
  protected async load() {
    if (!this.code) return { item: await this.blank(), lines: [] };
    const { item, details: lines } = (await this.service.read(this.code)).data;
    return { item, lines };
  }

  get steps(): Step[] {
    const { code, isSubmitted, item, service, userService } = this;
    // A document without moulds can be neither submitted nor validated, so no step is offered
    // before the first line is there.
    if (!code || !this.sections.lines.length) return [];
    const toast = 'DIALOG.SUCCESSFULLY_SAVED';
    // Two people stand behind a scrap: the one to whom it was submitted isn't the one who validates it.
    const isAsked = String(item!['submitted_to_id']) === String(userService.user.id);
    // Where the service has no `submit`, as with receipts, validation is shown straight away.
    // Where it has one, as with scraps, status 0 shows SUBMIT alone; at status 5 SUBMIT goes and
    // VALIDATION appears, except for the user whose id is `submitted_to_id`.
    return [
      {
        label: 'SUBMIT',
        color: 'warning',
        shown: !!service.submit && !isSubmitted,
        person: { type: 'submit' },
        call: (person) => service.submit!(code, person),
        toast,
      },
      {
        label: 'VALIDATION',
        color: 'success',
        shown: !service.submit || (isSubmitted && !isAsked),
        call: () => service.valid(code),
        toast,
      },
    ];
  }

  async saveItem() {
    const { code, service, kind } = this;
    if (code) return this.saveHere((document) => service.update(code, document));
    let created = '';
    const add = async (document: MouldDocument) => {
      // The new code is kept in the outer variable, as the reply is seen in this callback alone
      // and the navigation below needs it.
      created = (await service.add(document)).data.new_code;
    };
    // Replacing the address keeps the empty form out of the history, so going back doesn't lead to
    // it again.
    if (await this.create(add)) await this.router.navigate([kind.path, created], { replaceUrl: true });
  }

  scanMould() {
    return this.addLine(
      () => this.scanner.scan(),
      async (code) => this.lineOf((await this.moulds.read(code)).data.item),
    );
  }
  chooseMould() {
    return this.addLine(
      () => this.kind.pick(this),
      (line) => line,
    );
  }
  /** Any mould that the server offers for this kind of document. */
  async pickMould(page_list: string): Promise<MouldLine | undefined> {
    const mould = await this.pickers.mould(this.sections.lines, page_list);
    // The picker's `id` is that of the mould, while a line names its mould by `asset_id`. A mould
    // with id 7 thus becomes a line with `asset_id` 7 and `id` null. Undefined, when nothing was
    // chosen, is passed on.
    return mould && this.lineOf({ ...mould, asset_id: mould.id });
  }
  /** A new line for a mould. It takes over what is known of the mould, as far as lines of this kind have the field. */
  private lineOf(mould: Record<string, any>): MouldLine {
    // The keys of `kind.line` decide which values are taken, so other properties of the mould are
    // dropped. Null or undefined gives way to the empty value of the field; 0 and '' are kept.
    const taken = Object.entries(this.kind.line).map(([field, empty]) => [field, mould[field] ?? empty]);
    return { ...(Object.fromEntries(taken) as MouldLine), id: null };
  }
  /** Adds a mould, unless it stands on the document already. */
  private addLine<Found>(ask: () => Promise<Found | undefined>, lineOf: (found: Found) => MouldLine | Promise<MouldLine>) {
    const add = async (found: Found) => {
      const line = await lineOf(found);
      // The check has to follow `lineOf`, because a scanned code tells the `asset_id` only after
      // the mould was read. Throwing here keeps the duplicate from being sent.
      if (holds(this.sections.lines, 'asset_id', line.asset_id)) throw new Refusal('DIALOG.CODE_EXIST');
      return this.service.addLine(this.code!, line);
    };
    return this.act(add, { ask, blocked: () => !this.takesMoulds, toast: 'DIALOG.SUCCESSFULLY_SAVED' });
  }
  removeMould({ asset_code, asset_name, id }: MouldLine) {
    const remove = () => this.service.deleteLine(this.code!, id!);
    const blocked = () => !this.takesMoulds;
    return this.act(remove, { blocked, deletes: words(asset_code, asset_name), toast: 'DIALOG.SUCCESSFULLY_SAVED' });
  }
}
