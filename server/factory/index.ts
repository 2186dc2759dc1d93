/*
 * Puts the factory together area by area. Each area is a function that gets what has been made so
 * far and returns new lists, which `add` merges into the one object. Some areas also change lists
 * of earlier ones in place, so the order of the calls is part of the result. The type grows along
 * with the object, and the compiler rejects an area that is added before the lists it asks for.
 */
import assetExamples from './asset-examples';
import assets from './assets';
import codes from './codes';
import collaboration from './collaboration';
import engineering from './engineering';
import engineeringExamples from './engineering-examples';
import files from './files';
import home from './home';
import improvements from './improvements';
import life_cycle from './life_cycle';
import measurements from './measurements';
import moulds from './moulds';
import operation from './operation';
import people from './people';
import permits from './permits';
import purchase from './purchase';
import purchaseDocuments from './purchase-documents';
import repairables from './repairables';
import reports from './reports';
import requests from './requests';
import risks from './risks';
import stockDocuments from './stock-documents';
import stock from './stock';
import tools from './tools';
import workOrderExamples from './work-order-examples';
import workOrders from './work-orders';

export type { Person } from './people';

/** One factory: all records, referring to each other by their ids. Each server has its own. An area may refer to those above it. */
export function makeFactory() {
  // Begins without any fields; each call of `add` narrows its type for the lines after it.
  const factory = {};
  add(factory, codes);
  add(factory, people);
  add(factory, purchase);
  add(factory, stock);
  add(factory, assets);
  add(factory, measurements);
  add(factory, engineering);
  add(factory, risks);
  add(factory, workOrders);
  add(factory, requests);
  add(factory, tools);
  add(factory, repairables);
  add(factory, permits);
  add(factory, improvements);
  add(factory, stockDocuments);
  add(factory, purchaseDocuments);
  add(factory, moulds);
  add(factory, life_cycle);
  add(factory, operation);
  add(factory, reports);
  add(factory, collaboration);
  // Before the engineering examples, which push the files of a project into the list made here.
  add(factory, files);
  add(factory, assetExamples);
  add(factory, workOrderExamples);
  // Works on plans, tasks, documents, archive and files, so it has to stay below the areas that
  // make them.
  add(factory, engineeringExamples);
  add(factory, home);
  return factory;
}

/**
 * Follows from the calls above, so a new area shows up here without further work.
 */
export type Factory = ReturnType<typeof makeFactory>;

/**
 * The assertion is what carries the type on from call to call. TypeScript allows this only for a
 * function whose signature is written out, as it is here.
 */
function add<Made extends object, More extends object>(factory: Made, area: (made: Made) => More): asserts factory is Made & More {
  // A field that already exists is replaced, not merged, so two areas shouldn't return the same
  // name.
  Object.assign(factory, area(factory));
}
