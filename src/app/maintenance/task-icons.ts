/** What is scanned before a task is recorded, by `wo_task_man_scan`. */
export const scanIcons = [undefined, 'scan', 'radio-outline', 'phone-portrait-outline'];
/** The result of a task, by its code. */
export const resultIcons = [
  undefined,
  { icon: 'checkmark-circle', color: 'success' },
  { icon: 'construct-outline', color: 'warning' },
  { icon: 'alert-circle', color: 'danger' },
  { icon: 'remove-circle', color: 'dark' },
];
