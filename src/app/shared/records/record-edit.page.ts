import { Component, OnInit, inject, runInInjectionContext } from '@angular/core';
import { Router } from '@angular/router';
import { Notice } from '../../core/failure';
import type { Id } from '../../core/id';
import { isSame } from '../../core/same';
import { UtilService } from '../../services/util.service';
import { isComplete, tableOf } from '../form/field';
import { NewLines } from '../lines/sending';
import { UI } from '../ui';
import { RecordFrameComponent } from './record-frame.component';
import { Related, formOf, listOf } from './record-kind';
import { RecordKindPage } from './record-kind-page';
import { RelatedRowComponent } from './related-row.component';
import { RelatedComponent } from './related.component';

/**
 * Enters a record, or changes one. A form that holds more extends it, with a template of its own. The members of a group are put
 * in and taken out at once, whatever becomes of the form.
 */
@Component({
  selector: 'app-record-edit',
  imports: [UI, RecordFrameComponent, RelatedComponent, RelatedRowComponent],
  template: `
    <app-record-frame [page]="this">
      @if (item && id && kind.inPlace) {
        <app-related [page]="this" />
      } @else if (item && id && group) {
        <app-lines
          [title]="group.title"
          [rows]="members"
          [canEdit]="!changed || !group.savedFirst"
          (add)="add(group)"
          (remove)="remove($event[group.members!.key])"
        >
          <ng-template [rowOf]="members" let-row><app-related-row [related]="group" [row]="row" /></ng-template>
        </app-lines>
      }
    </app-record-frame>
  `,
})
export default class RecordEditPage extends RecordKindPage implements OnInit {
  private router = inject(Router);
  private util = inject(UtilService);
  override isForm = true;
  /** The records that this one holds, if it can hold any. */
  group?: Related;
  private newMembers!: NewLines<any>;

  override ngOnInit() {
    super.ngOnInit();
    const group = (this.group = this.kind.related?.find((related): related is Related => 'members' in related));
    if (!group) return;
    const { key, member } = group.members!;
    const members = { key, same: [member], shown: () => this.members, areMembers: true };
    this.newMembers = runInInjectionContext(this.injector, () => new NewLines(members));
  }
  get members(): any[] {
    return this.sections[this.group!.rows];
  }
  get canCancel(): boolean {
    return !!this.kind.canCancel && !!this.id && this.changed;
  }
  get canSave(): boolean {
    const { copy, id, kind, item } = this;
    const isTaken = !id && kind.needsFreeCode && this.util.codeValid > 1 && !copy.isUnsure; // then it may be its own
    if ((kind.canCancel && !this.changed) || isTaken) return false;
    return this.cards.every(({ fields }) => isComplete(fields, item));
  }

  async saveItem() {
    const { id, kind, service } = this;
    const { toast = id ? 'DIALOG.SUCCESSFULLY_UPDATED' : 'DIALOG.SUCCESSFULLY_SAVED' } = kind;
    if (id) {
      const update = (item: object) => service.update(id, item);
      if (kind.inPlace || kind.opens === 'form') await this.saveHere(update, toast);
      else if (await this.save(update, toast)) await this.leave();
      return;
    }
    let code: Id | undefined;
    const add = async (item: object) => {
      if (kind.needsFreeCode) code = await this.correctStored(item);
      if (code) return;
      const { data } = (await service.add(item)) ?? {};
      code = data?.new_code ?? data?.code;
    };
    if (!(await this.create(add, kind.added ? '' : toast))) return;
    if (kind.added) this.dialogCtrl.stdAlert(...kind.added, 'OK');
    if (!this.inView || this.dialogCtrl.isGoingBack) return;
    if (kind.opens && code) await this.router.navigate([kind.opens === 'page' ? kind.page : formOf(kind), code], { replaceUrl: true });
    else await this.leave(listOf(kind));
  }

  /**
   * The code may be typed last, and the check for it unanswered: it must be free. Only the record itself may have it, since a try
   * that got no answer: then that one becomes what stands here by now.
   */
  private async correctStored(item: Record<string, any>): Promise<Id | undefined> {
    const { copy, service, util } = this;
    const fields = this.cards.flatMap((card) => tableOf(card.fields, item));
    const { key, unique } = fields.find((field) => field.unique)!;
    const code: Id = item[key];
    const answer = await util.checkCodeValid(item[key], unique!);
    if (answer <= 1) return undefined;
    const stored: Record<string, any> = copy.isUnsure && answer === 2 ? (await service.read(code)).data.item : {};
    const values = fields.map((field) => field.id ?? field.key);
    if (!copy.isSent(stored, values)) throw Object.assign(new Notice(''), { catched: true }); // its row says so
    const typed = fields.flatMap(({ id, key: name }) => [name, id ?? name]).map((field) => [field, item[field]]);
    await service.update(code, { ...stored, ...Object.fromEntries(typed) });
    return code;
  }

  add({ members }: Related) {
    const { member, pick, toast = 'DIALOG.SUCCESSFULLY_UPDATED' } = members!;
    let isLate = () => false;
    const ask = async () => {
      const picked = await runInInjectionContext(this.injector, pick);
      const line = picked && { [member]: picked.id };
      const isIn = () => this.members.some((row) => isSame(row, line ?? {}, [member]));
      const wasIn = isIn();
      isLate = () => !wasIn && isIn(); // a colleague was faster
      return line;
    };
    const add = (line: object) => this.newMembers.add(line, () => this.service.addLine(this.id!, line));
    return this.act(add, { ask, blocked: () => !this.canWrite || isLate(), toast });
  }
}
