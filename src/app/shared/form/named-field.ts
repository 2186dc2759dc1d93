import { Id } from '../../core/id';
import { splitLabel } from '../../core/labels';
import type { Field } from './field';
import { PickedItem } from '../pickers/picker.component';

interface Named {
  id: Id;
  code: string;
  name: string;
  brings?: object;
}
type Names<Kind extends string> = Record<`${Kind}_code` | `${Kind}_name`, string | null>;

/** Divides what a picker gives. */
export const named = async (picking: Promise<PickedItem | undefined>): Promise<Named | undefined> => {
  const picked = await picking;
  return picked && { id: picked.id, ...splitLabel(picked.label) };
};

/** A field for another record, of which code and name are stored apart: `supplier_code` and `supplier_name`. */
export function namedField<T extends object, Kind extends string>(
  item: T & Names<Kind>,
  kind: Kind,
  field: Omit<Field<T>, 'key' | 'pick' | 'id'> & { id: keyof T & string; pick: () => Promise<Named | undefined> },
): Field<T> {
  const names: Names<string> = item;
  const [code, name] = [`${kind}_code`, `${kind}_name`] as const;
  return {
    ...field,
    key: name as keyof T & string,
    text: [names[code], names[name]].filter(Boolean).join(' '),
    pick: async () => {
      const picked = await field.pick();
      return picked && { id: picked.id, label: picked.name, brings: { [code]: picked.code, ...picked.brings } };
    },
  };
}

/** A choice. What the record holds may not be offered any more, or not to this user: then it is called as the record calls it. */
export const select = (options: Field<any>['options'], value: unknown, name: string | null) => ({
  kind: 'select' as const,
  options,
  text: options?.some(({ id }) => String(id) === String(value)) ? undefined : name || undefined,
});
