/*
 * Lets the user tick several spare parts, adjust their quantities and add them to an issue or a
 * return in one go. `type` picks an entry of `kinds`, which reads the offered parts and brings
 * them into one shape. `load` drops what is used up or already on the document and turns the rest
 * into rows; the lines component keeps the ticks. `saveItem` then sends each wanted row as a line
 * of its own, in the form the server listed it.
 */
import { Component, Input, OnInit, ViewChild, inject } from '@angular/core';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Id } from '../../core/id';
import type { PartsDocumentService } from '../../services/parts-document.service';
import { WorkOrderService } from '../../services/records/work-order.service';
import type { Field } from '../../shared/form/field';
import { LinesComponent } from '../../shared/lines/lines.component';
import { RecordPage } from '../../shared/page/record-page';
import { DocumentStatus } from '../../shared/parts-documents/document-status';
import { holds, sendEach } from '../../shared/sending';
import { UI } from '../../shared/ui';
import { isEmpty } from '../../shared/values';
import { rights } from '../rights';
import { IssueDestination, IssueService, StockIssue } from './issue.service';
import { ReturnService, StockReturn } from './return.service';

/** A spare part that can become a line. */
interface OfferedPart {
  sp_code: string;
  sp_name: string;
  sp_specification: string;
  unit: string;
  /**
   * Set for issues only. For a return the template shows `left` in its place.
   */
  planned?: Id;
  /** How much of it can still be issued, or come back. */
  left: number;
  /** As the server lists it, which is how it wants it back. */
  listed: Record<string, unknown>;
}
/**
 * An offered part with what the screen needs: a key for its tick and a quantity to edit.
 */
interface Row extends OfferedPart {
  /** The part's code, and which of its rows: an issue may hold a part twice. */
  offer: string;
  /**
   * Starts as all that is left, and can be emptied by the user.
   */
  quantity: Id | null;
}

