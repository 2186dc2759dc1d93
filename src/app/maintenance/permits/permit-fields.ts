import { BasicService } from '../../core/basic.service';
import { freeFieldRows } from '../../shared/form/freefields.component';
import { freeFieldsOf } from './permit-rules';

const host = { type: 'wo_permit', wo_type_code: '', readonly: false };

/** The customer's own fields of a permit, which depend on its kind. */
export const permitFreeFields = (permit: { wp_code: string }, basic: BasicService) =>
  freeFieldRows(freeFieldsOf(basic.getFreefields('wo_permit'), permit.wp_code), host, basic)(permit);
