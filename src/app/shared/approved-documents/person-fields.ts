import type { Field } from '../form/field';
import type DocumentPage from './document.page';

/** A person of a document's head, and the department that comes along. */
export const personFields = (
  page: DocumentPage,
  role: 'promoter' | 'receiver',
  required?: boolean,
  department: Partial<Field<any>> = {},
): Field<any>[] => {
  const label = { promoter: '发起人', receiver: '收货人' }[role];
  const pick = async () => {
    const person = await page.pickers.employee();
    if (!person) return undefined;
    let brings: object | undefined; // without an answer the former department stays
    await page.dialogCtrl.run(async () => {
      const { location_id, location } = (await page.service.getDepartment(person.id)).data;
      brings = { [`${role}_dep_id`]: location_id, [`${role}_department`]: location };
    });
    return { ...person, brings };
  };
  return [
    { key: role, id: `${role}_id`, label, required, pick },
    { key: `${role}_department`, id: `${role}_dep_id`, label: `${label}部门`, pick: page.pickers.location, ...department },
  ];
};
