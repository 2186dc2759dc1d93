/** Improvements and incidents, which are work orders with more to them. */
export default () => ({});
