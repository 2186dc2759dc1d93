import { Component, Input, OnInit, ViewChild, inject } from '@angular/core';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Notice } from '../../core/failure';
import { Id } from '../../core/id';
import { words } from '../../core/labels';
import type { PartsDocumentService } from '../../services/parts-document.service';
import { WorkOrderService } from '../../services/records/work-order.service';
import type { Field } from '../../shared/form/field';
import { unreadableIn } from '../../shared/form/number';
import { LinesComponent } from '../../shared/lines/lines.component';
import { idOf, sendEach } from '../../shared/lines/sending';
import { RecordPage } from '../../shared/page/record-page';
import { keyOf } from '../../shared/rows';
import { UI } from '../../shared/ui';
import { isEmpty } from '../../shared/values';
import { rights } from '../rights';
import { IssueService, StockIssue } from './issue.service';
import { ReturnService, StockReturn } from './return.service';

/** A spare part that can become a line. */
interface OfferedPart {
  sp_code: string;
  sp_name: string;
  sp_specification: string;
  unit: string;
  planned?: Id;
  /** How much of it the document holds … */
  taken?: number;
  /** … and can still take. */
  left: number;
  /** As the server lists it, which is how it wants it back. */
  listed: Record<string, unknown>;
}
interface Row extends OfferedPart {
  quantity: Id | null;
}

/** 0.3 - 0.1 is not quite 0.2. */
const exact = (quantity: number): number => Number(quantity.toFixed(6));

