/** User rights on the pages of this area, and on the work orders that come of requests. */
export const rights = { requests: 1, workOrders: 2, execution: 42 };
