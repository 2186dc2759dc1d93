/*
 * Shows one of five lists of work orders and lets the user open, download, confirm or staff them.
 * The route's `id` becomes `type`, which decides the title, the buttons and the `page_type` sent
 * to the server. The loader given to `PagedList` reads filter, sorting, segment and location at
 * the moment it is called, so a change has to be stored first and `initializeList()` called after
 * it. A tap on a row depends on the mode: download, batch or plain opening. `sync` adds what lies
 * on the phone: downloaded copies, work orders without a number and statuses still waiting.
 */
import { Component, Input, OnInit, inject } from '@angular/core';
import { Router } from '@angular/router';
import { IonFooter } from '@ionic/angular/ion-footer';
import { DialogService } from '../../core/dialog.service';
import { Id } from '../../core/id';
import { UserService } from '../../core/user.service';
import { Api } from '../../services/api';
import { SyncWorkorderService } from '../../services/offline/sync-workorder.service';
import { workOrderStatus } from '../../services/records/status';
import { WorkOrderStatus } from '../../services/records/work-order';
import { WorkOrderService } from '../../services/records/work-order.service';
import { PictureComponent } from '../../shared/files/picture.component';
import { PagedList } from '../../shared/list/paged-list';
import { SyncBarComponent } from '../../shared/offline/sync-bar.component';
import { holds } from '../../shared/sending';
import { UI } from '../../shared/ui';
import { AddEmployeesComponent } from '../execution/add-employees.component';
import { WorkOrderSettings } from '../work-order-settings';
import { LocationComponent } from './location.component';
import { ListFilter, WorkOrderChoices, WorkOrderSorting, WorkOrderTile, plannedFor } from './work-order-lists';
import { WorkOrderConfirmMultiPage } from './work-order-confirm-multi.page';
import { WorkOrderFilterButtonComponent } from './work-order-filter-button.component';
import { WorkOrderSortingComponent } from './work-order-sorting.component';

const titles: Record<string, string> = {
  all: 'WO_P.ALL',
  i_created: 'WO_P.I_CREATED',
  execute: 'WO_P.TO_EXECUTE',
  responsible: 'WO_P.MY_RESPONSIBLE',
  confirm: 'WO_P.TO_CONFIRM',
};

