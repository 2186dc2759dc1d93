/*
 * Shows the lines of one level as rows and saves each answer by itself. `fields` builds a single
 * field on `line_result` for a line, and the line's type decides whether it is typed, a date or
 * picked from a dialog. A row is open when the user validates the level and `mayFill` agrees for
 * the turn and status of the permit. `rows` is read by the permit page, which gathers the rows of
 * its levels as forms.
 */
import { Component, Input, QueryList, ViewChildren, inject } from '@angular/core';
import { DialogService } from '../../core/dialog.service';
import { Field } from '../../shared/form/field';
import { LineFieldsComponent, SaveField } from '../../shared/lines/line-fields.component';
import { PickedItem } from '../../shared/pickers/picker.component';
import { Pickers } from '../../shared/pickers/pickers';
import { UI } from '../../shared/ui';
import { Permit, PermitLine } from './permit';
import { answered, mayFill } from './permit-rules';
import { PermitsService } from './permits.service';
import { WorkOrderPermitsCheckboxPage } from './work-order-permits-checkbox.page';

/** What a level asks before it is signed. Each answer is stored as it is given. */
@Component({
  selector: 'app-permit-lines',
  imports: [UI, LineFieldsComponent],
  template: `
    <ion-item-divider>{{ 'PERMIT_P.LINE_NAME' | translate }}</ion-item-divider>
    <div class="orb-card">
      @for (line of lines; track line.line_permit_id) {
        <app-line-fields
          toast="DIALOG.SUCCESSFULLY_UPDATED"
          [line]="line"
          [fields]="fields"
          [saveField]="saveLine"
          [readonly]="!canFill || !mayFill(line, permit)"
        />
      }
    </div>
  `,
})
export class PermitLinesComponent {
  private dialogCtrl = inject(DialogService);
  private permitsService = inject(PermitsService);
  private pickers = inject(Pickers);
  @Input({ required: true }) permit!: Permit;
  @Input({ required: true }) lines!: PermitLine[];
  /** The user is a validator of the level. */
  @Input() canFill = false;
  @ViewChildren(LineFieldsComponent) rows!: QueryList<LineFieldsComponent<PermitLine>>;
  mayFill = mayFill;

  /**
   * An arrow function, because the row component receives it detached and the pickers inside still
   * need `this`.
   */
  fields = (line: PermitLine): Field<PermitLine>[] => {
    const { line_type, line_name, line_is_required } = line;
    const field: Field<PermitLine> = { key: 'line_result', label: line_name, named: true, required: Number(line_is_required) === 1 };
    if (line_type === 'text') return [field];
    if (line_type === 'date_time') return [{ ...field, kind: 'date' }];
    if (line_type === 'employee') return [{ ...field, pick: () => this.pickEmployee() }];
    // Select and checkbox share a dialog. A checkbox stores ids, so its text is looked up: `[2,
    // 1]` with the options 1 "Gas" and 2 "Fire" reads "Fire, Gas". A select already stores the
    // name.
    return [{ ...field, text: line_type === 'checkbox' ? ticked(line) : undefined, pick: () => this.pickOption(line) }];
  };
  saveLine: SaveField<PermitLine> = ({ line_permit_id, line_result }, field) =>
    this.permitsService.patchLine(this.permit.permit_id, line_permit_id, field, line_result ?? '');

  private async pickEmployee(): Promise<PickedItem | undefined> {
    const employee = await this.pickers.employee();
    // The label doubles as the id, since `line_result` holds what is shown for this type, not an
    // employee's id.
    return employee && { id: employee.label, label: employee.label };
  }
  private async pickOption(line: PermitLine): Promise<any> {
    const { line_name, line_type, line_options: line_option, line_result } = line;
    const data = { line_name, line_type, line_option, line_result };
    const answer = await this.dialogCtrl.open<{ line_result: any }>(WorkOrderPermitsCheckboxPage, { data });
    if (!answer) return undefined;
    // A checklist returned without ticks, `[]`, becomes null here and is sent as '' by `saveLine`.
    // That differs from the undefined above, which means that the dialog gave no answer at all.
    const result = line_type === 'checkbox' ? answered(answer.line_result) : answer.line_result.line_option_name;
    return { id: result, label: result };
  }
}

/** The names of the ticked options, in the order in which they were ticked. */
const ticked = ({ line_result, line_options }: PermitLine): string =>
  (Array.isArray(line_result) ? line_result : [])
    .flatMap((id) => line_options.find((option) => String(option.line_option_id) === String(id))?.line_option_name ?? [])
    .join(', ');
