/*
 * Lets a record be entered or changed, with loading and saving left to the base pages. ngOnInit
 * must run first: it takes the linked fields and the group with members from the kind, and the
 * member methods lean on that group. Field edits wait for saveItem, while add and remove call the
 * service at once and need the id of a stored record, so the template shows the member list only
 * when there is one.
 */
import { Component, OnInit } from '@angular/core';
import { IonFooter } from '@ionic/angular';
import type { Id } from '../../core/id';
import { isComplete } from '../../shared/form/form.component';
import { NewLines } from '../../shared/lines/sending';
import { UI } from '../../shared/ui';
import type { Related } from './record-kind';
import { RecordKindPage } from './record-kind-page';
import { RelatedRowComponent } from './related-row.component';

/** Enters a record, or changes one. The members of a group are put in and taken out at once, whatever becomes of the form. */
@Component({
  selector: 'app-engineering-record-edit',
  imports: [UI, IonFooter, RelatedRowComponent],
  template: `
    <app-header [title]="heading" />
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item) {
        <div class="orb-card"><app-form [fields]="fields" [item]="item" /></div>
        @if (group && id) {
          <app-lines [title]="group.title" [rows]="members" [canEdit]="true" (add)="add(group)" (remove)="remove($event)">
            <ng-template [rowOf]="members" let-row><app-related-row [related]="group" [row]="row" /></ng-template>
          </app-lines>
        }
      }
    </ion-content>
    @if (item && (changed || !id)) {
      <ion-footer class="orb-actions">
        @if (id) {
          <ion-button fill="outline" (click)="cancel('DIALOG.CANCEL_EDIT')">{{ 'CANCEL' | translate }}</ion-button>
        }
        <ion-button [disabled]="!changed || !complete" (click)="saveItem()">{{ 'SAVE' | translate }}</ion-button>
      </ion-footer>
    }
  `,
})
export default class EngineeringRecordEditPage extends RecordKindPage implements OnInit {
  protected override isForm = true;
  /**
   * Inputs are not set yet when field initialisers run, so this starts empty and ngOnInit fills
   * the same array.
   */
  protected override readonly linked: string[] = [];
  /** The records that this one holds, if it can hold any. */
  group?: Related;
  /**
   * Set only when the kind has a group with members; add relies on it.
   */
  private newMembers!: NewLines<any>;

  ngOnInit() {
    this.linked.push(...(this.kind.linked ?? []));
    const group = (this.group = this.kind.related.find(({ members }) => members));
    if (!group) return;
    const { key, member } = group.members!;
    // Reads the record afresh and takes only the group's rows from it, leaving the form's item
    // alone.
    const read = async () => (await this.load())[group.rows];
    this.newMembers = new NewLines({ key, same: [member], shown: () => this.members, read });
  }
  get members(): any[] {
    return this.sections[this.group!.rows] ?? [];
  }
  get complete(): boolean {
    return isComplete(this.fields, this.item);
  }

  async saveItem() {
    const { id, kind, service } = this;
    if (id) {
      // A kind without a blank stays on the form after an update; the others leave it.
      const saved = await this.save((item) => service.update(id, item), 'DIALOG.SUCCESSFULLY_UPDATED');
      if (saved && kind.blank) await this.leave(); // a plan is often changed step by step
      return;
    }
    // The success text is empty here because the kind's own message follows. A kind with a blank
    // therefore needs its added texts too.
    if (!(await this.create((item) => service.add(item), ''))) return;
    this.dialogCtrl.stdAlert(...kind.added!, 'OK');
    await this.leave();
  }

  add({ members }: Related) {
    const { member, pick } = members!;
    const add = ({ id }: { id: Id }) => {
      // With member 'task_id' and a picked id of 7 this is { task_id: 7 }.
      const line = { [member]: id };
      return this.newMembers.add(line, () => this.service.addMember!(this.id!, line));
    };
    return this.act(add, { ask: () => pick(this.injector), toast: 'DIALOG.SUCCESSFULLY_UPDATED' });
  }
  remove(line: any) {
    // The key names the membership, not the member.
    const remove = () => this.service.removeMember!(this.id!, line[this.group!.members!.key]);
    return this.act(remove, { confirm: 'DIALOG.ARE_YOU_SURE', toast: 'DIALOG.DELETED' });
  }
}
