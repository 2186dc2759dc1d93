import { Injectable, Type, inject } from '@angular/core';
import { FreeFieldDefinition } from '../../core/basic.service';
import { Id } from '../../core/id';
import { CallOptions, url } from '../../services/api';
import { Asset, AssetDetails } from '../../services/records/asset';
import { TagService } from '../../services/records/tag.service';
import { Resource } from '../../services/resource';
import type { assetFields } from '../../shared/assets/asset-fields';
import type { Field } from '../../shared/form/form.component';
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
  details: Partial<AssetDetails>;
  history?: { calibration_id: Id; calibration_status: Id }[];
  settings?: CalibrationSetting[];
}

/** An asset that is written and read at an address of its own. */
export abstract class SpecialAssetService extends Resource<SpecialAsset, { code: string; name: string }> {
  protected override list: CallOptions = { omit: 'empty' };
  abstract open(code: string): Promise<{ item: SpecialAsset } & SpecialAssetSections>;
}

@Injectable({ providedIn: 'root' })
export class InstrumentService extends SpecialAssetService {
  private tags = inject(TagService);
  protected path = url`assets/instruments`;

  async open(code: string) {
    const [{ data }, { data: names }] = await Promise.all([
      this.read(code, { from: 'mobile' }),
      this.tags.readRegisterCollections().catch(() => ({ data: undefined })), // then the names are those that the server sends
    ]);
    const nameOf = (list: { id: Id; name: string }[] = [], id: Id | null) => list.find((entry) => String(entry.id) === String(id))?.name;
    const { item, calibrations, characteristics, calibrations_history: history } = data;
    item.asset_status_name = nameOf(names?.asset_status, item.asset_status) ?? item.asset_status_name;
    const settings = ((calibrations ?? []) as CalibrationSetting[]).map((setting) => ({
      ...setting,
      calibration_type_name: nameOf(names?.calibration_types, setting.calibration_type_id) ?? setting.calibration_type_name,
    }));
    return { item, details: { characteristic: characteristics ?? [] }, history: history ?? [], settings };
  }
  /** They are written as what they are: assets of the register. */
  override add(instrument: SpecialAsset) {
    return this.api.post(url`assets/register`, instrument);
  }
  override update(code: Id, instrument: SpecialAsset) {
    return this.api.put(url`assets/register/${code}`, instrument);
  }
}

@Injectable({ providedIn: 'root' })
export class ItAssetService extends SpecialAssetService {
  protected path = url`assets/it-assets`;

  async open(code: string) {
    const { item, details } = (await this.read(code, { with_details: 1 })).data;
    return { item, details: details as Partial<AssetDetails> };
  }
}

export type SpecialAssetRows = Record<keyof ReturnType<ReturnType<typeof assetFields>>, Field<Asset>>;

/** A kind of asset with pages of its own. */
export interface SpecialAssetType {
  title: string;
  right: number;
  /** What `asset_nature` is. */
  nature: number;
  service: Type<SpecialAssetService>;
  page: string;
  form: string;
  /** The rows in their order, card by card. */
  cards: (keyof SpecialAssetRows)[][];
  /** Whose free fields it has. */
  freeFields?: string;
  /** After saving, the user stays with the asset. */
  staysOpen?: boolean;
}

const instruments: SpecialAssetType = {
  title: 'MENU.INSTRUMENTS',
  right: rights.instruments,
  nature: 8,
  service: InstrumentService,
  page: '/assets/instruments',
  form: '/assets/instrument-create',
  cards: [['code', 'name', 'criticality', 'status', 'location', 'manufacturer', 'category', 'class', 'type', 'model', 'serialNumber']],
  freeFields: 'instruments',
};
const itAssets: SpecialAssetType = {
  title: 'MENU.IT-ASSETS',
  right: rights.itAssets,
  nature: 9,
  service: ItAssetService,
  page: '/assets/it-assets',
  form: '/assets/it-assets-create',
  cards: [
    ['code', 'name'],
    [
      'criticality',
      'function',
      'alternativeCode',
      'status',
      'location',
      'costCentre',
      'supplier',
      'manufacturer',
      'category',
      'class',
      'type',
      'model',
      'serialNumber',
    ],
  ],
  staysOpen: true,
};

/** By the word in their routes. */
export const specialAssets = { instruments, itAssets };
export function specialAssetType(word: keyof typeof specialAssets): SpecialAssetType {
  return specialAssets[word];
}

/** The definitions name an instrument's fields; the record has those of an asset. */
export const withAssetFields = (definitions: FreeFieldDefinition[]): FreeFieldDefinition[] =>
  definitions.map((definition) => ({ ...definition, field: definition.name.replace('instrument', 'asset') }));
