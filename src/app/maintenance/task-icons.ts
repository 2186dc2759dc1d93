import { taskResultLabels } from '../services/records/status';

/** What is scanned before a task is recorded, by `wo_task_man_scan`. */
export const scanIcons = [undefined, 'scan', 'radio-outline', 'phone-portrait-outline'];
/** The result of a task, by its code. */
export const resultIcons = [
  undefined,
  { icon: 'checkmark-circle', color: 'success', label: taskResultLabels[1] },
  { icon: 'construct-outline', color: 'warning', label: taskResultLabels[2] },
  { icon: 'alert-circle', color: 'danger', label: taskResultLabels[3] },
  { icon: 'remove-circle', color: 'dark', label: taskResultLabels[4] },
];
