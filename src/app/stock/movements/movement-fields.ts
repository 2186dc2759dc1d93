/*
 * Builds the form for a movement of a repairable. Calling movementFields() gathers the services
 * and translated choices once and returns a function that turns a movement into its list of
 * fields. Most hidden flags are worked out from movement_type and movement_to at that moment, so
 * the list must be built again when either changes. The pickers deliver the id, code and name for
 * the linked fields, and the one for repairables also brings movement_from, the origin derived
 * from the chosen row.
 */
import { inject } from '@angular/core';
import { Id } from '../../core/id';
import { words } from '../../core/labels';
import { TranslationService } from '../../core/translation.service';
import { Api, url } from '../../services/api';
import { RepairablesService } from '../../services/records/repairables.service';
import { Field } from '../../shared/form/field';
import { PickedItem } from '../../shared/pickers/picker.component';
import { Pickers } from '../../shared/pickers/pickers';
import { workOrderField } from '../../shared/pickers/work-order-field';
import { named, namedField } from '../../shared/form/named-field';
import { ProfilesService } from '../catalogue/profiles';
import { RepairableMovement, movementTypes } from './movements.service';

/**
 * The part of a browsed row that is read here: the asset_ values become the picked item, the rest
 * goes into originOf.
 */
interface RepairableTile {
  asset_id: Id;
  asset_code: string;
  asset_name: string;
  /** 0 elsewhere, 1 in a store, otherwise in the workshop */
  in_organization: Id | null;
  /** The place where it is mounted, if it is elsewhere. */
  fl_code: string | null;
  fl_name: string | null;
  /** Who repairs it, if it is elsewhere. */
  at_supplier: string | null;
}

/**
 * The keys are the values that movement_to takes and that goesTo compares with, so renaming one
 * changes what is stored and which fields appear.
 */
const destinations = {
  to_functional_location: 'ASSET_P.FUNCTIONAL_LOCATION',
  supplier: 'SUPPLIER',
  to_workshop: 'MOVEMENTS_P.WORKSHOP',
  to_warehouse: 'STOCK_LOCATION',
};
/** Any other origin is a text of its own. */
const origins: Record<string, string> = {
  _supplier: 'SUPPLIER',
  _workshop: 'MOVEMENTS_P.WORKSHOP',
  _warehouse: 'STOCK_LOCATION',
};
/**
 * Gives either a key of origins, which the form translates, or a free text, which it shows as it
 * stands. With in_organization 0, fl_code 'P1' and fl_name null the result is 'P1'.
 */
function originOf({ in_organization, fl_code, fl_name, at_supplier }: RepairableTile): string {
  // The number may arrive as text, so 1 and '1' both mean a store.
  if (Number(in_organization) === 1) return '_warehouse';
  // Compared as text so that null, which Number would turn into 0, counts as the workshop and not
  // as elsewhere.
  if (String(in_organization) !== '0') return '_workshop';
  // A mounting place takes precedence over a supplier. With neither, the origin is an empty text.
  return fl_code ? `${fl_code} ${fl_name ?? ''}`.trim() : (at_supplier ?? '');
}

/** The whole label stands for the code. */
const unnamed = async (picking: Promise<PickedItem | undefined>) => {
  // A picking that ends without a choice gives undefined, which is passed on instead of an item.
  const picked = await picking;
  return picked && { id: picked.id, code: picked.label, name: '' };
};

