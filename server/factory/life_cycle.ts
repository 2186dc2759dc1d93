/** Projects, purchases, arrivals, installations and acceptances of new equipment. */
export default () => ({});
