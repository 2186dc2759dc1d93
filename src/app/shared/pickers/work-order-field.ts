import { withoutCode } from '../../core/labels';
import type { Field } from '../form/field';
import type { Pickers } from './pickers';

/** The work order that a record belongs to: `wo_name` is shown with its number, and stored without. */
export const workOrderField = <T extends { wo_name: string | null }>(item: T, id: keyof T & string, pickers: Pickers): Field<T> => ({
  key: 'wo_name',
  id,
  label: 'WORK_ORDER',
  text: [item[id], item.wo_name].filter(Boolean).join(' '),
  pick: async () => {
    const order = await pickers.workOrder();
    return order && { id: order.id, label: withoutCode(order.label, order.id) };
  },
});
