/*
 * Edits a renewal of a certificate or an asset test, or writes a new one. ngOnInit() builds the
 * field names from the kind's prefix and has to run before load(), because a blank renewal is made
 * from those fields. Renewals are not read singly: load() fetches the record that owns them and
 * picks the right one from its list. Saving goes through the kind's service under the owner's id.
 */
import { Component, Injector, Input, OnInit, inject } from '@angular/core';
import { BasicService } from '../../core/basic.service';
import { Field } from '../../shared/form/field';
import { LineFormComponent } from '../../shared/lines/line-form.component';
import { LinePage } from '../../shared/lines/line-page';
import { UI } from '../../shared/ui';
import type { Renewal, RenewableKind } from './kinds';

/** One renewal of a certificate or an asset test. */
@Component({
  selector: 'app-renewal',
  imports: [UI, LineFormComponent],
  template: `
    <app-line-form [heading]="kind.renewalTitle" [page]="this">
      @if (item && freeFields.length) {
        <ion-item-divider>{{ '自定义字段 · OTHER_FIELDS' | translate }}</ion-item-divider>
        <div class="orb-card"><app-form [fields]="freeFields" [item]="item" [readonly]="!canWrite" /></div>
      }
    </app-line-form>
  `,
})
export default class RenewalPage extends LinePage<Renewal> implements OnInit {
  private basic = inject(BasicService);
  private injector = inject(Injector);
  @Input({ required: true }) kind!: RenewableKind;
  /** The record that it belongs to; without the renewal's own id a new one is written. */
  @Input() certificate_id?: string;
  @Input() certificate_renewal_id?: string;
  @Input() test_id?: string;
  @Input() test_renewal_id?: string;
  /**
   * The name of the field that holds the renewal's id, such as 'test_renewal_id'; set in
   * ngOnInit().
   */
  key = '';
  fields: Field<Renewal>[] = [];
  freeFields: Field<Renewal>[] = [];

  ngOnInit() {
    const { prefix, remarks, right, freeFields } = this.kind;
    // For tests, 'issuer' becomes 'test_renewal_issuer'.
    const field = (name: string) => `${prefix}_renewal_${name}`;
    this.right = right;
    this.key = field('id');
    this.fields = [
      { key: field('issue_date'), label: 'CERTIFICATE_P.ISSUE_DATE', kind: 'date' },
      { key: field('expiration_date'), label: 'CERTIFICATE_P.EXPIRATION_DATE', kind: 'date' },
      { key: field('review_date'), label: 'CERTIFICATE_P.REVIEW_DATE', kind: 'date' },
      { key: field('issuer'), label: 'CERTIFICATE_P.ISSUER' },
      { key: field('remarks'), label: 'REMARKS', kind: remarks },
      { key: field('saved_by'), label: 'UPDATER', readonly: true },
    ];
    // Turns the customer's definitions into form fields. Number() makes 1 and '1' count alike, and
    // other values mean no. A required field gets 'marked', one that is not gets false.
    this.freeFields = this.basic.getFreefields(freeFields).map(({ name, description, readonly, required, unit }) => ({
      key: name,
      label: description,
      named: true,
      unit,
      readonly: Number(readonly) === 1,
      required: Number(required) === 1 && 'marked',
    }));
  }
  private get service() {
    return this.injector.get(this.kind.service);
  }
  /**
   * Reads test_id or certificate_id, whichever fits the prefix. The const assertion keeps the
   * name's literal type, without which it could not index the page. The id has to come in as an
   * input.
   */
  private get owner() {
    return this[`${this.kind.prefix}_id` as const]!;
  }
  override get ready(): boolean {
    return this.changed;
  }
  protected override get toast() {
    return 'DIALOG.SUCCESSFULLY_SAVED';
  }

  protected async load() {
    const { prefix, renewals } = this.kind;
    const { data } = await this.service.read(this.owner, {}, { cache: 60 });
    const lines: Renewal[] = data[renewals];
    // Without this id a blank renewal takes the place of one from the list.
    const id = this[`${prefix}_renewal_id` as const];
    const item = id ? this.copyOf(lines, id) : this.blank();
    // The owner's id is added under its own name, such as test_id, so that the renewal tells which
    // record it belongs to.
    return { item: { ...item, [`${prefix}_id`]: this.owner }, lines };
  }
  /**
   * No state of a renewal closes it for editing, so this lock never applies.
   */
  protected isLocked(): boolean {
    return false;
  }
  /**
   * Gives each field an entry, the customer's own ones included, so a new renewal has the same
   * names as the form. The id is null and is not among the fixed fields, so their empty strings do
   * not replace it.
   */
  private blank(): Renewal {
    const fields = [...this.fields, ...this.freeFields].map(({ key }) => [key, '']);
    return { [this.key]: null, ...Object.fromEntries(fields) };
  }
  protected add(renewal: Renewal) {
    return this.service.addLine(this.owner, renewal);
  }
  /**
   * The id is taken from the renewal itself and passed separately, since the service addresses the
   * line by owner and id.
   */
  protected update(renewal: Renewal) {
    return this.service.updateLine(this.owner, renewal, renewal[this.key]);
  }
}
