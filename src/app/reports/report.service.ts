import { Injectable, inject } from '@angular/core';
import { Id } from '../core/id';
import { Api, Query, url } from '../services/api';

export type ReportType = 'dashboard' | 'monthly_digest' | 'costs' | 'preventive_maintenance' | 'failure_analysis' | 'customized';

/** What a report is about; it goes with every request, but for the location's name. */
export interface ReportFilter {
  start_date: string | null;
  end_date: string | null;
  /** Without one the report is about all places. */
  location_id: Id | null;
  location: string;
  /** The month of a tapped bar. */
  year?: string | null;
  month?: string | null;
  /** 1: the server chooses the period. */
  std_dates?: 0 | 1;
  colors?: string[];
}

/** Asks for the records behind a point of a chart. */
export interface ReportDetailsQuery {
  type: ReportType;
  /** What names the point to the server. */
  label: Query;
  options: ReportFilter;
  /** The chart and its report, if the server defines them. */
  query_id?: Id;
  report_id?: Id;
}

export interface ReportDetails {
  items: Record<string, unknown>[];
  thead: string[];
  data: unknown[][];
}

const chart = (name: string) => [`${name}.labels`, `${name}.chartData`];
const several = (name: string) => [...chart(name), `${name}.chartData.data`];
const lists: Record<ReportType, string[]> = {
  dashboard: ['items', 'items.query_color', 'items.data.legend', ...several('items.data')],
  monthly_digest: [...['chart1', 'chart2', 'chart3', 'chart4', 'chart5'].flatMap(several), 'table1'],
  costs: ['chart0', 'chart1'].flatMap(several),
  preventive_maintenance: ['chart0', 'chart1'].flatMap(chart),
  failure_analysis: ['items'],
  customized: ['items', 'items.query_color', 'items.thead', 'items.data', 'items.labels'],
};

/** Reports are read anew each time: their numbers change with every work order. */
@Injectable({ providedIn: 'root' })
export class ReportService {
  private api = inject(Api);

  browseBasicReport(type: ReportType, params: object) {
    return this.api.get(url`reports/${type}`, withoutName(params), { lists: lists[type] });
  }
  browseCustomizedReport(report_id: Id, params: object) {
    return this.api.get(url`reports/customized/${report_id}`, withoutName(params), { lists: lists.customized });
  }
  /** The period that the server keeps for a report, by the report's number. */
  readStandardDate(period: number): Promise<Pick<ReportFilter, 'start_date' | 'end_date'>> {
    return this.api.get(url`admin/standard_date/${period}`);
  }
  browseDetails({ type, label, options, query_id = '', report_id = '' }: ReportDetailsQuery): Promise<{ data: ReportDetails }> {
    const path = () => {
      if (type === 'dashboard') return url`reports/dashboard/${query_id}/details`;
      if (type === 'customized') return url`reports/customized/${report_id}/details/${query_id}`;
      return url`reports/${type}_details`;
    };
    return this.api.get(path(), withoutName({ ...label, ...options }), { lists: ['items', 'thead', 'data'] });
  }
}

const withoutName = (params: object): Query => ({ ...params, location: undefined });
