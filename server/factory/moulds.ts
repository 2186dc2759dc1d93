/** Uses, issues, receipts and scraps of moulds; the moulds are assets. */
export default () => ({});
