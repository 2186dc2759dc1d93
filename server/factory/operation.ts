/** Changes, scraps and disposals of equipment in use. */
export default () => ({});
