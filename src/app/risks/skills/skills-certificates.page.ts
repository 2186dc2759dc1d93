import { Component, Input, inject } from '@angular/core';
import { Refusal } from '../../core/failure';
import { Field } from '../../shared/form/field';
import { RecordPage } from '../../shared/page/record-page';
import { UI } from '../../shared/ui';
import { HeldCertificate, SkillsService } from './skills.service';

/** One certificate of an employee, to read. */
@Component({
  selector: 'app-skills-certificates',
  imports: [UI],
  template: `
    <app-header title="CERTIFICATES" />
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item) {
        <div class="orb-card"><app-form [fields]="fields" [item]="item" [readonly]="true" /></div>
      }
    </ion-content>
  `,
})
export default class SkillsCertificatesPage extends RecordPage<HeldCertificate> {
  private skills = inject(SkillsService);
  @Input() employee_code = '';
  @Input() certificate_id = '';
  fields: Field<HeldCertificate>[] = [
    { key: 'certificate_name', label: 'NAME' },
    { key: 'certificate_number', label: 'CERTIFICATE_P.NUMBER' },
    { key: 'certificate_renewal_issue_date', label: 'CERTIFICATE_P.ISSUE_DATE' },
    { key: 'certificate_renewal_expiration_date', label: 'CERTIFICATE_P.EXPIRATION_DATE' },
    { key: 'certificate_renewal_review_date', label: 'CERTIFICATE_P.REVIEW_DATE' },
  ];

  protected async load() {
    const { certificates } = (await this.skills.read(this.employee_code, {}, { cache: 60 })).data;
    const item = certificates.find(({ certificate_id }) => String(certificate_id) === this.certificate_id);
    if (!item) throw new Refusal('DIALOG.NOT_FOUND');
    return { item };
  }
}
