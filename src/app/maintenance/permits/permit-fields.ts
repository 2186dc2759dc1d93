import { BasicService } from '../../core/basic.service';
import { freeFieldRows } from '../../shared/form/free-fields';
import { freeFieldsOf } from './permit-rules';

/** The customer's own fields of a permit, which depend on its kind. */
export const permitFreeFields = (permit: { wp_code: string }, basic: BasicService) =>
  freeFieldRows(freeFieldsOf(basic.getFreefields('wo_permit'), permit.wp_code), basic);
