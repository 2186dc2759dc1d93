import type { Row } from '../rows';

/** Permits for work that is not done yet: signed in part, and one finished. */
const makePermits = (workOrders: Row[], permitTypes: Row[]): Row[] =>
  workOrders
    .filter((wo) => wo.wo_status < 6)
    .filter((_, i) => i % 12 === 3)
    .map((wo, i) => ({
      permit_id: i + 1,
      wo_id: wo.wo_id,
      wp_id: permitTypes[i % permitTypes.length].wp_id,
      permit_status: i === 3 ? 6 : i % 2 ? 5 : 0,
      permit_wp_next_sequence: 1,
      permit_creation_time: wo.wo_creation_time,
      permit_creator_id: 3,
    }));

export default ({ workOrders, permitTypes }: Record<'workOrders' | 'permitTypes', Row[]>) => ({
  permits: makePermits(workOrders, permitTypes),
});
