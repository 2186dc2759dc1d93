/*
 * Edits the user's favourites on a copy of the choice. The ids are loaded once HomeService is
 * ready, taps add or remove them here, and only save sends them. The leave guard compares the copy
 * with what was last saved, so both must be set together after loading and saving.
 */
import { Component, OnInit, inject } from '@angular/core';
import { DialogService } from '../core/dialog.service';
import { UserService } from '../core/user.service';
import { UI } from '../shared/ui';
import { FeatureEntry, HomeService, groups } from './home.service';
import { Tile, TilesComponent, featureTile } from './tiles.component';

/**
 * The alert gets this number as an option, but the Chinese text spells out 14 itself, so the two
 * have to be changed together.
 */
const MOST = 14;
const FULL = '最多选择14个\nFAVORITES_FULL';
/** What an empty choice is saved as. */
const NONE_CHOSEN = [10, 13, 63, 26, 12, 16, 17, 18, 19, 45, 23, 36, 24];

/** The choice of the features that stand on the home tab. */
@Component({
  selector: 'app-edit-menu',
  imports: [UI, TilesComponent],
  template: `
    <app-header heading="EDIT_FAVORITES">
      <ion-button (click)="save()">{{ 'SAVE' | translate }}</ion-button>
    </app-header>
    <ion-content>
      <div class="orb-page">
        @if (selected_id.length) {
          <h2 class="orb-heading">{{ 'HOMEPAGE_FAVORITES' | translate }}</h2>
          <app-tiles class="orb-card" [tiles]="favourites" (chosen)="removeIcon($event)" />
        }
        @for (group of groups; track group.title) {
          <h2 class="orb-heading">{{ group.title | translate }}</h2>
          <app-tiles class="orb-card" [tiles]="tiles(group.entries)" (chosen)="selectIcon($event)" />
        }
      </div>
    </ion-content>
  `,
})
export default class EditMenuPage implements OnInit {
  private dialogCtrl = inject(DialogService);
  private home = inject(HomeService);
  private userService = inject(UserService);
  private has = (right: number) => this.userService.getUserRight(right) > 0;

  /** The choice on this page; it counts once it is saved. */
  selected_id: number[] = [];
  private saved: number[] = [];
  /**
   * A group shows if the user has at least one of its offeredBy rights; one without offeredBy is
   * left out.
   */
  readonly groups = groups
    .filter(({ offeredBy }) => offeredBy?.some(this.has))
    .map(({ type, title }) => ({ title, entries: this.home.group(type) }));

  constructor() {
    // Compared as text, so order counts: 3,5 turned into 5,3 by removing and adding 3 again is a
    // change.
    this.dialogCtrl.guard(() => String(this.selected_id) !== String(this.saved));
  }
  async ngOnInit() {
    await this.home.ready;
    // Both names hold one array. That works because selecting and removing build new arrays;
    // changing it in place would hide the edit from the guard.
    this.selected_id = this.saved = this.home.chosen(this.home.selected_id).map(({ id }) => id);
  }

  get favourites(): Tile[] {
    return this.home.chosen(this.selected_id).map((entry) => this.tile(entry, 'remove-circle'));
  }
  tiles(entries: FeatureEntry[]): Tile[] {
    return entries.map((entry) => this.tile(entry, this.selected_id.includes(entry.id) ? undefined : 'add-circle'));
  }
  private tile(entry: FeatureEntry, mark?: string): Tile {
    // Stands after the spread to clear the feature's link, so a tap chooses the tile instead of
    // opening it.
    return { ...featureTile(entry), link: undefined, mark };
  }

  selectIcon({ id }: Tile) {
    if (this.selected_id.includes(id!)) return;
    // With 14 chosen, the next one is refused and the choice stays as it was.
    if (this.selected_id.length >= MOST)
      this.dialogCtrl.stdAlertParam('WORKFLOW_P.WARNING', { message: FULL, option: { most: MOST } }, 'OK');
    else this.selected_id = [...this.selected_id, id!];
  }
  removeIcon({ id }: Tile) {
    this.selected_id = this.selected_id.filter((chosen) => chosen !== id);
  }

  async save() {
    const chosen = this.selected_id.length ? this.selected_id : NONE_CHOSEN;
    // On failure the page stays open with the choice untouched.
    if (!(await this.dialogCtrl.run(() => this.home.saveFavorite(chosen)))) return;
    // Must come before pop, or the guard would still see unsaved changes.
    this.selected_id = this.saved = chosen;
    await this.dialogCtrl.pop();
  }
}
