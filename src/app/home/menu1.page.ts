/*
 * Lists the features by group, leaving out groups whose module the user has no right to, and adds
 * the employee accounts for administrators. Module rights are checked here; the tiles within a
 * group come from HomeService.
 */
import { Component, inject } from '@angular/core';
import { UserService } from '../core/user.service';
import { UI } from '../shared/ui';
import { HomeService, groups } from './home.service';
import { SearchHeaderComponent } from './search-header.component';
import { TilesComponent, featureTile } from './tiles.component';

const employees = { label: 'EMPLOYEES', icon: 'people-outline', link: '/admin/accounts-list' };

/** Every feature that the user may use. */
@Component({
  selector: 'app-menu1',
  imports: [UI, SearchHeaderComponent, TilesComponent],
  template: `
    <app-search-header heading="MORE" [back]="true">
      <ion-button routerLink="/edit-menu">{{ 'EDIT' | translate }}</ion-button>
    </app-search-header>
    <ion-content>
      <div class="orb-page">
        @for (group of groups; track group.title) {
          <h2 class="orb-heading">{{ group.title | translate }}</h2>
          <app-tiles class="orb-card" [tiles]="group.tiles" />
        }
      </div>
    </ion-content>
  `,
})
export default class Menu1Page {
  private home = inject(HomeService);
  private userService = inject(UserService);

  /**
   * Computed once when the page is created, after both services above are injected. The inner
   * groups is the imported table, not this field.
   */
  groups = [
    ...groups
      .filter(({ module }) => this.displayModuleGroup(module))
      .map(({ type, title }) => ({ title, tiles: this.home.group(type).map(featureTile) })),
    ...(this.userService.user.is_admin > 0 ? [{ title: 'EMPLOYEES', tiles: [employees] }] : []),
  ];

  /**
   * Rights are converted with Number first, so "3" and 3 both match module 3; a module absent from
   * user_rights stays hidden.
   */
  displayModuleGroup(module: number): boolean {
    return this.userService.user.user_rights.some(({ m, u }) => Number(m) === module && Number(u) > 0);
  }
}
