import type { ChartConfiguration, LegendItem, Scale } from 'chart.js';
import type { Context } from 'chartjs-plugin-datalabels';
import { isEmpty } from '../values';
import type { StyleChartService } from './style-chart.service';

/** What a screen or the server says of a chart. */
export interface ChartInputs {
  /** bar, bar_s (stacked), line, ltime (over time), area, pie, donut, polar, bubble, radar; anything else draws bars. */
  type: string;
  /** For each series its values, in the order of `labels`. */
  series: any[][];
  names: string[];
  labels: string[];
  /** The units of the left axis and of the right one. */
  unit: string;
  unit2: string;
  /** In place of the usual colours. */
  colors: string[];
  /** A value to reach, drawn as a red line. */
  objective: number | string | null;
  legend: boolean;
  trend: boolean;
  /** How many of the last series belong to the right axis. */
  nbYkeys2: number;
  displayLabels: boolean;
}
export interface ReadingInputs {
  series: (number[] | null | undefined)[];
  labels: string[];
  unit: string;
  alarmHigh: number | null;
  warningHigh: number | null;
  warningLow: number | null;
  alarmLow: number | null;
  /** 0: the readings alone; else what they add up to comes first. */
  parameterType: number;
}

/** Beyond so many labels on the axis the values at the points would only cover each other. */
const CROWDED = 13;
const RED = '#FF4D4F';
const ORANGE = '#F98C2F';

/** Darker, or in the dark theme lighter: so much that the palest colour, and the darkest one, are read as text or seen as an edge. */
const mixed = (share: number) => (colours: string[]) => {
  return ({ chart, dataIndex = 0 }: any) => `color-mix(in srgb, ${colours[dataIndex % colours.length]} ${share}%, ${chart.options.color})`;
};
const legible = mixed(45);
const visible = mixed(60);
const line = (colour: string) => ({
  type: 'line',
  borderColor: visible([colour]),
  backgroundColor: visible([colour]),
  tension: 0.4,
  fill: false,
  pointHitRadius: 10,
});
const limit = (value: number, borderColor: string) => ({ type: 'line', scaleID: 'y', value, borderColor, borderWidth: 1 });
const named = (line: ReturnType<typeof limit>, content: string) => ({
  ...line,
  label: { display: true, content, color: line.borderColor, backgroundColor: 'transparent', position: 'start', yAdjust: -10 },
});

/** Where the value stands at its point: centred unless told. */
const places: Record<string, [align: string, anchor: string, offset: number]> = {
  bar: ['end', 'end', 0],
  line: ['end', 'start', 2],
  ltime: ['end', 'start', 2],
  area: ['end', 'end', 0],
  pie: ['end', 'end', 0],
  donut: ['end', 'end', 0],
  doughnut: ['end', 'end', 0],
};
/** Values on coloured ground are black, some others as the theme's text; the rest take after their series. */
const black = ['bar_s', 'polar', 'bubble'];
const asText = ['area', 'pie', 'donut', 'doughnut', 'radar'];

/** A value stands in its part of a stacked bar, or not at all. The points of a line over the bars have no height. */
const fits = ({ chart, datasetIndex, dataIndex }: Context) => {
  const { height = Infinity } = chart.getDatasetMeta(datasetIndex).data[dataIndex] as { height?: number };
  return height >= 14 && 'auto';
};

function valueLabel(type: string, colour: string) {
  const [align, anchor, offset] = places[type] ?? ['center', 'center', 0];
  const place = { align, anchor, offset };
  if (black.includes(type)) return { ...place, color: '#000000', textStrokeColor: '#ffffff80', textStrokeWidth: 2 };
  return { ...place, textStrokeWidth: 3, ...(!asText.includes(type) && { color: legible([colour]) }) };
}

