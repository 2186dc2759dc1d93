/*
 * Sets up the chart library with its plugins and draws one chart on a canvas. Before drawing it
 * writes the theme and the user's date patterns into the library's defaults, which all charts
 * share.
 */
import Chart, { ChartConfiguration } from 'chart.js/auto';
import 'chartjs-adapter-dayjs-4';
import annotation from 'chartjs-plugin-annotation';
import datalabels from 'chartjs-plugin-datalabels';
// @ts-expect-error: it comes without types
import trendline from 'chartjs-plugin-trendline';

Chart.register(annotation, datalabels, trendline);

/** Draws with the theme's colours, and with dates in the user's patterns. */
export function draw(canvas: HTMLCanvasElement, description: ChartConfiguration, patterns: { date: string; time: string }): Chart {
  const look = getComputedStyle(canvas);
  // "DD/MM/YYYY" gives "DD/MM" for days and "MM/YYYY" for months; the separator beside the removed
  // part goes with it.
  const day = patterns.date.replace(/\W?Y+\W?/, '');
  const month = patterns.date.replace(/\W?D+\W?/, '');
  // Colours mixed in the description take the text colour from the chart's options, which fall
  // back to this default, so it must be set before the chart is made.
  Chart.defaults.color = look.color;
  Chart.defaults.borderColor = look.getPropertyValue('--orb-line');
  Chart.defaults.font.family = look.fontFamily;
  // What is touched keeps its colours: the library would make mixed ones black.
  Chart.defaults.set({
    hoverBackgroundColor: (_: unknown, { backgroundColor }: any) => backgroundColor,
    hoverBorderColor: (_: unknown, { borderColor }: any) => borderColor,
  });
  const surface = look.getPropertyValue('--orb-surface');
  Chart.defaults.elements.arc.borderColor = surface;
  Chart.defaults.set('plugins.datalabels', { textStrokeColor: surface });
  Chart.defaults.set('scales.radialLinear', {
    ticks: { backdropColor: 'transparent', maxTicksLimit: 4 },
    pointLabels: { font: { size: 12 } },
  });
  Chart.defaults.set('scales.time', {
    ticks: { maxRotation: 0, autoSkipPadding: 12 },
    time: {
      tooltipFormat: patterns.time,
      displayFormats: { minute: 'HH:mm', hour: 'HH:mm', day, week: day, month, quarter: month, year: 'YYYY' },
    },
  });
  // The library refuses a canvas that still holds a chart, so the caller must destroy the former
  // one first.
  return new Chart(canvas, description);
}
