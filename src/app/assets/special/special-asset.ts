/*
 * Defines instruments and IT assets as two record kinds over one asset type, each with its service
 * for reading and writing and its cards for form and view. Both services deliver an item with
 * sections, so that the same page can show either. InstrumentService reshapes the server's answer
 * for this and also fetches code lists, whose names the cards and the page look up through nameOf.
 * As those lists arrive on their own, names may at first come from the record itself.
 */
import { Injectable, inject } from '@angular/core';
import { Id } from '../../core/id';
import { CallOptions, url } from '../../services/api';
import { Asset, AssetDetails } from '../../services/records/asset';
import { TagService } from '../../services/records/tag.service';
import { Resource } from '../../services/resource';
import { assetFields } from '../../shared/assets/asset-fields';
import type { Field } from '../../shared/form/field';
import { freeFields } from '../../shared/form/free-fields';
import type { RecordKind } from '../../shared/records/record-kind';
import { isEmpty } from '../../shared/values';
import { rights } from '../rights';

export type SpecialAsset = Asset & { asset_status_name?: string };

/** A calibration that comes back again and again. */
export interface CalibrationSetting {
  calibration_name: string;
  calibration_type_id: Id;
  calibration_type_name: string;
  /** Months */
  calibration_period: Id;
  /** Days */
  calibration_preparation: Id;
  calibration_next_date: string;
  calibration_certificate_date: string;
  calibration_certificate_number: string;
  /** "0" inactive, "1" active */
  calibration_release_status: string;
  supplier: string;
}
/** What belongs to such an asset, as far as its kind has it. */
export interface SpecialAssetSections {
  /**
   * Partial, because an instrument fills only the characteristics here; readers must check a list
   * before they use it.
   */
  details: Partial<AssetDetails>;
  history?: { calibration_id: Id; calibration_status: Id }[];
  settings?: CalibrationSetting[];
}

type SpecialAssetTile = Record<'code' | 'name', string>;

@Injectable({ providedIn: 'root' })
export class InstrumentService extends Resource<SpecialAsset, SpecialAssetTile, SpecialAssetSections> {
  private tags = inject(TagService);
  /** The code lists, as far as they have arrived. */
  private lists: Partial<Record<string, { id: Id; name: string }[]>> = {};
  protected path = url`assets/instruments`;
  protected override list: CallOptions = { omit: 'empty' };

  override async read(code: Id) {
    // Not awaited, so a slow or failed answer doesn't hold up the instrument. Until the lists are
    // there, nameOf gives undefined and callers fall back on the name in the record. The second
    // handler also keeps a failure from becoming an unhandled rejection.
    this.tags.readRegisterCollections().then(
      ({ data }) => (this.lists = data),
      () => {}, // then all is called as the server calls it
    );
    const lists = ['calibrations', 'characteristics', 'calibrations_history'];
    const { item, calibrations, characteristics, calibrations_history } = (await this.api.get(this.at(code), { from: 'mobile' }, { lists }))
      .data;
    // Brings the flat answer into the shape of the sections: the plural characteristics becomes
    // details.characteristic, and the calibrations become the settings.
    return { data: { item, details: { characteristic: characteristics }, history: calibrations_history, settings: calibrations } };
  }
  /** The name that a code has today; the record may hold an older one. */
  nameOf(list: 'asset_status' | 'calibration_types', code: Id | null): string | undefined {
    // Codes are compared as strings, so 3 and '3' match. A missing list, an unknown code and null
    // without an entry all give undefined, which suits the ?? of the callers.
    return this.lists[list]?.find(({ id }) => String(id) === String(code))?.name;
  }
  // Instruments are read here, but written as assets of the register.
  override add(instrument: SpecialAsset) {
    return this.api.post(url`assets/register`, instrument);
  }
  override update(code: Id, instrument: SpecialAsset) {
    return this.api.put(url`assets/register/${code}`, instrument);
  }
}

