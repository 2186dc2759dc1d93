/*
 * Shows the tools as a paged list, each with a badge for issued or in stock, and filters them by
 * their last movement. The segment writes its value to `toolStatus` and then restarts the list,
 * whose query reads that field. Users who may write also get a button for adding a tool.
 */
import { Component, inject } from '@angular/core';
import { UserService } from '../../core/user.service';
import { PictureComponent } from '../../shared/files/picture.component';
import { PagedList } from '../../shared/list/paged-list';
import { UI } from '../../shared/ui';
import { rights } from '../rights';
import { ToolMovementNature, ToolService } from './tool.service';

/** All tools, and which of them are there. */
@Component({
  selector: 'app-tool-list',
  imports: [UI, PictureComponent],
  template: `
    <app-header title="MENU.TOOLS" />
    <app-list [list]="list">
      @if (canWrite) {
        <ion-buttons slot="end">
          <ion-button [attr.aria-label]="'ADD' | translate" routerLink="/stock/tool-create">
            <ion-icon slot="icon-only" name="add" />
          </ion-button>
        </ion-buttons>
      }
      <ion-segment [scrollable]="true" [(ngModel)]="toolStatus" (ionChange)="list.initializeList()">
        <ion-segment-button value="mine">{{ 'TOOL_P.I_TOOK' | translate }}</ion-segment-button>
        <ion-segment-button value="0">{{ 'TOOL_P.ISSUED' | translate }}</ion-segment-button>
        <ion-segment-button value="1">{{ 'TOOL_P.IN_STOCK' | translate }}</ion-segment-button>
        <ion-segment-button value="">{{ 'ALL' | translate }}</ion-segment-button>
      </ion-segment>
      <ng-template [rowOf]="list" let-row>
        <ion-item [routerLink]="['/stock/tool', row.code]">
          @if (row.base64) {
            <app-picture slot="end" [path]="row.base64" />
          }
          <ion-label class="ion-text-wrap">
            <h2>{{ row.code }} {{ row.name }}</h2>
            @if (+row.mvt === issued) {
              <span class="orb-badge orb-badge-danger">{{ 'TOOL_P.ISSUED' | translate }}</span>
            } @else {
              <span class="orb-badge orb-badge-success">{{ 'TOOL_P.IN_STOCK' | translate }}</span>
            }
          </ion-label>
        </ion-item>
      </ng-template>
    </app-list>
  `,
})
export default class ToolListPage {
  private toolService = inject(ToolService);
  /**
   * Level 2 of the right is what allows writing here. It is read once, when the page is created.
   */
  canWrite = inject(UserService).getUserRight(rights.tools) === 2;
  /**
   * Templates can't see imported names, so the enum's value is offered as a field. The row's `mvt`
   * is turned into a number before the strict comparison, since "0" would not equal 0.
   */
  issued = ToolMovementNature.issue;
  /** What happened to them last; "mine": the user has them. */
  toolStatus = '';
  /**
   * `toolStatus` is read inside the function, so each request takes the value of that moment;
   * passing the value itself would freeze the first filter. "0" and "1" are the natures issue and
   * return.
   */
  list = new PagedList((query) => this.toolService.browse({ ...query, tool_movement_nature: this.toolStatus, with_base64: 1 }));
}