/** Several lines at once: the parts that an issue's work order needs, or those of a return's issue. */
@Component({
  selector: 'app-offered-parts',
  imports: [UI, IonFooter],
  template: `
    <app-header [title]="kind.title" />
    @if (kind.searchable) {
      <ion-toolbar><ion-searchbar [placeholder]="'SEARCH' | translate" [(ngModel)]="myInput" /></ion-toolbar>
    }
    <ion-content>
      <app-loading-status [loading_status]="loading_status" [noResult]="item ? !sections.parts.length : null" (clickRetry)="reload()" />
      @if (item && sections.parts.length) {
        <app-lines title="SPARE_PARTS" [rows]="sections.parts" [canEdit]="canWrite" ticks="sp_code" [hide]="isHidden" [fields]="fields">
          <ng-template [rowOf]="sections.parts" let-part>
            <ion-label class="ion-text-wrap">
              <h2>{{ part.sp_code }} {{ part.sp_name }}</h2>
              <p>{{ part.sp_specification }}</p>
              <p>{{ kind.offered | translate }}: {{ part.planned ?? part.left }} {{ part.unit }}</p>
            </ion-label>
          </ng-template>
        </app-lines>
      }
    </ion-content>
    @if (item && canWrite) {
      <ion-footer class="orb-actions">
        <ion-button expand="block" [disabled]="!lines?.ready || !wanted.length" (click)="saveItem()">
          {{ kind.button | translate }} ({{ wanted.length }})
        </ion-button>
      </ion-footer>
    }
  `,
})
export default class OfferedPartsPage extends RecordPage<object, { parts: Row[] }> implements OnInit {
  private issues = inject(IssueService);
  private returns = inject(ReturnService);
  private woService = inject(WorkOrderService);
  @Input() type: 'issue' | 'return' = 'issue';
  /** The document's code. */
  @Input() id = '';
  @ViewChild(LinesComponent) lines?: LinesComponent<Row>;
  myInput = '';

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
      read: async ({ issue_destination, wo_id, issue_location_id }: StockIssue): Promise<OfferedPart[]> => {
        if (Number(issue_destination) !== 0 || !wo_id) return [];
        const { items } = (await this.woService.readPlannedSpareParts(wo_id, issue_location_id!)).data;
        return items.map((listed: any) => {
          const { wo_sp_planned_quantity: planned, sp_unit: unit, to_be_issued2: left } = listed;
          return { ...listed, planned, unit, left, listed };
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
      read: async ({ issue_code }: StockReturn): Promise<OfferedPart[]> => {
        const { items } = (await this.issues.getSpareParts(issue_code!, { itemsPerPage: 1000 })).data;
        return items.map((part) => ({ ...part, left: Number(part.can_be_return), listed: { ...part, sp_id: part.id } }));
      },
      isWanted: (quantity: Id | null) => !isEmpty(quantity), // 0 is something
    },
  };
  get kind() {
    return this.kinds[this.type];
  }
  fields = ({ left, unit }: Row): Field<Row>[] => [
    {
      key: 'quantity',
      label: this.kind.quantity,
      kind: 'number',
      unit,
      min: 0,
      max: this.type === 'return' ? left : undefined,
      required: 'marked',
    },
  ];
  isHidden = ({ sp_code, sp_name }: Row) => !`${sp_code} ${sp_name}`.toLowerCase().includes(this.myInput.trim().toLowerCase());
  /** Ticked, and with a quantity. */
  get wanted(): Row[] {
    return (this.lines?.chosen ?? []).filter(({ quantity }) => this.kind.isWanted(quantity));
  }

  protected override readonly besides = /^left$/; // the quantity says it

  ngOnInit() {
    this.right = rights[this.type];
  }
  protected override isLocked(document: object): boolean {
    return this.kind.service.head(document).status >= 6;
  }
  /** What stands on the document is taken off, and a part of which nothing is left isn't offered. */
  protected async load() {
    const { service, part, read } = this.kind;
    const { item, lines } = await service.open(this.id, { cache: 60 });
    const isOff: Record<string, number> = {};
    const parts = (await read(item)).map((offered) => {
      const name = String(offered.listed[part]);
      const taken = this.takenOf(name, lines);
      const off = Math.min(offered.left, taken - (isOff[name] ?? 0));
      isOff[name] = (isOff[name] ?? 0) + off;
      const left = exact(offered.left - off);
      return { ...offered, taken, left, quantity: left };
    });
    return { item, parts: parts.filter(({ left }) => left > 0) };
  }
  private takenOf(name: string, lines: Record<string, unknown>[]): number {
    const own = lines.filter((line) => String(line[this.kind.part]) === name);
    return exact(own.reduce((sum, line) => sum + Number(line[`${this.type}_qty`] || 0), 0));
  }
  /** A quantity that was typed stays, unless another one is left by now: that is a new offer, and not chosen yet. */
  protected override renew(document: object, sections = this.sections) {
    for (const part of sections.parts) {
      const isSame = (former: Row) => keyOf(former) === keyOf(part) && former.sp_code === part.sp_code && former.left === part.left;
      const shown = this.sections.parts?.find(isSame);
      if (shown) Object.assign(part, { quantity: shown.quantity, unreadable: unreadableIn(shown) });
      else this.lines?.ticked.delete(this.lines.tickOf(part));
    }
    super.renew(document, sections);
  }
  override isFormDirty(): boolean {
    return this.wanted.length > 0;
  }

  saveItem() {
    const { part, service } = this.kind;
    const sent: Record<string, number> = {};
    const add = async ({ listed, quantity, sp_code, sp_name, taken }: Row) => {
      const name = String(listed[part]);
      // That takes a while, in which a colleague may add the same.
      if (Object.keys(sent).length) {
        const { lines } = await service.open(this.id);
        if (this.takenOf(name, lines) !== exact(taken! + (sent[name] ?? 0)))
          throw new Notice('DIALOG.LOOK_AGAIN', [words(sp_code, sp_name)]);
      }
      idOf(await service.addLine(this.id, { ...listed, isChecked: true, [`${this.type}_qty`]: quantity }));
      sent[name] = (sent[name] ?? 0) + Number(quantity);
    };
    const send = async () => {
      if (!this.wanted.length) throw new Notice('DIALOG.LOOK_AGAIN'); // what was ticked is no longer offered so
      await sendEach(this.sections.parts, this.wanted, add, { stops: true });
    };
    return this.act(send, { blocked: () => !this.canWrite, toast: 'DIALOG.SUCCESSFULLY_UPDATED', leaves: true });
  }
}
