/** User rights on the pages of this area. */
export const rights = { requests: 1 };
