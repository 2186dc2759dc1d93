/** Dashboards and customised reports. */
export default () => ({});
