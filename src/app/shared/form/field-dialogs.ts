/*
 * Chooses the dialog that fits a field and brings its answer into one shape, an id with a label,
 * or undefined. The field's own picker goes first, then the option list, then the duration dialog,
 * and the date and time dialog takes whatever is left. Nothing is written to the record here; the
 * form does that with the result.
 */
import { Injectable, inject } from '@angular/core';
import { DialogService } from '../../core/dialog.service';
import { TranslationService } from '../../core/translation.service';
import type { TimeInputRequest } from '../inputs/duration';
import { PickedItem, Picker, PickerComponent } from '../pickers/picker.component';
import { isEmpty } from '../values';
import type { Field } from './field';
import { FormTexts } from './form-texts';

/**
 * Only undefined counts as backing out: a '' would still come back as an entry and could empty the
 * field.
 */
const entered = (time?: string) => (time === undefined ? undefined : { id: time, label: time });

/** Asks for a value that is chosen in a dialog. */
@Injectable({ providedIn: 'root' })
export class FieldDialogs {
  private dialogCtrl = inject(DialogService);
  private texts = inject(FormTexts);
  private translate = inject(TranslationService);

  /** What the user chose, as it is stored; nothing when he backs out. */
  async ask(f: Field<any>, current_value: any): Promise<PickedItem | undefined> {
    if (f.pick) return f.pick();
    const title = this.texts.name(f);
    if (f.kind === 'select') {
      const items = (f.options ?? []).map(({ id, label }) => ({ id, label: this.translate.name(label) }));
      const picker: Picker = { title, size: Infinity, searchable: false, browse: async () => ({ data: { items } }) };
      const option = await this.dialogCtrl.open<PickedItem>(PickerComponent, { picker });
      // The id stands in for the label too, so the translated wording never gets into the record;
      // `FormTexts.shown` finds it again from the options.
      return option && !isEmpty(option.id) ? { id: option.id, label: option.id } : undefined;
    }
    if (f.kind === 'duration') {
      // Loaded when first asked for, as is the date dialog below.
      const { ModalTimeInputPage } = await this.dialogCtrl.load(import('../inputs/duration-modal.component'));
      const data: TimeInputRequest = { title, current_value, between: f.between };
      return entered(await this.dialogCtrl.open<string>(ModalTimeInputPage, { data }, 'orb-timeInputModal'));
    }
    const { ModalInputDateTimePage } = await this.dialogCtrl.load(import('../inputs/date-time-modal.component'));
    const inputs = {
      field_type: f.kind === 'date-time' ? 'datetime' : f.kind,
      field_description: title,
      current_value,
      laterThanNow: f.laterThanNow,
      yearsAhead: f.named ? undefined : 100, // the customer's own fields end earlier
    };
    return entered(await this.dialogCtrl.open<string>(ModalInputDateTimePage, inputs, 'orb-datetimeInputModal'));
  }
}
