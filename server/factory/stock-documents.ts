/** Issues, receipts, returns and adjustments. */
export default () => ({});
