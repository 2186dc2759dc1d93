import { Component, ElementRef, Input, OnChanges, ViewChild, inject } from '@angular/core';
import type { HttpErrorInfo } from '../../core/failure';
import { Id } from '../../core/id';
import type { Fields } from '../form/form.component';
import type { SaveField } from '../lines/line-fields.component';
import { LinesComponent } from '../lines/lines.component';
import { isSame } from '../lines/sending';
import type { RecordPage } from '../page/record-page';
import { UI } from '../ui';
import type { CheckItem, CheckListService } from './check-list.service';

/** Points to check. Each answer is stored as it is given; its mark stands there once the server has it. */
@Component({
  selector: 'app-check-items',
  host: { '[attr.title]': 'null' }, // it is no tooltip
  imports: [UI],
  template: `
    <app-lines
      key="id"
      [title]="title"
      [rows]="rows"
      [canEdit]="canEdit"
      [fields]="fields"
      [saveField]="save"
      [page]="page"
      (sends)="follow($event)"
    >
      <ng-template [rowOf]="rows" let-row>
        <ion-label class="ion-text-wrap">
          <h2>{{ row.item }}</h2>
          <p>{{ row.standard }}</p>
        </ion-label>
        @if (sending.has(row.id)) {
          <ion-spinner slot="end" />
        } @else if (isUnsaved(row)) {
          <ion-icon
            slot="end"
            name="cloud-offline-outline"
            color="warning"
            aria-hidden="false"
            [attr.aria-label]="'PATROL.NOT_SYNCED' | translate"
          />
        } @else if (stored.get(row.id)?.result === 1) {
          <ion-icon slot="end" name="checkmark-circle" color="success" aria-hidden="false" [attr.aria-label]="'是 · YES' | translate" />
        } @else if (stored.get(row.id)?.result === 0) {
          <ion-icon slot="end" name="close-circle" color="danger" aria-hidden="false" [attr.aria-label]="'否 · NO' | translate" />
        }
      </ng-template>
    </app-lines>
  `,
})
export class CheckItemsComponent implements OnChanges {
  private host: HTMLElement = inject(ElementRef).nativeElement;
  @Input({ required: true }) page!: Pick<RecordPage<object>, 'readAgain'>;
  @Input({ required: true }) title!: string;
  @Input({ required: true }) rows!: CheckItem[];
  @Input() canEdit = false;
  @Input({ required: true }) service!: CheckListService;
  /** The document's. */
  @Input({ required: true }) code!: string;
  @ViewChild(LinesComponent) private lines!: LinesComponent<CheckItem>;
  /** The lines as the server has them. */
  stored = new Map<Id, CheckItem>();
  /** What was sent in vain, as it stood here then. */
  private unsent = new Map<Id, CheckItem>();
  /** Lines that wait for a reply. */
  sending = new Set<Id>();

  fields: Fields<CheckItem> = (line) => [
    {
      key: 'result',
      label: '验收结果 · RESULT',
      kind: 'choice',
      options: [
        { id: 1, label: '是 · YES' },
        { id: 0, label: '否 · NO' },
      ],
      hidden: !this.canEdit, // its mark tells
      after: () => this.askWhy(line),
    },
    { key: 'remark', label: '备注', required: line.result === 0 && 'marked', hidden: !this.canEdit && !line.remark },
  ];

  ngOnChanges() {
    this.stored = new Map(this.rows.map((line) => [line.id, { ...line }]));
  }
  /** The row itself doesn't tell: what was typed comes back into it only after a new reading is drawn. */
  isUnsaved({ id }: CheckItem): boolean {
    const unsent = this.canEdit && this.unsent.get(id); // else he has heard of it
    return !!unsent && !this.isStored(unsent);
  }
  private isStored(line: CheckItem): boolean {
    return isSame(line, this.stored.get(line.id)!, ['result', 'remark']);
  }
  async follow({ row: { id }, done }: { row: CheckItem; done: Promise<boolean> }) {
    this.sending.add(id);
    await done;
    this.sending.delete(id);
    this.unsent.delete(id);
    const line = this.rows.find((row) => row.id === id);
    if (line && !this.isStored(line)) this.unsent.set(id, { ...line });
  }
  save: SaveField<CheckItem> = async (line, field) => {
    const { id, [field]: value } = line;
    await this.service
      .patchLine(this.code, line, field as 'result' | 'remark', value)
      .catch((e) => this.lookFor({ ...line, [field]: value }, field, e));
    this.stored.set(id, { ...this.stored.get(id)!, [field]: value });
  };
  /** What got no answer may be stored all the same. */
  private async lookFor(sent: CheckItem, field: keyof CheckItem, e: HttpErrorInfo) {
    const lines = e.noAnswer ? (await this.service.open(this.code).catch(() => undefined))?.lines : undefined;
    if (!lines?.some((line) => line.id === sent.id && line[field] === sent[field])) throw e;
  }
  /** Whoever says no tells why. */
  private askWhy(line: CheckItem) {
    if (line.result !== 0 || line.remark) return;
    this.host.querySelectorAll('app-line-fields')[this.rows.indexOf(line)].querySelector('textarea')?.focus();
  }

  isFormDirty(): boolean {
    return this.lines.isFormDirty();
  }
  areStored(): Promise<boolean> {
    return this.lines.areStored();
  }
}
