/*
 * Lists employees by scope, speciality and search text, and hands back one person or several.
 * `several` decides the course: with it, taps collect rows in `selections` and the footer button
 * dismisses with that array of whole rows; without it, a tap dismisses with `{ id, label }`. Both
 * segments start the list over, and the request function reads `scope`, `spe_id` and `query` when
 * it runs. `selections` is kept apart from the list, so a new filter doesn't touch it.
 */
import { Component, Input, OnInit, inject } from '@angular/core';
import { IonModalToken } from '@ionic/angular/common';
import { IonFooter } from '@ionic/angular/ion-footer';
import { BasicService } from '../../core/basic.service';
import { DialogService } from '../../core/dialog.service';
import { Id } from '../../core/id';
import { IONIC } from '../../core/ionic';
import { EmployeeService } from '../../services/records/employee.service';
import { ListComponent } from '../list/list.component';
import { PagedList } from '../list/paged-list';
import { RowDirective } from '../list/row.directive';
import { HeaderComponent } from '../page/header.component';
import { EmployeeWorkOrdersModalComponent } from './employee-work-orders.component';

/** For what the people are chosen: the server narrows the list by it. */
export interface EmployeeQuery {
  /** The document step, when its next approver is chosen. */
  workflow?: number;
  /** Only people who may be responsible. */
  resp?: boolean;
  /** Only people who may work on work orders. */
  in_wo?: boolean;
  /** The work order whose asset narrows the list, if the user likes; null where there is none yet. */
  wo_id?: Id | null;
  /** Anything but "normal" asks before it hands back. */
  type?: string;
  /**
   * Sent only when one person is chosen, as is `valid_id`; with `several` both are left out.
   */
  role_range?: string;
  /**
   * Goes to the server as `ur`, too. Where it is missing, choosing several sends `ur: 2`, choosing
   * one sends it undefined.
   */
  page_id?: number;
  valid_id?: number;
}
/**
 * `on_line` draws the online mark when it is exactly 1; a `nb_wo` other than 0 adds the button
 * that opens the person's work orders.
 */
interface EmployeeRow {
  id: Id;
  label: string;
  code: string;
  on_line: number;
  nb_wo: number;
}

@Component({
  selector: 'app-select-user-modal',
  imports: [IONIC, IonFooter, HeaderComponent, ListComponent, RowDirective],
  styles: `
    ion-text {
      font-size: 10px;
      vertical-align: middle;
    }
  `,
  template: `
    <app-header heading="EMPLOYEE">
      @if (several) {
        <ion-button [color]="allChosen ? 'danger' : undefined" (click)="selectAll()">
          {{ (allChosen ? '取消全选 · CLEAR' : '全选 · ALL') | translate }}
        </ion-button>
      }
    </app-header>
    <app-list [list]="list">
      <ion-segment [scrollable]="true" [(ngModel)]="scope" (ionChange)="list.initializeList()">
        <ion-segment-button value="user">{{ 'IN_MY_SCOPE' | translate }}</ion-segment-button>
        @if (inAsset) {
          <ion-segment-button value="asset">{{ 'IN_ASSET_SCOPE' | translate }}</ion-segment-button>
        }
        <ion-segment-button value="all">{{ 'ALL' | translate }}</ion-segment-button>
      </ion-segment>
      <ion-segment [scrollable]="true" [(ngModel)]="spe_id" (ionChange)="list.initializeList()">
        @for (speciality of specialities; track speciality.id) {
          <ion-segment-button [value]="speciality.id">{{ speciality.name }}</ion-segment-button>
        }
        <ion-segment-button value="0">{{ 'ALL_SPECIALITY' | translate }}</ion-segment-button>
      </ion-segment>
      <ng-template [rowOf]="list" let-row>
        <div class="orb-row">
          <ion-item
            button
            [detail]="false"
            [disabled]="isOut(row)"
            [pressed]="several ? isChosen(row) : undefined"
            (click)="selectItem(row)"
          >
            @if (several) {
              <ion-icon slot="start" class="orb-mark" [name]="isChosen(row) ? 'checkbox' : 'square-outline'" />
            }
            <ion-label class="ion-text-wrap">
              {{ row.label }}
              @if (row.on_line === 1) {
                <ion-text color="success" role="img" [attr.aria-label]="'ONLINE' | translate">⬤</ion-text>
              }
            </ion-label>
          </ion-item>
          @if (row.nb_wo) {
            <ion-button fill="outline" size="small" (click)="employeeWos(row)">
              {{ row.nb_wo }} {{ 'WORK_ORDERS_SHORT' | translate }}
            </ion-button>
          }
        </div>
      </ng-template>
    </app-list>
    @if (several) {
      <ion-footer class="orb-actions orb-chosen">
        <div class="orb-scroll">
          @for (employee of selections; track employee.id) {
            <button type="button" class="orb-chip" (click)="selectItem(employee)">
              <span class="orb-hidden">{{ 'DELETE' | translate }}</span> {{ employee.label }} <ion-icon name="close" />
            </button>
          }
        </div>
        <ion-button expand="block" (click)="dialog.dismiss(selections)">{{ 'ADD' | translate }} ({{ selections.length }})</ion-button>
      </ion-footer>
    }
  `,
})
export class SelectUserModalComponent implements OnInit {
  dialog = inject(IonModalToken);
  dialogCtrl = inject(DialogService);
  private employees = inject(EmployeeService);
  @Input() query: EmployeeQuery = {};
  @Input() several = false;
  /** Who can't be chosen: they have it already. */
  @Input() except: Id[] = [];

