/*
 * Describes movements as a kind of record: their pages, right, service, fields and steps. A new
 * one takes its type from the query parameters, and the validation step stores a movement as
 * FINISHED. The same check then locks it and hides the step.
 */
import { inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { TimeService } from '../../core/time.service';
import type { RecordKind } from '../../shared/records/record-kind';
import { rights } from '../rights';
import { movementFields } from './movement-fields';
import { FINISHED, MovementsService, RepairableMovement } from './movements.service';

const isFinished = ({ movement_status }: RepairableMovement) => Number(movement_status) === FINISHED;

/** What came into the stores or went elsewhere for repair. */
export const movements: RecordKind<RepairableMovement> = {
  title: 'MENU.MOVEMENTS',
  page: '/stock/movements',
  form: '/stock/movements',
  inPlace: true,
  right: rights.movements,
  isLocked: isFinished,
  service: MovementsService,
  // Calls inject, so it has to run in an injection context.
  blank: () => {
    // Query parameters are text, so '1' is turned into 1 below; without the parameter the movement
    // is a receipt, type 0.
    const { movement_type = 0 } = inject(ActivatedRoute).snapshot.queryParams;
    return new RepairableMovement({ movement_type: Number(movement_type), movement_time: inject(TimeService).convertToISO8601() });
  },
  cards: () => [movementFields()],
  steps: (movement) => {
    // Fetched while the steps are built, because call runs later, on a click, when inject would
    // fail.
    const service = inject(MovementsService);
    return [
      {
        label: 'VALIDATION',
        color: 'success',
        shown: !isFinished(movement),
        // Sends a copy, so the movement on the page isn't marked as finished before the service
        // has answered.
        call: () => service.update(movement.movement_id!, { ...movement, movement_status: FINISHED, in_organization: null }),
        toast: 'DIALOG.SUCCESSFULLY_UPDATED',
      },
    ];
  },
  canCancel: true,
  added: ['DIALOG.SUCCESS', 'DIALOG.SUCCESSFULLY_SAVED'],
};
