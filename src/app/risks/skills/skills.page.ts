/*
 * Shows one employee's record to read, with his trainings and certificates as two groups below it.
 * load fetches it all by the code in id, and the template draws from item and sections. Opening a
 * line leaves for a page of its own by way of openLine, while a deletion goes through act. Both
 * groups are bound to the same section field, so they share one state of what is open.
 */
import { Component, Input, inject } from '@angular/core';
import { Router } from '@angular/router';
import { Field } from '../../shared/form/form.component';
import { RecordPage } from '../../shared/page/record-page';
import { UI } from '../../shared/ui';
import { rights } from '../rights';
import { EmployeeTraining, HeldCertificate, Skill, SkillSections, SkillsService } from './skills.service';

/** What one employee has learned and may do. */
@Component({
  selector: 'app-skills',
  imports: [UI],
  template: `
    <app-header title="MENU.SKILLS" />
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item) {
        <div class="orb-card"><app-form [fields]="fields" [item]="item" [readonly]="true" /></div>
        <app-lines
          title="SKILL_P.TRAININGS"
          [rows]="sections.trainings"
          [canEdit]="canWrite"
          [(section)]="section"
          (add)="openTraining()"
          (open)="openTraining($event)"
          (remove)="deleteTraining($event)"
        >
          <ng-template [rowOf]="sections.trainings" let-training>
            <ion-label class="ion-text-wrap">{{ training.type }} {{ training.employee_training_name }}</ion-label>
          </ng-template>
        </app-lines>
        <app-lines title="CERTIFICATES" [rows]="sections.certificates" [(section)]="section" (open)="openCertificate($event)">
          <ng-template [rowOf]="sections.certificates" let-certificate>
            <ion-label class="ion-text-wrap">{{ certificate.certificate_number }} {{ certificate.certificate_name }}</ion-label>
          </ng-template>
        </app-lines>
      }
    </ion-content>
  `,
})
export default class SkillsPage extends RecordPage<Skill, SkillSections> {
  private router = inject(Router);
  private skills = inject(SkillsService);
  protected override right = rights.skills;
  /** The employee's code. */
  @Input() id = '';
  /** The group that is open: none at first. */
  section = '';
  fields: Field<Skill>[] = [
    { key: 'employee_code', label: 'CODE' },
    { key: 'employee_name', label: 'NAME' },
    { key: 'employee_creation_time', label: 'CREATION_TIME', kind: 'date-time' },
    { key: 'employee_created_by', label: 'CREATOR' },
  ];

  protected async load() {
    // The answer holds the record and both lists, so the groups need no request of their own.
    return (await this.skills.read(this.id)).data;
  }
  /**
   * Serves both the add and the open event. On add there is no training, so the id is undefined;
   * the router leaves undefined parameters out of the address, and the training page starts with a
   * blank one.
   */
  openTraining(training?: EmployeeTraining) {
    return this.openLine('trainings', { employee_training_id: training?.employee_training_id });
  }
  openCertificate({ certificate_id }: HeldCertificate) {
    return this.openLine('certificates', { certificate_id });
  }
  /**
   * kind is a key of the sections and also the end of the address, so renaming a section breaks
   * the link. For employee A7 and training 12 the result is
   * /risks/skills-trainings?employee_code=A7&employee_training_id=12.
   */
  private openLine(kind: keyof SkillSections, line: object) {
    return this.router.navigate([`/risks/skills-${kind}`], { queryParams: { employee_code: this.id, ...line } });
  }
  deleteTraining({ employee_training_id }: EmployeeTraining) {
    // Wrapped in a function, so nothing is sent at this point: act receives the call together with
    // the question to confirm. The ! relies on the rows coming from the stored record, where a
    // training has its id.
    const remove = () => this.skills.deleteElementTraining(this.id, employee_training_id!);
    return this.act(remove, { confirm: 'DIALOG.ARE_YOU_SURE', toast: 'DIALOG.DELETED' });
  }
}
