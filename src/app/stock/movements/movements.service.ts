import { Injectable, inject } from '@angular/core';
import { Id } from '../../core/id';
import { TimeService } from '../../core/time.service';
import { CallOptions, Query, url } from '../../services/api';
import { Resource } from '../../services/resource';

/** What the movement of a repairable can be. */
export const movementTypes = ['MOVEMENTS_P.RECEIPT_NEW_REPAIRABLE', 'MOVEMENTS_P.MOVEMENT_EXISTING_REPAIRABLE'];
export const FINISHED = 6;

/** A new repairable comes into a store (type 0), or one goes elsewhere (type 1). */
export class RepairableMovement {
  movement_id: Id | null = null;
  movement_type: Id = 0;
  movement_status: Id = 0;
  movement_time = '';
  movement_creation_time = '';
  // The new repairable:
  profile_id: Id | null = null;
  profile_code = '';
  profile_name = '';
  new_repairable_code = '';
  repairable_sn = '';
  repairable_price: Id | null = null;
  movement_location_id: Id | null = null;
  movement_location = '';
  /** Where it comes from, or where one goes for repair. */
  supplier_id: Id | null = null;
  supplier_code = '';
  supplier_name = '';
  movement_delivery_note = '';
  // The one that goes elsewhere:
  repairable_id: Id | null = null;
  repairable_code = '';
  repairable_name = '';
  wo_id: Id | null = null;
  wo_name = '';
  movement_from = '';
  movement_to = '';
  movement_to_fl_id: Id | null = null;
  fl_code = '';
  fl_name = '';
  movement_to_stock_id: Id | null = null;
  stock_code = '';
  stock_name = '';
  in_organization: Id | null = null;
  asset_code = '';
  asset_name = '';

  constructor(values: Partial<RepairableMovement>) {
    Object.assign(this, values);
  }
}

@Injectable({ providedIn: 'root' })
export class MovementsService extends Resource<RepairableMovement> {
  protected path = url`stock/movements`;
  protected override list: CallOptions = { cache: 60 };
  private time = inject(TimeService);

  override async read(id: Id, query?: Query, options?: CallOptions) {
    const reply = await super.read(id, query, options);
    reply.data.item.movement_time = this.time.formatDateTime(reply.data.item.movement_time);
    return reply;
  }
}
