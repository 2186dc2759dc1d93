/*
 * Lets the user narrow down earlier failures level by level, from failure mode to solution, until
 * the matching work orders are listed. Each choice sends the asset's code, the likenesses switched
 * on and the codes chosen so far, and the answer fills the next level. The choices, the lists and
 * the open group share one numbering: 0 to 3 for the levels and 4 for the work orders. Switching a
 * likeness starts again at level 0, because the old answers no longer fit the query.
 */
import { Component, Input, inject } from '@angular/core';
import { Id } from '../../core/id';
import { Asset } from '../../services/records/asset';
import { RegisterService } from '../../services/records/register.service';
import { FormGroupComponent } from '../../shared/form/form-group.component';
import { RecordPage } from '../../shared/page/record-page';
import { UI } from '../../shared/ui';

/**
 * One thing to choose on a level. Its code goes into the query for the levels below; the name and
 * the count are for display.
 */
interface FaultTreeEntry {
  code: string;
  name: string;
  /** How often it occurred. */
  nb: number;
}
/**
 * What the server answers with once the last level is chosen, in place of further entries.
 */
interface FaultTreeWorkOrder {
  id: Id;
  name: string;
  asset_code: string;
  asset_name: string;
  time: string;
}

/** What can be chosen, from the failure to its remedy, each with its name in the server's query. */
const levels = [
  { title: 'WO_P.FAILURE_MODE', option: 'f_mode' },
  { title: 'WO_P.FAILURE_MECHANISM', option: 'f_mec' },
  { title: 'WO_P.FAILURE_CAUSE', option: 'f_cause' },
  { title: 'WO_P.SOLUTION_MA', option: 'sol' },
];

/** How an asset, or others like it, failed before, down to the work orders that helped. */
@Component({
  selector: 'app-register-fault-tree',
  imports: [UI, FormGroupComponent],
  template: `
    <app-header heading="WO_P.FAULT_TREE" />
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item; as asset) {
        <ion-item lines="none" class="orb-card">
          <ion-label class="ion-text-wrap">{{ asset.asset_code }} {{ asset.asset_name }}</ion-label>
        </ion-item>
        <ion-item-divider>{{ 'WO_P.WITH_EQP_WITH_SAME' | translate }}</ion-item-divider>
        <div class="orb-card">
          @for (likeness of likenesses; track likeness.option) {
            <ion-item>
              <ion-toggle justify="space-between" [(ngModel)]="likeness.on" (ionChange)="initFaultTree()">
                <span class="orb-wrap">{{ likeness.label | translate }} : {{ asset[likeness.field] }}</span>
              </ion-toggle>
            </ion-item>
          }
        </div>
        @if (failed && !lists.length) {
          <div class="orb-actions">
            <ion-button fill="outline" (click)="initFaultTree()">{{ 'DIALOG.RETRY' | translate }}</ion-button>
          </div>
        }
        @for (level of levels; track level.option; let i = $index) {
          @if (lists[i]?.length) {
            @let choice = selections_list[i];
            <app-form-group
              [heading]="level.title"
              [value]="choice ? choice.code + ' ' + choice.name : ''"
              [open]="shownGroup === i"
              (tapped)="toggleGroup(i)"
            >
              @for (entry of lists[i]; track $index) {
                <ion-item button [detail]="false" [pressed]="entry === choice" (click)="choose(i, entry)">
                  <ion-label class="ion-text-wrap">{{ entry.code }} {{ entry.name }}</ion-label>
                  @if (entry === choice) {
                    <ion-icon slot="end" name="checkmark-outline" color="primary" />
                  }
                  <ion-badge slot="end" color="light">{{ entry.nb }}</ion-badge>
                </ion-item>
              }
            </app-form-group>
          }
        }
        @if (wo_history_list.length) {
          <app-form-group
            heading="WORK_ORDER"
            [value]="'' + wo_history_list.length"
            [open]="shownGroup === levels.length"
            (tapped)="toggleGroup(levels.length)"
          >
            @for (wo of wo_history_list; track wo.id) {
              <ion-item [routerLink]="['/maintenance/history', wo.id]">
                <ion-label class="ion-text-wrap">
                  <h2>{{ wo.id }} {{ wo.name }}</h2>
                  <p>{{ wo.asset_code }} {{ wo.asset_name }}</p>
                  <p>{{ wo.time | convertDatetime }}</p>
                </ion-label>
              </ion-item>
            }
          </app-form-group>
        }
      }
    </ion-content>
  `,
})
export default class RegisterFaultTreePage extends RecordPage<Asset> {
  private registerService = inject(RegisterService);
  @Input() id = '';
  levels = levels;
  /**
   * The option is the name used in the query and the field is the asset's property that supplies
   * the value. The literal types kept by "as const" let the field index an Asset.
   */
  likenesses = [
    { label: 'MODEL', option: 'model', field: 'asset_model' as const, on: false },
    { label: 'CLASS', option: 'class', field: 'class' as const, on: false },
    { label: 'TYPE', option: 'type', field: 'type' as const, on: false },
  ];
  /** What was chosen on each level, and what each offers. */
  selections_list: FaultTreeEntry[] = [];
  /**
   * The outer index is the level, so lists[2] holds the failure causes. Lists past the level last
   * read are absent, which is why the template asks for them with "?.".
   */
  lists: FaultTreeEntry[][] = [];
  wo_history_list: FaultTreeWorkOrder[] = [];
  /** The last reading brought nothing. */
  failed = false;
  /** The level that is open, if any. */
  shownGroup?: number;

