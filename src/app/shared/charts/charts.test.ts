/*
 * Checks the descriptions built for the chart library, as plain objects, without drawing on a
 * canvas. One base set of inputs is varied by chart type, then by missing names and axes. The
 * readings are checked with different limits, and the style service for its colours and number
 * format.
 */
import { ChartInputs, ReadingInputs, describeChart, describeReadings } from './description';
import { StyleChartService } from './style-chart.service';

const style = new StyleChartService();
/**
 * Three series with one on the right axis and only two colours, so that a single set of inputs
 * covers the second axis, the reuse of colours and the trend lines.
 */
const given: ChartInputs = {
  type: 'bar',
  series: [[3, 4], [5, 6], [{ x: 1, y: 2, r: 3 }]],
  names: ['A', 'B', 'C'],
  labels: ['x', 'y'],
  unit: 'h',
  unit2: '%',
  colors: ['red', 'blue'],
  objective: '80',
  legend: false,
  trend: true,
  nbYkeys2: 1,
  displayLabels: true,
};
const described = (more: Partial<ChartInputs>): any => describeChart({ ...given, ...more }, style);

describe('charts', () => {
  // kind of chart; each series with its axis; stacked; lines at a value
  it.each([
    ['bar', 'bar', 'bar, bar, line y1', false, 1],
    ['bar_s', 'bar', 'bar, bar, line y1', true, 1],
    ['table', 'line', 'bar, bar, line y1', false, 1],
    ['line', 'line', 'line y trend, line y trend, line y1 trend', false, 1],
    ['ltime', 'line', 'line y trend, line y trend, line y1 trend', false, 1],
    ['area', 'line', 'line filled, line filled, line filled', true, 1],
    ['pie', 'pie', 'slices, slices, slices', undefined, 0],
    ['donut', 'doughnut', 'slices, slices, slices', undefined, 0],
    ['doughnut', 'doughnut', 'slices, slices, slices', undefined, 0],
    ['polar', 'polarArea', 'slices, slices, slices', undefined, 0],
    ['bubble', 'bubble', 'bubble, bubble, bubble', false, 1],
    ['radar', 'radar', 'radar filled, radar filled, radar filled', undefined, 0],
  ])('%s', (type, kind, series, stacked, lines) => {
    const { type: drawn, data, options } = described({ type });
    // Sums up a series in a few words. A list of background colours marks slices; a series without
    // a type of its own takes the chart's. Fields that aren't set are filtered out below.
    const words = (set: any) => [
      Array.isArray(set.backgroundColor) ? 'slices' : (set.type ?? drawn),
      set.yAxisID,
      set.fill && 'filled',
      set.trendlineLinear && 'trend',
    ];
    expect(drawn).toBe(kind);
    expect(data.datasets.map((set: any) => words(set).filter(Boolean).join(' ')).join(', ')).toBe(series);
    // Round and radar charts have no scales, which gives undefined here rather than false.
    expect(options.scales?.y?.stacked).toBe(stacked);
    expect(options.plugins.annotation.annotations).toHaveLength(lines);
  });

  // With no names the count from the end would put every series on the right axis, were it not for
  // the check that `nbYkeys2` is above 0. The third bar is red again, as 2 % 2 is 0, and an
  // objective of "0" draws no line.
  it('without names or a second axis all bars stay on the first', () => {
    const { data, options } = described({ names: [], nbYkeys2: 0, objective: '0' });
    expect(data.datasets.map((set: any) => [set.type, set.backgroundColor])).toEqual([
      ['bar', 'red'],
      ['bar', 'blue'],
      ['bar', 'red'],
    ]);
    expect(Object.keys(options.scales)).toEqual(['x', 'y']);
    expect(options.plugins.annotation.annotations).toEqual([]);
  });

  // `from` is the suggested start of the left axis: the low alarm, else the low warning, else 0.
  // Lines come in the order high alarm, high warning, low warning, low alarm, hence [0, -5] in the
  // first case.
  it.each<[Partial<ReadingInputs>, object]>([
    [
      { alarmLow: -5, warningLow: 0 },
      { names: ['Value'], axes: ['x', 'y'], from: -5, lines: [0, -5] },
    ],
    [
      { warningLow: 10, series: [[1], null] },
      { names: ['Value'], axes: ['x', 'y'], from: 10, lines: [10] },
    ],
    [
      { alarmHigh: 9, parameterType: 2 },
      { names: ['Value', 'Cumul'], axes: ['x', 'y', 'y1'], from: 0, lines: [9] },
    ],
  ])('readings with %o', (inputs, expected) => {
    const none = { alarmHigh: null, warningHigh: null, warningLow: null, alarmLow: null };
    const chart = { series: [[1], [2]], labels: ['2025-01-01 08:00'], unit: 'bar', parameterType: 0, ...none, ...inputs };
    // The names go in as they are here; it is the component that reverses them.
    const { data, options }: any = describeReadings(chart, ['Value', 'Cumul'], 'red', style);
    expect({
      names: data.datasets.map((set: any) => set.label),
      axes: Object.keys(options.scales),
      from: options.scales.y.suggestedMin,
      lines: options.plugins.annotation.annotations.map((line: any) => line.value),
    }).toEqual(expected);
  });

  it('colours and numbers', () => {
    // There are 20 base colours, so 23 wraps round to 3.
    expect([style.getColor(3), style.getColor(23)]).toEqual(['#0abacf', '#0abacf']);
    expect([style.formatValue(null, 'h'), style.formatValue(1234.5, 'h')]).toEqual(['', '1,234.5 h']);
    // Without queries the result is empty, not the usual palette.
    expect([style.computeColors('donut', []), style.computeColors('bar', [])]).toEqual([[], []]);
    expect(style.computeColors('pie', [{ query_color: 'red' }])).toEqual([{ backgroundColor: ['red'] }]);
    // The very same array is expected, not a copy.
    expect(style.colorChartComponent('pie', [])).toBe(style.colors_pie);
    expect(style.colorChartComponent('line', ['red'])).toMatchObject([{ borderColor: 'red', pointBorderColor: '#fff' }]);
  });
});
