/*
 * Holds the shape of a work permit kind with its levels and roles, and describes it for the shared
 * record pages. levelsOf joins the number of levels with those the server knows, so that a level
 * without roles can still be shown and opened.
 */
import { inject } from '@angular/core';
import { Id } from '../../core/id';
import { TranslationService } from '../../core/translation.service';
import { WpService } from '../../services/records/work-permit-type.service';
import type { RecordKind } from '../../shared/records/record-kind';
import { rights } from '../rights';

/**
 * The page stops adding levels at this number; levelsOf itself does not cut off a higher count.
 */
export const MOST_LEVELS = 10;

/** A kind of work permit. */
export class WorkPermitType {
  /**
   * Null until the kind is stored. The code can be typed only while it is null.
   */
  wp_id: Id | null = null;
  wp_code = '';
  wp_name = '';
  wp_status = 1;
  /** How many levels sign it. */
  wp_level: number | null = 1;
  wp_description = '';
  wp_creation_time = '';
  wp_creator = '';
  wp_last_update_time: string | null = '';
  wp_updater: string | null = '';
}

/** Who may sign on a level. */
export interface WorkPermitLevelRole {
  /**
   * Names this entry and is what a deletion needs, whereas wp_valid_role names the role.
   */
  wp_valid: Id;
  wp_valid_role: number;
  wp_valid_sequence: number;
}
/**
 * sequence counts from 1. With a count of 3 and only level 2 known, levelsOf gives levels 1, 2 and
 * 3, of which 1 and 3 have empty details. Entries that repeat a sequence are joined into one
 * level.
 */
export interface WorkPermitLevel {
  sequence: number;
  details: WorkPermitLevelRole[];
}

/** All levels, each once: the server leaves out those that nobody may sign yet. */
export const levelsOf = (count: number | null, known: readonly WorkPermitLevel[]): WorkPermitLevel[] =>
  Array.from({ length: count ?? 0 }, (_, i) => ({
    sequence: i + 1,
    details: known.filter(({ sequence }) => Number(sequence) === i + 1).flatMap(({ details }) => details),
  }));

export const workPermits: RecordKind<WorkPermitType> = {
  title: 'WORK_PERMIT',
  page: '/risks/work-permits',
  inPlace: true,
  right: rights.workPermits,
  service: WpService,
  blank: () => new WorkPermitType(),
  cards: () => {
    const translate = inject(TranslationService);
    // The position in the array is the stored status: 0 for INACTIVE, 1 for ACTIVE. Changing the
    // order would change what a stored value means.
    const options = ['INACTIVE', 'ACTIVE'].map((label, id) => ({ id, label: `${id}. ${translate.instant(label)}` }));
    return [
      ({ wp_id }) => [
        { key: 'wp_code', label: 'CODE', required: true, unique: 'wp_code', readonly: wp_id !== null },
        { key: 'wp_name', label: 'NAME', required: true },
        { key: 'wp_status', label: 'STATUS', kind: 'choice', options },
      ],
    ];
  },
  needsFreeCode: true,
  canCancel: true,
  added: ['DIALOG.SUCCESS', 'DIALOG.SUCCESSFULLY_SAVED'],
  opens: 'page',
};
