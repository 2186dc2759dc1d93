import type { Factory } from '../factory';
import type { Area } from '../store';

/** Permits for work, and the history of finished work orders. */
export default (_factory: Factory): Area => ({ entries: [], special: {} });
