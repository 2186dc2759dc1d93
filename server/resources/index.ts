import type { Factory } from '../factory';
import type { Area } from '../store';
import assets from './assets';
import codes from './codes';
import collaboration from './collaboration';
import engineering from './engineering';
import files from './files';
import home from './home';
import improvements from './improvements';
import life_cycle from './life_cycle';
import measurements from './measurements';
import moulds from './moulds';
import operation from './operation';
import outsourcing from './outsourcing';
import people from './people';
import permits from './permits';
import purchase from './purchase';
import repairables from './repairables';
import reports from './reports';
import requests from './requests';
import risks from './risks';
import stock from './stock';
import stockDocuments from './stock-documents';
import tools from './tools';
import workOrders from './work-orders';

/** Every area of the server's interface, with its data in the file of the same name in `factory/`. */
export const areas: ((factory: Factory) => Area)[] = [
  assets,
  codes,
  collaboration,
  engineering,
  files,
  home,
  improvements,
  life_cycle,
  measurements,
  moulds,
  operation,
  outsourcing,
  people,
  permits,
  purchase,
  repairables,
  reports,
  requests,
  risks,
  stock,
  stockDocuments,
  tools,
  workOrders,
];
