import { Component, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { UI } from '../../shared/ui';
import { certificateFields } from './skills';
import type { HeldCertificate } from './skills.service';

/** One certificate of an employee, to read. Its address holds it all: a renewed one may stand several times in the list. */
@Component({
  selector: 'app-skills-certificates',
  imports: [UI],
  template: `
    <app-header heading="CERTIFICATES" />
    <ion-content>
      <div class="orb-card"><app-form [fields]="fields" [item]="item" [readonly]="true" /></div>
    </ion-content>
  `,
})
export default class SkillsCertificatesPage {
  item = inject(ActivatedRoute).snapshot.queryParams as HeldCertificate;
  fields = certificateFields;
}
