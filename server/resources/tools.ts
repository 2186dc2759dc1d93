/*
 * Keeps tools as assets of one nature, with a log of movements and a list of bookings on the
 * tool's own row. The newest movement tells where a tool stands, and bookings are checked against
 * one another but not against that log. The `tools` entry describes the record, how it is created
 * and its movement step, while `book` and the list route answer their own requests. Times are
 * brought to one text form before they are stored, because they are compared as text.
 */
import type { Factory } from '../factory';
import { NATURE } from '../factory/assets';
import { flat, label, matches, nextId, now, pick, Row } from '../rows';
import { Area, Call, done, Entry, find, page, Refused } from '../store';
import { assetView } from './views';

/** Tools, which are assets: who has them, and for whom they are kept. */
export default (factory: Factory): Area => {
  const { assets, stocks, suppliers } = factory;
  const view = (tool: Row): Row => {
    const supplier = pick(suppliers, 'supplier_id', tool.supplier_id);
    const manufacturer = pick(suppliers, 'supplier_id', tool.manufacturer_id);
    return {
      ...flat(assetView(factory, tool)),
      location: label(pick(stocks, 'id', tool.location_id)),
      supplier_code: supplier.supplier_code ?? '',
      supplier_name: supplier.supplier_name ?? '',
      manufacturer_code: manufacturer.supplier_code ?? '',
      manufacturer_name: manufacturer.supplier_name ?? '',
    };
  };
  // `movement` appends, so the newest entry is at the end. A tool without any movement counts as
  // nature 1, so its first movement must have another nature.
  const last = ({ tool_movements: moved }: Row): Row => moved.at(-1) ?? { tool_movement_nature: 1 };
  /** The present booking, or else the next one. */
  const booked = ({ bookings }: Row): Row => {
    // Bookings that have ended drop out here. `filter` also makes a new array, so the sort below
    // leaves the stored order alone.
    const open: Row[] = bookings.filter((b: Row) => b.tool_booking_end_time > now());
    const [next] = open.sort((a, b) => a.tool_booking_start_time.localeCompare(b.tool_booking_start_time));
    const isNow = !!next && next.tool_booking_start_time <= now();
    return { ...next, booked_now: isNow ? 1 : 0, booked_later: next && !isNow ? 1 : 0 };
  };
  // "2024-05-01T08:30" becomes "2024-05-01 08:30" and is padded to "2024-05-01 08:30:00". A value
  // that has its seconds already keeps them.
  const withSeconds = (time: string) => time.replace('T', ' ').padEnd(19, ':00');

  const tools: Entry = {
    path: 'stock/tools',
    key: 'asset_code',
    id: 'asset_id',
    rows: assets,
    view,
    sections: (tool) => ({ bookings: tool.bookings, details: tool.tool_movements, booked: booked(tool) }),
    lines: { bookings: 'tool_booking_id' },
    create: () => ({
      asset_nature: NATURE.tool,
      asset_code: `TL-${100 + assets.filter((a) => a.asset_nature === NATURE.tool).length}`,
      tool_movements: [],
      bookings: [],
    }),
    steps: {
      movement(tool, body, call) {
        if (last(tool).tool_movement_nature === body.tool_movement_nature) throw new Refused(409);
        tool.tool_movements.push({ ...body, wo_name: body.wo, tool_movement_time: withSeconds(body.tool_movement_time) });
        return done(call);
      },
    },
  };
  /** A tool is kept for one person at a time. */
  const book = (call: Call) => {
    const [code, id] = call.args;
    const { bookings } = find(tools, code);
    const booking = {
      ...call.body,
      tool_booking_start_time: withSeconds(call.body.tool_booking_start_time),
      tool_booking_end_time: withSeconds(call.body.tool_booking_end_time),
    };
    // Touching bookings do not overlap: 08:00 to 10:00 leaves 10:00 free for the next. When a
    // booking is changed, its own old times are passed over, while for a new one `id` is undefined
    // and nothing is skipped.
    const overlaps = (other: Row) =>
      String(other.tool_booking_id) !== id &&
      other.tool_booking_start_time < booking.tool_booking_end_time &&
      other.tool_booking_end_time > booking.tool_booking_start_time;
    if (bookings.some(overlaps)) throw new Refused(412, { message: 'overlap' });
    if (id) {
      Object.assign(find({ rows: bookings, key: 'tool_booking_id', id: 'tool_booking_id' }, id), booking);
      return { data: done(call) };
    }
    const tool_booking_id = nextId(bookings, 'tool_booking_id');
    bookings.unshift({ ...booking, tool_booking_id });
    return { data: done(call, { id: tool_booking_id }) };
  };

  return {
    entries: [tools],
    special: {
      'GET stock/tools'({ query, user }) {
        const { tool_movement_nature: nature } = query;
        const isWanted = (tool: Row) => {
          const { tool_movement_nature, tool_movement_employee_id } = last(tool);
          // "mine" needs both nature 0 and the user's id in the newest movement, so earlier
          // holders do not match.
          if (nature === 'mine') return tool_movement_nature === 0 && tool_movement_employee_id === user.employee_id;
          return !nature || String(tool_movement_nature) === nature;
        };
        const rows = assets
          .filter((a) => a.asset_nature === NATURE.tool && isWanted(a))
          .map((tool) => ({
            code: tool.asset_code,
            name: tool.asset_name,
            mvt: last(tool).tool_movement_nature,
            base64: tool.base64 ?? '',
          }));
        return {
          data: page(
            rows.filter((row) => matches(row, query.q)),
            query,
          ),
        };
      },
      'POST stock/tools/:code/bookings': book,
      'PUT stock/tools/:code/bookings/:id': book,
    },
  };
};
