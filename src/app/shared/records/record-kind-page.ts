import { Directive, Injector, Input, OnInit, inject, runInInjectionContext } from '@angular/core';
import { TranslationService } from '../../core/translation.service';
import { FileTransferService } from '../../services/device/file-transfer';
import type { Fields } from '../form/field';
import { RecordPage } from '../page/record-page';
import type { Step } from '../page/steps.component';
import { once } from '../values';
import type { RecordKind, Related } from './record-kind';

/** One record of a kind, to read or to edit. `<app-record-frame>` draws it. */
@Directive()
export abstract class RecordKindPage<Item extends object = any, Sections extends object = Record<string, any>>
  extends RecordPage<Item, Sections>
  implements OnInit
{
  protected injector = inject(Injector);
  protected translate = inject(TranslationService);
  files = inject(FileTransferService);
  /** From the route. */
  @Input({ required: true }) kind!: RecordKind;
  /** The record's code; without one a new record is written. */
  @Input() id?: string;
  isForm = false;
  cards: { title?: string; fields: Fields<any> }[] = [];
  private blank = once(() => runInInjectionContext(this.injector, this.kind.blank!));

  ngOnInit() {
    const { kind, injector, isForm } = this;
    this.right = kind.right;
    const cards = runInInjectionContext(injector, () => kind.cards(isForm));
    this.cards = cards.map((card) => ('fields' in card ? card : { fields: card }));
  }
  get heading(): string {
    const { title, titleWithCode, formTitle } = this.kind;
    if (this.isForm && formTitle) return this.translate.instant(formTitle);
    return [this.translate.instant(title), titleWithCode && this.id].filter(Boolean).join(' ');
  }
  protected override isLocked(item: Item): boolean {
    return !!this.kind.isLocked?.(item);
  }
  get steps(): Step[] {
    const { id, item, hasRight, injector, isForm } = this;
    const { inPlace, steps } = this.kind;
    return steps && id && item && hasRight && (inPlace || !isForm) ? runInInjectionContext(injector, () => steps(item)) : [];
  }
  protected get service() {
    return this.injector.get(this.kind.service);
  }
  protected async load(): Promise<{ item: Item } & Sections> {
    const loaded = this.id ? (await this.service.read(this.id)).data : { item: await this.blank() };
    return loaded as { item: Item } & Sections;
  }
  /** Deletes a line, or takes a member out of its group, without waiting for the form to be saved. */
  remove({ line, members, text }: Related, row: any) {
    const remove = () => this.service.deleteLine(this.id!, row[(line ?? members)!.key]);
    const deletes = this.userService.display(runInInjectionContext(this.injector, () => text(row)));
    return this.act(remove, { blocked: () => !this.canWrite, deletes });
  }

  /** The page shows the picture in full; the form takes another one, and stores it at once. */
  async openPicture() {
    const { of, id } = this.kind.picture!;
    const item = this.item as Record<string, any>;
    if (!this.isForm) return void this.files.downloadPicture(item[id], of === 'sp' ? 'spare_part' : of);
    const changed = await this.native.changePicture(of, item[id]);
    if (changed) item['base64'] = changed.base64_bn;
    else await this.reloadIfStale(); // without an answer it may be stored
  }
}
