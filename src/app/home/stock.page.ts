/*
 * Renders the stock tab as up to two grids of tiles. The first holds counters picked by the user's
 * `homepage` number, the second the features that the home service returns for `ORDER`. Both are
 * getters over the services' current state, so they are worked out again at each change detection
 * and the page keeps no copy of its own.
 */
import { Component, OnInit, inject } from '@angular/core';
import { UserService } from '../core/user.service';
import { UI } from '../shared/ui';
import { counterTile } from './counters';
import { HomeService } from './home.service';
import { SearchHeaderComponent } from './search-header.component';
import { Tile, TilesComponent, featureTile } from './tiles.component';

/** By role: the manager's numbers, and the stock keeper's lists. */
const counters: Record<number, string[]> = {
  1: ['sp_to_purchase?type=list', 'sp_shortage?type=list'],
  3: ['sp_to_purchase', 'sp_shortage'],
};
/** What is looked for most stands first. */
const ORDER = [14, 6, 16, 17, 18, 19, 45, 34, 35];

@Component({
  selector: 'app-tab-3',
  imports: [UI, SearchHeaderComponent, TilesComponent],
  styles: `
    app-tiles {
      margin-bottom: var(--orb-4);
    }
  `,
  template: `
    <app-search-header heading="STOCK" />
    <ion-content>
      <div class="orb-page">
        @if (counters.length) {
          <app-tiles [cards]="true" [columns]="2" [tiles]="counters" />
        }
        <app-tiles [cards]="true" [columns]="2" [tiles]="tiles" />
      </div>
    </ion-content>
  `,
})
export default class Tab3Page implements OnInit {
  private home = inject(HomeService);
  private userService = inject(UserService);

  /**
   * Angular does not wait for what this returns. The page renders first with whatever the home
   * service already holds.
   */
  ngOnInit() {
    return this.home.loadHomepage();
  }
  /**
   * Inside, `counters` is the constant above, not this getter. A `homepage` of 3 gives two tiles;
   * one without an entry, such as 2, gives an empty list, and the template leaves the grid out.
   */
  get counters(): Tile[] {
    return (counters[this.userService.user.homepage] ?? []).map((p) => counterTile(p, this.home.dashboard));
  }
  get tiles(): Tile[] {
    return this.home.chosen(ORDER).map(featureTile);
  }
}
