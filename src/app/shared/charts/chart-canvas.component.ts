import { Component, ElementRef, EventEmitter, Input, NgZone, OnChanges, OnDestroy, Output, ViewChild, inject } from '@angular/core';
import type { Chart, ChartConfiguration } from 'chart.js';
import { UserService } from '../../core/user.service';

/** The point that was tapped: its label and its place in the series. */
export interface ChartClick {
  xkey: string;
  index: number;
}

type Hit = Record<'index' | 'datasetIndex', number>;

/** Draws what the chart library is told, and draws it again when that changes. */
@Component({
  selector: 'app-chart-canvas',
  styles: `
    :host {
      display: block;
      position: relative;
      width: 100%;
      max-height: 321px;
      padding: 0 var(--orb-2);
      box-sizing: border-box;
      color: var(--ion-text-color);
    }
  `,
  host: { '[style.aspect-ratio]': '300 / height', '[style.min-height.px]': 'lowest' },
  template: `<canvas #canvas role="img" tabindex="0" [attr.aria-label]="spoken"></canvas>`,
})
export class ChartCanvasComponent implements OnChanges, OnDestroy {
  private userService = inject(UserService);
  private zone = inject(NgZone);
  @ViewChild('canvas', { static: true }) private canvas!: ElementRef<HTMLCanvasElement>;
  @Input({ required: true }) chart!: ChartConfiguration;
  /** The height for a width of 300. A low chart is drawn higher, to be readable on a phone. */
  @Input() height = 50;
  @Output() clickChart = new EventEmitter<ChartClick>();
  private drawn?: Chart;
  private left = false;
  spoken = '';

  /** The least height in pixels. Round charts need more, as the names of their slices take a part of it. */
  get lowest(): number {
    return ['line', 'bar', 'bubble'].includes((this.chart as { type: string }).type) ? 240 : 321;
  }

  ngOnChanges() {
    const { labels = [], datasets } = this.chart.data;
    const read = (value: unknown, index: number, datasetIndex: number) =>
      [labels[this.placeOf({ index, datasetIndex })], ...Object.values(Object(value) === value ? (value as object) : [value])].join(' ');
    const series = datasets.map(({ label, data }, i) => [label, ...data.map((value, index) => read(value, index, i))]);
    this.spoken = series.map((told) => told.filter(Boolean).join(', ')).join('; ');
    // Outside, as each touch of the chart would otherwise check the whole page.
    this.zone.runOutsideAngular(() => this.draw());
  }
  ngOnDestroy() {
    this.left = true;
    this.drawn?.destroy();
  }
  private async draw() {
    const { draw } = await import('./drawing');
    if (this.left) return;
    this.drawn?.destroy();
    const patterns = { date: this.userService.pattern('date_s'), time: this.userService.pattern('date_time_s') };
    const onClick = (_: unknown, [hit]: Hit[]) => hit && this.zone.run(() => this.tap(this.placeOf(hit)));
    this.drawn = draw(this.canvas.nativeElement, { ...this.chart, options: { ...this.chart.options, onClick } }, patterns);
  }
  /** Each bubble is a series of its own. */
  private placeOf({ index, datasetIndex }: Hit): number {
    return (this.chart as { type: string }).type === 'bubble' ? datasetIndex : index;
  }
  private tap(index: number) {
    this.clickChart.emit({ xkey: String(this.chart.data.labels?.[index] ?? ''), index });
  }
}
