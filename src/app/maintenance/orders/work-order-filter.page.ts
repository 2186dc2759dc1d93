/*
 * Lets the user pick types, priorities, specialities, statuses and a span of creation dates, and
 * keeps them in one of two shared stores, picked by `page`. `ngOnInit()` copies the stored choices
 * into sections of chips, and the chips, `toggleAll()` and `clear()` change that copy alone.
 * `save()` writes the copy back and closes the dialog with a result, so leaving in another way
 * keeps the old filter.
 */
import { Component, Input, OnInit, inject } from '@angular/core';
import { IonModalToken } from '@ionic/angular/common';
import { IonFooter } from '@ionic/angular/ion-footer';
import { BasicService } from '../../core/basic.service';
import { StatusCatalog } from '../../services/records/status';
import { UI } from '../../shared/ui';
import { HistoryChoices, WorkOrderChoices } from './work-order-lists';

interface Section {
  name: 'types' | 'priorities' | 'specialities' | 'filter_status';
  label: string;
  items: any[];
  /**
   * Holds the very objects that stand in `items`, not equal copies, because the template and
   * `toggle()` compare with `includes`, that is by identity.
   */
  chosen: any[];
}
/** A status is named by its code, everything else by its id. */
const keyOf = (item: any) => item.id ?? item.code;

/** Chooses what the work-order lists show. */
@Component({
  selector: 'app-work-order-filter',
  imports: [UI, IonFooter],
  template: `
    <app-header heading="WO_P.FILTER" />
    <ion-content>
      @for (section of sections; track section.name) {
        <ion-item-divider>
          {{ section.label | translate }}
          <button
            type="button"
            slot="end"
            class="orb-chip"
            [attr.aria-label]="('ALL' | translate) + ': ' + (section.label | translate)"
            [attr.aria-pressed]="isFull(section)"
            (click)="toggleAll(section)"
          >
            {{ 'ALL' | translate }}
          </button>
        </ion-item-divider>
        <div class="orb-chips" role="group" [attr.aria-label]="section.label | translate">
          @for (item of section.items; track $index) {
            <button type="button" class="orb-chip" [attr.aria-pressed]="section.chosen.includes(item)" (click)="toggle(section, item)">
              {{ section.name === 'filter_status' ? (item.name | translate) : item.code + ' ' + item.name }}
            </button>
          }
        </div>
      }
      <ion-item-divider>{{ '时间筛选 · CREATION_TIME' | translate }}</ion-item-divider>
      <div class="orb-card">
        <app-datetime label="开始日期 · START_DATE" [(value)]="from_creation_time" />
        <app-datetime label="结束日期 · END_DATE" [(value)]="to_creation_time" />
      </div>
    </ion-content>
    <ion-footer class="orb-actions">
      <ion-button fill="outline" (click)="clear()">{{ 'CLEAR' | translate }}</ion-button>
      <ion-button (click)="save()">{{ 'OK' | translate }}</ion-button>
    </ion-footer>
  `,
})
export class WorkOrderFilterPage implements OnInit {
  private dialog = inject(IonModalToken);
  private basic = inject(BasicService).basic_data;
  private lists = { wo: inject(WorkOrderChoices), history: inject(HistoryChoices) };
  @Input() page: 'wo' | 'history' = 'wo';
  sections: Section[] = [];
  from_creation_time = '';
  to_creation_time = '';

  ngOnInit() {
    const choices = this.lists[this.page];
    const { types, priorities, specialities } = this.basic;
    const all = <T>({ corr, prev, imp }: Record<'corr' | 'prev' | 'imp', T[]>) => [...corr, ...prev, ...imp];
    // The two pages offer separate statuses, 0 to 7 or 8 and 9. The objects made from them have no
    // id, so `keyOf` falls back to the code, and thanks to `??` code 0 is a key like any other.
    const codes = this.page === 'wo' ? [0, 1, 2, 3, 4, 5, 6, 7] : [8, 9];
    const statuses = codes.map((code) => ({ code, name: StatusCatalog['wo'][code].name }));
    // Stored choices are looked up again by key, because the status objects are built anew at each
    // opening and would not be identical to the stored ones. A choice that is no longer offered
    // gives `[]` and vanishes in `flatMap`: stored ids 3 and 9 with items 1, 3 and 5 leave only
    // item 3 chosen.
    const section = (name: Section['name'], label: string, items: any[]): Section => ({
      name,
      label,
      items,
      chosen: (choices[name] as any[]).flatMap((old) => items.find((item) => keyOf(item) === keyOf(old)) ?? []),
    });
    this.sections = [
      section('types', 'TYPE', all(types)),
      section('priorities', 'PRIORITY', all(priorities)),
      section('specialities', 'SPECIALITY', specialities),
      section('filter_status', 'STATUS', statuses),
    ];
    this.from_creation_time = choices.from_creation_time;
    this.to_creation_time = choices.to_creation_time;
  }

  isFull({ items, chosen }: Section): boolean {
    // Comparing lengths is enough as long as `chosen` holds nothing but members of `items`, each
    // once. A section without items counts as full.
    return items.length === chosen.length;
  }
  toggle(section: Section, item: unknown) {
    const { chosen } = section;
    section.chosen = chosen.includes(item) ? chosen.filter((other) => other !== item) : [...chosen, item];
  }
  toggleAll(section: Section) {
    section.chosen = this.isFull(section) ? [] : [...section.items];
  }
  clear() {
    for (const section of this.sections) section.chosen = [];
    this.from_creation_time = this.to_creation_time = '';
  }
  save() {
    const { from_creation_time, to_creation_time } = this;
    const chosen = Object.fromEntries(this.sections.map((section) => [section.name, section.chosen]));
    // The section names are also the property names of the store, so renaming one means renaming
    // both. The store has to be filled before `dismiss`, since the opener reads it as soon as the
    // dialog has closed.
    Object.assign(this.lists[this.page], chosen, { from_creation_time, to_creation_time });
    this.dialog.dismiss({ action: 'save' });
  }
}