export function describeChart(chart: ChartInputs, style: StyleChartService): ChartConfiguration {
  const { type, names, labels, unit, unit2, nbYkeys2 } = chart;
  const kind = style.getChartType(type);
  const round = ['pie', 'doughnut', 'polarArea'].includes(kind);
  const withAxes = !round && kind !== 'radar';
  const stacked = type === 'bar_s' || type === 'area';
  const palette = chart.colors.length ? chart.colors : style.baseColors;
  const objective = withAxes && Number(chart.objective);

  const shape = (colour: string, i: number) => {
    const yAxisID = nbYkeys2 > 0 && i >= names.length - nbYkeys2 ? 'y1' : 'y';
    if (round) return { backgroundColor: palette, borderColor: visible(palette), ...(kind !== 'polarArea' && { radius: '84%' }) };
    switch (type) {
      case 'line':
      case 'ltime':
        return {
          ...line(colour),
          yAxisID,
          trendlineLinear: chart.trend && { colorMin: colour, colorMax: colour, lineStyle: 'solid', width: 0.75 },
        };
      case 'area':
        return { ...line(colour), backgroundColor: colour, fill: true };
      case 'bubble':
        return { borderColor: visible([colour]), backgroundColor: colour };
      case 'radar':
        return {
          borderColor: visible([colour]),
          backgroundColor: `color-mix(in srgb, ${colour} 25%, transparent)`,
          fill: true,
          pointHitRadius: 10,
        };
      default:
        return yAxisID === 'y1'
          ? { ...line(colour), yAxisID }
          : { type: 'bar', backgroundColor: colour, borderColor: visible([colour]), borderWidth: 1, order: i + 1 };
    }
  };
  const datasets = chart.series.map((values, i) => {
    const colour = palette[i % palette.length];
    const data = (type === 'bubble' ? values?.slice(0, 1) : values) ?? [];
    return { label: names[i], data, datalabels: valueLabel(type, colour), ...shape(colour, i) };
  });

  const values = type === 'bubble' ? {} : { formatter: (value: number | null) => style.formatValue(value).trim() };
  const display = chart.displayLabels && (round || labels.length <= CROWDED) && (type === 'bar_s' ? fits : 'auto');
  return describe(style, kind, { labels, datasets }, chart.legend, {
    layout: { padding: round ? 0 : { top: 15, bottom: 15 } },
    plugins: {
      datalabels: { display, ...values },
      annotation: { annotations: objective ? [named(limit(objective, RED), style.formatValue(objective))] : [] },
    },
    scales: withAxes && {
      x: { ...(type === 'ltime' && { type: 'time' }), offset: true, stacked, grid: { display: false } },
      y: valueAxis(style, unit, { suggestedMin: 0, stacked, afterDataLimits }),
      ...(nbYkeys2 > 0 && { y1: valueAxis(style, unit2, { position: 'right', grid: { display: false }, afterDataLimits }) }),
    },
  });
}

/** The readings of a parameter over time, between its limits; `colour` is that of the main series. */
export function describeReadings(chart: ReadingInputs, names: string[], colour: string, style: StyleChartService): ChartConfiguration {
  const { series, labels, unit, alarmHigh, warningHigh, warningLow, alarmLow, parameterType } = chart;
  const colours = [colour, style.greens[0]];
  const datasets = series.slice(0, parameterType ? 2 : 1).map((data, i) => ({
    ...line(colours[i]),
    label: names[i],
    data: data ?? [],
    ...(i && { yAxisID: 'y1', borderWidth: 1.5 }),
  }));
  const limits: [number | null, string][] = [
    [alarmHigh, RED],
    [warningHigh, ORANGE],
    [warningLow, ORANGE],
    [alarmLow, RED],
  ];
  return describe(style, 'line', { labels, datasets }, false, {
    layout: { padding: { top: 15, bottom: 15 } },
    plugins: {
      datalabels: { display: false },
      annotation: { annotations: limits.flatMap(([value, of]) => (isEmpty(value) ? [] : [limit(value, of)])) },
    },
    scales: {
      x: { type: 'time', grid: { display: false } },
      y: valueAxis(style, unit, { suggestedMin: alarmLow || warningLow || 0 }),
      ...(parameterType && { y1: valueAxis(style, unit, { position: 'right', suggestedMin: 0, grid: { display: false } }) }),
    },
  });
}

/** Room for the values that stand above the highest points. */
const afterDataLimits = (scale: Scale) => (scale.max += (scale.max - scale.min) * 0.08);
const valueAxis = (style: StyleChartService, unit: string, more: object) => ({
  ticks: { callback: (value: number | string) => style.formatValue(Number(value), unit) },
  ...more,
});

/** Lines are drawn over bars, but named in their turn. */
const byPlace = (a: LegendItem, b: LegendItem) => (a.datasetIndex ?? 0) - (b.datasetIndex ?? 0);

/** What all charts have in common. The library's types don't know charts of several kinds, nor the plugins' fields. */
const describe = (style: StyleChartService, type: string, data: object, legend: boolean, { plugins, ...more }: any): ChartConfiguration =>
  ({
    type,
    data,
    options: {
      responsive: true,
      maintainAspectRatio: false,
      animation: false,
      plugins: {
        legend: { display: legend, position: 'top', align: 'end', labels: { boxWidth: 13, sort: byPlace } },
        tooltip: style.tooltips,
        ...plugins,
      },
      ...more,
    },
  }) as unknown as ChartConfiguration;
