import { Id } from '../../core/id';

export const MOST_LEVELS = 10;

/** A kind of work permit. */
export class WorkPermitType {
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
  wp_valid: Id;
  wp_valid_role: number;
  wp_valid_sequence: number;
}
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
