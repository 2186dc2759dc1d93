/** User rights on the pages of this area. */
export const rights = {
  errorMessages: 5,
  planGroups: 8,
  plans: 21,
  tasks: 23,
  projects: 36,
  taskGroups: 44,
};
