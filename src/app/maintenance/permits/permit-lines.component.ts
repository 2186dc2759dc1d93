import { Component, Input, OnChanges, QueryList, SimpleChanges, ViewChildren, inject } from '@angular/core';
import { DialogService } from '../../core/dialog.service';
import { Id } from '../../core/id';
import { TranslationService } from '../../core/translation.service';
import { UserService } from '../../core/user.service';
import { Field } from '../../shared/form/form.component';
import { LineFieldsComponent, SaveField } from '../../shared/lines/line-fields.component';
import type { RecordPage } from '../../shared/page/record-page';
import { PickedItem } from '../../shared/pickers/picker.component';
import { Pickers } from '../../shared/pickers/pickers';
import { UI } from '../../shared/ui';
import { Permit, PermitLine, PermitSections } from './permit';
import { Answer, answered, isSameAnswer, isValidator, mayFill, ticksOver } from './permit-rules';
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
export class PermitLinesComponent implements OnChanges {
  private dialogCtrl = inject(DialogService);
  private permitsService = inject(PermitsService);
  private pickers = inject(Pickers);
  private translate = inject(TranslationService);
  private userService = inject(UserService);
  @Input({ required: true }) page!: Pick<RecordPage<Permit, PermitSections>, 'mustBeOpen' | 'reload'>;
  @Input({ required: true }) permit!: Permit;
  @Input({ required: true }) lines!: PermitLine[];
  /** The user is a validator of the level. */
  @Input() canFill = false;
  @ViewChildren(LineFieldsComponent) private rows!: QueryList<LineFieldsComponent<PermitLine>>;
  mayFill = mayFill;
  /** What the user knows of each line: its answer before he changed it, and what was sent since and may be stored. */
  private known = new Map<Id, { shown: Answer; stored: Answer }[]>();

  ngOnChanges({ lines }: SimpleChanges) {
    const former: PermitLine[] = lines?.previousValue ?? [];
    for (const { line_permit_id: id, line_result } of lines ? this.lines : []) {
      const shown = former.find(({ line_permit_id }) => line_permit_id === id);
      const isHidden = shown && ![this.known.get(id)![0].shown, line_result].some((answer) => isSameAnswer(answer, shown.line_result));
      if (!isHidden) this.known.set(id, [{ shown: line_result, stored: line_result }]); // else what is typed stands over it
    }
  }

  fields = (line: PermitLine): Field<PermitLine>[] => {
    const { line_type, line_name, line_is_required } = line;
    const field: Field<PermitLine> = { key: 'line_result', label: line_name, named: true, required: Number(line_is_required) === 1 };
    if (line_type === 'text') return [field];
    if (line_type === 'date_time') return [{ ...field, kind: 'date' }];
    if (line_type === 'employee') return [{ ...field, pick: () => this.pickEmployee() }];
    return [{ ...field, text: line_type === 'checkbox' ? ticked(line) : undefined, pick: () => this.pickOption(line) }];
  };
  /** An answer never replaces one that the user hasn't seen; of several ticks only those that he has changed are changed. */
  saveLine: SaveField<PermitLine> = async (line, field) => {
    const { line_permit_id: id, line_type, line_result } = line;
    const known = this.known.get(id)!;
    let stored = line_result;
    await this.page.mustBeOpen((permit, { details }) => {
      const isThis = (other: PermitLine) => other.line_permit_id === id;
      const level = details.find(({ lines }) => lines?.some(isThis));
      if (!level || !isValidator(level, this.userService.getUserId()) || !mayFill(line, permit)) return true;
      const now = level.lines!.find(isThis)!.line_result;
      const seen = known.find((answer) => isSameAnswer(answer.stored, now));
      if (line_type === 'checkbox') stored = ticksOver(now, (seen ?? known[0]).shown, line_result);
      const isUnseen = line_type !== 'checkbox' && !seen && !isSameAnswer(now, line_result);
      if (isUnseen) this.giveWay(line, now);
      return isUnseen;
    });
    known.push({ shown: line_result, stored });
    await this.permitsService.updateLine(this.permit.permit_id, id, field, stored ?? '');
    this.known.set(id, [{ shown: line_result, stored }]);
    if (!isSameAnswer(stored, line_result)) this.dialogCtrl.run(() => this.page.reload(), { overlay: false }); // with the colleague's ticks
  };
  /** The colleague's answer shows, and what was typed can be copied. */
  private giveWay({ line_permit_id: id, line_name, line_type, line_result }: PermitLine, theirs: Answer) {
    this.lines.find(({ line_permit_id }) => line_permit_id === id)!.line_result = theirs;
    if (line_type !== 'text') return;
    const answers = { [line_name]: theirs, [this.translate.instant('EXAM_P.YOUR_ANSWER')]: line_result };
    this.dialogCtrl.tellLost(
      Object.entries(answers).map(([name, answer]) => `${name}: ${answer || '–'}`),
      'DIALOG.LOOK_AGAIN',
    );
  }

  private async pickEmployee(): Promise<PickedItem | undefined> {
    const employee = await this.pickers.employee();
    return employee && { id: employee.label, label: employee.label };
  }
  private async pickOption(line: PermitLine): Promise<any> {
    const { line_permit_id: id, line_name, line_type, line_options: line_option, line_result } = line;
    const data = { line_name, line_type, line_option, line_result };
    const answer = await this.dialogCtrl.open<{ line_result: any }>(WorkOrderPermitsCheckboxPage, { data });
    if (!answer) return undefined;
    const { line_result: now } = this.lines.find(({ line_permit_id }) => line_permit_id === id) ?? line; // the page may have read again
    const result =
      line_type === 'checkbox' ? answered(ticksOver(now, line_result, answer.line_result)) : answer.line_result.line_option_name;
    return { id: result, label: result };
  }

  isFormDirty(): boolean {
    return this.rows.some((row) => row.isFormDirty());
  }
  /** Whether the server has all that was answered; what it refused before is sent again. */
  async areStored(): Promise<boolean> {
    return (await Promise.all(this.rows.map((row) => row.areStored()))).every(Boolean);
  }
}

/** The names of the ticked options, in the order in which they were ticked. */
const ticked = ({ line_result, line_options }: PermitLine): string =>
  (Array.isArray(line_result) ? line_result : [])
    .flatMap((id) => line_options.find((option) => String(option.line_option_id) === String(id))?.line_option_name ?? [])
    .join(', ');