@Injectable({ providedIn: 'root' })
export class ItAssetService extends Resource<SpecialAsset, SpecialAssetTile, SpecialAssetSections> {
  protected path = url`assets/it-assets`;
  /**
   * These lie one level down, inside details. The page shows its document, attachment and work
   * order sections only if details.document is there.
   */
  protected override recordLists = ['details.document', 'details.attachment', 'details.wo'];
  protected override list: CallOptions = { omit: 'empty' };

  override read(code: Id) {
    // The inherited read does the work; the override just adds with_details to what it is asked
    // with.
    return super.read(code, { with_details: 1 });
  }
}

/** "3.In use": number and name, as far as they are known. */
export const numbered = (id: Id | null, name?: string): string => [id, name].filter((part) => !isEmpty(part)).join('.');

const description: Field<Asset> = { key: 'asset_description', label: 'DESCRIPTION', kind: 'html' };

export const instruments: RecordKind<SpecialAsset> = {
  title: 'MENU.INSTRUMENTS',
  page: '/assets/instruments',
  form: '/assets/instrument-create',
  right: rights.instruments,
  service: InstrumentService,
  blank: () => new Asset({ asset_nature: 8 }),
  // The injected services are fetched here, in the injection context, and kept for the inner
  // function, which runs later for each instrument.
  cards: (isForm) => {
    const rows = assetFields();
    const service = inject(InstrumentService);
    // Free fields are defined under instrument names, but the record is an asset: 'instrument_x'
    // becomes 'asset_x'. Only the first occurrence in a name is replaced.
    const nameOf = (name: string) => name.replace('instrument', 'asset');
    const own = freeFields('instruments', { nameOf, required: isForm ? 'marked' : undefined });
    const fields = (instrument: SpecialAsset): Field<SpecialAsset>[] => {
      const row = rows(instrument);
      const { asset_status } = instrument;
      // The name from the code lists wins over the one in the record. The status row then shows it
      // with its number, such as "3.In use", unless no name is known or a form's instrument has a
      // status value; in those cases no text is set.
      const status = service.nameOf('asset_status', asset_status) ?? instrument.asset_status_name;
      return [
        { ...row.code, required: true },
        row.name,
        row.criticality,
        { ...row.status, text: (isForm && instrument.status) || !status ? undefined : numbered(asset_status, status) },
        row.location,
        row.manufacturer,
        row.category,
        row.class,
        row.type,
        row.model,
        row.serialNumber,
      ];
    };
    // The form keeps the free fields on a card of their own. The view puts everything on one card
    // and adds the description, which the form of an instrument doesn't have.
    return isForm ? [fields, own] : [(instrument) => [...fields(instrument), ...own, description]];
  },
  toast: 'DIALOG.SUCCESSFULLY_UPDATED',
};

export const itAssets: RecordKind<SpecialAsset> = {
  title: 'MENU.IT-ASSETS',
  page: '/assets/it-assets',
  right: rights.itAssets,
  service: ItAssetService,
  blank: () => new Asset({ asset_nature: 9 }),
  cards: (isForm) => {
    const rows = assetFields();
    // Two cards for form and view alike: first what identifies the computer, then the rest. The
    // only difference is the description, which stays in the list but is hidden in the form.
    return [
      (computer) => {
        // The field is copied before it is made required, so the row that assetFields supplied
        // isn't altered.
        const { code, name } = rows(computer);
        return [{ ...code, required: true }, name];
      },
      (computer) => {
        const row = rows(computer);
        return [
          row.criticality,
          row.function,
          row.alternativeCode,
          row.status,
          row.location,
          row.costCentre,
          row.supplier,
          row.manufacturer,
          row.category,
          row.class,
          row.type,
          row.model,
          row.serialNumber,
          { ...description, hidden: isForm },
        ];
      },
    ];
  },
  toast: 'DIALOG.SUCCESSFULLY_UPDATED',
  opens: 'form',
};
