/** User rights on the pages of this area. */
export const rights = { receipts: 65, issues: 66, scraps: 67 };
