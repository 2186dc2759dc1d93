import type { Factory } from '../factory';
import type { Area } from '../store';

/** Issues, receipts, returns and adjustments. */
export default (_factory: Factory): Area => ({ entries: [], special: {} });
