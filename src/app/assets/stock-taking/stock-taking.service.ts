import { Injectable } from '@angular/core';
import { Id } from '../../core/id';
import { Query, url } from '../../services/api';
import { ItemReply, ListReply, Resource } from '../../services/resource';

export const StockTakingStatus = { created: 0, onGoing: 5, finished: 6, confirmed: 7 } as const;
/** The order to count the assets of a place. */
export interface StockTaking {
  id: Id;
  code: string;
  name: string;
  description: string;
  /** A `StockTakingStatus`. */
  status: Id;
  schedule_time: string | null;
  target_time: string | null;
  start_time: string | null;
  finish_time: string | null;
  location_id: Id | null;
  location_name: string;
  responsible_id: Id | null;
  responsible_name: string;
}
export type StockTakingTile = Pick<StockTaking, 'code' | 'name' | 'status'>;

/** One asset that was counted, by its tag or by its label. */
export interface StockTakingScan {
  epc_rfid: string;
  asset_code: string;
}

/** What became of an asset, by the word in addresses: the number that the server has for it, and the count of such results. */
export const resultKinds = {
  notDone: { result: 0, label: 'INVENTORY_P.NOT_DONE', count: 'nb0' },
  found: { result: 1, label: 'INVENTORY_P.FOUND', count: 'nb1' },
  foundButNotExpected: { result: 2, label: 'INVENTORY_P.FOUND_BUT_NOT_EXPECTED', count: 'nb2' },
} as const;
export type ResultKind = keyof typeof resultKinds;
export type StockTakingIndicators = Record<(typeof resultKinds)[ResultKind]['count'], number>;

export interface StockTakingResult {
  id: Id;
  /** The asset's code and name. */
  asset: string;
  remarks: string | null;
  location_id: Id;
  location: string;
}
/** The results of one place, as far as they stand on the page. */
interface StockTakingResultGroup {
  location_id: Id;
  location: string;
  rows: Pick<StockTakingResult, 'id' | 'asset' | 'remarks'>[];
}

/** Thousands of tags leave at once: each has so many milliseconds more. */
const EACH = 50;

@Injectable({ providedIn: 'root' })
export class StockTakingService extends Resource<StockTaking, StockTakingTile, { indicators: StockTakingIndicators }> {
  protected path = url`assets/inventory`;

  override read(code: string): Promise<ItemReply<StockTaking, { indicators: StockTakingIndicators }>> {
    return this.api.get(url`assets/inventory/${code}/`, { no_details: 1 });
  }
  move(code: string, action: 'start' | 'finish' | 'confirm') {
    return this.api.post(url`assets/inventory_${action}/${code}`);
  }

  /** The results as rows that know their place: one may go on on the next page. */
  async browseResults(code: string, query: Query): Promise<ListReply<StockTakingResult>> {
    const { data }: ListReply<StockTakingResultGroup> = await this.api.get(this.at(code, 'results'), query, {
      lists: ['items', 'items.rows'],
    });
    const items = data.items.flatMap(({ rows, ...place }) => rows.map((row) => ({ ...row, ...place })));
    return { data: { ...data, items } };
  }
  /** An asset has one result: it does no harm to send it twice. */
  upload(code: string, results: readonly StockTakingScan[]): Promise<{ data: { indicators: StockTakingIndicators } }> {
    return this.api.post(this.at(code, 'results'), { results }, { timeout: Math.min(10_000 + EACH * results.length, 120_000) });
  }
  saveRemarks(code: string, result: Id, value: string) {
    return this.api.patch(this.at(code, 'details', result), { field: 'remarks', value });
  }
}