/** Work orders in five lists: all, created by the user, for him to execute, to answer for, and to confirm. */
@Component({
  selector: 'app-work-order-list',
  imports: [UI, IonFooter, PictureComponent, SyncBarComponent, WorkOrderFilterButtonComponent, WorkOrderSortingComponent],
  styles: `
    app-work-order-sorting > * {
      flex: none;
      margin: 0;
    }
  `,
  template: `
    <app-header [heading]="title" />
    <app-list [list]="list" scan="DIALOG.SCAN_QR_CODE_ASSET">
      <ion-buttons slot="end">
        <app-work-order-filter-button [active]="filter.isActive" (saved)="filter.take(); list.initializeList()" />
      </ion-buttons>
      <app-segments [list]="list" [segments]="plannedFor" [(value)]="list_type" />
      <app-work-order-sorting [sorting]="sorting" (changed)="sort()">
        @if (type === 'execute') {
          <ion-button
            size="small"
            [fill]="downloadMode ? 'solid' : 'outline'"
            [color]="downloadMode ? 'danger' : 'primary'"
            [attr.aria-pressed]="downloadMode"
            (click)="downloadMode = !downloadMode"
          >
            {{ (downloadMode ? 'PATROL.STOP_DOWNLOAD_WO' : 'PATROL.DOWNLOAD_WO') | translate }}
          </ion-button>
        }
        @if (canBatch) {
          <ion-button size="small" [fill]="batchMode ? 'solid' : 'outline'" [attr.aria-pressed]="batchMode" (click)="toggleBatch()">
            {{ (batchMode ? 'WO_P.STOP_BATCH_MODE' : 'WO_P.SELECT_BATCH') | translate }}
          </ion-button>
        }
        @if (type !== 'confirm') {
          <ion-button
            size="small"
            [fill]="filter.unfinishedOnly ? 'solid' : 'outline'"
            [attr.aria-pressed]="filter.unfinishedOnly"
            (click)="filter.toggleUnfinished(); list.initializeList()"
            >{{ '仅看未完成\\nWO_P.UNFINISHED_ONLY' | translate }}</ion-button
          >
        }
      </app-work-order-sorting>
      @if (list.loading_status > 1 && sync.copies.ids.length) {
        <ion-button expand="block" fill="clear" (click)="showDownloaded()">{{ 'PATROL.DISPLAY_OFF_LINE_WO' | translate }}</ion-button>
      }
      <ion-list>
        @for (wo of sync.queue.unnumbered; track wo.wo_id) {
          <ion-item button [routerLink]="['/maintenance/work-order-not-synced', wo.wo_id]">
            <ion-icon slot="start" name="cloud-offline-outline" color="warning" />
            <ion-label class="ion-text-wrap">
              <h2>{{ wo.record.wo_name }}</h2>
              <p>{{ wo.record.asset }}</p>
              <span class="orb-badge orb-badge-warning">{{ 'PATROL.NOT_SYNCED' | translate }}</span>
            </ion-label>
          </ion-item>
        }
      </ion-list>
      <ng-template [rowOf]="list" let-row>
        @let ticked = batchMode ? chosen.includes(row.wo_id) : undefined;
        <ion-item button [detail]="!batchMode && !downloadMode" [pressed]="ticked" (click)="tap(row)">
          @if (batchMode) {
            <ion-icon slot="start" class="orb-mark" [name]="ticked ? 'checkbox' : 'square-outline'" />
          }
          @if (sync.copies.ids.includes(row.wo_id)) {
            <ion-icon
              slot="start"
              aria-hidden="false"
              name="cloud-done-outline"
              color="success"
              [attr.aria-label]="'PATROL.WORK_ORDER_DOWNLOADED' | translate"
            />
          } @else if (downloadMode) {
            <ion-icon slot="start" name="cloud-download-outline" />
          }
          @if (row.has_pic === 1) {
            <app-picture slot="end" [path]="row.path" />
          }
          <ion-label class="ion-text-wrap">
            <h2>{{ row.wo_id }} {{ row.wo_name }}</h2>
            <p>{{ row.asset_code }} {{ row.asset_name }}</p>
            <p>{{ '位置 · LOCATION' | translate }}: {{ row.location }}</p>
            <div class="orb-badges">
              <span class="orb-note">{{ row.time | convertDatetime: 'date_time_s' }}</span>
              <div class="orb-badges">
                @if (row.took_over_two_hours) {
                  <span class="orb-badge orb-badge-danger">{{ '超过两小时未完成\\nWO_P.OVER_TWO_HOURS' | translate }}</span>
                }
                @if (row.priority_name) {
                  <span class="orb-badge orb-badge-own" [style.--colour]="row.priority_color">{{ row.priority_name }}</span>
                }
                @let status = statusObject(row);
                @if (status) {
                  <span class="orb-badge orb-badge-{{ status.color }}">{{ status.code }} {{ status.buttonLabel | translate }}</span>
                }
              </div>
            </div>
          </ion-label>
        </ion-item>
      </ng-template>
    </app-list>
    @if (batchMode) {
      <ion-footer class="orb-actions" [style.visibility]="chosen.length ? 'visible' : 'hidden'">
        @if (type === 'confirm') {
          <ion-button expand="block" (click)="confirmChosen()">{{ 'WO_P.CONFIRM_BATCH' | translate }} ({{ chosen.length }})</ion-button>
        } @else {
          <ion-button expand="block" (click)="addEmployees()"
            >{{ '添加人员 · SELECT_AN_EMPLOYEE' | translate }} ({{ chosen.length }})</ion-button
          >
        }
      </ion-footer>
    }
    <app-sync-bar (synced)="list.doRefresh()" />
  `,
})
export default class WorkOrderListPage implements OnInit {
  private api = inject(Api);
  private settings = inject(WorkOrderSettings);
  private dialogCtrl = inject(DialogService);
  private router = inject(Router);
  private userService = inject(UserService);
  private woService = inject(WorkOrderService);
  sync = inject(SyncWorkorderService);
  /** Which of the five lists; a missing one is "all". */
  @Input() id?: string;

  plannedFor = plannedFor;
  list_type = 'all';
  /**
   * Starts with an empty query and follows the shared choices only when `take()` is called, so a
   * filter saved elsewhere doesn't change this list between two of its pages.
   */
  filter = new ListFilter(inject(WorkOrderChoices));
  sorting = new WorkOrderSorting();
  /**
   * Stays false until the user touches the sorting; up to then no `order` and `dir` are sent,
   * although `sorting` already holds defaults for both.
   */
  private sorted = false;
  /**
   * 0 until a location is picked in `ngOnInit()`, and sent along with each request in either case.
   */
  private location_id: Id = 0;

  downloadMode = false;
  batchMode = false;
  /** Ids of the selected rows, in the order of their selection. */
  chosen: Id[] = [];

  /**
   * Runs for each page that is asked for. Nothing is cached here, so pages loaded one after the
   * other fit together only if filter, sorting and segment stay the same or the list is started
   * anew.
   */
  list = new PagedList<WorkOrderTile>(({ p, itemsPerPage, q }) => {
    const { order, dir, type_type } = this.sorting;
    return this.woService.browse({
      p,
      itemsPerPage,
      q,
      page_type: this.type,
      ...this.filter.query,
      jsPage: this.userService.jsPage,
      location_id: this.location_id,
      with_location: 1,
      type_type,
      list_type: this.list_type,
      ...(this.sorted ? { order, dir } : {}),
    });
  });

