import { Id } from '../../core/id';
import type { Attachment } from '../attachment';

/** What is known of whatever can break, whoever keeps it. */
export class AssetRecord {
  [freeField: `asset_ff_${number}`]: string;
  /** The picture, as an image's source. */
  base64 = '';
  asset_id: Id | null = null;
  /** Names the asset in addresses. */
  asset_code = '';
  asset_name = '';
  asset_acquisition_date = '';
  asset_manufacture_date = '';
  asset_installation_date = '';
  asset_service_start_date = '';
  asset_warranty_date = '';
  /** 0 physical asset, 1 functional location, 7 mould, 8 measuring instrument, 9 IT asset */
  asset_nature: Id | null = null;
  location_id: Id | null = null;
  location = '';
  asset_status: Id | null = null;
  criticality_id: Id | null = null;
  function_id: Id | null = null;
  asset_cost_center_id: Id | null = null;
  cost_center = '';
  supplier_id: Id | null = null;
  manufacturer_id: Id | null = null;
  class = '';
  type = '';
  function = '';
  criticality = '';
  status = '';
  asset_description = '';
  asset_model = '';
  asset_serial_number = '';
  asset_alternative_code = '';
  asset_forbidden_action = '';
  asset_safety_instruction = '';

  constructor() {
    for (let i = 1; i <= 10; i++) this[`asset_ff_${i}`] = '';
  }
}

/** A machine, a place, a mould, an instrument, a computer. */
export class Asset extends AssetRecord {
  [freeField: `disposal_ff_${number}`]: string;
  asset_responsible_id: Id | null = null;
  responsible = '';
  supplier = '';
  manufacturer = '';
  asset_category_id: Id | null = null;
  category = '';
  asset_class_id: Id | null = null;
  asset_type_id: Id | null = null;
  /** 0 in use, 5 disposal submitted, 6 disposed of */
  asset_disposal_status: Id = 0;
  asset_submit_disposal_by = '';
  asset_submit_disposal_time = '';
  asset_disposal_by = '';
  asset_disposal_time = '';
  disposal_submitted_to = '';

  constructor(values: Partial<Asset> = {}) {
    super();
    for (let i = 1; i <= 10; i++) this[`disposal_ff_${i}`] = '';
    Object.assign(this, values);
  }
}

/** An asset in a list. */
export interface AssetTile {
  id: Id;
  code: string;
  name: string;
  label: string;
  base64: string;
  has_pic: number;
  cc_id?: Id | null;
  cost_center?: string;
  /** What is mounted on it; only where the assets of a place are listed. */
  childrens?: Pick<AssetTile, 'code' | 'name' | 'base64' | 'has_pic'>[];
}

/** What belongs to an asset. */
export interface AssetDetails {
  characteristic: { name: string; value: string; unit: string }[];
  parameter: { parameter_code: string; parameter_name: string }[];
  document: { document_code: string; document_name: string; document_extension: string }[];
  attachment: Attachment[];
  bom: { sp_code: string; sp_name: string }[];
  mp: { mp_code: string; mp_name: string }[];
  mr: { mr_id: Id; mr_name: string; mr_request_time: string; mr_status: Id }[];
  wo: { wo_id: Id; wo_name: string; wo_creation_time: string; wo_status: Id }[];
  /** Set when it was ever calibrated. */
  calibrations?: unknown;
}

/** The wish to put another asset in the place of this one. */
export class AssetExchange {
  id: Id | null = null;
  source_id: Id | null = null;
  source = '';
  target_id: Id | null = null;
  target = '';
  remarks = '';
  /** 0 created, 6 validated, 9 declined */
  status = 0;
}

/** The wish to bring an asset to another place. */
export class AssetMovement {
  movement_id: Id | null = null;
  movement_time = '';
  /** 0 created, 6 validated, 9 declined */
  movement_status: Id = 0;
  from_location = '';
  movement_to_location_id: Id | null = null;
  to_location = '';
  movement_submitted_to_employee_id: Id | null = null;
  submitted_to = '';
  movement_remarks = '';
}
