/*
 * Lists the cooperations of an incident and lets the user add or remove them. The rows belong to
 * the surrounding page, which also decides on the right to write and carries out both changes.
 * Adding opens EntriesComponent as a dialog; removing goes straight through the page's act().
 */
import { Component, Input, inject } from '@angular/core';
import { Field } from '../../shared/form/field';
import type { RecordPage } from '../../shared/page/record-page';
import { Pickers } from '../../shared/pickers/pickers';
import { Creation } from '../../shared/sending';
import { UI } from '../../shared/ui';
import { EntriesComponent } from './entries.component';
import { Cooperation, Improvement, ImprovementSections } from './improvement';
import { ImprovementService } from './improvement.service';

const TITLE = '部门协同 · IMPROVEMENT_P.HELP';

/** What other departments do about an incident. */
@Component({
  selector: 'app-cooperations',
  imports: [UI],
  template: `
    <app-lines [heading]="title" [rows]="rows" [canEdit]="page.canWrite" (add)="add()" (remove)="remove($event)">
      <ng-template [rowOf]="rows" let-row>
        <ion-label class="ion-text-wrap">
          <p>{{ '协同部门负责人 · RESPONSIBLE' | translate }}</p>
          {{ row.responsible }}
          @if (row.description) {
            <p>{{ '协同事项描述 · DESCRIPTION' | translate }}</p>
            <span class="orb-wrap">{{ row.description }}</span>
          }
        </ion-label>
      </ng-template>
    </app-lines>
  `,
})
export class CooperationsComponent {
  private pickers = inject(Pickers);
  private service = inject(ImprovementService);
  @Input({ required: true }) page!: RecordPage<Improvement, ImprovementSections>;
  @Input({ required: true }) wo_id!: string;
  title = TITLE;
  private creation = new Creation();

  /**
   * Read from the page on each access and not copied, so the list follows when the page gets new
   * sections.
   */
  get rows(): Cooperation[] {
    return this.page.sections.cooperations;
  }
  add() {
    const { page, wo_id } = this;
    const fields: Field<Cooperation>[] = [
      {
        key: 'responsible',
        id: 'responsible_id',
        label: '协同部门负责人 · RESPONSIBLE',
        required: true,
        pick: () => this.pickers.employee({ wo_id }),
      },
      { key: 'description', label: '协同事项描述 · DESCRIPTION', kind: 'area' },
    ];
    // Adding goes through the component's one Creation, which outlives the single dialog; deleting
    // does without it.
    const call = (entries: Cooperation) => this.creation.send(() => this.service.addCooperation(wo_id, entries));
    // Each dialog gets a new Cooperation, so nothing typed in an earlier one comes back.
    // EntriesComponent also requires `send`, which isn't set here and is left to actIn().
    const inputs = { title: TITLE, page, fields, entries: new Cooperation(), call };
    // A function and not a value, so the right can be asked for again later, after the dialog has
    // opened.
    return page.actIn(EntriesComponent, inputs, { blocked: () => !page.canWrite });
  }
  remove({ id, responsible }: Cooperation) {
    const call = () => this.service.deleteCooperation(this.wo_id, id!);
    return this.page.act(call, { blocked: () => !this.page.canWrite, deletes: responsible });
  }
}