  get type(): string {
    return this.id || 'all';
  }
  get title(): string {
    // An id that isn't in the table gets the title of "all", while `type` still hands the id
    // itself to the server.
    return titles[this.type] ?? titles['all'];
  }
  get canBatch(): boolean {
    // Comes before the other conditions: where confirming goes with a rating, even the "confirm"
    // list has no batch mode. Otherwise that list has it at once, and "all" has it only if the
    // workflow step for planning gives exactly 1.
    if (this.settings.confirmsWithRating) return false;
    const { steps } = this.settings;
    return (
      this.type === 'confirm' ||
      (this.type === 'all' && this.userService.getJsWorkflow(steps.plan, this.userService.pages.work_orders) === 1)
    );
  }

  async ngOnInit() {
    // Has to come before the first request, which would otherwise go out with the empty query that
    // `ListFilter` starts with.
    this.filter.take();
    if (this.type !== 'all') return;
    // Only "all" asks for a location. If the dialog closes without one, `location_id` stays 0 and
    // the list isn't started anew from here.
    const chosen = await this.dialogCtrl.open<{ location_id: Id }>(LocationComponent);
    if (!chosen) return;
    this.location_id = chosen.location_id;
    this.list.initializeList();
  }

  /** The status with what waits on the phone; a cancelled work order shows none. */
  statusObject({ wo_id, status }: WorkOrderTile) {
    const code = this.sync.statusOf(wo_id, status);
    return code === WorkOrderStatus.cancelled ? undefined : { code, ...workOrderStatus(code) };
  }

  sort() {
    // Has to be set before the list starts anew, or the first request would still go out without
    // the order just chosen.
    this.sorted = true;
    this.list.initializeList();
  }

  tap({ wo_id }: WorkOrderTile) {
    // Download mode stays on after a tap, so several rows can be fetched one after the other. The
    // download isn't awaited here.
    if (this.downloadMode) return void this.sync.copies.download(wo_id);
    if (!this.batchMode) return void this.router.navigate(['/maintenance/work-order-execute', wo_id]);
    // Makes a new array each time and adds at the end, which keeps the order of selection: with 4
    // and 8 chosen, a tap on 4 leaves 8, and another tap gives 8, 4.
    this.chosen = this.chosen.includes(wo_id) ? this.chosen.filter((id) => id !== wo_id) : [...this.chosen, wo_id];
  }
  toggleBatch() {
    this.batchMode = !this.batchMode;
    // Emptied on the way in and on the way out, so that no selection from an earlier round is
    // carried into a later batch.
    this.chosen = [];
  }
  /** One call confirms all or none, and what is confirmed leaves the list: as long as one of them stands there, the rest stays chosen. */
  async confirmChosen() {
    const { api, chosen, dialogCtrl, list } = this;
    const { writes } = api;
    // The rows as they stood before the refresh. They are needed at the end to tell a row that has
    // left the list from one that wasn't loaded in the first place.
    const before = list.items;
    const isConfirmed = await dialogCtrl.open(WorkOrderConfirmMultiPage, { wo_ids: chosen });
    // `writes` was read before the dialog opened. If `api.writes` is still the same, there is
    // nothing to refresh, and the selection stays for another try.
    if (writes === api.writes) return;
    // Emptied before the refresh, which hides the footer, so the same batch can't be confirmed a
    // second time while the list is loading.
    this.chosen = [];
    await dialogCtrl.run(() => list.doRefresh());
    const isListed = (id: Id) => holds(list.items, 'wo_id', id);
    // Without a clear yes from the dialog the new list decides. Say 5, 7 and 9 were chosen and 9
    // was not among the loaded rows before: if 5 is still listed and 7 is gone, 5 and 9 stay
    // chosen, because the absence of 9 proves nothing. If none of the three is listed, the
    // selection stays empty.
    if (!isConfirmed && chosen.some(isListed)) this.chosen = chosen.filter((id) => isListed(id) || !holds(before, 'wo_id', id));
  }
  addEmployees() {
    // Hands over the ids in the order of selection; afterwards batch mode and selection stay as
    // they are.
    return this.dialogCtrl.open(AddEmployeesComponent, { wo_ids: this.chosen });
  }

  /** The list itself can't be read: what was downloaded stands in for it. */
  async showDownloaded() {
    // The copies are read side by side but keep the order of the ids. If one read fails,
    // `Promise.all` fails too, and the list keeps what it shows.
    const copies = await Promise.all(this.sync.copies.ids.map((id) => this.sync.copies.read(id)));
    // A copy that can't be found, or that has no item, gives no row instead of an empty one.
    const rows = copies.flatMap((copy) => copy?.data.item ?? []);
    // The fields of a copy are renamed to those of a row. `has_pic` and `path` are left out, so no
    // picture is shown, and `took_over_two_hours` is set to false, so the badge for it doesn't
    // appear either.
    this.list.show(
      rows.map(({ wo_id, wo_name, wo_status, wo_schedule_time, asset_code, asset_name, location, priority }) => ({
        wo_id: wo_id!,
        wo_name,
        status: wo_status!,
        time: wo_schedule_time,
        asset_code,
        asset_name,
        location,
        priority_name: priority,
        took_over_two_hours: false,
      })),
    );
  }
}
