/*
 * Lists certificates, either everybody's or the user's own. The segment sets list_type and makes
 * the list start over, and the list's callback turns that value into the filters for the server.
 * The button for a new certificate appears only with the right to write. It leads to the same page
 * as the rows do, but without an id.
 */
import { Component, inject } from '@angular/core';
import { UserService } from '../../core/user.service';
import { PagedList } from '../../shared/list/paged-list';
import { UI } from '../../shared/ui';
import { rights } from '../rights';
import { CertificateService } from './renewable.service';

/**
 * The fields of a row that the template shows.
 */
interface CertificateTile {
  certificate_id: number;
  certificate_name: string;
  employee_name: string;
}

/** Everybody's certificates, or the user's own. */
@Component({
  selector: 'app-certificate-list',
  imports: [UI],
  template: `
    <app-header title="CERTIFICATES" />
    <app-list [list]="list">
      @if (canWrite) {
        <ion-buttons slot="end">
          <ion-button [attr.aria-label]="'ADD' | translate" routerLink="/risks/certificate">
            <ion-icon slot="icon-only" name="add" />
          </ion-button>
        </ion-buttons>
      }
      <ion-segment [scrollable]="true" [(ngModel)]="list_type" (ionChange)="list.initializeList()">
        <ion-segment-button value="mine">{{ 'CERTIFICATE_P.MINE' | translate }}</ion-segment-button>
        <ion-segment-button value="all">{{ 'ALL' | translate }}</ion-segment-button>
      </ion-segment>
      <ng-template [rowOf]="list" let-row>
        <ion-item [routerLink]="['/risks/certificate', row.certificate_id]">
          <ion-label class="ion-text-wrap">
            <h2>{{ row.certificate_id }} {{ row.certificate_name }}</h2>
            <p>{{ row.employee_name }}</p>
          </ion-label>
        </ion-item>
      </ng-template>
    </app-list>
  `,
})
export default class CertificateListPage {
  private certificates = inject(CertificateService);
  private userService = inject(UserService);
  /**
   * Worked out once, when the page is built. Level 2 alone brings up the button; a higher or lower
   * number does not.
   */
  canWrite = this.userService.getUserRight(rights.certificates) === 2;
  list_type: 'all' | 'mine' = 'all';

  list = new PagedList<CertificateTile>((query) => {
    // Read at each request, so starting the list over is enough to apply a change of the segment.
    const { list_type } = this;
    const employee_name = list_type === 'mine' ? this.userService.user.code : ''; // the server looks for the code
    // The filters follow the spread and so win over entries of the same name in the query.
    return this.certificates.browse({ ...query, data_type: 'tablesorter', list_type, employee_name });
  });
}