  /**
   * The details that may come with the asset are left out, since the tree needs just the asset's
   * code, name, model, class and type.
   */
  protected async load() {
    return { item: (await this.registerService.readOpened(this.id)).data.item };
  }
  /**
   * The base class goes first because the query is built from this.item. A later renewal leaves
   * existing lists alone, so that a reload does not throw away what the user has chosen.
   */
  protected override renew(item: Asset) {
    super.renew(item);
    if (!this.lists.length) this.initFaultTree();
  }

  /** Starts over with the failures themselves. */
  initFaultTree() {
    // Level -1 stands before the first one: the choices become empty, slice(0, 0) drops all the
    // lists, and level 0 is read next.
    return this.choose(-1);
  }
  /** Empties what lies below the choice and reads the next level. */
  async choose(level: number, entry?: FaultTreeEntry) {
    // Choosing on level 1 keeps choice 0, sets choice 1, keeps lists 0 and 1 and reads list 2.
    // Choosing on level 3 makes the next group 4, which equals levels.length, so the answer is
    // stored as work orders instead.
    const read = async () => {
      // The choices are cut before the query is built, otherwise codes from deeper levels would
      // still restrict the answer. A new array is made, so the former one is not altered.
      this.selections_list = entry ? [...this.selections_list.slice(0, level), entry] : [];
      this.lists = this.lists.slice(0, level + 1);
      this.wo_history_list = [];
      // A likeness that is switched off stays in the query by name but carries no value from the
      // asset.
      const alike = this.likenesses.map(({ option, field, on }) => [option, on ? this.item![field] : '']);
      const chosen = levels.map(({ option }, i) => [option, this.selections_list[i]?.code ?? '']);
      // If this call fails, the lines after it do not run: the open group stays as it was and the
      // levels below the choice remain empty.
      const { items } = (await this.registerService.getFaultTree(this.item!.asset_code, Object.fromEntries([...alike, ...chosen]))).data;
      this.shownGroup = level + 1;
      if (this.shownGroup < levels.length) this.lists[this.shownGroup] = items;
      else this.wo_history_list = items;
    };
    // The template offers its retry button just when there are no lists at all, that is, when
    // level 0 could not be read. After a failure further down, the user can tap the entry again.
    this.failed = !(await this.dialogCtrl.run(read));
  }
  /**
   * Opening one group closes the other, as a single number is kept. Tapping the open group leaves
   * none open.
   */
  toggleGroup(group: number) {
    this.shownGroup = this.shownGroup === group ? undefined : group;
  }
}
