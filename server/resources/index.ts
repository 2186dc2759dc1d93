import type { Factory } from '../factory';
import type { Area } from '../store';
import assets from './assets';
import catalogues from './catalogues';
import collaboration from './collaboration';
import files from './files';
import home from './home';
import people from './people';
import requests from './requests';
import workOrders from './work-orders';

/** Every area of the server's interface. */
export const areas: ((factory: Factory) => Area)[] = [assets, catalogues, collaboration, files, home, people, requests, workOrders];
