import type { Factory } from '../factory';
import type { Area } from '../store';
import catalogues from './catalogues';
import home from './home';
import requests from './requests';
import workOrders from './work-orders';

/** Every area of the server's interface. */
export const areas: ((factory: Factory) => Area)[] = [catalogues, home, requests, workOrders];
