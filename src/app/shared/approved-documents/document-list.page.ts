/*
 * Lists the documents of one kind in pages, filtered by the status chosen in the segments. The
 * segment writes `status`, and `list` reads it when it asks the kind's service for rows. A kind
 * without a `path` gets neither links on its rows nor a form for new documents.
 */
import { Component, Injector, Input, inject } from '@angular/core';
import { codeAndName } from '../../core/labels';
import { TranslationService } from '../../core/translation.service';
import { PagedList } from '../list/paged-list';
import { UI } from '../ui';
import type { LifeCycleTile } from './document.service';
import type { DocumentList } from './document-kind';

/** The documents of one kind, the newest first. */
@Component({
  selector: 'app-document-list',
  imports: [UI],
  template: `
    <app-header [heading]="kind.title" />
    <app-list
      [list]="list"
      [form]="kind.path && (kind.newPath ?? kind.path + '/create')"
      [right]="service.page_id"
      [scan]="kind.older ? 'DIALOG.SCAN_QR_CODE_ASSET' : ''"
    >
      <app-segments [list]="list" [segments]="kind.older ? olderSegments : segments" [(value)]="status" />
      <ng-template [rowOf]="list" let-row>
        <ion-item [routerLink]="kind.path ? [kind.path, row.code] : null">
          <ion-label class="ion-text-wrap">
            <h2>{{ kind.text ? translate.name(kind.text(row)) : codeAndName(row) }}</h2>
            <app-badge-status type="life_cycle" [status]="row.status" />
          </ion-label>
        </ion-item>
      </ng-template>
    </app-list>
  `,
})
export default class DocumentListPage {
  private injector = inject(Injector);
  translate = inject(TranslationService);
  @Input({ required: true }) kind!: DocumentList;
  codeAndName = codeAndName;
  /**
   * The empty value is that of the segment for all documents, so the list starts unfiltered.
   */
  status = '';
  /**
   * Must stay above both segment lists: field initialisers run in order, and each of the two
   * spreads this one.
   */
  private asked = [
    { value: 'to_valid', label: '待审核 · WORKFLOW_P.TO_SIGN' },
    { value: 'signed', label: '已审核 · WORKFLOW_P.SIGNED' },
    { value: '0', label: '已创建 · CREATED' },
  ];
  segments = [
    { value: '', label: '所有 · ALL' },
    ...this.asked,
    { value: '5', label: '已提交 · WORKFLOW_P.IN_APPROVAL' },
    { value: '6', label: '已核准 · VALIDATED' },
    { value: '9', label: '已取消 · CANCELLED' },
  ];
  /**
   * Unlike `segments`, these can also filter by declined (1) and withdrawn (2).
   */
  olderSegments = [
    { value: '', label: 'ALL' },
    ...this.asked,
    { value: '1', label: '已驳回 · DECLINED' },
    { value: '2', label: '已撤回 · WORKFLOW_P.WITHDRAWN' },
    { value: '5', label: '审核中 · WORKFLOW_P.IN_APPROVAL' },
    { value: '6', label: '已批准 · VALIDATED' },
    { value: '9', label: '已取消 · CANCELLED' },
  ];
  /**
   * `kind` is an input and not yet set when this field is created; it is read only when a query
   * runs, as is `status`.
   */
  list = new PagedList<LifeCycleTile>((query) => {
    const dir = this.kind.older ? '' : 'DESC'; // the server sorts the older lists
    // `dir` and `status` come after the spread, so they win over values of the same name in
    // `query`. An older kind on the first segment after "all" sends '' and 'to_valid'.
    return this.service.browse({ ...query, dir, status: this.status });
  });

  get service() {
    // The class to inject comes from `kind`, so this can't be read before the input is set.
    return this.injector.get(this.kind.service);
  }
}
