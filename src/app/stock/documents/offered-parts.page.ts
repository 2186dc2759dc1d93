import { Component, Input, ViewChild, inject } from '@angular/core';
import { IonFooter } from '@ionic/angular';
import { Id } from '../../core/id';
import type { PartsDocumentService, PartsSections } from '../../services/parts-document.service';
import { WorkOrderService } from '../../services/records/work-order.service';
import type { Field } from '../../shared/form/form.component';
import { LinesComponent } from '../../shared/lines/lines.component';
import { NewLines, sendEach } from '../../shared/lines/sending';
import { RecordPage } from '../../shared/page/record-page';
import { UI } from '../../shared/ui';
import { isEmpty } from '../../shared/values';
import { StockSettings } from '../stock-settings';
import { IssueService, StockIssue } from './issue.service';
import { ReturnService, StockReturn } from './return.service';

/** A spare part that can become a line. */
interface OfferedPart {
  sp_code: string;
  sp_name: string;
  sp_specification: string;
  /** What was planned, or can come back. */
  offered: Id;
  unit: string;
  quantity: Id | null;
  /** As the server lists it, which is how it wants it back. */
  listed: Record<string, unknown>;
  /** It was stored by a try that got no answer. */
  stored?: StoredPart;
}
interface StoredPart {
  id: Id;
  part: unknown;
  line: Record<string, any>;
}
interface Sections extends PartsSections<Record<string, any>> {
  parts: OfferedPart[];
  /** Whose parts these are. */
  partsOf: string;
}

/** Several lines at once: the parts that an issue's work order needs, or those of a return's issue. */
@Component({
  selector: 'app-offered-parts',
  imports: [UI, IonFooter],
  template: `
    <app-header [title]="kind.title" [above]="above" />
    @if (kind.searchable) {
      <ion-toolbar><ion-searchbar [placeholder]="'SEARCH' | translate" [(ngModel)]="myInput" /></ion-toolbar>
    }
    <ion-content>
      <app-loading-status [loading_status]="loading_status" [noResult]="item ? !parts.length : null" (clickRetry)="reload()" />
      @if (item && parts.length) {
        <app-lines title="SPARE_PARTS" [rows]="parts" [canEdit]="canWrite" [ticks]="true" [hide]="isHidden" [fields]="fields">
          <ng-template [rowOf]="parts" let-part>
            <ion-label class="ion-text-wrap">
              <h2>{{ part.sp_code }} {{ part.sp_name }}</h2>
              <p>{{ part.sp_specification }}</p>
              <p>{{ kind.offered | translate }}: {{ part.offered }} {{ part.unit }}</p>
            </ion-label>
          </ng-template>
        </app-lines>
      }
    </ion-content>
    @if (item && canWrite) {
      <ion-footer class="orb-actions">
        <ion-button expand="block" [disabled]="!lines?.ready || !wanted.length" (click)="saveItem()">
          {{ kind.button | translate }} ({{ lines?.chosen?.length ?? 0 }})
        </ion-button>
      </ion-footer>
    }
  `,
})
export default class OfferedPartsPage extends RecordPage<object, Sections> {
  private issues = inject(IssueService);
  private returns = inject(ReturnService);
  private settings = inject(StockSettings);
  private woService = inject(WorkOrderService);
  @Input() type: 'issue' | 'return' = 'issue';
  /** The document's code. */
  @Input() id = '';
  @ViewChild(LinesComponent) lines?: LinesComponent<OfferedPart>;
  myInput = '';
  /** Read once: what the server took stays away. */
  parts: OfferedPart[] = [];

