import { Component, inject } from '@angular/core';
import type { HttpErrorInfo } from '../../core/failure';
import { Parameter, ParameterService, ReadingSeries } from '../../services/records/parameter.service';
import { ChartReadingComponent } from '../../shared/charts/chart-reading.component';
import { Field } from '../../shared/form/field';
import { isReadable } from '../../shared/form/number';
import type { Table } from '../../shared/form/naming';
import { NewLines } from '../../shared/lines/sending';
import { freeFields } from '../../shared/records/free-fields';
import { RecordFrameComponent } from '../../shared/records/record-frame.component';
import { RecordKindPage } from '../../shared/records/record-kind-page';
import { UI } from '../../shared/ui';
import { parameters } from './parameters';

interface Reading {
  /** When it was read, and how often the same stands there. */
  id: string;
  time: string;
  reading: number | null;
}

type Chart = Pick<ReadingSeries, 'labels' | 'values' | 'diffs'>;

/** What was typed, each time it was posted. To the values of a non-cumulative meter the server adds it. */
function readingsOf({ labels, values, diffs }: Chart, type: number): Reading[] {
  const alike: Record<string, number> = {};
  return (type === 2 ? diffs : values).map((reading, i) => {
    const text = `${labels[i]} ${reading}`;
    alike[text] = (alike[text] ?? 0) + 1;
    return { id: `${text} ${alike[text]}`, time: labels[i], reading };
  });
}

/** A meter with what it has shown, and where the next reading is entered. */
@Component({
  selector: 'app-parameter',
  imports: [UI, ChartReadingComponent, RecordFrameComponent],
  styles: `
    .chart {
      padding: var(--orb-3);
    }
  `,
  template: `
    <app-record-frame [page]="this">
      @if (item; as parameter) {
        @if (canWrite) {
          <div class="orb-card">
            <app-form #reading [fields]="entryFields" [item]="entry" />
            <div class="orb-actions">
              <ion-button [disabled]="!reading.valid" (click)="saveParameterReadingValue()">{{ 'SAVE' | translate }}</ion-button>
            </div>
          </div>
        }
        @if (own(parameter).length) {
          <div class="orb-card"><app-form [fields]="own" [item]="parameter" [readonly]="true" /></div>
        }
        @let chart = sections.chart;
        <div class="orb-card chart">
          <app-chart-reading
            [series]="[chart.values, type ? chart.diffs : null]"
            [labels]="chart.labels"
            [unit]="parameter.parameter_unit"
            [height]="160"
            [alarmHigh]="parameter.parameter_alarm_high"
            [warningHigh]="parameter.parameter_warning_high"
            [warningLow]="parameter.parameter_warning_low"
            [alarmLow]="parameter.parameter_alarm_low"
            [parameterType]="type"
          />
        </div>
      }
    </app-record-frame>
  `,
})
export default class ParameterPage extends RecordKindPage<Parameter, { chart: Chart }> {
  private parameters = inject(ParameterService);
  protected override readonly besides = /^(chart|parameter_(last|status)_.*)$/; // others read the meter, too

  private named = parameters.cards(true) as Table[];
  protected override get forms() {
    return this.named;
  }
  own = freeFields('asset_parameter');

  entry: Pick<Reading, 'reading'> = { reading: null };
  entryFields = (): Field<Pick<Reading, 'reading'>>[] => [
    { key: 'reading', label: 'DIALOG.READING', kind: 'number', signed: true, unit: this.item!.parameter_unit },
  ];
  protected override readonly sending = new NewLines<Reading>({
    key: 'id',
    same: ['reading'],
    fields: () => [...this.entryFields(), { key: 'time', label: 'TIME' }],
    shown: () => readingsOf(this.sections.chart, this.type),
    read: async () => readingsOf((await this.load()).chart, this.type),
    restore: async ({ reading = null }) => (this.entry = { reading }),
  });

  protected override async load() {
    const { item, chart } = await super.load();
    return { item, chart };
  }
  get type(): number {
    return Number(this.item!.parameter_type);
  }
  override isFormDirty(): boolean {
    return this.entry.reading !== null || !isReadable(this.entry);
  }

  async saveParameterReadingValue() {
    const { reading } = this.entry;
    if (reading === null) return;
    const post = async () => {
      try {
        await this.sending.add({ reading }, () => this.parameters.postReadingValue(this.item!.parameter_code, reading));
      } catch (e) {
        // Without an answer it may be booked: what is typed next must not be booked beside it.
        const isBooked = (e as HttpErrorInfo).noAnswer && (await this.sending.isStored());
        if (!isBooked) throw e;
      }
      this.entry = { reading: null };
    };
    await this.act(post, { blocked: () => !this.canWrite, toast: 'DIALOG.SUCCESSFULLY_SAVED' });
  }
}
