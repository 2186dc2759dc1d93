import { Component, inject } from '@angular/core';
import { Router } from '@angular/router';
import { UI } from '../shared/ui';
import { HomeService } from './home.service';

/** Areas that the menu calls something else. */
const areas: Record<string, string> = { admin: 'EMPLOYEES', collaboration: 'NOTIFICATIONS', operation: 'MENU.LIFE_CYCLE' };

const areaTitle = (path: string) => {
  const [, area = ''] = path.split('/');
  return areas[area] ?? `MENU.${area.toUpperCase()}`;
};

/** Stands where a feature of the menu has no pages yet. */
@Component({
  selector: 'app-not-built',
  imports: [UI],
  styles: `
    div {
      display: flex;
      flex-direction: column;
      align-items: center;
      gap: var(--orb-4);
      padding: 96px var(--orb-5);
      text-align: center;
      color: var(--orb-quiet);
    }
    ion-icon {
      font-size: 48px;
    }
  `,
  template: `
    <app-header [title]="title" />
    <ion-content>
      <div>
        <ion-icon [icon]="entry?.url ?? 'construct-outline'" />
        {{ 'DIALOG.NOT_BUILT_YET' | translate }}
      </div>
    </ion-content>
  `,
})
export default class NotBuiltPage {
  private path = String(inject(Router).currentNavigation()?.finalUrl).split('?')[0];
  /** The feature whose list was asked for. */
  entry = [...inject(HomeService).pages.values()].find(({ router }) => router.join('/') === this.path);
  title = this.entry?.label ?? areaTitle(this.path);
}
