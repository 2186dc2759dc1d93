import { Component, Input, inject } from '@angular/core';
import { BasicService } from '../../core/basic.service';
import { Parameter, ParameterService, ReadingSeries } from '../../services/records/parameter.service';
import { ChartReadingComponent } from '../../shared/charts/chart-reading.component';
import { Field } from '../../shared/form/form.component';
import { isReadable } from '../../shared/form/number';
import { NewLines } from '../../shared/lines/sending';
import { RecordPage } from '../../shared/page/record-page';
import { UI } from '../../shared/ui';
import { rights } from '../rights';
import { AssetSettings } from '../asset-settings';

interface Reading {
  /** When it was read, and how often the same stands there. */
  id: string;
  reading: number | null;
}

/** What was typed, each time it was posted. To the values of a non-cumulative meter the server adds it. */
function readingsOf({ labels, values, diffs }: ReadingSeries, type: number): Reading[] {
  const alike: Record<string, number> = {};
  return (type === 2 ? diffs : values).map((reading, i) => {
    const text = `${labels[i]} ${reading}`;
    alike[text] = (alike[text] ?? 0) + 1;
    return { id: `${text} ${alike[text]}`, reading };
  });
}

/** A meter with what it has shown, and where the next reading is entered. */
@Component({
  selector: 'app-parameter',
  imports: [UI, ChartReadingComponent],
  styles: `
    .chart {
      padding: var(--orb-3);
    }
  `,
  template: `
    <app-header title="PARAMETER">
      @if (item && canWrite) {
        <ion-button [attr.aria-label]="'EDIT' | translate" [routerLink]="['/assets/parameter-create', item.parameter_code]">
          <ion-icon slot="icon-only" name="create-outline" />
        </ion-button>
      }
    </app-header>
    <ion-content>
      <app-loading-status [loading_status]="loading_status" (clickRetry)="reload()" />
      @if (item; as parameter) {
        <div class="orb-card"><app-form [fields]="fields" [item]="parameter" [readonly]="true" /></div>
        @if (canWrite) {
          <div class="orb-card">
            <app-form #reading [fields]="entryFields" [item]="entry" />
            <div class="orb-actions">
              <ion-button [disabled]="!reading.valid" (click)="saveParameterReadingValue()">{{ 'SAVE' | translate }}</ion-button>
            </div>
          </div>
        }
        @if (freeFields.length) {
          <div class="orb-card"><app-form [fields]="freeFields" [item]="parameter" [readonly]="true" /></div>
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
    </ion-content>
  `,
})
export default class ParameterPage extends RecordPage<Parameter, { chart: ReadingSeries }> {
  private parameters = inject(ParameterService);
  private settings = inject(AssetSettings);
  protected override right = rights.parameters;
  protected override readonly besides = /^(chart|parameter_(last|status)_.*)$/; // others read the meter, too
  @Input() id = '';

  fields = ({ asset, asset_code }: Parameter): Field<Parameter>[] => [
    { key: 'parameter_code', label: 'CODE' },
    { key: 'parameter_name', label: 'NAME' },
    { key: 'asset', label: 'ASSET', link: asset ? ['/assets/register', asset_code || asset.split(' ')[0]] : undefined },
    { key: 'location', label: 'LOCATION' },
  ];
  freeFields = this.settings.freeFieldRows(inject(BasicService).getFreefields('asset_parameter'));

  entry: Pick<Reading, 'reading'> = { reading: null };
  entryFields = (): Field<Pick<Reading, 'reading'>>[] => [
    { key: 'reading', label: 'DIALOG.READING', kind: 'number', signed: true, unit: this.item!.parameter_unit },
  ];
  private posted = new NewLines<Reading>({
    key: 'id',
    same: ['reading'],
    shown: () => readingsOf(this.sections.chart, this.type),
    read: async () => readingsOf((await this.load()).chart, this.type),
  });

  get type(): number {
    return Number(this.item!.parameter_type);
  }
  protected async load() {
    return (await this.parameters.read(this.id)).data as { item: Parameter; chart: ReadingSeries };
  }
  override isFormDirty(): boolean {
    return this.entry.reading !== null || !isReadable(this.entry);
  }

  async saveParameterReadingValue() {
    const { reading } = this.entry;
    if (reading === null) return;
    const post = async () => {
      await this.posted.add({ reading }, () => this.parameters.postReadingValue(this.item!.parameter_code, reading));
      this.entry = { reading: null };
    };
    if (await this.act(post, { toast: 'DIALOG.SUCCESSFULLY_SAVED' })) return;
    // Without an answer it may be booked: what is typed next must not be booked beside it.
    if (!(await this.posted.find({ reading }).catch(() => undefined))) return;
    this.entry = { reading: null };
    await this.dialogCtrl.presentToast('DIALOG.SUCCESSFULLY_SAVED');
  }
}
