import { HttpClient } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { retry } from 'rxjs';
import { answer } from './failure';
import { Id } from './id';
import { settings } from './settings';

export interface ConfigItem {
  id: number;
  value: string;
}
/** A field that the customer added to a kind of record; its value lies in the record's field `name`. */
export interface FreeFieldDefinition {
  name: string;
  description: string;
  readonly?: number | string;
  required?: number | string;
  type: string;
  length?: number;
  module?: string;
  tab?: number;
  status?: number | string;
  unit?: string;
}
export interface Coded {
  id: Id;
  code: string;
  name: string;
}
/** `in_wo` 0: not offered when a work order is made; `in_mr` 1: offered for requests. */
export interface WorkOrderType extends Coded {
  in_wo?: number;
  in_mr?: number;
}
export interface Priority extends Coded {
  color?: string;
  is_default?: number;
  in_mr?: number;
}
export type ByClass<T> = Record<'corr' | 'prev' | 'imp', T[]>;

/** The server's settings for the session, as received. */
export class BasicData {
  types: ByClass<WorkOrderType> = { corr: [], prev: [], imp: [] };
  priorities: ByClass<Priority> = { corr: [], prev: [], imp: [] };
  specialities: Coded[] = [];
  roles_name: any[] = [];
  message_board = { message_board_id: -1, message_board_status: 0, message_board_style: '', message_board_content: '' };
  config: ConfigItem[] = [];
  freefields: FreeFieldDefinition[] = [];
  freetables: any[] = [];
  selects: { field: string; value: string }[] = [];
  f_impacts: { id: Id; name: string }[] = [];
  failure_modes: Coded[] = [];
  failure_causes: Coded[] = [];
  failure_mechanisms: Coded[] = [];
  maintenance_activities: Coded[] = [];
  confirm_types: Id[] = [];
  valid_names: { level: number; type_id: Id; name: string }[] = [];
  cust_translation = '';
  signatures: { id: number }[] = [];
  asset_status: any[] = [];
  last_update?: string;
  user?: { push_id?: string; [field: string]: unknown };
}

/** What the server leaves out, or sends as null, stays empty. */
function filled<T extends object>(empty: T, sent: object): T {
  const data: Record<string, any> = empty;
  for (const [name, value] of Object.entries(sent)) {
    if (value !== null) data[name] = data[name]?.constructor === Object ? filled(data[name], value) : value;
  }
  return empty;
}

/** Where the copy lies; cleared when another server is chosen. */
const COPY = 'basic_data_velto';
const OWNER = 'last_bd_user';

@Injectable({ providedIn: 'root' })
export class BasicService {
  private http = inject(HttpClient);
  basic_data = new BasicData();

  /** Reads the data anew and keeps a copy for the next sign-in and for starts without a network. */
  async getBasicDataPromise(user: Id): Promise<true> {
    const { data } = await answer(this.http.get<{ data: BasicData }>('api/v1/admin/basic_data?from=mobile'));
    this.basic_data = filled(new BasicData(), data);
    try {
      localStorage.setItem(COPY, JSON.stringify(data));
      localStorage.setItem(OWNER, String(user));
    } catch {
      this.dropCopy(); // the store is full: the next sign-in reads the data anew
    }
    return true;
  }
  /** This user's copy, never another's. */
  getCopy(user: Id): BasicData | undefined {
    if (localStorage.getItem(OWNER) !== String(user)) return undefined;
    try {
      const data: BasicData | null = JSON.parse(localStorage.getItem(COPY) ?? 'null');
      return data ? filled(new BasicData(), data) : undefined;
    } catch {
      return undefined;
    }
  }
  /** The next sign-in reads the data anew. */
  dropCopy() {
    localStorage.setItem(COPY, 'null');
  }

  getConfig(id: number): string | undefined {
    return this.basic_data.config.find((item) => item.id === id)?.value;
  }
  getConfigInt(id: number, otherwise = 0): number {
    return this.config(id, otherwise, Number);
  }
  getConfigString(id: number, otherwise = ''): string {
    return this.config(id, otherwise, String);
  }
  getConfigIntArray(id: number, otherwise: number[] = []): number[] {
    return this.config(id, otherwise, (value) => value.split(',').map(Number));
  }
  getConfigStringArray(id: number, otherwise: string[] = []): string[] {
    return this.config(id, otherwise, (value) => value.split(','));
  }

  // What several areas go by. All other settings have their names in the `*-settings.ts` of their area, or in the shared block that asks for them.
  /** Assets are found by their NFC tags, too. */
  get readsTags(): boolean {
    return this.getConfigInt(131) === 1;
  }
  /** Files may come from the phone's album. */
  get hasAlbum(): boolean {
    return this.getConfigInt(31) === 0;
  }

  /** The customer's own fields of a kind of record, but for those that are switched off. */
  getFreefields(module: string): FreeFieldDefinition[] {
    return this.basic_data.freefields.filter((field) => field.module === module && Number(field.status) !== 0);
  }
  getFreeTables(module: string): any[] {
    return this.basic_data.freetables.filter((table) => table.freetable_module === module);
  }
  getSelects(field: string) {
    return this.basic_data.selects.filter((option) => option.field === field);
  }
  getSignature(id: number): 0 | 1 {
    return this.basic_data.signatures.some((signature) => signature.id === id) ? 1 : 0;
  }
  canConfirmByRoleType(type: Id): boolean {
    return this.basic_data.confirm_types.some((confirmed) => String(confirmed) === String(type));
  }
  getValidName(level: number, type_id: Id): string {
    const named = this.basic_data.valid_names.find((valid) => valid.level === level && String(valid.type_id) === String(type_id));
    return named?.name ?? `WO_P.VALID_${level}`;
  }
  getRoles() {
    return this.basic_data.roles_name;
  }
  getMessageBoard() {
    return this.basic_data.message_board;
  }

  /** The version of the app package that the server offers. */
  checkLocalApp(): Promise<any> {
    return this.getVersion('api/v1/customized_24069/24069_apk_version');
  }
  /** The newest version that the maker has published. */
  checkStrandloApp(): Promise<any> {
    return this.getVersion(`${settings.versionEndpoint}/orbek/mobile/version3.php`);
  }
  private getVersion(address: string): Promise<any> {
    return answer(this.http.get(`${address}?no_error=true`).pipe(retry(1)));
  }

  private config<T>(id: number, otherwise: T, read: (value: string) => T): T {
    const value = this.getConfig(id);
    return value === undefined || value === null || value === '' ? otherwise : read(String(value));
  }
}
