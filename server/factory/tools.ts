/*
 * Adds 33 tools to the asset list, each with its movements and bookings. Nothing new is returned:
 * the tools go into the caller's own array, so whatever reads the assets afterwards finds them
 * there too. People, the tool store, suppliers and work orders must exist beforehand.
 */
import { label, nextId, now, Row } from '../rows';
import { NATURE } from './assets';
import type { Person } from './people';
import { picture } from './pictures';

/**
 * Eleven names for 33 tools: the list is gone through three times, and later rounds add "no. 2"
 * and "no. 3".
 */
const TOOLS =
  'Torque wrench 20-100 Nm,Cordless drill,Angle grinder,Laser alignment set for shafts and belts,Bearing puller,Hot-air gun,' +
  'Crimping pliers,Endoscope,Chain hoist 500 kg,Step ladder,Label printer';

type Before = Record<'assets' | 'stocks' | 'suppliers' | 'workOrders', Row[]> & { people: Person[] };

/** Tools are assets that a store lends out: each is there, is out, or was never lent; some are booked. */
export default ({ assets, people, stocks, suppliers, workOrders }: Before) => {
  const [, martin, tina, sven, tom] = people;
  // Asked once, before a tool is added; the others count on from it.
  const first = nextId(assets, 'asset_id');
  const store = stocks.find(({ code }) => code === 'TOOL')!;

  // Nature 0 takes the tool out and 1 brings it back. A list that ends with 0 therefore means that
  // the tool is still out. Without a work order its id is null and its name empty.
  const moved = (person: Person, nature: 0 | 1, days: number, wo?: Row) => ({
    tool_movement_employee_id: person.employee_id,
    employee: label(person, 'employee_'),
    tool_movement_nature: nature,
    tool_movement_time: now(days, '07:30:00'),
    tool_movement_wo_id: wo?.wo_id ?? null,
    wo_name: wo ? `${wo.wo_id} ${wo.wo_name}` : '',
    tool_movement_remarks: '',
  });
  const booked = (id: number, person: Person, from: number, to: number) => ({
    tool_id: null,
    tool_booking_id: id,
    tool_booking_employee_id: person.employee_id,
    employee: label(person, 'employee_'),
    tool_booking_start_time: now(from, '06:00:00'),
    tool_booking_end_time: now(to, '14:00:00'),
    tool_booking_remarks: '',
  });

  const tools = Array.from({ length: 33 }, (_, i): Row => {
    const supplier = suppliers[(i * 5) % suppliers.length];
    // Movements repeat every four tools and bookings every three, so twelve tools in a row show
    // each combination. The fifth, for example, is out and has a booking that runs from yesterday
    // until tomorrow.
    return {
      asset_id: first + i,
      // people put blanks into codes
      asset_code: i === 6 ? 'TL 007' : `TL-${String(i + 1).padStart(3, '0')}`,
      asset_name: `${TOOLS.split(',')[i % 11]}${i < 11 ? '' : ` no. ${1 + Math.floor(i / 11)}`}`,
      asset_nature: NATURE.tool,
      location_id: store.id,
      asset_status: 1,
      supplier_id: supplier.supplier_id,
      manufacturer_id: suppliers[(i * 3) % suppliers.length].supplier_id,
      asset_model: `T${20 + i}`,
      asset_serial_number: `TSN-${4000 + i * 13}`,
      asset_description: i % 3 ? '' : '<p>Return it <b>clean</b> and charged.</p>',
      asset_ff_1: now(200 - i * 9).slice(0, 10),
      asset_ff_2: i % 2 ? 'Red case' : '',
      base64: i % 4 === 1 ? picture('gauge').address : '',
      tool_movements: [
        [moved(tom, 0, -20), moved(tom, 1, -18), moved(tina, 0, -1, workOrders[3])],
        [moved(tina, 0, -9, workOrders[8]), moved(tina, 1, -8)],
        [],
        [moved(sven, 0, -3)],
      ][i % 4],
      bookings: [[], [booked(1, tom, -6, -5), booked(2, martin, -1, 1)], [booked(3, sven, 4, 5), booked(4, tina, 9, 10)]][i % 3],
    };
  });
  assets.push(...tools);
  return {};
};
