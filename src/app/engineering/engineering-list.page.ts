/*
 * Shows one of seven kinds of engineering records in a common list, chosen by the `type` input. A
 * table holds how each kind is queried, labelled and opened and, for some, where a new one is
 * written. Template and list reach that table through the `kind` getter, so they follow `type` at
 * the moment of use. Projects and documents also get filter buttons, whose choice enters the query
 * through `filter`. Their labels come from `StatusCatalog` for projects and from the list's
 * `extra` for documents.
 */
import { Component, Input, inject } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import type { Id } from '../core/id';
import { codeAndName, words } from '../core/labels';
import { TranslationService } from '../core/translation.service';
import { UserService } from '../core/user.service';
import { FileTransferService } from '../services/device/file-transfer';
import { DocumentsService } from '../services/records/documents.service';
import { ErrMessageService } from '../services/records/error-message.service';
import { MpService } from '../services/records/maintenance-plan.service';
import { StatusCatalog } from '../services/records/status';
import type { ListReply } from '../services/resource';
import { PageQuery, PagedList } from '../shared/list/paged-list';
import { UI } from '../shared/ui';
import { ProjectsService } from './projects/projects.service';
import { MpGroupService } from './records/plan-groups';
import { TgService } from './records/task-groups';
import { TasksService } from './records/tasks';
import { rights } from './rights';

/**
 * A new name here needs an entry in `kinds` as well; the `Record` type there stops the build until
 * it has one.
 */
export type EngineeringListKind = 'error-messages' | 'tasks' | 'task-groups' | 'plans' | 'plan-groups' | 'projects' | 'documents';

interface Kind {
  title: string;
  browse(query: PageQuery): Promise<ListReply>;
  /**
   * Rows differ from kind to kind and are typed `any`, so the compiler won't notice a misspelt
   * field in `text`, `notes` or `open`.
   */
  text(row: any): string;
  /** Further lines, each with its label. */
  notes?(row: any): [label: string, text: string][];
  /** What a tap does. */
  open(row: any): unknown;
  /** Where a new one is written, and the user right that it takes. */
  add?: { path: string; right: number };
  /**
   * A text key for the list's `scan` input. Kinds that leave it out pass an empty string there.
   */
  scan?: string;
}

/** What maintenance engineering keeps, one list for each kind. */
@Component({
  selector: 'app-engineering-list',
  imports: [UI],
  template: `
    <app-header [title]="kind.title" />
    <app-list [list]="list" [scan]="kind.scan ?? ''">
      @if (kind.add && canAdd) {
        <ion-buttons slot="end">
          <ion-button [attr.aria-label]="'ADD' | translate" [routerLink]="kind.add.path">
            <ion-icon slot="icon-only" name="add" />
          </ion-button>
        </ion-buttons>
      }
      @if (segments.length) {
        <ion-segment [scrollable]="true" [(ngModel)]="filter" (ionChange)="list.initializeList()">
          @for (segment of segments; track segment.value) {
            <ion-segment-button [value]="segment.value">{{ segment.label }}</ion-segment-button>
          }
          <ion-segment-button value="">{{ 'ALL' | translate }}</ion-segment-button>
        </ion-segment>
      }
      <ng-template [rowOf]="list" let-row>
        <ion-item button [detail]="true" (click)="kind.open(row)">
          <ion-label class="ion-text-wrap">
            <h2>{{ kind.text(row) }}</h2>
            @for (note of kind.notes?.(row); track $index) {
              @if (note[1]) {
                <p>{{ note[0] && (note[0] | translate) + ': ' }}{{ note[1] }}</p>
              }
            }
            @if (type === 'projects') {
              <app-badge-status type="project" [status]="row.status" />
            }
          </ion-label>
        </ion-item>
      </ng-template>
    </app-list>
  `,
})
export default class EngineeringListPage {
  private documents = inject(DocumentsService);
  private errorMessages = inject(ErrMessageService);
  private files = inject(FileTransferService);
  private nav = inject(NavController);
  private planGroups = inject(MpGroupService);
  private plans = inject(MpService);
  private projects = inject(ProjectsService);
  private taskGroups = inject(TgService);
  private tasks = inject(TasksService);
  private translate = inject(TranslationService);
  private userService = inject(UserService);
  @Input() type: EngineeringListKind = 'plans';
  /** The chosen status of projects, or type of documents. */
  filter = '';

