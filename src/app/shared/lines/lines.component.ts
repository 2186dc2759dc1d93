import { Component, ContentChild, EventEmitter, Input, Output, QueryList, ViewChildren } from '@angular/core';
import { IONIC } from '../../core/ionic';
import { Fields, isComplete } from '../form/field';
import { FormComponent } from '../form/form.component';
import { RowDirective } from '../list/row.directive';
import { LineFieldsComponent, SaveField } from './line-fields.component';

/**
 * A titled group of rows inside a record page, with their count. A button shows when its event is listened to, and the user
 * may write. Where the rows have no template, what stands inside shows in their place.
 */
@Component({
  selector: 'app-lines',
  imports: [IONIC, FormComponent, LineFieldsComponent],
  styles: `
    :host {
      display: block;
    }
    .title {
      display: flex;
      flex: 1;
      align-items: center;
      gap: var(--orb-2);
      min-height: 44px;
      padding: 0;
      background: none;
      color: inherit;
      font: inherit;
      text-align: start;
      overflow-wrap: anywhere;
    }
    .title ion-icon {
      flex: none;
      font-size: 22px;
    }
    ion-item-divider ion-checkbox {
      display: flex;
      align-items: center;
      min-height: 44px;
      margin-inline-end: var(--orb-4);
    }
    ion-item ion-checkbox::part(label) {
      white-space: normal;
    }
    .orb-card {
      margin-top: 0;
    }
    /* A row and its fields are one. */
    .edited {
      background-image: none;
    }
    .edited ion-item {
      --min-height: 44px;
    }
    app-form,
    app-line-fields {
      display: block;
      margin-top: calc(-1 * var(--orb-2));
    }
    .ticks app-form {
      padding-inline-start: 38px;
    }
  `,
  template: `
    <ion-item-divider>
      @if (section === undefined) {
        <span class="title">
          {{ heading | translate }}{{ counted }}
          @if (reading) {
            <ion-spinner />
          }
        </span>
      } @else {
        <button class="title" [attr.aria-expanded]="isOpen" (click)="sectionChange.emit(isOpen ? '' : heading)">
          <ion-icon [name]="isOpen ? 'chevron-down-outline' : 'chevron-forward-outline'" />
          {{ heading | translate }}{{ counted }}
        </button>
      }
      @if (canEdit) {
        @if (ticks && rows.length) {
          <ion-checkbox
            slot="end"
            labelPlacement="start"
            [checked]="allTicked"
            [indeterminate]="!allTicked && !!chosen.length"
            (ionChange)="tickAll()"
          >
            {{ 'SELECT_ALL' | translate }}
          </ion-checkbox>
        }
        @if (scan.observed) {
          <ion-button slot="end" fill="clear" [attr.aria-label]="'TASK_P.SCAN' | translate" (click)="scan.emit()">
            <ion-icon slot="icon-only" name="scan" />
          </ion-button>
        }
        @if (add.observed) {
          <ion-button slot="end" fill="clear" (click)="add.emit()">
            <ion-icon slot="start" name="add" />
            {{ 'ADD' | translate }}
          </ion-button>
        }
      }
    </ion-item-divider>
    @if (isOpen || saveField) {
      <div [hidden]="!isOpen">
        @if (rowTemplate && rows.length) {
          <div class="orb-card" [class.ticks]="ticks">
            @for (row of rows; track keyOf(row) ?? $index) {
              <div [hidden]="hide?.(row)">
                <div class="orb-row" [class.edited]="fields">
                  <ion-item [button]="opens" [detail]="opens" (click)="opens && open.emit(row)">
                    @if (ticks && canEdit) {
                      <ion-checkbox justify="start" labelPlacement="end" [checked]="ticked.has(keyOf(row))" (ionChange)="tick(row)">
                        <ng-container *ngTemplateOutlet="rowTemplate.template; context: { $implicit: row }" />
                      </ion-checkbox>
                    } @else {
                      <ng-container *ngTemplateOutlet="rowTemplate.template; context: { $implicit: row }" />
                    }
                  </ion-item>
                  @if (canEdit && remove.observed && !fixed) {
                    <ion-button fill="clear" [attr.aria-label]="'DELETE' | translate" (click)="remove.emit(row)">
                      <ion-icon slot="icon-only" name="trash-outline" />
                    </ion-button>
                  }
                </div>
                @if (fields && saveField) {
                  <app-line-fields [line]="row" [fields]="fields" [saveField]="saveField" [readonly]="!canEdit" />
                } @else if (fields) {
                  <app-form [fields]="fields" [item]="row" [readonly]="!canEdit" />
                }
              </div>
            }
          </div>
        }
        <ng-content />
      </div>
    }
  `,
})
export class LinesComponent<Row extends object> {
  @Input({ required: true }) heading!: string;
  @Input({ required: true }) rows!: readonly Row[];
  /** How many there are, where `rows` holds only some. */
  @Input() count?: number;
  @Input() canEdit = false;
  /** The rows are being read anew: one that was just saved may be missing. */
  @Input() reading = false;
  /** Rows can be added, but neither opened nor deleted. */
  @Input() fixed = false;
  @Output() add = new EventEmitter<void>();
  @Output() scan = new EventEmitter<void>();
  @Output() open = new EventEmitter<Row>();
  @Output() remove = new EventEmitter<Row>();
  @ContentChild(RowDirective) rowTemplate?: RowDirective<Row>;

  /** Lets the group fold: the heading of the one that is open. Groups of a page that share it open one at a time. */
  @Input() section?: string;
  @Output() sectionChange = new EventEmitter<string>();

  /** Rows that a search leaves out; they stay ticked. */
  @Input() hide?: (row: Row) => boolean;
  /** Lets the user tick rows: see `chosen`. */
  @Input() ticks = false;
  /** The field that tells one row from another, where they are ticked or edited. */
  @Input() key?: keyof Row;
  /** What can be edited in place. The page sends the rows, unless `saveField` sends each value as it is entered. */
  @Input() fields?: Fields<Row>;
  @Input() saveField?: SaveField<Row>;
  /** With `saveField`: the form of each row. */
  @ViewChildren(LineFieldsComponent) edited?: QueryList<LineFieldsComponent<Row>>;
  ticked = new Set<unknown>();

  /** How many rows there are, behind the heading. A group that holds something else counts nothing. */
  get counted(): string {
    return this.rowTemplate ? ` (${this.count ?? this.rows.length})` : '';
  }
  get isOpen(): boolean {
    return this.section === undefined || this.section === this.heading;
  }
  get opens(): boolean {
    return this.open.observed && !this.fixed;
  }

  /** The ticked rows, also those that don't show. */
  get chosen(): Row[] {
    return this.rows.filter((row) => this.ticked.has(this.keyOf(row)));
  }
  /** Some are ticked, and none of them lacks a value or is beyond its limits. */
  get ready(): boolean {
    const { chosen, fields = [] } = this;
    return chosen.length > 0 && chosen.every((row) => isComplete(fields, row));
  }
  get allTicked(): boolean {
    return this.chosen.length === this.rows.length;
  }
  keyOf(row: Row): unknown {
    return this.key && String(row[this.key]);
  }
  tick(row: Row) {
    const key = this.keyOf(row);
    if (!this.ticked.delete(key)) this.ticked.add(key);
  }
  tickAll() {
    this.ticked = new Set(this.allTicked ? [] : this.rows.map((row) => this.keyOf(row)));
  }
}
