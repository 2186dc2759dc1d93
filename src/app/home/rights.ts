/** User rights on the pages that the tabs lead to; those of the menu stand in the table of its features. */
export const rights = { requests: 1, history: 9, execution: 42, certificates: 47, permits: 49, talents: 303 };
