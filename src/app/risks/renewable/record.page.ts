/*
 * Shows a certificate or an asset test for reading and editing; the kind that is passed in decides
 * which. ngOnInit() takes the right and the fields from the kind, and load() brings the replies of
 * both kinds into one shape for the template. Renewals, files and the button for cancelling appear
 * only for a record that has an id. Renewals can be edited only while the record itself has no
 * unsaved changes.
 */
import { Component, Injector, Input, OnInit, inject } from '@angular/core';
import { Router } from '@angular/router';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Attachment } from '../../services/attachment';
import { Fields, isComplete } from '../../shared/form/form.component';
import { RecordPage } from '../../shared/page/record-page';
import { Pickers } from '../../shared/pickers/pickers';
import { UI } from '../../shared/ui';
import type { Renewal, RenewableKind } from './kinds';

/** A certificate or an asset test, with its renewals and files. */
@Component({
  selector: 'app-renewable',
  imports: [UI, IonFooter],
  template: `
    <app-header [title]="kind.title" />
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item) {
        <div class="orb-card"><app-form [fields]="fields" [item]="item" [readonly]="!canWrite" /></div>
        @if (id) {
          <app-lines
            title="CERTIFICATE_P.RENEWALS"
            [rows]="sections.renewals"
            [canEdit]="canWrite && !changed"
            [(section)]="section"
            (add)="openRenewal()"
            (open)="openRenewal($event)"
            (remove)="deleteRenewal($event)"
          >
            <ng-template [rowOf]="sections.renewals" let-renewal>
              <ion-label class="ion-text-wrap">
                {{ 'CERTIFICATE_P.ISSUE_DATE' | translate }} ：{{ renewal[kind.prefix + '_renewal_issue_date'] }}
              </ion-label>
            </ng-template>
          </app-lines>
          <app-attachments [page]="kind.files" [item_id]="id" [attachments]="sections.attachments" [readonly]="!canWrite" [record]="this" />
        }
      }
    </ion-content>
    @if (item && canWrite && (changed || !id)) {
      <ion-footer class="orb-actions">
        @if (id) {
          <ion-button fill="outline" (click)="cancel('DIALOG.CANCEL_EDIT')">{{ 'CANCEL' | translate }}</ion-button>
        }
        <ion-button [disabled]="!complete" (click)="saveItem()">{{ 'SAVE' | translate }}</ion-button>
      </ion-footer>
    }
  `,
})
export default class RenewablePage extends RecordPage<any, { renewals: Renewal[]; attachments: Attachment[] }> implements OnInit {
  /**
   * Needed because the class of the service is known only from the kind, after the page has been
   * built.
   */
  private injector = inject(Injector);
  private pickers = inject(Pickers);
  private router = inject(Router);
  @Input({ required: true }) kind!: RenewableKind;
  /** Without one a new record is written. */
  @Input() id?: string;
  fields: Fields<any> = [];
  /** The group that is open: none at first. */
  section = '';

  /**
   * The kind is an input and has no value before this hook, so what depends on it cannot be set in
   * field initializers.
   */
  ngOnInit() {
    this.right = this.kind.right;
    this.fields = this.kind.fields(this.pickers);
  }
  private get service() {
    return this.injector.get(this.kind.service);
  }
  /**
   * Worked out at each read, so SAVE becomes available as soon as the fields are filled in.
   */
  get complete(): boolean {
    return isComplete(this.fields, this.item);
  }
  protected async load() {
    // A new record needs no request. The empty lists give it the same shape as one that was read.
    if (!this.id) return { item: new this.kind.blank(), renewals: [], attachments: [] };
    const { data } = await this.service.read(this.id);
    // The renewals are called 'details' in a certificate's reply and 'renewals' in a test's; from
    // here on both go by the second name.
    return { item: data.item, renewals: data[this.kind.renewals], attachments: data['attachments'] };
  }

  async saveItem() {
    const { id, service } = this;
    // An existing record is saved in place. The return keeps it from the steps below, which are
    // for new records and leave the page.
    if (id) return this.saveHere((item) => service.update(id, item), 'DIALOG.SUCCESSFULLY_UPDATED');
    // If create() reports no success, neither the alert nor the way back to the list follows.
    if (!(await this.create((item) => service.add(item), ''))) return;
    // Not waited for, so the page is left without the user having to close the alert first.
    this.dialogCtrl.stdAlert('DIALOG.SUCCESS', 'DIALOG.SUCCESSFULLY_SAVED', 'OK');
    await this.leave(`/risks/${this.kind.path}-list`);
  }

  /**
   * Serves the button for adding as well as a tapped row. Without a renewal its id is undefined
   * and the router leaves that parameter out, so the page that opens finds no id and writes a new
   * renewal.
   */
  openRenewal(renewal: Renewal = {}) {
    const { prefix, path } = this.kind;
    const line = `${prefix}_renewal_id`;
    return this.router.navigate([`/risks/${path}-detail`], { queryParams: { [`${prefix}_id`]: this.id, [line]: renewal[line] } });
  }
  deleteRenewal(renewal: Renewal) {
    // Wrapped in a function, so that act() can ask for confirmation before the request goes out.
    // The id is there, as the renewals are drawn only for a record that has one.
    const remove = () => this.service.deleteElementRenewals(this.id!, renewal[`${this.kind.prefix}_renewal_id`]);
    return this.act(remove, { confirm: 'DIALOG.ARE_YOU_SURE', toast: 'DIALOG.DELETED' });
  }
}
