/*
 * Gives a form an empty contract to fill and reads or changes contracts through the calls
 * inherited from `Resource`.
 */
import { Injectable } from '@angular/core';
import { Id } from '../../core/id';
import { CallOptions, url } from '../api';
import { Resource } from '../resource';

export class Contract {
  [freeField: `contract_ff_${number}`]: string;
  contract_id: Id | null = null;
  contract_code = '';
  contract_name = '';
  contractor_id: Id | null = null;
  contract_description = '';
  contract_start_date = '';
  contract_end_date = '';
  /**
   * Starts as text and may hold a number later, so convert it before calculating: `'' + 5` gives
   * `'5'`.
   */
  contract_lump_sum_price: number | string = '';
  supplier_id: Id | null = null;
  location = '';
  contract_location_id: Id | null = null;
  contract_creation_time = '';
  contract_creator = '';
  contract_last_update_time = '';
  contract_updater = '';
  contractor = '';

  constructor() {
    // The index signature creates nothing at run time; this loop makes `contract_ff_1` to
    // `contract_ff_20` exist.
    for (let i = 1; i <= 20; i++) this[`contract_ff_${i}`] = '';
  }
}

@Injectable({ providedIn: 'root' })
export class ContractService extends Resource<Contract> {
  protected path = url`purchase/contracts`;
  protected override list: CallOptions = { cache: 60 };
}
