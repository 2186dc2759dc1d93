/*
 * Tells issues from returns and supplies the rows that show a loan, with `neverLent` as the item
 * where there is none.
 */
import { Field } from '../../shared/form/field';
import { ToolMovementNature, ToolSections } from './tool.service';

export const neverLent = { wo_name: '', employee: '' };
/**
 * Number() makes a nature sent as "0" equal the enum's 0.
 */
export const isIssue = ({ tool_movement_nature }: ToolSections['details'][number]) =>
  Number(tool_movement_nature) === ToolMovementNature.issue;
/** Who took a tool, and what for. */
export const loanFields: Field<typeof neverLent>[] = [
  { key: 'wo_name', label: 'WORK_ORDER' },
  { key: 'employee', label: 'EMPLOYEE' },
];