/** Several lines at once: the parts that an issue's work order needs, or those of a return's issue. */
@Component({
  selector: 'app-offered-parts',
  imports: [UI, IonFooter],
  template: `
    <app-header [heading]="kind.title" />
    @if (kind.searchable) {
      <ion-toolbar><ion-searchbar [placeholder]="'SEARCH' | translate" [(ngModel)]="myInput" /></ion-toolbar>
    }
    <ion-content>
      <app-loading-status [loading_status]="loading_status" [noResult]="item ? !sections.parts.length : null" (clickRetry)="reload()" />
      @if (item && sections.parts.length) {
        <app-lines
          heading="SPARE_PARTS"
          [rows]="sections.parts"
          [canEdit]="canWrite"
          [ticks]="true"
          key="offer"
          [hide]="isHidden"
          [fields]="fields"
        >
          <ng-template [rowOf]="sections.parts" let-part>
            <ion-label class="ion-text-wrap">
              <h2>{{ part.sp_code }} {{ part.sp_name }}</h2>
              <p>{{ part.sp_specification }}</p>
              <p>{{ kind.offered | translate }}: {{ part.planned ?? part.left | quantity }} {{ part.unit }}</p>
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
  /**
   * Undefined until there are parts to show, which is why it is read with `?.` both here and in
   * the template.
   */
  @ViewChild(LinesComponent) lines?: LinesComponent<Row>;
  myInput = '';

  /**
   * What differs between the two uses. Each `read` takes the open document and returns offers of
   * the same shape, so the rest of the page hardly asks which kind it has.
   */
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
        // An issue that goes elsewhere has no planned parts, so the list is empty and nothing is
        // requested.
        if (Number(issue_destination) !== IssueDestination.workOrder || !wo_id) return [];
        const { items } = (await this.woService.readPlannedSpareParts(wo_id, issue_location_id!)).data;
        return items.map((listed: any) => {
          const { wo_sp_planned_quantity: planned, sp_unit: unit, to_be_issued2: left } = listed;
          // The server's fields are spread first and the common names laid over them. `listed`
          // keeps the entry untouched, for sending it back.
          return { ...listed, planned, unit, left, listed };
        });
      },
      // An issue of nothing makes no line, so 0 and an emptied field both leave the row out.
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
        // Asks for up to 1000 lines at once, as this page doesn't load further ones.
        const { items } = (await this.issues.getSpareParts(issue_code!, { itemsPerPage: 1000 })).data;
        // The list calls the spare part's id `id`. It is copied to `sp_id`, the name by which
        // `load` looks for the part on the return's lines and which is sent with the new line.
        return items.map((part) => ({ ...part, left: Number(part.can_be_return), listed: { ...part, sp_id: part.id } }));
      },
      isWanted: (quantity: Id | null) => !isEmpty(quantity), // 0 is something
    },
  };
  get kind() {
    return this.kinds[this.type];
  }
  /**
   * Only a return has an upper limit: with 4 left to come back, `max` is 4. An issue may ask for
   * more than was planned.
   */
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
  /**
   * Looks for the typed text in code and name together, ignoring case and outer spaces. An empty
   * search is found in every text and hides nothing, which is also how it stays for returns, where
   * there is no search bar.
   */
  isHidden = ({ sp_code, sp_name }: Row) => !`${sp_code} ${sp_name}`.toLowerCase().includes(this.myInput.trim().toLowerCase());
  /** Ticked, and with a quantity. */
  get wanted(): Row[] {
    // Before the lines are rendered nothing is chosen and the list is empty.
    return (this.lines?.chosen ?? []).filter(({ quantity }) => this.kind.isWanted(quantity));
  }

  ngOnInit() {
    // Not possible in a field or the constructor, as `type` is an input and gets its value later.
    this.right = rights[this.type];
  }
  /**
   * Once the document is validated no line can be added.
   */
  protected override isLocked(document: object): boolean {
    return this.kind.service.head(document).status >= DocumentStatus.validated;
  }
  /** A part that stands on the document already isn't offered: its quantity is changed there. */
  protected async load() {
    const { service, part, read } = this.kind;
    const { item, lines } = await service.open(this.id, { cache: 60 });
    // Filters before the rows are numbered, so `nth` counts only the parts that are offered.
    const offered = (await read(item)).filter(({ left, listed }) => left > 0 && !holds(lines, part, listed[part] as Id));
    // Counts the earlier offers with the same code. Codes A, B, A get the keys "A 0", "B 0" and "A
    // 1", so both rows of A can be ticked on their own.
    const nth = (sp_code: string, at: number) => offered.slice(0, at).filter((other) => other.sp_code === sp_code).length;
    const parts = offered.map((row, at) => ({ ...row, offer: `${row.sp_code} ${nth(row.sp_code, at)}`, quantity: row.left }));
    return { item, parts };
  }
  /** A quantity that was typed stays with its offer. */
  protected override renew(document: object, sections = this.sections) {
    // Has to run before `super.renew`, while `this.sections` still holds the rows on the screen.
    // On the first load there are none, and the quantities from `load` stay.
    for (const part of sections.parts) {
      const shown = this.sections.parts?.find(({ offer }) => offer === part.offer);
      if (shown) part.quantity = shown.quantity;
    }
    super.renew(document, sections);
  }
  override isFormDirty(): boolean {
    // A ticked row with a quantity is the unsaved work here; the document itself isn't edited on
    // this page.
    return this.wanted.length > 0;
  }

  saveItem() {
    // The quantity goes under the document's own field name: for a return that is `return_qty`. It
    // comes last, so it wins over a field of that name in `listed`.
    const add = ({ listed, quantity }: Row) =>
      this.kind.service.addLine(this.id, { ...listed, isChecked: true, [`${this.type}_qty`]: quantity });
    // Wrapped in a function so that nothing is sent until `act` calls it.
    const send = () => sendEach(this.sections.parts, this.wanted, add, { stops: true });
    // `blocked` is a function too, so the right and the ticks are checked when `act` asks and not
    // when the button is drawn.
    return this.act(send, { blocked: () => !this.canWrite || !this.wanted.length, toast: 'DIALOG.SUCCESSFULLY_UPDATED', leaves: true });
  }
}
