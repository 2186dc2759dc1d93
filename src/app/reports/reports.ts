/*
 * Defines for each type of report its title, its period, what it sends and how the server's reply
 * becomes cards. The report page looks up an entry by type and calls its `cards` with the reply
 * and a translating function. The entries reduce the different shapes of the replies to chart
 * inputs, filled up with defaults in one helper, or to tables. A card may also carry `tap`, which
 * turns a clicked point into the query for its details.
 */
import type { Id } from '../core/id';
import { StatusCatalog, taskResultLabels } from '../services/records/status';
import type { ChartClick } from '../shared/charts/chart-canvas.component';
import type { ChartInputs } from '../shared/charts/description';
import type { ReportFilter, ReportType } from './report.service';
import { topFive } from './top-five';

/** The point of a chart, as the server is asked for its records. */
export interface TappedPoint {
  label: Record<string, unknown>;
  query_id?: Id;
  /**
   * Laid over the filter of the page, so a key given here wins.
   */
  options?: Partial<ReportFilter>;
}
export interface ReportTable {
  thead: string[];
  data: unknown[][];
  /** Only for a table that comes page by page. */
  query_id?: Id;
  totalPages?: number;
  pageIndex?: number | string;
}
/** A chart or a table with its title. */
export interface ReportCard {
  title: string;
  chart?: ChartInputs;
  /** What a tap on a point asks for, if there is more to tell. */
  tap?(point: ChartClick): TappedPoint;
  table?: ReportTable;
}
export interface Report {
  title: string;
  /** The number under which the server keeps its usual period. */
  period?: number;
  /** What is sent with a request beside period and place. */
  more?: Partial<ReportFilter>;
  /** Whether the old numbers go as soon as new ones are asked for. */
  clears: boolean;
  /**
   * Each entry reads its own shape of `data` and expects its charts to be there. `text` is for
   * titles and names that are keys; the dashboard and the customised reports take theirs from the
   * server as they are.
   */
  cards(data: any, text: (key: string) => string): ReportCard[];
}

/**
 * The order of the spreads matters: the inputs replace the defaults, and the cleaned series
 * replace the inputs. For 'bar_s' a series [3, 0, 2] becomes [3, null, 2], so positions still
 * match the labels. An input that is present but undefined also replaces its default.
 */
const chart = (inputs: Partial<ChartInputs>): ChartInputs => ({
  type: 'bar',
  series: [],
  names: [],
  labels: [],
  unit: '',
  unit2: '',
  colors: [],
  objective: null,
  legend: true,
  trend: false,
  nbYkeys2: 0,
  displayLabels: true,
  ...inputs,
  // Zeros are left out of stacked bars, where their labels would only cover the others.
  ...(inputs.type === 'bar_s' && { series: inputs.series?.map((values) => values.map((value) => (Number(value) ? value : null))) }),
});

/** Several series, as most reports give them. */
interface ChartData {
  labels: string[];
  unit?: string;
  chartData: { label: string; data: number[] }[];
}
/**
 * Keeps the order of the series, as names are matched to them by position. Their labels are
 * dropped here, and callers fetch the names by themselves.
 */
const seriesOf = ({ labels, unit = '', chartData }: ChartData) => ({ labels, unit, series: chartData.map(({ data }) => data) });

/** A chart that the server's administrators have defined. */
interface DefinedChart {
  type: string;
  query_id: Id;
  name: string;
  query_color: { query_color: string }[];
  unit: string;
  unit2: string;
  nbYkeys2: number;
  objective: number | null;
  /**
   * If absent, it counts as 1 and the chart can be tapped; 0 or '0' turns that off.
   */
  has_details?: number;
}
/**
 * Shared by the dashboard and the customised reports, which differ only in where names, series and
 * labels are found. The query_id goes into each tap, for the address of the details contains it.
 */
const definedCard = (item: DefinedChart, content: Pick<ChartInputs, 'names' | 'series' | 'labels'>): ReportCard => {
  const { type, query_id, unit, unit2, nbYkeys2, objective } = item;
  const colors = item.query_color.map(({ query_color }) => query_color);
  return {
    title: item.name,
    chart: chart({ ...content, type, unit, unit2, nbYkeys2, objective, colors }),
    tap: Number(item.has_details ?? 1) ? ({ xkey }) => ({ label: { xkey }, query_id }) : undefined,
  };
};

/**
 * Each entry becomes one card, in this order: the key is its title, the value is the field of the
 * rows whose codes are counted.
 */
const failures = {
  LOCATION: 'location_code',
  CATEGORY: 'asset_category_code',
  CLASS: 'asset_class_code',
  ASSET: 'asset_code',
  'WO_P.FAILURE_MODE': 'fmode_code',
  'WO_P.FAILURE_MECHANISM': 'fmec_code',
  'WO_P.FAILURE_CAUSE': 'fc_code',
  'WO_P.SOLUTION_MA': 'ma_code',
};

/**
 * The Record type demands an entry for each ReportType, so a new type doesn't compile until it is
 * defined here.
 */
