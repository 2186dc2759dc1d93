import { asText } from '../../core/same';
import type { Field } from '../form/field';
import type { PickedItem } from './picker.component';

/** A class, and the category that it belongs to. */
export interface PickedClass extends PickedItem {
  category: PickedItem;
}
type Row<T, Picked = PickedItem> = Omit<Field<T>, 'pick'> & { id: keyof T & string; pick: () => Promise<Picked | undefined> };

/**
 * Category, class and type of something: each depends on the one before. So whoever chooses one of them decides on all, and what
 * doesn't fit any more is emptied.
 */
export function classRows<T extends object>(item: T, category: Row<T>, group: Row<T, PickedClass>, type: Row<T>): Field<T>[] {
  const none = ({ key, id }: Row<T>) => ({ [key]: '', [id]: null });
  const some = ({ key, id }: Row<T>, { id: value, label }: PickedItem) => ({ [key]: label, [id]: value });
  const kept = (row: Row<T>) => some(row, { id: item[row.id], label: item[row.key] as string });
  const choose = async <Picked extends PickedItem>(row: Row<T, Picked>, brings: (picked: Picked) => object) => {
    const picked = await row.pick();
    if (!picked || asText(picked.id) === asText(item[row.id])) return picked;
    return { ...picked, brings: brings(picked) };
  };
  return [
    { ...category, pick: () => choose(category, () => ({ ...none(group), ...none(type) })) },
    { ...group, pick: () => choose(group, (picked) => ({ ...some(category, picked.category), ...none(type) })) },
    { ...type, readonly: !item[group.id], pick: () => choose(type, () => ({ ...kept(category), ...kept(group) })) },
  ];
}
