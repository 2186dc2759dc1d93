import type { Factory } from '../factory';
import type { Area } from '../store';

/** Dashboards, costs, failures and customised reports. */
export default (_factory: Factory): Area => ({ entries: [], special: {} });
