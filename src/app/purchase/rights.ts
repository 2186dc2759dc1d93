/** User rights on the pages of this area. */
export const rights = { orders: 15, suppliers: 20, contracts: 31, requisitions: 32 };