  private kinds = {
    issue: {
      title: 'ISSUES',
      button: 'PR_P.ADD_SPARE_PART_REQUISITION',
      searchable: true,
      offered: 'SP_P.PLANNED_QUANTITY',
      quantity: 'ISSUE_P.QUANTITY',
      service: this.issues as PartsDocumentService,
      /** Names the part in what is offered as well as on the document's lines. */
      part: 'sp_code',
      partsOf: ({ issue_destination, wo_id, issue_location_id }: StockIssue) => [issue_destination, wo_id, issue_location_id],
      read: async ({ issue_destination, wo_id, issue_location_id }: StockIssue): Promise<OfferedPart[]> => {
        if (Number(issue_destination) !== 0 || isEmpty(wo_id)) return [];
        const { items } = (await this.woService.readPlannedSpareParts(wo_id!, issue_location_id!)).data;
        return items.map((listed: any) => {
          const { wo_sp_planned_quantity: offered, sp_unit: unit, to_be_issued2: quantity } = listed;
          return { ...listed, offered, unit, quantity, listed };
        });
      },
      isWanted: (quantity: Id | null) => Number(quantity) > 0,
    },
    return: {
      title: 'RETURN',
      button: 'SAVE',
      searchable: false,
      offered: 'ISSUE_P.QUANTITY',
      quantity: 'RETURN_P.QUANTITY',
      service: this.returns as PartsDocumentService,
      part: 'sp_id',
      partsOf: ({ issue_code }: StockReturn) => [issue_code],
      read: async ({ issue_code }: StockReturn): Promise<OfferedPart[]> => {
        const { items } = (await this.issues.getSpareParts(issue_code!, { itemsPerPage: 1000 })).data;
        return items.map((part) => {
          const { id: sp_id, can_be_return: offered } = part;
          return { ...part, offered, quantity: offered, listed: { ...part, sp_id } };
        });
      },
      isWanted: (quantity: Id | null) => !isEmpty(quantity), // 0 is something
    },
  };
  get kind() {
    return this.kinds[this.type];
  }
  fields = ({ offered, unit }: OfferedPart): Field<OfferedPart>[] => [
    {
      key: 'quantity',
      label: this.kind.quantity,
      kind: 'number',
      unit,
      min: 0,
      max: this.type === 'return' ? Number(offered) : undefined,
      required: 'marked',
    },
  ];
  isHidden = ({ sp_code, sp_name }: OfferedPart) => !`${sp_code} ${sp_name}`.toLowerCase().includes(this.myInput.trim().toLowerCase());
  /** Ticked, and with a quantity. */
  get wanted(): OfferedPart[] {
    return (this.lines?.chosen ?? []).filter(({ quantity }) => this.kind.isWanted(quantity));
  }

  override get canWrite(): boolean {
    return this.userService.getUserRight(this.settings.rights[this.type]) === 2 && this.kind.service.head(this.item ?? {}).status < 6;
  }
  override get above() {
    return [`/stock/${this.type}`, this.id];
  }
  protected async load() {
    const { item, lines, attachments } = await this.kind.service.open(this.id, { cache: 60 });
    const partsOf = String(this.kind.partsOf(item));
    const isSame = this.parts.length && partsOf === this.sections.partsOf;
    return { item, lines, attachments, partsOf, parts: isSame ? this.parts : await this.kind.read(item) };
  }
  override async reload() {
    const { partsOf } = this.sections;
    await super.reload();
    this.parts = this.sections.parts ?? [];
    if (partsOf !== undefined && this.sections.partsOf !== partsOf) this.dialogCtrl.alert('DIALOG.LOOK_AGAIN');
  }
  override isFormDirty(): boolean {
    return this.wanted.length > 0;
  }

  private newLines = new NewLines<StoredPart>({
    key: 'id',
    same: ['part'],
    shown: () => this.stored(this.sections.lines),
    read: async () => this.stored((await this.kind.service.open(this.id)).lines),
  });
  private stored(lines: Record<string, any>[]): StoredPart[] {
    return lines.map((line) => ({ id: line[`${this.type}_details_id`], part: line[this.kind.part], line }));
  }

  async saveItem() {
    const { partsOf } = this.sections;
    if (!(await this.mayStillWrite())) {
      if (!this.canWrite) this.dialogCtrl.alert('DIALOG.LOCKED_MEANWHILE');
      return;
    }
    if (this.sections.partsOf !== partsOf) return; // the user has been told
    const send = () => sendEach(this.parts, this.wanted, (part) => this.send(part), { stops: true });
    await this.act(send, { toast: 'DIALOG.SUCCESSFULLY_UPDATED', leaves: true });
  }
  private async send(offered: OfferedPart) {
    const { service, part: name } = this.kind;
    const { listed, quantity } = offered;
    const part = listed[name];
    const field = `${this.type}_qty`;
    const { id, line } = (offered.stored ??= await this.newLines.find({ part })) ?? {};
    if (!line) await this.newLines.add({ part }, () => service.addSpareParts(this.id, { ...listed, isChecked: true, [field]: quantity }));
    else if (Number(line[field]) !== Number(quantity)) await service.modifySpareParts(this.id, id!, { ...line, [field]: quantity });
  }
}
