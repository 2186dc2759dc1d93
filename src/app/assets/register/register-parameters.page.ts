/*
 * Draws a card for each of an asset's parameters, with a chart of its readings, its limits and a
 * coloured status message. The cards are read in one request by the asset's code and are shown as
 * they come; nothing is edited here.
 */
import { Component, Input, inject } from '@angular/core';
import { ParameterService } from '../../services/records/parameter.service';
import { ChartReadingComponent } from '../../shared/charts/chart-reading.component';
import { RecordPage } from '../../shared/page/record-page';
import { UI } from '../../shared/ui';

/**
 * One card: the parameter with its unit and limits, and the readings for its chart. A limit may be
 * null, and is passed to the chart like that.
 */
interface AssetParameterCard {
  item: {
    parameter_name: string;
    parameter_unit: string;
    parameter_alarm_high: number | null;
    parameter_warning_high: number | null;
    parameter_warning_low: number | null;
    parameter_alarm_low: number | null;
    /** Which limit the last value is beyond, if any. */
    status: string;
    status_message: string;
  };
  /**
   * The two arrays belong together by position: time[3] is the label for values[3].
   */
  readings: { values: number[]; time: string[] };
}

/** What the meters of an asset say. */
@Component({
  selector: 'app-register-parameters',
  imports: [UI, ChartReadingComponent],
  styles: `
    .cards {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(min(100%, 140px), 1fr));
      gap: var(--orb-3);
      padding: var(--orb-4);
    }
    .orb-card {
      margin: 0;
      padding: var(--orb-3);
    }
    h2 {
      margin: 0 0 var(--orb-2);
      font-size: 1rem;
      overflow-wrap: anywhere;
    }
    p {
      margin: var(--orb-2) 0 0;
    }
    .ion-color {
      font-weight: 600;
    }
  `,
  template: `
    <app-header [heading]="('PARAMETER' | translate) + ' ' + id" />
    <ion-content>
      <app-loading-status [loading_status]="loading_status" [noResult]="item?.cards?.length === 0" (clickRetry)="reload()" />
      <div class="cards">
        @for (card of item?.cards; track $index) {
          <div class="orb-card">
            <h2>{{ card.item.parameter_name }}</h2>
            <app-chart-reading
              [series]="[card.readings.values]"
              [labels]="card.readings.time"
              [unit]="card.item.parameter_unit"
              [alarmHigh]="card.item.parameter_alarm_high"
              [warningHigh]="card.item.parameter_warning_high"
              [warningLow]="card.item.parameter_warning_low"
              [alarmLow]="card.item.parameter_alarm_low"
              [height]="160"
            />
            <p>
              <ion-text [color]="colours[card.item.status]">{{ card.item.status_message }}</ion-text>
            </p>
          </div>
        }
      </div>
    </ion-content>
  `,
})
export default class RegisterParametersPage extends RecordPage<{ cards: AssetParameterCard[] }> {
  private parameterService = inject(ParameterService);
  /** The asset's code. */
  @Input() id = '';
  /**
   * The keys are values of a card's status. Another status finds no entry, so its message keeps
   * the ordinary text colour.
   */
  colours: Record<string, string> = { warning_low: 'warning', warning_high: 'warning', alarm_low: 'danger', alarm_high: 'danger' };

  /**
   * The base page holds a single item, so the array is wrapped in an object. Before loading, item
   * is undefined and cards?.length is not 0, so "no result" appears only after an empty answer has
   * arrived.
   */
  protected async load() {
    return { item: { cards: (await this.parameterService.getAssetParameters(this.id)).data.items } };
  }
}
