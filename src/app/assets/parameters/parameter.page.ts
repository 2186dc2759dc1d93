import { Component, inject } from '@angular/core';
import { Parameter, ParameterService, ReadingSeries } from '../../services/records/parameter.service';
import { ChartReadingComponent } from '../../shared/charts/chart-reading.component';
import { Field } from '../../shared/form/field';
import { freeFields } from '../../shared/form/free-fields';
import { RecordFrameComponent } from '../../shared/records/record-frame.component';
import { RecordKindPage } from '../../shared/records/record-kind-page';
import { UI } from '../../shared/ui';

interface Entry {
  reading: number | null;
}
type Chart = Pick<ReadingSeries, 'labels' | 'values' | 'diffs'>;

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
        @if (own.length) {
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
  own = freeFields('asset_parameter');

  entry: Entry = { reading: null };
  entryFields = (): Field<Entry>[] => [
    { key: 'reading', label: 'DIALOG.READING', kind: 'number', signed: true, unit: this.item!.parameter_unit },
  ];

  protected override async load() {
    const { item, chart } = await super.load();
    return { item, chart };
  }
  get type(): number {
    return Number(this.item!.parameter_type);
  }
  override isFormDirty(): boolean {
    return this.entry.reading !== null;
  }

  async saveParameterReadingValue() {
    const { reading } = this.entry;
    if (reading === null) return;
    const post = async () => {
      await this.creation.send(() => this.parameters.postReadingValue(this.item!.parameter_code, reading));
      this.entry = { reading: null };
    };
    await this.act(post, { blocked: () => !this.canWrite, toast: 'DIALOG.SUCCESSFULLY_SAVED' });
  }
}
