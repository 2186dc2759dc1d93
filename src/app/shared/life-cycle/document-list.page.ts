/*
 * Shows the documents of one kind as a paged list, narrowed by the chosen status segment.
 * PagedList calls the loader given to it with a query; the loader adds direction and status and
 * asks the service named by `type`. Changing the segment starts the list again. Whether the kind
 * is an older one decides the segments, the sort direction and whether scanning is offered.
 */
import { Component, Injector, Input, OnInit, inject } from '@angular/core';
import { codeAndName } from '../../core/labels';
import { UserService } from '../../core/user.service';
import { PagedList } from '../list/paged-list';
import { UI } from '../ui';
import type { LifeCycleTile } from './document.service';
import type { DocumentList } from './document-type';

/** The documents of one kind, the newest first. */
@Component({
  selector: 'app-document-list',
  imports: [UI],
  template: `
    <app-header [title]="type.title" />
    <app-list [list]="list" [scan]="type.older ? 'DIALOG.SCAN_QR_CODE_ASSET' : ''">
      @if (canAdd) {
        <ion-buttons slot="end">
          <ion-button [attr.aria-label]="'ADD' | translate" [routerLink]="type.newPath ?? [type.path, 'create']">
            <ion-icon slot="icon-only" name="add" />
          </ion-button>
        </ion-buttons>
      }
      <ion-segment [scrollable]="true" [(ngModel)]="status" (ionChange)="list.initializeList()">
        @for (segment of type.older ? olderSegments : segments; track segment.status) {
          <ion-segment-button [value]="segment.status">{{ segment.label | translate }}</ion-segment-button>
        }
      </ion-segment>
      <ng-template [rowOf]="list" let-row>
        <ion-item [routerLink]="type.path ? [type.path, row.code] : null">
          <ion-label class="ion-text-wrap">
            <h2>{{ type.text?.(row) ?? codeAndName(row) }}</h2>
            <app-badge-status type="life_cycle" [status]="row.status" />
          </ion-label>
        </ion-item>
      </ng-template>
    </app-list>
  `,
})
export default class DocumentListPage implements OnInit {
  private injector = inject(Injector);
  private userService = inject(UserService);
  @Input({ required: true }) type!: DocumentList;
  codeAndName = codeAndName;
  canAdd = false;
  status = '';
  /**
   * Both sets of segments begin with these. They are spread into the fields below, so this one
   * must be initialised before them.
   */
  private asked = [
    { status: 'to_valid', label: '待审核' },
    { status: 'signed', label: '已审核' },
    { status: '0', label: '已创建' },
  ];
  segments = [
    ...this.asked,
    { status: '5', label: '已提交' },
    { status: '6', label: '已核准' },
    { status: '9', label: '已取消' },
    { status: '', label: '所有' },
  ];
  /**
   * The same status can read differently here: '5' is 审核中 in this set but 已提交 in the other, and
   * '6' is 已批准 instead of 已核准.
   */
  olderSegments = [
    ...this.asked,
    { status: '1', label: '已驳回' },
    { status: '2', label: '已撤回' },
    { status: '5', label: '审核中' },
    { status: '6', label: '已批准' },
    { status: '9', label: '已取消' },
    { status: '', label: 'ALL' },
  ];
  /**
   * `type` and `status` are read at each call, not when the list is made: the input isn't set yet
   * at that point, and the segment may change later.
   */
  list = new PagedList<LifeCycleTile>((query) => {
    const dir = this.type.older ? '' : 'DESC'; // the older ones sort by themselves
    // Direction and status come after the spread, so they win over fields of the same name in the
    // query.
    return this.service.browse({ ...query, dir, status: this.status });
  });

  ngOnInit() {
    // This waits for ngOnInit because `type` is an input. The right must be exactly 2, and a kind
    // without a path has no page to add on.
    this.canAdd = !!this.type.path && this.userService.getUserRight(this.service.page_id) === 2;
  }
  private get service() {
    return this.injector.get(this.type.service);
  }
}
