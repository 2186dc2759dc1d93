import type { Factory } from '../factory';
import type { Area } from '../store';

/** What improvements and incidents have beyond other work orders. */
export default (_factory: Factory): Area => ({ entries: [], special: {} });
