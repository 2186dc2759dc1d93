import { Injectable } from '@angular/core';
import type { Id } from '../../core/id';
import { words } from '../../core/labels';
import { url } from '../../services/api';
import { Pickers } from '../../shared/pickers/pickers';
import { GroupService } from './group.service';
import type { RecordKind, Related } from './record-kind';
import { rights } from '../rights';

export class MpGroup {
  mp_group_id: Id | null = null;
  mp_group_name = '';
  mp_group_location_id: Id | null = '';
  location = '';
  schedule_time = '';
}
/** A plan of a group. */
export interface MpGroupEntry {
  mp_group_details_id: Id;
  mp_id: Id;
  mp_code: string;
  mp_name: string;
  asset_code: string;
  asset_name: string;
  mp_next_date: string;
}

const MINUTES = 60_000;

@Injectable({ providedIn: 'root' })
export class MpGroupService extends GroupService<MpGroup, Pick<MpGroup, 'mp_group_id' | 'mp_group_name'>> {
  protected path = url`engineering/mp_groups`;

  override addMember(group: Id, plan: object) {
    return this.api.post(url`engineering/mp_groups/${group}/details/`, plan);
  }
  /** Gives plans of the group their next date. */
  schedule(group: Id, plans: Id[], schedule_time: string) {
    return this.api.put(url`engineering/mp_groups_details/${group}`, { details: plans, schedule_time });
  }
  /** Makes a work order for each of the plans, which takes its time. */
  release(group: Id, plans: Id[]) {
    return this.api.post(url`engineering/mp_groups_release/${group}`, { mps: plans }, { timeout: 2 * MINUTES });
  }
}

export const groupedPlans: Related<MpGroupEntry> = {
  title: 'MAINTENANCE_PLANS',
  rows: 'mp',
  text: ({ mp_code, mp_name }) => words(mp_code, mp_name),
  note: ({ asset_code, asset_name }) => words(asset_code, asset_name),
  time: ({ mp_next_date }) => mp_next_date,
  link: ({ mp_code }) => ['/engineering/maintenance-plans', mp_code],
  members: { key: 'mp_group_details_id', member: 'mp_id', pick: (injector) => injector.get(Pickers).maintenancePlan() },
};

export const planGroups: RecordKind<MpGroup> = {
  title: 'MENU.MP_GROUPS',
  path: 'mp-groups',
  form: 'mp-groups-create',
  right: rights.planGroups,
  service: MpGroupService,
  blank: MpGroup,
  added: ['DIALOG.SUCCESS', 'DIALOG.SUCCESSFULLY_SAVED'],
  fields: ({ mp_group_id }, { pickers }) => [
    { key: 'mp_group_id', label: 'ID', readonly: true, hidden: mp_group_id === null },
    { key: 'mp_group_name', label: 'NAME', required: true },
    { key: 'location', id: 'mp_group_location_id', label: 'LOCATION', required: 'marked', pick: pickers.location },
  ],
  related: [groupedPlans],
};
