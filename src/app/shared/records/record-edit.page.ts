/*
 * Turns the description in `kind` into a form: decides whether it may be saved, sends it, and
 * picks where the user goes next. `id` splits the work: with one the stored record is updated,
 * without one a record is created. The frame in the template reads `canSave` and `canCancel` and
 * calls `saveItem`. Members of a group go their own way through `add` and the inherited `remove`.
 */
import { Component, OnInit, inject, runInInjectionContext } from '@angular/core';
import { Router } from '@angular/router';
import { Refusal } from '../../core/failure';
import type { Id } from '../../core/id';
import { UtilService } from '../../services/util.service';
import { isComplete, tableOf } from '../form/field';
import { holds } from '../sending';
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
          [heading]="group.title"
          [rows]="members"
          [canEdit]="!changed || !group.savedFirst"
          (add)="add(group)"
          (remove)="remove(group, $event)"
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
  /**
   * A field initialiser, so it is set before the inherited `ngOnInit` asks the kind for its cards.
   */
  override isForm = true;
  /** The records that this one holds, if it can hold any. */
  group?: Related;

  override ngOnInit() {
    super.ngOnInit();
    this.group = this.kind.related?.find((related): related is Related => 'members' in related);
  }
  /**
   * To be read only while `group` is set, as the template makes sure.
   */
  get members(): any[] {
    return this.sections[this.group!.rows];
  }
  get canCancel(): boolean {
    return !!this.kind.canCancel && !!this.id && this.changed;
  }
  /**
   * A kind with `canCancel` needs a change first; others can be saved untouched. A code counts as
   * taken when `codeValid` is above 1, which matters just for new records: 2 blocks a new one, but
   * not one that has an `id`.
   */
  get canSave(): boolean {
    const { id, kind, item } = this;
    const isTaken = !id && kind.needsFreeCode && this.util.codeValid > 1;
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
    // Filled in by `add`, since `create` reports only whether it worked. If the service answers
    // without a code it stays undefined, and the user is taken to the list even where `kind.opens`
    // is set.
    let code: Id | undefined;
    const add = async (item: object) => {
      if (kind.needsFreeCode) await this.mustBeFree(item);
      const { data } = (await service.add(item)) ?? {};
      code = data?.new_code ?? data?.code;
    };
    if (!(await this.create(add, kind.added ? '' : toast))) return;
    if (kind.added) this.dialogCtrl.stdAlert(...kind.added, 'OK');
    // Someone who has left the page meanwhile, or is on the way back, isn't sent elsewhere.
    if (!this.inView || this.dialogCtrl.isGoingBack) return;
    if (kind.opens && code) await this.router.navigate([kind.opens === 'page' ? kind.page : formOf(kind), code], { replaceUrl: true });
    else await this.leave(listOf(kind));
  }

  /** The server checks the code while it is typed, but whoever saves at once doesn't wait for that: so it is asked again. */
  private async mustBeFree(item: Record<string, any>) {
    // A kind with `needsFreeCode` must have a field with `unique` in one of its cards, or this
    // fails. The refusal is thrown before `service.add`, so a taken code isn't sent.
    const { key, unique } = this.cards.flatMap((card) => tableOf(card.fields, item)).find((field) => field.unique)!;
    if ((await this.util.checkCodeValid(item[key], unique!)) > 1) throw new Refusal('DIALOG.CODE_EXIST');
  }

  /**
   * A member that the group holds already isn't sent a second time. `pick` runs in the injection
   * context so that it can call `inject`.
   */
  add({ members }: Related) {
    const { member, pick, toast = 'DIALOG.SUCCESSFULLY_UPDATED' } = members!;
    const add = async ({ id }: { id: Id }) => holds(this.members, member, id) || this.service.addLine(this.id!, { [member]: id });
    const ask = () => runInInjectionContext(this.injector, pick);
    return this.act(add, { ask, blocked: () => !this.canWrite, toast });
  }
}