  /**
   * The entries are arrow functions, so `this.filter` and `this.documentTypes` are read when a
   * query runs, not when the table is built.
   */
  private kinds: Record<EngineeringListKind, Kind> = {
    'error-messages': {
      title: 'ERROR_MESSAGE_P.LIST',
      browse: (query) => this.errorMessages.browse({ ...query, data_type: 'select' }),
      text: ({ label }) => label,
      open: ({ id }) => this.go('error-message', id),
      add: { path: '/engineering/error-message-create', right: rights.errorMessages },
    },
    tasks: {
      title: 'TASKS',
      browse: (query) => this.tasks.browse({ ...query, data_type: 'select' }),
      text: ({ label }) => label,
      notes: ({ category, details }) => [
        ['TASK_P.FAMILY', category],
        ['DETAILS', details],
      ],
      open: ({ id }) => this.go('tasks', id),
      add: { path: '/engineering/tasks-create', right: rights.tasks },
    },
    'task-groups': {
      title: 'MENU.TASK_GROUP',
      browse: (query) => this.taskGroups.browse({ ...query, data_type: 'select' }),
      text: ({ label }) => label,
      open: ({ id }) => this.go('tasks-group', id),
      add: { path: '/engineering/tasks-group-create', right: rights.taskGroups },
    },
    plans: {
      title: 'MAINTENANCE_PLAN',
      browse: (query) => this.plans.browse({ ...query, data_type: '' }),
      text: codeAndName,
      // With an empty label the template leaves out the colon too: asset "Press 4" shows as just
      // that, while a task's category has its translated label in front. A row without an asset
      // gets no line.
      notes: ({ asset }) => [['', asset]],
      // Plans and projects are addressed by code, the other kinds that open a page by an id. The
      // two aren't interchangeable in the address.
      open: ({ code }) => this.go('maintenance-plans', code),
      scan: 'DIALOG.SCAN_QR_CODE_ASSET',
    },
    'plan-groups': {
      title: 'MENU.MP_GROUPS',
      browse: (query) => this.planGroups.browse({ ...query, data_type: 'select' }),
      text: ({ mp_group_id, mp_group_name }) => words(mp_group_id, mp_group_name),
      open: ({ mp_group_id }) => this.go('mp-groups', mp_group_id),
      add: { path: '/engineering/mp-groups-create', right: rights.planGroups },
    },
    projects: {
      title: 'PROJECTS',
      // `dir` stands after the spread, so it wins over a direction that the query brings along.
      // Under "ALL" the status is an empty string.
      browse: (query) => this.projects.browse({ ...query, dir: 'DESC', project_status: this.filter }),
      text: codeAndName,
      open: ({ code }) => this.go('projects', code),
      add: { path: '/engineering/projects', right: rights.projects },
    },
    documents: {
      title: 'DOCUMENTS',
      browse: (query) => {
        const get_type = this.documentTypes.length ? undefined : 1; // they are told once
        return this.documents.browse({ ...query, data_type: 'select', document_type: this.filter, get_type });
      },
      text: ({ label }) => label,
      notes: ({ ext }) => [['TYPE', ext]],
      open: ({ code, ext }) => this.files.downloadDocument(code, ext),
    },
  };
  /**
   * The arrow function looks `kind` up at each query. Reading it once here would tie the list to
   * the default "plans", because Angular sets the input only after the fields are initialized.
   */
  list = new PagedList((query) => this.kind.browse(query));

  get kind(): Kind {
    return this.kinds[this.type];
  }
  /**
   * Holds only for kinds with `add`: the template tests `kind.add` first, and for plans or
   * documents this getter would throw without that test. A page missing from the user's rights
   * counts as 0, so the button stays hidden.
   */
  get canAdd(): boolean {
    return this.userService.getUserRight(this.kind.add!.right) === 2;
  }
  private get documentTypes(): { code: string; name: string }[] {
    // Before a reply has brought types there is nothing under this key. The empty array lets the
    // query see length 0 and ask for them.
    return this.list.extra['document_types'] ?? [];
  }
  /**
   * The template reads this anew at each change detection and gets a fresh array. Tracking by
   * `value` lets Angular keep the existing buttons. An empty array hides the whole segment, "ALL"
   * included.
   */
  get segments(): { value: string; label: string }[] {
    if (this.type === 'documents') return this.documentTypes.map((type) => ({ value: type.code, label: codeAndName(type) }));
    if (this.type !== 'projects') return [];
    // `Object.entries` gives the catalog's keys as strings, which fits `filter` and goes out as
    // `project_status`. Labels are translated on each read, not stored.
    return Object.entries(StatusCatalog['project']).map(([value, { name }]) => ({ value, label: this.translate.instant(name) }));
  }
  private go(page: string, record: Id) {
    // Passed as separate parts, the record is encoded as one piece of the path: a code such as
    // "A/1" stays a single segment, where a joined string would split it in two.
    return this.nav.navigateForward(['/engineering', page, record]);
  }
}
