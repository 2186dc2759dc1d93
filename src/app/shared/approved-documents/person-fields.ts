/*
 * Builds two head fields for a person, whose keys follow from the role: receiver gives receiver,
 * receiver_id and receiver_dep_id. Picking a person also fetches the department and passes it on
 * as brings, while the department can still be picked by itself.
 */
import type { Field } from '../form/field';
import type DocumentPage from './document.page';

/** A person of a document's head, and the department that comes along. */
export const personFields = (
  page: DocumentPage,
  role: 'promoter' | 'receiver',
  required?: boolean,
  departmentField: Partial<Field<any>> = {},
): Field<any>[] => {
  const [label, department] = {
    promoter: ['发起人 · LIFE_CYCLE_P.INITIATOR', '发起人部门 · DEPARTMENT'],
    receiver: ['收货人 · LIFE_CYCLE_P.RECEIVER', '收货人部门 · LIFE_CYCLE_P.RECEIVING_DEPARTMENT'],
  }[role];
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
  // The departmentField is spread last, so a caller can replace any property of the second field,
  // even its pick.
  return [
    { key: role, id: `${role}_id`, label, required, pick },
    { key: `${role}_department`, id: `${role}_dep_id`, label: department, pick: page.pickers.location, ...departmentField },
  ];
};
