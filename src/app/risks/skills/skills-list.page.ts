/*
 * Lists employees by code and name. A row leads to /risks/skills followed by the employee's code,
 * not his numeric id, and the list offers no button to add one.
 */
import { Component, inject } from '@angular/core';
import { PagedList } from '../../shared/list/paged-list';
import { UI } from '../../shared/ui';
import { Skill, SkillsService } from './skills.service';

/** The employees, each leading to his skills. */
@Component({
  selector: 'app-skills-list',
  imports: [UI],
  template: `
    <app-header title="MENU.SKILLS" />
    <app-list [list]="list">
      <ng-template [rowOf]="list" let-row>
        <ion-item [routerLink]="['/risks/skills', row.employee_code]">
          <ion-label class="ion-text-wrap">{{ row.employee_code }} {{ row.employee_name }}</ion-label>
        </ion-item>
      </ng-template>
    </app-list>
  `,
})
export default class SkillsListPage {
  private skills = inject(SkillsService);
  /**
   * The fixed data_type comes last, so it replaces one that the query may bring.
   */
  list = new PagedList<Skill>((query) => this.skills.browse({ ...query, data_type: 'tablesorter' }));
}
