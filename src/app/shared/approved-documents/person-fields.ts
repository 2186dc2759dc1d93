import type { Field } from '../form/form.component';
import type DocumentPage from './document.page';

/** A person of a document's head, and the department that comes along. */
export const personFields = (
  page: DocumentPage,
  role: 'promoter' | 'receiver',
  required?: boolean,
  department: Partial<Field<any>> = {},
): Field<any>[] => {
  const label = { promoter: '发起人', receiver: '收货人' }[role];
  return [
    { key: role, id: `${role}_id`, label, required, pick: page.pickers.employee, after: () => page.findDepartment(role) },
    { key: `${role}_department`, id: `${role}_dep_id`, label: `${label}部门`, pick: page.pickers.location, ...department },
  ];
};
