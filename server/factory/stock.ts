/*
 * Makes the stores, the spare parts with their quantities in each store, and the articles. Each
 * step reads the one before: parts need stores and suppliers, and articles copy their data from
 * parts. Most values follow from the place of a part in the text list, so they are the same on
 * each run. The transactions start empty and are filled once documents are booked.
 */
import type { Row } from '../rows';
import { picture } from './pictures';

/** Stores are locations, under ids that no place has. */
const makeStocks = (): Row[] => [
  { id: 101, code: 'MAIN', name: 'Main store' },
  { id: 102, code: 'LINE', name: 'Line store' },
  { id: 103, code: 'TOOL', name: 'Tool store' },
];

/**
 * Name, class and unit, parted by colons, so neither a colon nor a comma may occur in a name. The
 * place in the list decides code, quantity, price and bin: a part put in the middle shifts those
 * of all that follow, so add new ones at the end.
 */
const PARTS =
  'Ball bearing 6204:1:pc,Ball bearing 6205:1:pc,Ball bearing 6306:1:pc,Roller bearing NU 208:1:pc,O-ring 20x3:2:pc,O-ring 35x3:2:pc,Shaft seal 35x52:2:pc,' +
  'Filler valve seal:2:set,Inductive sensor M12:3:pc,Optical sensor:3:pc,Level probe:3:pc,Temperature probe:3:pc,Bearing grease:4:kg,Gear oil 220:4:l,Food-safe oil:4:l,' +
  'Timing belt T10:5:pc,V-belt SPA:5:pc,Conveyor chain:5:m,Capper head:1:pc,Filling valve:1:pc,Pump impeller:1:pc,Mechanical seal:2:pc,Air filter:4:pc,Oil filter:4:pc,' +
  'Contactor 24 V:3:pc,Fuse 10 A:3:pc,Emergency stop button:3:pc,Solenoid valve:3:pc,Pressure gauge:3:pc,Hose 12 mm:2:m,Hose clamp:2:pc,Label roller:1:pc,Gripper pad:2:pc,' +
  'Fork-lift tyre:1:pc,Battery 24 V:3:pc,Lamp 36 W:3:pc,Gearbox:1:pc,Motor 4 kW:3:pc,Frequency converter:3:pc,Coupling:1:pc,Cable tie:4:pack,Cleaning cloth:4:pack';

const makeSpareParts = (suppliers: Row[], stocks: Row[]): Row[] =>
  PARTS.split(',').map((text, i) => {
    const [sp_name, classId, sp_unit] = text.split(':');
    // Spreads the quantities over 0 to 22: the first part has 0, the second 7, the fifth 5. Some
    // thus lie below the minimum of 5.
    const quantity = (i * 7) % 23;
    // Parts at even places are held by the main store alone, those at odd places by the line store
    // too.
    const held = stocks.slice(0, 1 + (i % 2));
    // With two stores the second gets a third, rounded down, and the first the rest, so the sum
    // stays right: of 7 pieces, 2 lie in the line store and 5 in the main store.
    return {
      sp_id: i + 1,
      sp_code: i === 4 ? 'OR 20/3' : `SP-${String(1001 + i)}`,
      sp_name,
      sp_unit,
      sp_specification: `Type ${String.fromCharCode(65 + (i % 6))}`,
      sp_class_id: Number(classId),
      sp_category_id: [1, 1, 2, 3, 1][Number(classId) - 1],
      sp_type_id: null,
      sp_status: 1,
      sp_current_quantity: quantity,
      sp_minimum_quantity: 5,
      sp_maximum_quantity: 30,
      sp_unit_price: 4 + ((i * 13) % 90),
      sp_storage_bin: `A${1 + (i % 9)}-${1 + (i % 4)}`,
      sp_location_id: stocks[0].id,
      supplier_id: suppliers[i % suppliers.length].supplier_id,
      sp_description: '',
      sp_ff_1: i % 4 ? '' : `D-${300 + i}`,
      transactions: [], // of the documents
      base64: i % 3 === 0 ? picture('part').address : '',
      // the first stock holds what the others don't
      stocks: held.map((stock, k) => ({
        location_id: stock.id,
        location_code: stock.code,
        location_name: stock.name,
        stock_bin: `${stock.code[0]}${1 + (i % 9)}-${1 + (i % 4)}`,
        stock_quantity: held.length === 1 ? quantity : k ? Math.floor(quantity / 3) : quantity - Math.floor(quantity / 3),
        stock_minimum_quantity: 5,
        stock_maximum_quantity: 30,
      })),
    };
  });

/** Parts that several stores may hold; nobody has the newest yet. */
const makeArticles = (parts: Row[]): Row[] =>
  parts.slice(0, 36).map((part, i) => ({
    article_id: i + 1,
    article_code: i === 4 ? 'ART OR/20' : `ART-${String(i + 1).padStart(3, '0')}`,
    article_name: part.sp_name,
    article_specification: part.sp_specification,
    article_unit: part.sp_unit,
    article_unit_price: part.sp_unit_price,
    article_category_id: part.sp_category_id,
    article_class_id: part.sp_class_id,
    article_status: 1,
    article_description: i % 2 ? '' : '<p>Order <b>before</b> the last one is taken.</p>',
    article_ff_1: i % 3 ? '' : `D-${300 + i}`,
    article_creation_time: '2024-01-15 08:00:00',
    sp_id: i ? part.sp_id : null,
  }));

export default ({ suppliers }: Record<'suppliers', Row[]>) => {
  const stocks = makeStocks();
  // The supplier list must not be empty, since each part takes one from it in turn.
  const spareParts = makeSpareParts(suppliers, stocks);
  return { stocks, spareParts, articles: makeArticles(spareParts) };
};
