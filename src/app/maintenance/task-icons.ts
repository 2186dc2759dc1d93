import { taskResults } from '../services/records/status';

/** What is scanned before a task is recorded, by `wo_task_man_scan`. */
export const scanIcons = [undefined, 'scan', 'radio-outline', 'phone-portrait-outline'];
/** The result of a task, by its code. */
export const resultIcons = [
  undefined,
  { icon: 'checkmark-circle', color: 'success', label: taskResults[1] },
  { icon: 'construct-outline', color: 'warning', label: taskResults[2] },
  { icon: 'alert-circle', color: 'danger', label: taskResults[3] },
  { icon: 'remove-circle', color: 'dark', label: taskResults[4] },
];
