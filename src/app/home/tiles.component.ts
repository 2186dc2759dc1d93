import { Component, EventEmitter, Input, Output } from '@angular/core';
import { IONIC } from '../core/ionic';
import { FeatureEntry } from './home.service';

/** One way to somewhere, or one number. */
export interface Tile {
  label: string;
  /** The feature to which it leads. */
  id?: number;
  /** The name of an icon of the framework, or the address of one of ours. */
  icon?: string;
  /** Shown large in the icon's place. */
  value?: unknown;
  /** The number should be 0: another one shows in red. */
  late?: boolean;
  badge?: unknown;
  link?: string;
  query?: Record<string, string>;
  /** An icon that says what a tap does where it leads nowhere. */
  mark?: string;
}

export const shown = (tiles: [when: unknown, tile: Tile][]): Tile[] => tiles.filter(([when]) => when).map(([, tile]) => tile);

export const featureTile = ({ id, label, url, router }: FeatureEntry): Tile => ({ id, label, icon: url, link: router });

/** Every grid of the home area: icons under each other in rows, or cards with a number or an icon. */
@Component({
  selector: 'app-tiles',
  imports: [IONIC],
  host: { '[class.cards]': 'cards', '[style.--columns]': 'columns' },
  styles: `
    /* As many in a row as told, fewer where long words would break, but never one alone. */
    :host {
      --gap: 0px;
      --least: min(9.4ch + 2px, 50% - var(--gap));
      --most: var(--columns, 4);
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(max(var(--least), (100% - (var(--most) - 1) * var(--gap)) / var(--most)), 1fr));
      gap: var(--gap);
      font-size: var(--orb-small);
    }
    :host(.cards) {
      --gap: var(--orb-3);
      --least: min(10.2ch + 22px, 50% - var(--gap));
    }
    :host(.orb-card) {
      display: grid;
      padding: var(--orb-1);
    }
    @media (min-width: 700px) {
      :host {
        --columns: 6;
      }
    }
    button {
      position: relative;
      display: flex;
      flex-direction: column;
      align-items: center;
      gap: 6px;
      min-height: 76px;
      padding: var(--orb-2) 1px;
      border: 0;
      border-radius: 10px;
      background: none;
      color: inherit;
      font: inherit;
      text-align: center;
      -webkit-tap-highlight-color: transparent;
    }
    button:active:enabled {
      background: color-mix(in srgb, currentcolor 10%, transparent);
    }
    ion-icon {
      flex: none;
      font-size: 28px;
    }
    .label {
      max-width: 100%;
      line-height: 1.3;
      white-space: pre-line;
      hyphens: auto;
      overflow-wrap: break-word;
    }
    .mark {
      position: absolute;
      top: 2px;
      right: 8px;
      font-size: 20px;
    }
    :host(.cards) button {
      align-items: flex-start;
      justify-content: space-between;
      min-height: 96px;
      padding: 10px;
      border: 1px solid var(--orb-line);
      border-radius: var(--orb-radius);
      background: var(--orb-surface);
      text-align: start;
    }
    :host(.cards) ion-badge {
      position: absolute;
      top: var(--orb-3);
      right: var(--orb-3);
    }
    .value {
      min-height: 1.2em;
      font-size: var(--orb-title);
      font-weight: 700;
      line-height: 1.2;
      font-variant-numeric: tabular-nums;
    }
    /* Large letters: one in a row, with its name beside the icon, where long words fit. */
    @container (width < 14rem) {
      :host {
        grid-template-columns: 1fr;
      }
      button,
      :host(.cards) button {
        flex-direction: row;
        align-items: center;
        justify-content: flex-start;
        gap: var(--orb-3);
        min-height: 56px;
        padding: var(--orb-2) var(--orb-3);
        text-align: start;
      }
      .mark,
      ion-badge,
      :host(.cards) ion-badge {
        position: static;
        flex: none;
        margin-inline-start: auto;
      }
    }
  `,
  template: `
    @for (tile of tiles; track tile.label) {
      <button
        type="button"
        [disabled]="!tile.link && !chosen.observed"
        [routerLink]="tile.link ?? null"
        [queryParams]="tile.query"
        [attr.aria-pressed]="chosen.observed ? tile.mark !== 'add-circle' : null"
        (click)="chosen.emit(tile)"
      >
        @if (tile.icon) {
          <ion-icon [icon]="tile.icon" />
        } @else {
          <span class="value" [class.orb-text-error]="tile.late && !!tile.value">{{ tile.value }}</span>
        }
        <span class="label">{{ tile.label | translate }}</span>
        @if (tile.badge) {
          <ion-badge color="danger">{{ tile.badge }}</ion-badge>
        }
        @if (tile.mark) {
          <ion-icon class="mark" [name]="tile.mark" />
        }
      </button>
    }
  `,
})
export class TilesComponent {
  @Input({ required: true }) tiles!: Tile[];
  /** How many stand in a row. By default as many as are hit well with gloves. */
  @Input() columns?: number;
  @Input() cards = false;
  @Output() chosen = new EventEmitter<Tile>();
}
