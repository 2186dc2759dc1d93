/*
 * Shows one list of requests, picked by the `type` input, with tabs that narrow it by status.
 * `PagedList` fetches through the callback given to it, which reads `type` and the selected tab at
 * the moment of the call. The 'cancelled' list takes its own path throughout: another service
 * call, no tabs, another detail page and one fixed badge. The other lists share a single call and
 * differ in their `page_type`.
 */
import { Component, Input, inject } from '@angular/core';
import { WorkOrderStatus } from '../services/records/work-order';
import { PictureComponent } from '../shared/files/picture.component';
import { PagedList } from '../shared/list/paged-list';
import { UI } from '../shared/ui';
import { DECLINED, RequestTile, requestStatus } from './request';
import { RequestSettings } from './request-settings';
import { RqService } from './request.service';

/** The lists by their place in the address: title, and what the server calls them. */
const lists: Record<string, { title: string; page_type: string }> = {
  all: { title: 'MR_P.ALL', page_type: '' },
  my: { title: 'MR_P.MY', page_type: 'my_mr' },
  'pre-validate': { title: 'MR_P.TO_PREVALID', page_type: 'to_preval' },
  validate: { title: 'MR_P.TO_VALID', page_type: 'to_val' },
  cancelled: { title: 'MR_P.DECLINED', page_type: '' },
};

@Component({
  selector: 'app-request-list',
  imports: [UI, PictureComponent],
  template: `
    <app-header [heading]="kind.title" />
    <app-list [list]="list" scan="DIALOG.SCAN_QR_CODE_ASSET">
      @if (type !== 'cancelled') {
        <app-segments [list]="list" [segments]="segments" [(value)]="mr_status_tab" />
      }
      <ng-template [rowOf]="list" let-row>
        <ion-item button [routerLink]="[page, row.id]">
          @if (row.has_pic === 1) {
            <app-picture slot="end" [path]="row.path" />
          }
          <ion-label class="ion-text-wrap">
            <h2>{{ row.id }} {{ row.name }}</h2>
            <p>{{ row.asset }}</p>
            <div class="orb-badges">
              <span class="orb-note">{{ row.time | convertDatetime: 'date_time_s' }}</span>
              <div class="orb-badges">
                @if (row.priority_name) {
                  <span class="orb-badge orb-badge-own" [style.--colour]="row.priority_color">{{ row.priority_name }}</span>
                }
                @if (row.can_confirm) {
                  <span class="orb-badge orb-badge-warning">{{ 'WO_P.WO_FINISHED_TO_BE_CONFIRMED' | translate }}</span>
                }
                @if (row.wo_status === CONFIRMED) {
                  <span class="orb-badge orb-badge-success">{{ 'WO_P.WO_CONFIRMED' | translate }}</span>
                }
                @let status = statusObject(row);
                <span class="orb-badge orb-badge-{{ status.color }}">{{ row.status }} {{ status.buttonLabel | translate }}</span>
              </div>
            </div>
          </ion-label>
        </ion-item>
      </ng-template>
    </app-list>
  `,
})
export default class RequestListPage {
  /**
   * The template can reach only members of the class, so the imported enum value is held here for
   * the comparison with `row.wo_status`.
   */
  readonly CONFIRMED = WorkOrderStatus.confirmed;
  private rqService = inject(RqService);
  @Input() type?: string;
  /**
   * `value` is what goes out as `mr_status_tab`. The pre-validated tab exists only where the
   * settings have that step, which is decided once, when the page is created.
   */
  segments = [
    { value: '0', label: 'CREATED', count: 'nb_status_0' },
    ...(inject(RequestSettings).preValidates ? [{ value: '1', label: 'PRE_VALIDATED', count: 'nb_status_1' }] : []),
    { value: '6', label: 'VALIDATED', count: 'nb_status_6' },
    { value: 'finished', label: 'FINISHED', count: 'nb_finished' },
    { value: '', label: 'ALL', count: 'nb_all' },
  ];
  /**
   * The empty value belongs to the ALL segment, so the page opens on all statuses.
   */
  mr_status_tab = '';

  /**
   * The input isn't set yet when this field is initialised. `type` and the tab must therefore be
   * read inside the callback and not captured outside it.
   */
  list = new PagedList<RequestTile>((query) => {
    const { mr_status_tab } = this;
    if (this.type === 'cancelled') return this.rqService.browseMrCancelled({ ...query, mr_status: '' });
    // `page_type` and the tab stand after the spread, so they win over entries of the same name in
    // `query`.
    return this.rqService.browse({ ...query, page_type: this.kind.page_type, mr_status_tab });
  });

  get kind() {
    // A missing or unknown type gives an empty heading and an empty `page_type`, the same query as
    // 'all' would send.
    return lists[this.type ?? ''] ?? { title: '', page_type: '' };
  }
  get page(): string {
    return this.type === 'cancelled' ? '/request/request-view-cancelled' : '/request/request-view';
  }
  /**
   * On the cancelled list the row's own status isn't consulted for colour and label, though the
   * template still prints its text beside them.
   */
  statusObject({ status }: RequestTile) {
    return this.type === 'cancelled' ? DECLINED : requestStatus(status);
  }
}
