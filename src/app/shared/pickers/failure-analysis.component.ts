/*
 * Shows a list of failure codes in a modal and closes it with the entry that was tapped. The rows
 * on hand appear at once; a reply from the server replaces them, on opening when the list wants
 * that, or after typing where there is a search bar. Known rows and replies go through the same
 * template, so both must have the shape that `list.group` expects.
 */
import { Component, Input, OnInit, inject } from '@angular/core';
import { IonModalToken } from '@ionic/angular/common';
import { IONIC } from '../../core/ionic';
import { words } from '../../core/labels';
import { HeaderComponent } from '../page/header.component';
import { LoadingStatusComponent } from '../page/loading-status.component';
import type { FailureList } from './failure-analysis';

/** One step of a failure's analysis: groups of codes, of which one is open at a time. */
@Component({
  selector: 'app-failure-analysis-modal',
  imports: [IONIC, HeaderComponent, LoadingStatusComponent],
  template: `
    <app-header [heading]="list.title" />
    @if (searchable) {
      <ion-toolbar>
        <ion-searchbar debounce="500" [placeholder]="'SEARCH' | translate" [(ngModel)]="myInput" (ionInput)="initializeList()" />
      </ion-toolbar>
    }
    <ion-content>
      <app-loading-status [noResult]="noResult" />
      @if (!items.length) {
        <!-- an empty card would leave a line -->
      } @else if (list.group; as group) {
        <ion-accordion-group class="orb-card">
          @for (row of items; track $index) {
            @if (group.head(row); as head) {
              <ion-accordion [value]="head">
                <ion-item slot="header">
                  <ion-label class="ion-text-wrap">{{ head }}</ion-label>
                </ion-item>
                <div slot="content">
                  @for (entry of group.entries(row); track entry.id) {
                    <ion-item button [detail]="false" (click)="selectItem(entry)">
                      <ion-label class="ion-text-wrap">{{ entry.code }} {{ entry.name }}</ion-label>
                    </ion-item>
                  }
                </div>
              </ion-accordion>
            }
          }
        </ion-accordion-group>
      } @else {
        <div class="orb-card">
          @for (entry of items; track entry.id) {
            <ion-item button [detail]="false" (click)="selectItem(entry)">
              <ion-label class="ion-text-wrap">{{ entry.code }} {{ entry.name }}</ion-label>
            </ion-item>
          }
        </div>
      }
    </ion-content>
  `,
})
export class FailureAnalysisComponent implements OnInit {
  private dialog = inject(IonModalToken);
  @Input({ required: true }) list!: FailureList;
  items: any[] = [];
  myInput = '';
  noResult = false;
  /**
   * Number of the latest request; it lets a late reply be told from the current one.
   */
  private asked = 0;

  /**
   * Compares the title key itself, so the title given by `failureMode` must stay the same as this
   * one. A list with this title must also bring `ask`, because typing calls it.
   */
  get searchable(): boolean {
    return this.list.title === 'WO_P.FAILURE_MODE';
  }
  ngOnInit() {
    this.items = this.list.known;
    if (this.list.askFirst) this.initializeList();
  }
  /**
   * The old rows stay on screen until the reply is there. Callers must make sure that `list.ask`
   * exists: `narrowed` sets it together with `askFirst`, or neither.
   */
  async initializeList() {
    const asked = ++this.asked;
    this.noResult = false;
    const { data } = await this.list.ask!(this.myInput);
    // Replies can arrive out of order. If request 1 answers after request 2 was sent, 1 differs
    // from 2 and its rows are dropped.
    if (asked !== this.asked) return;
    this.items = data.items;
    this.noResult = !data.items.length;
  }
  selectItem({ id, code, name }: { id: unknown; code: string; name: string }) {
    this.dialog.dismiss({ id, label: words(code, name) });
  }
}