export const reports: Record<ReportType, Report> = {
  dashboard: {
    title: 'MENU.DASHBOARD',
    period: 1,
    clears: true,
    cards: ({ items }: { items: (DefinedChart & { data: ChartData & { legend: string[] } })[] }) =>
      items.map((item) => definedCard(item, { ...seriesOf(item.data), names: item.data.legend })),
  },

  monthly_digest: {
    title: 'MENU.MONTHLY_DIGEST',
    period: 2,
    more: { year: null, month: null },
    clears: true,
    cards(data, text) {
      const titles = [
        'NUMBER_OF_REQUESTS',
        'NUMBER_OF_WO_BY_TYPE',
        'WORKED_HOURS_BY_SPECIALITY',
        'WORKED_HOURS_BY_TYPE',
        'LOSSES_BY_SPECIALITY',
      ];
      const charts = titles.map((title, i): ReportCard => {
        // The reply counts its charts from 1, so the first title belongs to chart1. The tap below
        // sends `i` itself, which counts from 0.
        const content: ChartData = data[`chart${i + 1}`];
        return {
          title: text(`REPORT_P.${title}`),
          chart: chart({ type: 'bar_s', ...seriesOf(content), names: content.chartData.map(({ label }) => label) }),
          tap({ xkey }) {
            // '2025-03' gives year '2025' and month '03'. A key without a dash is taken as the
            // year, with an empty month.
            const [year, month = ''] = xkey.split('-');
            return { label: { xkey, chart: i }, options: { year, month } };
          },
        };
      });
      const losses: { date: string; wo_id: Id; wo_name?: string; prod_losses: Id }[] = data.table1;
      // Number and name of the work order share a cell: 12 and 'Pump' give '12 Pump', and without
      // a name just '12'.
      const table = {
        thead: ['DATE', 'WORK_ORDER', 'WO_P.PRODUCTION_LOSSES'].map(text),
        data: losses.map((row) => [row.date, [row.wo_id, row.wo_name].filter(Boolean).join(' '), row.prod_losses]),
      };
      return [...charts, { title: text('WO_P.PRODUCTION_LOSSES'), table }];
    },
  },

  costs: {
    title: 'REPORT_P.COSTS',
    period: 3,
    clears: false,
    // Here the reply counts its charts from 0, unlike the monthly digest. The names of the series
    // are translated as keys.
    cards: (data, text) =>
      ['AMOUNT_COSTS_BY_CATEGORY', 'SHARE_COSTS_BY_WORK_TYPE'].map((title, i) => {
        const content: ChartData = data[`chart${i}`];
        const names = content.chartData.map(({ label }) => text(label));
        return {
          title: text(`REPORT_P.${title}`),
          chart: chart({ type: 'area', ...seriesOf(content), names, displayLabels: false }),
          tap: ({ xkey }) => ({ label: { xkey } }),
        };
      }),
  },

  preventive_maintenance: {
    title: 'MENU.PREVENTIVE_MAINTENANCE',
    period: 4,
    clears: false,
    // The first chart takes its names from the states of work orders, the second from the results
    // of tasks; `i` tells them apart.
    cards: (data, text) =>
      ['STATUS_OF_PREVENTIVE_WORK_ORDERS', 'FEEDBACK_OF_TASKS'].map((title, i) => {
        const { labels: codes, chartData }: { labels: number[]; chartData: number[] } = data[`chart${i}`];
        // Code 3 with a count of 4 becomes '3.', its translated name and '[4]'. A code without a
        // name is shown alone.
        const labels = codes.map((code, n) => {
          const name = i ? taskResultLabels[code] : StatusCatalog['wo'][code]?.name;
          return name ? `${code}. ${text(name)} [${chartData[n]}]` : String(code);
        });
        return {
          title: text(`REPORT_P.${title}`),
          chart: chart({ type: 'donut', series: [chartData], labels }),
          // The server gets the whole label, with translated name and count, taken from the list
          // by the position of the slice.
          tap: ({ index }) => ({ label: { label: labels[index] } }),
        };
      }),
  },

  failure_analysis: {
    title: 'REPORT_P.FAILURE_ANALYSIS',
    period: 5,
    clears: true,
    cards: ({ items }, text) =>
      Object.entries(failures).map(([title, field]) => {
        // The rows are counted here, once for each field. Rows without a code count as one code,
        // the empty text, which can be among the five.
        const top = topFive(items, field);
        const series = [top.map(({ nb }) => nb)];
        return { title: text(title), chart: chart({ series, names: [''], labels: top.map(({ code }) => String(code)), legend: false }) };
      }),
  },

  customized: {
    title: 'MENU.CUSTOMIZED_REPORTS',
    more: { std_dates: 1, colors: [] },
    clears: true,
    // Charts come before tables, whatever their order in the reply. For a chart `thead` holds the
    // names of its series. A table's item is itself used as the card's table, so its query_id and
    // page numbers are at hand when a page is turned.
    cards({ items }: { items: (DefinedChart & ReportTable & { title: string; labels: string[]; data: number[][] })[] }) {
      const isTable = ({ type }: { type: string }) => type === 'table' || type === 'table_insp';
      const charts = items.filter((item) => !isTable(item));
      return [
        ...charts.map((item) => definedCard(item, { names: item.thead, series: item.data, labels: item.labels })),
        ...items.filter(isTable).map((table) => ({ title: table.title, table })),
      ];
    },
  },
};
