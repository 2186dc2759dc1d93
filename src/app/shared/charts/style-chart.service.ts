/*
 * Holds the palettes, tooltip look and number format that the charts share, and translates chart
 * types into those of the library. Methods that pick colours first look up the kind of chart, as
 * slices take a list of colours within one series while lines and bars take one colour per series.
 * The service keeps no changing state, but it hands out its own arrays, so callers must not alter
 * them.
 */
import { Injectable } from '@angular/core';
import type { ChartType } from 'chart.js';

/**
 * Types that aren't listed, such as bar_s, become bars. A table counts as a line chart here,
 * though its series are described as bars.
 */
const kinds: Record<string, ChartType> = {
  line: 'line',
  ltime: 'line',
  table: 'line',
  area: 'line',
  bubble: 'bubble',
  radar: 'radar',
  polar: 'polarArea',
  pie: 'pie',
  donut: 'doughnut',
  doughnut: 'doughnut',
};

/** A line or bar series in one colour. */
const seriesStyle = (colour: string) => ({
  backgroundColor: colour,
  borderColor: colour,
  pointBackgroundColor: colour,
  pointBorderColor: '#fff',
  pointHoverBackgroundColor: '#fff',
  pointHoverBorderColor: colour,
});

/** The colours of the slices of round charts, in their order. */
const slices =
  '#FF4D4F #F3BD3B #53C41A #208776 #0ABACF #4BC9D7 #F98C2F #6153cf #f09596 #6bc6b6 #fbb77b #9e96d7 #f4d384 #aa001e #BA3C3E #005485 #BF942E #C77126 #493E9C #088D9C #3B91C3'.split(
    ' ',
  );

/** The colours of all charts, and what the server's chart types mean. */
@Injectable({ providedIn: 'root' })
export class StyleChartService {
  readonly blues = ['#aa001e', '#005485', '#3B91C3'];
  readonly greens = ['#53C41A', '#208776', '#6BC6B6'];
  readonly yellows = ['#F3BD3B', '#BF942E', '#F4D384'];
  readonly reds = ['#FF4D4F', '#BA3C3E', '#F09596'];
  readonly orange = ['#F98C2F', '#C77126', '#FBB77B'];
  readonly purples = ['#6153CF', '#493E9C', '#9E96D7'];
  readonly blacks = ['#273646', '#85929B', '#CBCBCB'];
  readonly whites = ['#EEEEEE', '#F5F7FA', '#FFFFFF'];
  /**
   * These are the names of the fields above and must change with them.
   */
  readonly listPickers = ['blues', 'greens', 'yellows', 'reds', 'orange', 'purples', 'blacks', 'whites'] as const;

  /** Series are coloured in this order. */
  readonly baseColors =
    '#f3bd3b #53C41A #FF4D4F #0abacf #f98c2f #6153cf #f09596 #6bc6b6 #f4d384 #4bc9d7 #fbb77b #9e96d7 #005485 #208776 #BF942E #BA3C3E #C77126 #493E9C #088D9C #3B91C3'.split(
      ' ',
    );
  /**
   * Field initialisers run from top to bottom, so this must stay below `baseColors`.
   */
  readonly colors = this.baseColors.map(seriesStyle);
  readonly chart_yellow = [seriesStyle('#f3bd3b')];
  readonly colors_pie = [{ backgroundColor: slices }];
  readonly tooltips = {
    borderColor: '#e5e5e5',
    borderWidth: 1,
    backgroundColor: '#fff',
    bodyColor: '#000',
    titleColor: '#000',
    mode: 'index',
    intersect: false,
  } as const;

  getColor(index: number): string {
    // Starts again after the last colour; the index must not be negative.
    return this.baseColors[index % this.baseColors.length];
  }
  /** "1,234.5 h" */
  formatValue(value: number | null, unit?: string | null): string {
    // Digits are grouped as the page's language does it, or the English way if none is set.
    // Without a unit a trailing space remains, which `describeChart` trims from the values at the
    // points.
    return value === null ? '' : `${value.toLocaleString(document.documentElement.lang || 'en')} ${unit ?? ''}`;
  }
  colorChart(_type?: string, _colors?: unknown[]): string[] {
    return this.baseColors;
  }
  /** The colours that the server gives its own reports. */
  computeColors(type: string, queries: { query_color: string }[]) {
    const colours = queries.map(({ query_color }) => query_color);
    // No queries give an empty list, so the caller can tell that the server set no colours.
    return colours.length ? this.colorChartComponent(type, colours) : [];
  }
  colorChartComponent(type: string, colors: string[]) {
    const round = ['pie', 'doughnut'].includes(this.getChartType(type));
    if (!colors.length) return round ? this.colors_pie : this.colors;
    // For red and blue, a pie gets one entry with both colours, and lines get two entries with one
    // colour each.
    return round ? [{ backgroundColor: colors }] : colors.map(seriesStyle);
  }
  getChartType(type: string): ChartType {
    return kinds[type] ?? 'bar';
  }
}
