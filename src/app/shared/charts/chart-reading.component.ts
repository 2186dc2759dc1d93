/*
 * Turns readings and limits into a chart description and passes it to the canvas component, whose
 * clicks it hands on.
 */
import { Component, EventEmitter, Input, OnChanges, Output, inject } from '@angular/core';
import type { ChartConfiguration } from 'chart.js';
import { TranslationService } from '../../core/translation.service';
import { ChartCanvasComponent, ChartClick } from './chart-canvas.component';
import { ReadingInputs, describeReadings } from './description';
import { StyleChartService } from './style-chart.service';

/** The readings of an asset's parameter over time, between its limits. */
@Component({
  selector: 'app-chart-reading',
  imports: [ChartCanvasComponent],
  template: `<app-chart-canvas [chart]="chart" [height]="height" (clickChart)="clickChart.emit($event)" />`,
})
export class ChartReadingComponent implements OnChanges, ReadingInputs {
  private styleChart = inject(StyleChartService);
  private translate = inject(TranslationService);
  @Input() series: ReadingInputs['series'] = [];
  @Input() labels: string[] = [];
  @Input() unit = '';
  /**
   * A limit that is null gets no line, whereas 0 is a real limit and is drawn.
   */
  @Input() alarmHigh: number | null = null;
  @Input() warningHigh: number | null = null;
  @Input() warningLow: number | null = null;
  @Input() alarmLow: number | null = null;
  /**
   * With 0 only the first series is drawn; otherwise the first two are, the second on the right
   * axis.
   */
  @Input() parameterType = 0;
  @Input() height = 50;
  @Output() clickChart = new EventEmitter<ChartClick>();
  chart!: ChartConfiguration;

  ngOnChanges() {
    const names = ['PARAMETER_P.VALUE', 'PARAMETER_P.CUMUL'].map((key) => this.translate.instant(key));
    const primary = getComputedStyle(document.body).getPropertyValue('--ion-color-primary');
    // Names are matched to series by position, so they are reversed when the cumulated values come
    // first. The primary colour is read anew at each change of input.
    this.chart = describeReadings(this, this.parameterType ? names.reverse() : names, primary, this.styleChart);
  }
}
