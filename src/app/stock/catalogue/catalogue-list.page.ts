/*
 * Lists the records of one catalogue kind and links to their pages. What differs between kinds
 * comes from the type input: the service, the query's data_type, the text of a row and the
 * addresses. The add button depends on the user's right for that kind.
 */
import { Component, Injector, Input, OnInit, inject } from '@angular/core';
import { UserService } from '../../core/user.service';
import { PictureComponent } from '../../shared/files/picture.component';
import { PagedList } from '../../shared/list/paged-list';
import { UI } from '../../shared/ui';
import { Catalogue } from './catalogue';

/** All articles, or all profiles of repairables. */
@Component({
  selector: 'app-article-list',
  imports: [UI, PictureComponent],
  template: `
    <app-header [title]="type.title" />
    <app-list [list]="list">
      @if (canWrite) {
        <ion-buttons slot="end">
          <ion-button [attr.aria-label]="'ADD' | translate" [routerLink]="'/stock/' + type.path + '-create'">
            <ion-icon slot="icon-only" name="add" />
          </ion-button>
        </ion-buttons>
      }
      <ng-template [rowOf]="list" let-row>
        @let shown = type.row(row);
        <ion-item [routerLink]="['/stock/' + type.path, shown.code]">
          <ion-label class="ion-text-wrap">
            <h2>{{ shown.text }}</h2>
            <p>{{ shown.note }}</p>
          </ion-label>
          @if (shown.path) {
            <app-picture slot="end" [path]="shown.path" />
          }
        </ion-item>
      </ng-template>
    </app-list>
  `,
})
export default class CatalogueListPage implements OnInit {
  private injector = inject(Injector);
  private userService = inject(UserService);
  @Input({ required: true }) type!: Catalogue;
  canWrite = false;
  /**
   * The service is looked up inside the callback because type isn't set yet when fields are
   * initialised. data_type comes after the spread, so it wins over one in the query.
   */
  list = new PagedList((query) => this.injector.get(this.type.service).browse({ ...query, data_type: this.type.data_type }));

  ngOnInit() {
    // Level 2 is required here; any other value hides the add button.
    this.canWrite = this.userService.getUserRight(this.type.right) === 2;
  }
}
