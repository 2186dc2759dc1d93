/** User rights on the pages of this area. */
export const rights = {
  requests: 1,
  register: 10,
  groups: 12,
  parameters: 13,
  calibrations: 26,
  repairables: 33,
  instruments: 62,
  moulds: 63,
  itAssets: 69,
  stockTaking: 72,
  oee: 73,
  indicatorGroups: 205,
};
