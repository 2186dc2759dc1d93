/*
 * Gathers a chart's inputs, has them turned into a description for the chart library, and passes
 * that to the canvas component, whose clicks it hands on.
 */
import { Component, EventEmitter, Input, OnChanges, Output, inject } from '@angular/core';
import type { ChartConfiguration } from 'chart.js';
import { ChartCanvasComponent, ChartClick } from './chart-canvas.component';
import { ChartInputs, describeChart } from './description';
import { StyleChartService } from './style-chart.service';

/** Any chart that a screen or the server describes. */
@Component({
  selector: 'app-chart',
  imports: [ChartCanvasComponent],
  template: `<app-chart-canvas [chart]="chart" [height]="height" (clickChart)="clickChart.emit($event)" />`,
})
export class ChartComponent implements OnChanges, ChartInputs {
  private styleChart = inject(StyleChartService);
  @Input() type = 'bar';
  @Input() series: ChartInputs['series'] = [];
  @Input() names: string[] = [];
  @Input() labels: string[] = [];
  @Input() unit = '';
  @Input() unit2 = '';
  @Input() colors: string[] = [];
  @Input() objective: ChartInputs['objective'] = null;
  @Input() legend = false;
  @Input() trend = false;
  /**
   * Counted from the end of `names`: with three names and 1 here, the third series goes to the
   * right axis.
   */
  @Input() nbYkeys2 = 0;
  @Input() displayLabels = true;
  @Input() height = 50;
  @Output() clickChart = new EventEmitter<ChartClick>();
  chart!: ChartConfiguration;

  ngOnChanges() {
    // A new object each time, as the canvas redraws when the reference changes. Altering an input
    // array in place triggers nothing.
    this.chart = describeChart(this, this.styleChart);
  }
}