  specialities = inject(BasicService).basic_data.specialities;
  scope = 'user';
  /**
   * The text "0" stands for all specialities; it has to equal the value of the last segment
   * button, or none is marked at the start.
   */
  spe_id: Id = '0';
  inAsset = true;
  /** Chosen people stay chosen whatever is searched afterwards. */
  selections: EmployeeRow[] = [];
  /**
   * Which way `selectAll` works next; it is flipped there and nowhere else.
   */
  allChosen = false;
  list = new PagedList<EmployeeRow>(({ p, itemsPerPage, q }) => {
    const { workflow, wo_id, resp = false, in_wo = false, valid_id, role_range, page_id } = this.query;
    const scope = { p, itemsPerPage, q, workflow, spe_id: this.spe_id, wo_id, scope: this.scope, data_type: 'select', resp, in_wo };
    return this.employees.browse(
      this.several ? { ...scope, ur: page_id ?? 2, with_wo: 1 } : { ...scope, page_id, ur: page_id, valid_id, with_wo: 1, role_range },
    );
  });

  /**
   * Tells a missing `wo_id` from an empty one: `{}` shows the asset scope, `{ wo_id: 12 }` shows
   * it, `{ wo_id: null }` hides it. The inputs are set by now, which they aren't while the fields
   * are initialised.
   */
  ngOnInit() {
    this.inAsset = !('wo_id' in this.query) || !!this.query.wo_id;
  }

  /**
   * Compared as text, so that 7 in `except` also shuts out a row whose id is "7".
   */
  isOut(row: EmployeeRow) {
    return this.except.some((id) => String(id) === String(row.id));
  }
  isChosen(row: EmployeeRow) {
    return this.selections.some((employee) => employee.id === row.id);
  }
  /**
   * Chips in the footer call this as well; their person is chosen already, so the tap takes them
   * out. `selections` gets a new array each time instead of being changed in place.
   */
  async selectItem(row: EmployeeRow) {
    if (this.several) {
      this.selections = this.isChosen(row) ? this.selections.filter((e) => e.id !== row.id) : [...this.selections, row];
      return;
    }
    const { type = 'normal' } = this.query;
    // A missing `type` counts as "normal" and hands back without a question. If the user declines,
    // the modal stays open for another choice.
    if (type !== 'normal' && !(await this.dialogCtrl.ask('DIALOG.ARE_YOU_SURE', { header: 'CONFIRM' }))) return;
    this.dialog.dismiss({ id: row.id, label: row.label });
  }
  /**
   * Adds the rows that the list holds at this moment and skips those already chosen, so nobody is
   * in twice: 3 chosen, 20 listed, 2 of them among the chosen, makes 3 + 18 = 21. Clearing drops
   * everyone, people found by earlier searches included.
   */
  selectAll() {
    this.selections = this.allChosen ? [] : [...this.selections, ...this.list.items.filter((row) => !this.isChosen(row))];
    this.allChosen = !this.allChosen;
  }
  /**
   * Opens on top of this modal and isn't waited for; what has been chosen stays as it is.
   */
  employeeWos(item: EmployeeRow) {
    this.dialogCtrl.open(EmployeeWorkOrdersModalComponent, { item });
  }
}