/** The form of a movement: its type decides what is asked for, and where to it goes. */
export function movementFields() {
  // inject needs an injection context, so movementFields() has to be called from a field
  // initializer or a similar place. The returned function calls no inject of its own.
  const api = inject(Api);
  const pickers = inject(Pickers);
  const profiles = inject(ProfilesService);
  const repairables = inject(RepairablesService);
  const translate = inject(TranslationService);
  const text = (key: string) => translate.instant(key);
  // The position in movementTypes is the stored type: the first entry becomes id 0 with a label
  // starting '0. '. Reordering that list would change the meaning of stored movements.
  const types = movementTypes.map((label, id) => ({ id, label: `${id}. ${text(label)}` }));
  const places = Object.entries(destinations).map(([id, label]) => ({ id, label: text(label) }));

  const profile = () => pickers.pick({ title: 'MENU.PROFILES', browse: (q) => profiles.browse({ ...q, data_type: 'select' }) });
  const repairable = () =>
    pickers.pick({
      title: 'MENU.REPAIRABLE',
      browse: (q) => repairables.browse({ ...q, data_type: '' }),
      text: ({ asset_code, asset_name }: RepairableTile) => words(asset_code, asset_name),
      // The origin is fixed at the moment of picking. It travels under brings, keyed by the
      // property of the movement that it belongs to.
      result: (tile) => ({ id: tile.asset_id, code: tile.asset_code, name: tile.asset_name, brings: { movement_from: originOf(tile) } }),
    });
  const functionalLocation = () =>
    pickers.pick({
      title: 'ASSET_P.FUNCTIONAL_LOCATION',
      // The fixed values come after the spread, so they win over equal keys in the picker's query.
      browse: (q) => api.get(url`assets/register`, { ...q, data_type: 'select', asset_nature: 1 }, { cache: 60 }),
    });

  return (movement: RepairableMovement): Field<RepairableMovement>[] => {
    // Only null counts as new, which is what RepairableMovement starts with. The ID and the
    // creation time stay hidden until then.
    const isNew = movement.movement_id === null;
    const moves = Number(movement.movement_type) === 1;
    // False for a receipt, whatever movement_to holds. The supplier therefore has its own rule:
    // visible but optional for a receipt, required when a repairable goes to a supplier, hidden
    // for the other destinations.
    const goesTo = (place: keyof typeof destinations) => moves && movement.movement_to === place;
    return [
      { key: 'movement_id', label: 'ID', readonly: true, hidden: isNew },
      { key: 'movement_time', label: 'DATE_AND_TIME', kind: 'date-time' },
      { key: 'movement_type', label: 'TYPE', kind: 'select', options: types, readonly: true },
      { key: 'movement_creation_time', label: 'CREATION_TIME', kind: 'date-time', readonly: true, hidden: isNew },
      { key: 'movement_status', label: 'STATUS', badge: 'repairable_movement', readonly: true },

      namedField(movement, 'profile', {
        id: 'profile_id',
        label: 'MENU.PROFILES',
        required: 'marked',
        hidden: moves,
        pick: () => named(profile()),
      }),
      { key: 'movement_location', id: 'movement_location_id', label: 'STOCK_LOCATION', hidden: moves, pick: pickers.stock },
      {
        key: 'new_repairable_code',
        label: `${text('MENU.REPAIRABLE')} ${text('CODE')}`,
        named: true,
        required: 'marked',
        hidden: moves,
      },
      { key: 'repairable_sn', label: 'TOOL_P.SERIAL_NUMBER', hidden: moves },
      { key: 'repairable_price', label: 'UNIT_PRICE', kind: 'number', unit: '¥', hidden: moves },

      namedField(movement, 'repairable', {
        id: 'repairable_id',
        label: 'MENU.REPAIRABLE',
        required: 'marked',
        hidden: !moves,
        pick: repairable,
      }),
      { ...workOrderField(movement, 'wo_id', pickers), required: 'marked', hidden: !moves },
      {
        key: 'movement_from',
        label: 'TOOL_P.FROM',
        readonly: true,
        hidden: !moves,
        text: text(origins[movement.movement_from] ?? '') || movement.movement_from,
      },
      { key: 'movement_to', label: 'TOOL_P.TO', kind: 'select', options: places, hidden: !moves },
      namedField(movement, 'fl', {
        id: 'movement_to_fl_id',
        label: 'ASSET_P.FUNCTIONAL_LOCATION',
        required: 'marked',
        hidden: !goesTo('to_functional_location'),
        // Uses the label as the code and leaves the name empty, because the picked place comes as
        // one label.
        pick: () => unnamed(functionalLocation()),
      }),
      namedField(movement, 'supplier', {
        id: 'supplier_id',
        label: 'SUPPLIER',
        required: goesTo('supplier') ? 'marked' : undefined,
        hidden: moves && !goesTo('supplier'),
        pick: () => named(pickers.supplier()),
      }),
      { key: 'movement_delivery_note', label: 'RECEIPT_P.DELIVERY_NOTE', hidden: moves && !goesTo('supplier') },
      namedField(movement, 'stock', {
        id: 'movement_to_stock_id',
        label: 'STOCK_LOCATION',
        required: 'marked',
        hidden: !goesTo('to_warehouse'),
        pick: () => unnamed(pickers.stock()),
      }),
    ];
  };
}
