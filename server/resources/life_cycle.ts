import type { Factory } from '../factory';
import type { Area } from '../store';

/** Projects, purchases, arrivals, installations and acceptances of new equipment. */
export default (_factory: Factory): Area => ({ entries: [], special: {} });
