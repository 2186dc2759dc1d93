/*
 * Describes groups of maintenance plans to the shared pages and holds the service that changes,
 * schedules and releases them. A group's plans come as its "mp" section, which groupedPlans shows
 * as rows and lets the user extend.
 */
import { Injectable, inject } from '@angular/core';
import type { Id } from '../../core/id';
import { words } from '../../core/labels';
import { Path, url } from '../../services/api';
import { Resource } from '../../services/resource';
import { Pickers } from '../../shared/pickers/pickers';
import type { RecordKind, Related } from '../../shared/records/record-kind';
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
  /**
   * Identifies the plan's place in the group, while mp_id identifies the plan. A plan that stands
   * in the group twice has two of the former and one of the latter.
   */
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
export class MpGroupService extends Resource<MpGroup, Pick<MpGroup, 'mp_group_id' | 'mp_group_name'>> {
  protected path = url`engineering/mp_groups`;
  protected override recordLists = ['mp'];

  /**
   * Differs from the plain lines path by the slash at the end. The template string is an ordinary
   * string, so it needs the cast to Path.
   */
  override addLine(group: Id, plan: object) {
    return this.api.post(`${this.linesAt(group)}/` as Path, plan);
  }
  /** Gives plans of the group their next date. */
  schedule(group: Id, plans: Id[], schedule_time: string) {
    return this.api.put(url`engineering/mp_groups_details/${group}`, { details: plans, schedule_time });
  }
  /** Makes a work order for each of the plans, which takes its time. */
  release(group: Id, plans: Id[]) {
    // One request covers all the plans, so it may take up to 2 × 60,000 = 120,000 milliseconds.
    return this.api.post(url`engineering/mp_groups_release/${group}`, { mps: plans }, { timeout: 2 * MINUTES });
  }
}

export const groupedPlans: Related<MpGroupEntry> = {
  title: 'MAINTENANCE_PLANS',
  rows: 'mp',
  text: ({ mp_code, mp_name }) => words(mp_code, mp_name),
  notes: ({ asset_code, asset_name, mp_next_date }) => [words(asset_code, asset_name), mp_next_date],
  // The plan's page is addressed by code, although members are added by mp_id.
  link: ({ mp_code }) => ['/engineering/maintenance-plans', mp_code],
  members: {
    key: 'mp_group_details_id',
    member: 'mp_id',
    // The pickers are looked up on each call, so pick has to be called in an injection context.
    pick: () => inject(Pickers).maintenancePlan(),
    toast: 'DIALOG.SUCCESSFULLY_SAVED',
  },
};

export const planGroups: RecordKind<MpGroup> = {
  title: 'MENU.MP_GROUPS',
  titleWithCode: true,
  page: '/engineering/mp-groups',
  right: rights.planGroups,
  service: MpGroupService,
  blank: () => new MpGroup(),
  cards: () => {
    const pickers = inject(Pickers);
    // The id is shown only once the group has one; a new group has null there.
    return [
      ({ mp_group_id }) => [
        { key: 'mp_group_id', label: 'ID', readonly: true, hidden: mp_group_id === null },
        { key: 'mp_group_name', label: 'NAME', required: true },
        { key: 'location', id: 'mp_group_location_id', label: 'LOCATION', required: 'marked', pick: pickers.location },
      ],
    ];
  },
  related: [groupedPlans],
  canCancel: true,
  added: ['DIALOG.SUCCESS', 'DIALOG.SUCCESSFULLY_SAVED'],
};
