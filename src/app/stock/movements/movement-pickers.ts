/*
 * Offers the pickers for what a movement refers to: a profile, a repairable or a functional
 * location. Each passes the picker's query on to a service or the API, with fixed filters added.
 * The one for repairables also reshapes the chosen row into a PickedRepairable, whose location
 * values stay raw, so the caller has to work out the origin from them.
 */
import { Injectable, inject } from '@angular/core';
import { Id } from '../../core/id';
import { words } from '../../core/labels';
import { Api, url } from '../../services/api';
import { RepairablesService } from '../../services/records/repairables.service';
import { Pickers } from '../../shared/pickers/pickers';
import { ProfilesService } from '../catalogue/profiles';

/** A repairable, and where it is. */
export interface PickedRepairable {
  id: Id;
  code: string;
  name: string;
  /** 0 elsewhere, 1 in a store, otherwise in the workshop */
  in_organization: Id | null;
  /** Elsewhere: the place where it is mounted … */
  fl_code: string | null;
  fl_name: string | null;
  /** … or who repairs it. */
  at_supplier: string | null;
}
/**
 * Takes over the location fields of PickedRepairable and differs only in the asset_ names. A
 * location field added there appears here too, but reaches the caller only if result copies it.
 */
type RepairableTile = Omit<PickedRepairable, 'id' | 'code' | 'name'> & { asset_id: Id; asset_code: string; asset_name: string };

/** What the movement of a repairable refers to. */
@Injectable({ providedIn: 'root' })
export class MovementPickers {
  private api = inject(Api);
  private pickers = inject(Pickers);
  private profiles = inject(ProfilesService);
  private repairables = inject(RepairablesService);

  /**
   * An arrow function in a field keeps its this, so it can be handed over as a bare callback.
   */
  profile = () => this.pickers.pick({ title: 'MENU.PROFILES', browse: (q) => this.profiles.browse({ ...q, data_type: 'select' }) });
  repairable = () =>
    this.pickers.pick<RepairableTile, PickedRepairable>({
      title: 'MENU.REPAIRABLE',
      browse: (q) => this.repairables.browse({ ...q, data_type: '' }),
      text: ({ asset_code, asset_name }) => words(asset_code, asset_name),
      // Renames the asset_ values while destructuring and builds a new object, so other columns of
      // the row are dropped.
      result: ({ asset_id: id, asset_code: code, asset_name: name, in_organization, fl_code, fl_name, at_supplier }) => ({
        id,
        code,
        name,
        in_organization,
        fl_code,
        fl_name,
        at_supplier,
      }),
    });
  functionalLocation = () =>
    this.pickers.pick({
      title: 'ASSET_P.FUNCTIONAL_LOCATION',
      browse: (q) => this.api.get(url`assets/register`, { ...q, data_type: 'select', asset_nature: 1 }, { cache: 60 }),
    });
}
