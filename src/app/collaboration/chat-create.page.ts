/*
 * Lets the user pick contacts from a searchable list and then acts on the choice. With a thread_id
 * the chosen ones join that discussion; without one a new discussion is created, and a name is
 * asked for when there is more than one contact. The choice lives in the page's item, is replaced
 * on each tap and is read through selections by both the list and the footer.
 */
import { Component, Input, inject } from '@angular/core';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Id } from '../core/id';
import { PictureComponent } from '../shared/files/picture.component';
import { PagedList } from '../shared/list/paged-list';
import { ChatContact } from '../shared/messages/chat';
import { ChatClient } from '../shared/messages/chat-client';
import { ChatsService } from '../shared/messages/chats.service';
import { RecordPage } from '../shared/page/record-page';
import { UI } from '../shared/ui';

/** Contacts that the server gives; the others are found by searching. */
const CONTACTS = 15;

/** Chooses colleagues: for a new discussion, or for the group that the address names. */
@Component({
  selector: 'app-chat-create',
  imports: [UI, IonFooter, PictureComponent],
  styles: `
    img {
      width: 24px;
      height: 24px;
      border-radius: 50%;
      object-fit: cover;
      vertical-align: middle;
    }
  `,
  template: `
    <app-header heading="CHAT_P.GROUP_CREATE" [above]="above" />
    <app-list [list]="list">
      <ng-template [rowOf]="list" let-contact>
        <ion-item button [detail]="false" [pressed]="isChosen(contact)" (click)="selectCheckbox(contact)">
          <ion-icon slot="start" class="orb-mark" [name]="isChosen(contact) ? 'checkbox' : 'square-outline'" />
          <app-picture slot="start" icon="person-outline" [path]="contact.base64" />
          <ion-label class="ion-text-wrap">{{ contact.code }} {{ contact.name }}</ion-label>
        </ion-item>
      </ng-template>
    </app-list>
    <ion-footer class="orb-actions orb-chosen">
      <div class="orb-scroll">
        @for (contact of selections; track contact.id) {
          <button type="button" class="orb-chip" (click)="selectCheckbox(contact)">
            <span class="orb-hidden">{{ 'DELETE' | translate }}</span>
            @if (contact.base64) {
              <img alt="" [src]="contact.base64" />
            }
            {{ contact.name }} <ion-icon name="close" />
          </button>
        }
      </div>
      <ion-button expand="block" [disabled]="!selections.length" (click)="finishSelection()">
        {{ 'CHAT_P.FINISH' | translate }}
        @if (selections.length) {
          ({{ selections.length }})
        }
      </ion-button>
    </ion-footer>
  `,
})
export default class ChatCreatePage extends RecordPage<{ selections: ChatContact[] }> {
  private chats = inject(ChatsService);
  private client = inject(ChatClient);
  @Input() thread_id?: Id;

  /**
   * The search text goes to the server as it is. Only the items of the answer are passed on to the
   * list.
   */
  list = new PagedList<ChatContact>(
    async ({ q }) => ({ data: { items: (await this.client.getUsersAccounts(q)).data.items } }),
    Infinity,
    CONTACTS,
  );

  override get above() {
    // Back to the group that is being extended, or to the notifications when a discussion is new.
    return this.thread_id ? ['/collaboration/chat-group', this.thread_id] : ['/collaboration/notification'];
  }
  protected async load() {
    // Nothing is fetched: the page starts with an empty choice.
    return { item: { selections: [] } };
  }
  get selections(): ChatContact[] {
    // Empty until the item is there, so the template can count and loop at once.
    return this.item?.selections ?? [];
  }
  isChosen({ id }: ChatContact): boolean {
    // Compared by id, because another search may bring the same contact as a new object.
    return this.selections.some((contact) => contact.id === id);
  }
  selectCheckbox(contact: ChatContact) {
    const others = this.selections.filter(({ id }) => id !== contact.id);
    // With 1 and 2 chosen, a tap on 2 leaves 1, and a tap on 3 gives 1, 2, 3. The chips in the
    // footer call this as well, and there it always removes.
    this.item!.selections = this.isChosen(contact) ? others : [...others, contact];
  }

  async finishSelection() {
    // Taken once, so that the check and the later call mean the same thread.
    const { thread_id } = this;
    const ids = this.selections.map(({ id }) => id);
    if (thread_id) {
      // The page is left only after a success; otherwise the choice stands for another try.
      if (await this.create(() => this.client.addMemberDiscussion(thread_id, ids), '')) await this.leave();
      return;
    }
    const named =
      ids.length > 1 && (await this.dialogCtrl.stdPrompt('CHAT_P.GROUP_NAME', 'CHAT_P.DIALOG.NEED_INPUT_GROUP_NAME', 'CONFIRM', 'CANCEL'));
    // Two or more contacts need an answer to the question for a name. Whoever cancels stays here
    // with the choice intact.
    if (ids.length > 1 && !named) return;
    // For a single contact the question was skipped, `named` is false and the name stays empty.
    const name = named ? named.inputted_text : '';
    if (!(await this.create(() => this.client.createDiscussion(ids, name), ''))) return;
    this.chats.list.myInput = ''; // so that the new discussion shows there
    await this.leave();
  }
}
