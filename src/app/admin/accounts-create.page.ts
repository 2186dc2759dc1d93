/*
 * Shows the form for an employee's account and writes it to the server. With `employee_code` set,
 * the account is read first and saving updates it; without it the form starts from a blank
 * `Employee` and saving adds one. The form's own fields wait for the save button, while the lines
 * below it are sent one by one through `add` and `remove`, so they appear only for an account that
 * has a code and are blocked while the form has unsaved changes.
 */
import { Component, Input } from '@angular/core';
import { IonFooter } from '@ionic/angular/ion-footer';
import { isComplete } from '../shared/form/field';
import type { PickedItem } from '../shared/pickers/picker.component';
import { holds } from '../shared/sending';
import { UI } from '../shared/ui';
import { Employee, ScopeKind, employeeFields } from './employee';
import { EmployeePage } from './employee-page';

/** Opens an account, or changes one. What an employee has several of is added and taken away at once. */
@Component({
  selector: 'app-accounts-create',
  imports: [UI, IonFooter],
  template: `
    <app-header heading="EMPLOYEES" />
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item) {
        <div class="orb-card"><app-form [fields]="fields" [item]="item" /></div>
        @if (employee_code) {
          @for (scope of scopes; track scope.rows) {
            @let rows = sections[scope.rows];
            <app-lines
              [heading]="titleOf(scope)"
              [rows]="rows"
              [canEdit]="!changed"
              [(section)]="section"
              (add)="add(scope)"
              (remove)="remove(scope, $event)"
            >
              <ng-template [rowOf]="rows" let-row>
                <ion-label class="ion-text-wrap">{{ row[scope.text] }}</ion-label>
              </ng-template>
            </app-lines>
          }
        }
      }
    </ion-content>
    @if (item) {
      <ion-footer class="orb-actions">
        @if (employee_code && changed) {
          <ion-button fill="outline" (click)="cancel('DIALOG.CANCEL_EDIT')">{{ 'CANCEL' | translate }}</ion-button>
        }
        <ion-button [disabled]="!complete" (click)="saveItem()">{{ 'SAVE' | translate }}</ion-button>
      </ion-footer>
    }
  `,
})
export default class AccountsCreatePage extends EmployeePage {
  /** The account to change; without one a new one is written. */
  @Input() employee_code?: string;
  fields = employeeFields(true, this.pickers, this.translate);

  get complete(): boolean {
    return isComplete(this.fields, this.item!);
  }
  /**
   * A new account gets three empty lists, so the result has the same shape as that of `read`.
   */
  protected async load() {
    return this.employee_code ? this.read(this.employee_code) : { item: new Employee(), specialities: [], locations: [], sp_locations: [] };
  }

  /**
   * Leaves the page only after a successful write, so a failed one keeps what was typed. The
   * update is addressed by the code the page was opened with, not by the form's field.
   */
  async saveItem() {
    const { employee_code: code, accounts } = this;
    if (code) {
      const saved = await this.save((employee) => accounts.update(code, employee), 'DIALOG.SUCCESSFULLY_UPDATED');
      if (saved) await this.leave(['/admin/accounts', code]);
      return;
    }
    if (!(await this.create((employee) => accounts.add(employee), ''))) return;
    this.dialogCtrl.stdAlert('DIALOG.SUCCESS', 'DIALOG.SUCCESSFULLY_SAVED', 'OK');
    await this.leave('/admin/accounts-list');
  }

  /**
   * Works for all three kinds of line, since `ScopeKind` brings the picker, the id field and the
   * request. If `holds` finds the picked id among the rows, `||` skips the request.
   */
  add({ rows, key, pick, add }: ScopeKind) {
    const store = async ({ id }: PickedItem) => holds<any>(this.sections[rows], key, id) || add(this.accounts, this.employee_code!, id);
    return this.act(store, { ask: () => pick(this.pickers), blocked: () => this.changed, toast: 'DIALOG.SUCCESSFULLY_UPDATED' });
  }
  /**
   * The request names the speciality, place or stock by `row[key]`.
   */
  remove({ key, remove, text }: ScopeKind, row: Record<string, any>) {
    const send = () => remove(this.accounts, this.employee_code!, row[key]);
    return this.act(send, { blocked: () => this.changed, deletes: row[text] ?? '' });
  }
}
