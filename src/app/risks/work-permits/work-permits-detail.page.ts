/*
 * Edits one level of a work permit kind and the roles that may sign on it. wp_code and
 * wp_valid_sequence say which level; load brings its texts as item and its roles as details. The
 * texts wait for the save button, which appears once something has changed, whereas adding or
 * removing a role is sent at once through act.
 */
import { Component, Input, inject } from '@angular/core';
import { IonFooter } from '@ionic/angular/ion-footer';
import { BasicService } from '../../core/basic.service';
import { WpService } from '../../services/records/work-permit-type.service';
import { Field } from '../../shared/form/field';
import { RecordPage } from '../../shared/page/record-page';
import type { PickedItem } from '../../shared/pickers/picker.component';
import { Pickers } from '../../shared/pickers/pickers';
import { holds } from '../../shared/sending';
import { UI } from '../../shared/ui';
import { rights } from '../rights';
import type { WorkPermitLevelRole } from './work-permit-type';

interface Level {
  wp_code: string;
  level: number;
  wp_label: string;
  wp_description: string;
}

/** One level of a kind of work permit: what it is for, and the roles that may sign there. */
@Component({
  selector: 'app-work-permits-detail',
  imports: [UI, IonFooter],
  template: `
    <app-header heading="WORK_PERMIT" />
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item) {
        <div class="orb-card"><app-form [fields]="fields" [item]="item" [readonly]="!canWrite" /></div>
        <app-lines heading="ROLE_NAME" [rows]="sections.details" [canEdit]="canWrite" (add)="addRoles()" (remove)="deleteRoles($event)">
          <ng-template [rowOf]="sections.details" let-role>
            <ion-label class="ion-text-wrap">{{ roles[role.wp_valid_role] }}</ion-label>
          </ng-template>
        </app-lines>
      }
    </ion-content>
    @if (item && canWrite && changed) {
      <ion-footer class="orb-actions">
        <ion-button expand="block" (click)="saveItem()">{{ 'SAVE' | translate }}</ion-button>
      </ion-footer>
    }
  `,
})
export default class WorkPermitsDetailPage extends RecordPage<Level, { details: WorkPermitLevelRole[] }> {
  private pickers = inject(Pickers);
  private wpService = inject(WpService);
  protected override right = rights.workPermits;
  @Input() wp_code = '';
  @Input() wp_valid_sequence = '';
  /**
   * Maps the id of a role to its name. The template and the deletion look names up here, since an
   * entry in details carries only the id.
   */
  roles = inject(BasicService).getRoles();
  fields: Field<Level>[] = [
    { key: 'wp_label', label: 'DESCRIPTION' },
    { key: 'wp_description', label: 'DETAILS' },
  ];

  protected async load(): Promise<{ item: Level; details: WorkPermitLevelRole[] }> {
    // The sequence comes in as text, so '2' is turned into 2 before the call.
    return (await this.wpService.getWorkPermitsLevels(this.wp_code, Number(this.wp_valid_sequence))).data;
  }
  saveItem() {
    // The number of the level is taken from the level being saved, not from the input.
    return this.save((level) => this.wpService.putWorkPermitsLevels(this.wp_code, level.level, level));
  }

  addRoles() {
    const add = async ({ id, label }: PickedItem) => {
      this.roles[id] = label; // the list of roles, read at sign-in, may lack a new one
      // item is set by the time this runs, because the button to add a role stands inside the
      // template's check for item.
      const role = { wp_valid_role: id, wp_valid_sequence: this.item!.level };
      // If the level already holds the picked role, the right side is not reached and no second
      // entry is requested.
      return holds(this.sections.details, 'wp_valid_role', id) || this.wpService.addRole(this.wp_code, role);
    };
    // ask supplies the picked role that add receives. blocked checks the right again at the time
    // of the action, besides the template hiding the buttons.
    return this.act(add, { ask: () => this.pickers.role(), blocked: () => !this.canWrite, toast: 'DIALOG.SUCCESSFULLY_SAVED' });
  }
  deleteRoles({ wp_valid, wp_valid_role }: WorkPermitLevelRole) {
    // The entry is removed by its own id, wp_valid, while the role's id serves only to find the
    // name.
    const remove = () => this.wpService.deleteRole(this.wp_code, wp_valid);
    // deletes receives the name of the role, or an empty text if roles has none for that id.
    return this.act(remove, { blocked: () => !this.canWrite, deletes: this.roles[wp_valid_role] ?? '' });
  }
}
