/*
 * Shows the members of one chat group, and lets its owner rename the group, remove members or go
 * on to the page that adds them. load makes one request and splits the answer: the name becomes
 * item, which the form edits, while the members and am_owner are read by the template from
 * sections. Changes go back through patch and act of RecordPage, which receive the request as a
 * function together with the text of the toast.
 */
import { Component, Input, inject } from '@angular/core';
import { UtilService } from '../services/util.service';
import { PictureComponent } from '../shared/files/picture.component';
import { Field, FieldChange } from '../shared/form/field';
import { ChatGroupMember } from '../shared/messages/chat';
import { ChatClient } from '../shared/messages/chat-client';
import { ChatsService } from '../shared/messages/chats.service';
import { RecordPage } from '../shared/page/record-page';
import { UI } from '../shared/ui';

/**
 * What the form edits. The key of the field in name has to match this property.
 */
interface Group {
  discussion_group_name: string;
}
interface GroupSections {
  /** The owner first */
  members: ChatGroupMember[];
  /**
   * Whether the user owns the group. It makes the name editable and brings the buttons for adding
   * and deleting.
   */
  am_owner: boolean;
}

/** Who takes part in a group. Its owner names it, and decides who does. */
@Component({
  selector: 'app-chat-group',
  imports: [UI, PictureComponent],
  template: `
    <app-header heading="CHAT_P.GROUP_MEMBERS">
      @if (sections.am_owner) {
        <ion-button [attr.aria-label]="'ADD' | translate" routerLink="/collaboration/chat-create" [queryParams]="{ thread_id: id }">
          <ion-icon slot="icon-only" name="person-add-outline" />
        </ion-button>
      }
    </app-header>
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item) {
        <div class="orb-card">
          <app-form [fields]="name" [item]="item" [readonly]="!sections.am_owner" (changed)="saveGroupname($event)" />
        </div>
        <div class="orb-card">
          @for (member of sections.members; track member.discussion_group_id) {
            <div class="orb-row">
              <ion-item>
                <app-picture slot="start" icon="person-outline" [path]="member.base64" />
                <ion-label class="ion-text-wrap">
                  {{ member.employee_code }} {{ member.employee_name }}
                  @if (member.isOwner) {
                    <div class="orb-badges">
                      <ion-badge>{{ 'CHAT_P.GROUP_OWNER' | translate }}</ion-badge>
                    </div>
                  }
                </ion-label>
              </ion-item>
              @if (member.employee_phone) {
                <ion-button fill="clear" [attr.aria-label]="'PHONE' | translate" (click)="util.callPhone(member.employee_phone)">
                  <ion-icon slot="icon-only" name="call-outline" />
                </ion-button>
              }
              @if (sections.am_owner && !member.isOwner) {
                <ion-button fill="clear" [attr.aria-label]="'DELETE' | translate" (click)="deleteEmployee(member)">
                  <ion-icon slot="icon-only" name="trash-outline" />
                </ion-button>
              }
            </div>
          }
        </div>
        <p class="orb-end">{{ 'DIALOG.LAST_RESULT_REACHED' | translate }}</p>
      }
    </ion-content>
  `,
})
export default class ChatGroupPage extends RecordPage<Group, GroupSections> {
  private chats = inject(ChatsService);
  private client = inject(ChatClient);
  util = inject(UtilService);
  @Input() id = '';
  name: Field<Group>[] = [{ key: 'discussion_group_name', label: 'CHAT_P.GROUP_NAME', required: 'marked' }];

  /**
   * Returns the editable record under item, with the properties of GroupSections beside it.
   */
  protected async load() {
    const { items, am_owner, discussion_group_name } = (await this.client.getMemberDiscussion(this.id)).data;
    // sort works in place, hence the copy. For a plain member a and an owner b the result is 1 - 0
    // = 1, which puts b first; two plain members give 0 and keep the order in which they came.
    const members = [...items].sort((a, b) => Number(b.isOwner) - Number(a.isOwner));
    return { item: { discussion_group_name }, members, am_owner };
  }
  /**
   * The rename goes through ChatsService, not straight to the client as the removal does. It
   * starts when patch calls the function, not before.
   */
  saveGroupname(change: FieldChange) {
    return this.patch(change, () => this.chats.rename(this.id, change.fieldValue), 'DIALOG.SUCCESSFULLY_UPDATED');
  }
  /**
   * The entry is removed by its discussion_group_id, the same key by which the template tracks the
   * rows, and not by the employee code.
   */
  deleteEmployee({ discussion_group_id }: ChatGroupMember) {
    const remove = () => this.client.deleteMemberDiscussion(this.id, discussion_group_id);
    // blocked is a function, so act reads am_owner at the moment it asks. The owner's own row has
    // no delete button in the template.
    return this.act(remove, { blocked: () => !this.sections.am_owner, toast: 'DIALOG.SUCCESSFULLY_UPDATED' });
  }
}
